/*
 * Grants rewards at once or keeps them pending until they are claimed. Each Claim ends in the
 * overload with a list, which first expands tables into plain items, then finds the system for
 * each item's type, lets these systems grant them, and reports the result once. The systems must
 * be registered before the first claim. Pending rewards live in RewardsSave, and the methods that
 * change them save the record at the end.
 */
#include "items/rewards/RewardSystem.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/IKeptAtTimes.h"
#include "items/rewards/RewardsSave.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"

namespace ombrik {

void RewardSystem::RegisterClaimProcessor(Ref<IItemSystem> processor) {
    // One system for each type: a later one replaces the earlier.
    _systems.insert_or_assign(processor->Type(), processor);
}

Ref<IItemSystem> RewardSystem::SystemOf(const ItemSO& definition) const {
    const auto found = _systems.find(definition.Type());
    if (found == _systems.end()) {
        throw NotFoundError("Nobody grants " + NameOf(definition.Id) + " (" + NameOf(definition.Type()) +
                            ").");
    }
    return found->second;
}

// For a table the amount is the number of rolls, and each picked line draws its own amount. Two
// rolls of a table whose only line gives 5 coins make two grants of 5. Tables inside are expanded
// in the same way, and an item keeps the options of its own line, not those of the table.
void RewardSystem::Expand(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                          std::vector<Grant>& grants) const {
    const auto table = definition.As<RewardSO>();
    if (!table) {
        grants.push_back({definition, amount, options});
        return;
    }
    for (const auto& drop : table->Roll(amount)) {
        Expand(drop->Item, drop->GetDropRange().Randomize(), drop->Options, grants);
    }
}

// Goes through all lines a table could pick, without rolling. It throws if one of them has no
// system, even if a roll might not have picked it.
void RewardSystem::CheckClaim(const Ref<ItemSO>& definition) const {
    const auto table = definition.As<RewardSO>();
    if (!table) {
        SystemOf(*definition);
        return;
    }
    for (const auto& drop : table->Drops) {
        if (drop) CheckClaim(drop->Item);
    }
}

std::vector<RewardData> RewardSystem::GiveAll(const std::vector<Grant>& grants) const {
    std::vector<Ref<IItemSystem>> systems;
    // All systems are looked up before the first grant, so that a missing one throws while nothing
    // has been given yet. systems[i] belongs to grants[i].
    for (const Grant& grant : grants) systems.push_back(SystemOf(*grant.Definition));
    std::vector<RewardData> rewards;
    for (std::size_t i = 0; i < grants.size(); ++i) {
        // The system reports what it gave through the callback, so the result needn't have one
        // entry for each grant.
        systems[i]->Claim(grants[i].Definition, grants[i].Amount, grants[i].Options,
                          [&](RewardData reward) { rewards.push_back(std::move(reward)); });
    }
    return rewards;
}

std::vector<RewardData> RewardSystem::Claim(const Ref<ItemSO>& definition, double amount,
                                            TransactionLocation location, const RewardOptionList& options) {
    // The definition goes along with its id, so a table that was cloned or changed is granted as
    // it is and not looked up again.
    return Claim(std::vector{IReward{definition->Id, amount, options, definition}}, location);
}

std::vector<RewardData> RewardSystem::Claim(ItemNames id, double amount, TransactionLocation location,
                                            const RewardOptionList& options) {
    return Claim(_itemService.Get(id), amount, location, options);
}

std::vector<RewardData> RewardSystem::Claim(const IReward& reward, TransactionLocation location) {
    return Claim(std::vector{reward}, location);
}

std::vector<RewardData> RewardSystem::Claim(const std::vector<IReward>& rewards, TransactionLocation location,
                                            const std::string& subPlacement) {
    std::vector<Grant> grants;
    for (const IReward& reward : rewards) {
        // Everything is rolled before anything is given. The lookup by id is only for rewards
        // without a definition.
        Expand(reward.Reward ? reward.Reward : _itemService.Get(reward.Item), reward.Amount, reward.Options,
               grants);
    }
    auto given = GiveAll(grants);
    EconomyReports::ItemTransaction(given, location, subPlacement);
    return given;
}

RewardsSave& RewardSystem::Save() const { return *GetData<RewardsSave>(); }

// Rolls a table now, so its content is settled when it is earned. Only id, amount and location are
// stored; options are not kept, and the claim finds the definition by its id.
void RewardSystem::AddPending(const Ref<ItemSO>& definition, double amount, TransactionLocation location) {
    std::vector<Grant> grants;
    Expand(definition, amount, {}, grants);
    for (const Grant& grant : grants) {
        Save().PendingReward.push_back({grant.Definition->Id, grant.Amount, static_cast<int>(location)});
    }
    Save().Save();
}

// Stores the id as it is. If it belongs to a table, that is rolled only when the reward is
// claimed.
void RewardSystem::AddPending(ItemNames id, double amount, TransactionLocation location) {
    Save().PendingReward.push_back({id, amount, static_cast<int>(location)});
    Save().Save();
}

std::vector<RewardData> RewardSystem::ClaimPendingRewards(bool instant) {
    std::vector<RewardData> granted;
    std::vector<PendingReward>& waiting = Save().PendingReward;
    std::size_t next = 0;
    // `left` limits the loop to the entries present at the start, so rewards added by a claim wait
    // for the next call. `next` skips those that stay: with A, B, C and B waiting, A is removed, B
    // is passed at index 0, and C is removed at index 1.
    for (std::size_t left = waiting.size(); left > 0 && next < waiting.size(); --left) {
        // A copy, because the entry is erased below before it is used for the last time.
        const PendingReward pending = waiting[next];
        const auto known = _itemService.TryGet(pending.Id);
        if (known && !CanBeGiven(*known)) {
            ++next;
            continue;
        }
        // Checked before the entry is removed, so a reward that can't be granted stays in the list
        // for a later call.
        if (!Guarded("A pending reward has to wait", [&] { CheckClaim(_itemService.Get(pending.Id)); })) {
            ++next;
            continue;
        }
        // Removed first, so that after an error it isn't granted again, while the others stay in the list.
        waiting.erase(waiting.begin() + static_cast<std::ptrdiff_t>(next));
        const auto definition = _itemService.Get(pending.Id);
        if (!instant && definition->Type() == Types::CURRENCY) GetWallet()->PrepareAnimate(pending.Id);
        const auto rewards =
            Claim(definition, std::trunc(pending.Amount), static_cast<TransactionLocation>(pending.Location));
        granted.insert(granted.end(), rewards.begin(), rewards.end());
    }
    Save().Save();
    return granted;
}

// What nobody can give yet may be of earlier runs, and would be doubled again and again.
void RewardSystem::MultiplyPendingRewards(double multiplier, TransactionLocation location) {
    // Works on a copy, because adding to the list while going through it could invalidate the
    // loop, and the new entries would be multiplied as well.
    const std::vector<PendingReward> pending = Save().PendingReward;
    for (const PendingReward& reward : pending) {
        const auto item = _itemService.TryGet(reward.Id);
        if (!item || !item->Multiplayable || !CanBeGiven(*item)) continue;
        // The product is added to the original entry, which stays. With a multiplier of 2, 100
        // coins become 100 + 200 = 300; a multiplier of 1 doubles them.
        Save().PendingReward.push_back({reward.Id, reward.Amount * multiplier, static_cast<int>(location)});
    }
    Save().Save();
}

// Replaces the whole list; what was pending before is lost.
void RewardSystem::SetPendingRewards(std::vector<PendingReward> rewards) {
    Save().PendingReward = std::move(rewards);
    Save().Save();
}

void RewardSystem::ClearPendingRewards(const std::vector<ItemNames>& ids) {
    // Removes all entries with one of these ids, wherever they were earned. An empty list of ids
    // removes nothing.
    std::erase_if(Save().PendingReward, [&](const PendingReward& reward) {
        return std::ranges::find(ids, reward.Id) != ids.end();
    });
    Save().Save();
}

bool RewardSystem::HasPendingRewards() const { return !GetPendingRewards().empty(); }

// Refers to the live list, so adding or claiming changes it; copy it before a loop that does
// either.
const std::vector<PendingReward>& RewardSystem::GetPendingRewards() const { return Save().PendingReward; }

}  // namespace ombrik
