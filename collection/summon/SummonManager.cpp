/*
 * Turns a request for a number of summons into granted rewards. Summon takes them from Roll or
 * from its caller, raises the banner's counters, records the claims, notifies listeners and breaks
 * duplicates, in that order. When the manager is created, it applies the remote modifiers to its
 * banners, so later rolls use the changed weights. Rewards forced in advance wait in the manager
 * until the next roll uses them up.
 */
#include "collection/summon/SummonManager.h"

#include <algorithm>
#include <array>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonTables.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardLook.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "run/analytics/GameplayAnalyticsService.h"

namespace ombrik {

DESCRIBE(SummonManager, _allBanners, _currentBanners, _allDrops)

namespace {

constexpr std::array GXPTransactionLocation{TransactionLocation::GXPCommon, TransactionLocation::GXPUncommon,
                                            TransactionLocation::GXPRare, TransactionLocation::GXPEpic,
                                            TransactionLocation::GXPLegendary};

// A copy of the table without these gears. A rarity without any other gears is removed, too. If nothing is
// left, the table is used unchanged.
Ref<RewardSO> GetFilteredBannerReward(const Ref<RewardSO>& table, const std::vector<ItemNames>& blacklist) {
    const auto hasChance = [](const auto& drop) { return drop && drop->Weight > 0; };
    const Ref<RewardSO> filtered = table->Clone();
    for (const auto& drop : filtered->Drops) {
        const auto below = drop && drop->Item ? drop->Item.As<RewardSO>() : nullptr;
        if (!below) continue;
        for (const auto& gear : below->Drops) {
            if (gear && gear->Item && std::ranges::find(blacklist, gear->Item->Id) != blacklist.end())
                gear->Weight = 0;
        }
        if (std::ranges::none_of(below->Drops, hasChance)) drop->Weight = 0;
    }
    return std::ranges::any_of(filtered->Drops, hasChance) ? filtered : table;
}

}  // namespace

void SummonManager::OnCreated() {
    Singleton::OnCreated();
    // Only the instance goes on, so another manager doesn't apply the modifiers to the shared
    // banners again.
    if (!IsInstance()) return;
    Initialize(CSVGachaDataProvider(GetRemoteConfiguration<ABGachaBanner>()->CSV,
                                    GetRemoteConfiguration<ABGachaTimers>()->CSV));
}

void SummonManager::Initialize(const IGachaDataProvider& modifiers) {
    for (const GachaBannerModifier& modifier : modifiers.GetGachaBannerModifiers()) {
        // A modifier for an unknown banner is skipped, and the others still apply.
        if (const auto banner = GetBannerByID(modifier.BannerID)) banner->ApplyModifier(modifier);
    }
}

Ref<BannerSO> SummonManager::GetBannerByID(const std::string& id) const {
    const auto found = std::ranges::find(_allBanners, id, [](const auto& banner) { return banner->ID; });
    return found == _allBanners.end() ? nullptr : *found;
}

bool SummonManager::HasFreeSummonUp() const {
    return !_currentBanners.empty() && _currentBanners.front()->HasFreeSummonPurchasable();
}

SummonResult SummonManager::Summon(BannerSO& banner, int amount,
                                   std::optional<std::vector<RewardData>> overrideRewards) {
    SummonResult result;
    // Rewards from the caller are taken as they are, without a roll or a claim here, and a pending
    // override stays for a later summon. The amount still counts for the banner's features.
    result.Rewards = overrideRewards ? std::move(*overrideRewards) : Roll(banner, amount);
    banner.OnSummoned(amount);

    const auto save = GetData<SummonSave>();
    for (const RewardData& reward : result.Rewards) {
        Report(reward);
        const int id = static_cast<int>(reward.Item->Id());
        const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
        // Must be asked before ClaimItem below records the id. A gear that still has the tag from
        // earlier is listed as new, too.
        if (gear && save->IsFirstClaim(id)) gear->NotifTag = GearNotifTag::New;
        if (gear && Has(gear->NotifTag, GearNotifTag::New)) result.NewItems.push_back(gear);
        save->ClaimItem(id);
    }
    save->Save();
    GetNotificationService()->Notify(NotificationMeta::GearSummoned,
                                     NotificationEventData()
                                         .SetValue("amount", amount)
                                         .SetValue("id", banner.ID)
                                         .SetValue("rewards", result.Rewards));

    // Comes last, so that the reports and the notification have used the rewards before duplicates
    // are broken.
    result.Broken = GetGearService()->UpgradeSystem().BreakDuplicate(result.Rewards);
    return result;
}

std::vector<RewardData> SummonManager::Roll(const BannerSO& banner, int amount) {
    RewardSystem& rewards = GetItemService()->Reward();
    if (_rewardOverride.empty()) {
        const auto& blacklist = GetSaveGameService()->LocalTransientSave.SummonBlacklistedGears;
        const auto table =
            blacklist.empty() ? banner.BannerReward : GetFilteredBannerReward(banner.BannerReward, blacklist);
        // The location stays None here, because Report chooses one for the reward later.
        return rewards.Claim(table, amount, TransactionLocation::None);
    }
    // Empties the list before anything is claimed, so the forced rewards serve this roll only.
    const auto forced = std::exchange(_rewardOverride, {});
    auto granted = rewards.Claim({forced.begin(), forced.end()}, TransactionLocation::None);
    // Forced rewards use up part of the amount: 10 summons with forced amounts of 1 and 2 leave 7
    // to roll. If they reach or exceed the amount, they are granted in full and nothing is rolled.
    double rest = amount;
    for (const RewardAmountPair& reward : forced) rest -= reward.Amount;
    if (rest > 0) {
        const auto rolled = rewards.Claim(banner.BannerReward, rest, TransactionLocation::None);
        granted.insert(granted.end(), rolled.begin(), rolled.end());
    }
    return granted;
}

void SummonManager::Report(const RewardData& reward) {
    const auto analytics = GetGameplayAnalyticsService();
    if (std::dynamic_pointer_cast<Gear>(reward.Item))
        return analytics->ItemTransaction(reward, TransactionLocation::Summon);
    // For anything but a gear, the rarity's Order is the index into the locations, so 2 means
    // GXPRare. Without a rarity, or with an Order past the end of the array, nothing is reported.
    const auto rarity = RarityWith(reward.Options, reward.Item->Rarity());
    if (rarity && rarity->Order < static_cast<int>(GXPTransactionLocation.size()))
        analytics->ItemTransaction(reward, GXPTransactionLocation[rarity->Order]);
}

void SummonManager::SetNextSummonOverride(const std::vector<RewardAmountPair>& rewards) {
    // Appends, so several calls before a roll add up.
    _rewardOverride.insert(_rewardOverride.end(), rewards.begin(), rewards.end());
}

Ref<RewardSO> SummonManager::GetDropsForRarity(const Ref<RaritySO>& rarity) const {
    // Gives the first table with this very rarity, or null if there is none.
    const auto found = std::ranges::find(_allDrops, rarity, [](const auto& table) { return table->Rarity; });
    return found == _allDrops.end() ? nullptr : *found;
}

RewardData SummonManager::GetRandomGearOfRarity(const Ref<RaritySO>& rarity,
                                                TransactionLocation location) const {
    // One claim is expected to give at least one reward; at(0) throws if the result is empty.
    return GetItemService()->Reward().Claim(GetDropsForRarity(rarity), 1, location).at(0);
}

}  // namespace ombrik
