/*
 * Keeps the player's abilities twice, as GearPerk objects and as entries of the saved GearData,
 * and ties them to gears and slots. The two are linked by place: the object at place n of _perks
 * belongs to entry n of the save, so whatever adds or removes one must do the same to the other.
 * Slot, gear and sharing are read from the entry through SavedOf, while _gearPerks groups the
 * objects by gear. Changes of slots and levels update the entry, save it and then raise an event,
 * so listeners find the new state.
 */
#include "actions/perks/gear/GearPerkService.h"

#include <algorithm>
#include <tuple>

#include "actions/perks/gear/UnlockConditions.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/Transactions.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/PerkData.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearPerkService, _gearService, _itemService, _currencyService, _remoteConfigService, _nakamaManager)

Task<> GearPerkService::InitializeAsync() {
    // A second run would add the listeners again, and each new gear would be handled twice.
    if (_isInitialized) return Task<>::Completed();
    _gearService->Inventory().onAdd.Add(this, &GearPerkService::TakeSpecificPerks);
    _gearService->Inventory().onRemove.Add(this, &GearPerkService::OnGearRemoved);
    Load();
    return Service::InitializeAsync();
}

Task<> GearPerkService::OnBeforeSceneLoadAsync(std::string sceneName) {
    // Load builds new objects. A GearPerk kept from before a scene change is no longer in _perks,
    // and SavedOf, which looks for the address, can't find its entry.
    Load();
    return Task<>::Completed();
}

Ref<GearPerkConfig> GearPerkService::Config() const { return GetRemoteConfiguration<GearPerkConfig>(); }

// What is stored

// Moves abilities that this version doesn't know to the end. Removes abilities that belong to a gear which is gone.
void GearPerkService::PutInOrder(GearData& save) const {
    // An index outside the inventory frees the entry: with three gears, 0 to 2 are valid and 3
    // becomes -1, together with the slot. This leaves no entry with a slot but no gear.
    for (GearPerkSerializer& entry : save.Perks) {
        if (entry.GearIndex < 0 || entry.GearIndex >= _gearService->Inventory().Count())
            entry.GearIndex = entry.Slot = -1;
    }
    // A shared ability outlives its gear and is just free again.
    std::erase_if(save.Perks, [](const auto& entry) { return !entry.IsShared && entry.GearIndex < 0; });
    // The order of the known ones must not change while it separates them, and the unknown ones
    // stay in the save. An ability without levels counts as unknown, because Load couldn't give it
    // a valid level.
    std::ranges::stable_partition(save.Perks, [&](const auto& entry) {
        const auto definition = _itemService->TryGet(entry.Id).template As<GearPerkSO>();
        return definition && !definition->Levels.empty();
    });
}

void GearPerkService::Load() {
    _unlockConditions.clear();
    _gearPerks.clear();
    const auto save = GetData<GearData>();
    const auto& gears = _gearService->Inventory();
    PutInOrder(*save);
    PerkList perks;
    for (const GearPerkSerializer& entry : save->Perks) {
        const auto definition = _itemService->TryGet(entry.Id).As<GearPerkSO>();
        // PutInOrder has moved these to the end, so nothing usable follows. No known entry is
        // skipped, which keeps the places of objects and entries equal.
        if (!definition || definition->Levels.empty()) break;
        const int lastLevel = static_cast<int>(definition->Levels.size()) - 1;
        // If the definition has five levels and the save says 7, the object gets level 4. The
        // entry itself isn't changed here.
        const auto& perk =
            perks.emplace_back(std::make_shared<GearPerk>(definition, std::clamp(entry.Level, 0, lastLevel)));
        if (entry.GearIndex < 0) continue;
        const auto& gear = gears[entry.GearIndex];
        PerkModule& module = _gearPerks[gear->Data];
        if (entry.Slot >= 0) module.EquipedPerks.push_back(perk);
        // A shared ability gets no unlock condition, which IsPerkUnlocked takes as unlocked.
        if (entry.IsShared) continue;
        module.SpecificPerks.push_back(perk);
        SetupUnlockCondition(perk, GetUnlockCondition(gear, perk));
    }
    // Must happen before the loop below: AddPerk uses the count of _perks as the place of a new
    // entry.
    _perks.Fill(std::move(perks));
    for (int i = 0; i < gears.Count(); ++i) TakeSpecificPerks(i, gears[i]);
}

GearPerkSerializer& GearPerkService::SavedOf(const GearPerk& perk) const {
    // Compares addresses, since two objects can have the same definition. The perk has to be in
    // _perks. The reference that is returned holds only until entries are added, removed or moved.
    const auto place = std::ranges::find(_perks, &perk, &std::shared_ptr<GearPerk>::get) - _perks.begin();
    return GetData<GearData>()->Perks.at(static_cast<std::size_t>(place));
}

const PerkModule& GearPerkService::ModuleOf(const Gear& gear) const {
    // Static, so that the reference is still valid after the return. A gear without abilities gets
    // this one, and the map doesn't grow by a mere question.
    static const PerkModule empty;
    const auto found = _gearPerks.find(gear.Data);
    return found == _gearPerks.end() ? empty : found->second;
}

// Gears that come and go

// Adds the abilities that come with a gear, including those that its definition got in a later version of the game.
void GearPerkService::TakeSpecificPerks(int gearIndex, const std::shared_ptr<Gear>& gear) {
    for (const SpecificGearPerk& specific : gear->GearSettings->SpecificGearPerks) {
        const auto definition = specific.Perk.As<GearPerkSO>();
        if (!definition || definition->Levels.empty()) {
            Log::Error("An own ability of " + NameOf(gear->Id()) + " is none.");
            continue;
        }
        // Looked up anew in each round: before the first ability is added this may be the common
        // empty module, and AddPerk then creates the real one.
        const auto& own = ModuleOf(*gear).SpecificPerks;
        // Makes repeated calls harmless: Load runs this for every gear, and just the abilities
        // that are still missing are added.
        if (std::ranges::find(own, definition, &GearPerk::Data) != own.end()) continue;
        const auto perk = AddPerk(definition, gearIndex, specific.DefaultSlot);
        SetupUnlockCondition(perk, GetUnlockCondition(gear, perk));
    }
}

// With a negative gearIndex the ability is shared and belongs to no gear. Otherwise it is the
// gear's own, and a defaultSlot of 0 or more also puts it into that slot at once.
std::shared_ptr<GearPerk> GearPerkService::AddPerk(const Ref<GearPerkSO>& definition, int gearIndex,
                                                   int defaultSlot) {
    const auto perk = std::make_shared<GearPerk>(definition);
    if (gearIndex >= 0) {
        PerkModule& module = _gearPerks[_gearService->Inventory()[gearIndex]->Data];
        module.SpecificPerks.push_back(perk);
        if (defaultSlot >= 0) module.EquipedPerks.push_back(perk);
    }
    const auto save = GetData<GearData>();
    // The new entry goes behind the known ones and before the unknown ones. With five known and
    // two unknown entries it gets place 5, the same place that the object gets in _perks below.
    save->Perks.insert(save->Perks.begin() + _perks.Count(),
                       {definition->Id, 0, gearIndex < 0, std::max(defaultSlot, -1), gearIndex});
    _perks.Add(perk);
    save->Save();
    onPerkAdded.Raise(perk);
    return perk;
}

void GearPerkService::OnGearRemoved(int gearIndex, std::shared_ptr<Gear> gear) {
    const auto save = GetData<GearData>();
    const auto own = ModuleOf(*gear).SpecificPerks;
    for (const auto& perk : own) {
        // The entry goes first, because IndexOf can tell the place only while the perk is still in
        // _perks.
        save->Perks.erase(save->Perks.begin() + _perks.IndexOf(perk));
        _perks.Remove(perk);
        _unlockConditions.erase(perk);
    }
    // The gears behind the removed one move up by one place. If gear 2 goes, entries of gear 3 now
    // say 2 and those of gear 1 stay. What still says 2 is a shared ability that was in a slot
    // there, and it becomes free.
    for (GearPerkSerializer& entry : save->Perks) {
        if (entry.GearIndex == gearIndex)
            entry.GearIndex = entry.Slot = -1;
        else if (entry.GearIndex > gearIndex)
            --entry.GearIndex;
    }
    _gearPerks.erase(gear->Data);
    save->Save();
}

// Locks

void GearPerkService::SetupUnlockCondition(const std::shared_ptr<GearPerk>& perk,
                                           std::shared_ptr<IGearPerkUnlockCondition> condition) {
    // Stored even if it is already met, because IsPerkUnlocked and RankThatUnlocks ask it later.
    _unlockConditions[perk] = condition;
    if (condition->CheckOnce()) return;
    // The handler needs its own connection to end it, but Add returns that only after the handler
    // has been made. The shared object bridges this. The condition is captured by reference, as a
    // shared pointer would let it keep itself alive through its own event.
    const auto listening = std::make_shared<Connection>();
    *listening =
        condition->OnValueChanged.Add([this, listening, perk, &condition = *condition](bool isUnlocked) {
            if (!isUnlocked) return;
            listening->Disconnect();
            condition.Disable();
            perk->SetTag(GearPerkNotifTag::UNLOCKED, true);
            UpdateCanUpgradeNotif(*perk);
            onPerkUnlocked.Raise(perk);
        });
    // Comes after the handler is in place, so that no change is missed.
    condition->Enable();
}

std::shared_ptr<IGearPerkUnlockCondition> GearPerkService::GetUnlockCondition(
    const std::shared_ptr<Gear>& gear, const std::shared_ptr<GearPerk>& perk) const {
    const auto& all = gear->GearSettings->SpecificGearPerks;
    // The gear's definition lists its abilities with their conditions, so the entry is found by
    // the ability's definition. An ability that isn't listed, or has no condition there, is open
    // by default.
    const auto found = std::ranges::find(
        all, perk->Settings(), [](const SpecificGearPerk& specific) { return specific.Perk.As<APerkSO>(); });
    if (found == all.end() || !found->UnlockCondition) return std::make_shared<UnlockByDefault>();
    return found->UnlockCondition->CreateCondition(perk, gear);
}

bool GearPerkService::IsPerkUnlocked(const std::shared_ptr<GearPerk>& perk) const {
    const auto condition = _unlockConditions.find(perk);
    // Asks the condition each time instead of remembering an answer.
    return condition == _unlockConditions.end() || condition->second->CheckOnce();
}

int GearPerkService::RankThatUnlocks(const std::shared_ptr<GearPerk>& perk) const {
    const auto condition = _unlockConditions.find(perk);
    return condition == _unlockConditions.end() ? 0 : condition->second->OpensAtRank();
}

bool GearPerkService::IsFor(const GearPerk& perk, const Gear& gear) const {
    const GearPerkSerializer& saved = SavedOf(perk);
    // An ability of a gear's own fits that one gear, not others of its kind. For a shared one the
    // definition decides by the kind of gear.
    if (!saved.IsShared) return _gearService->Inventory()[saved.GearIndex]->Data == gear.Data;
    return perk.Data->IsFor(*gear.GearSettings);
}

GearPerkService::PerkList GearPerkService::ChoiceFor(const Gear& gear) const {
    // What is in a slot of the gear comes first, so that it can be taken out.
    const auto worth = [&](const std::shared_ptr<GearPerk>& perk) {
        const GearPerkSerializer& saved = SavedOf(*perk);
        // The gear can be used without a check for null, because an entry with a slot also has a
        // gear.
        const bool isHere = saved.Slot >= 0 && GetGearOf(*perk)->Data == gear.Data;
        // Tuples compare from left to right. A shared ability in a slot here (1, 1, 0) beats an
        // unlocked own one outside (0, 1, 1), which in turn beats a free shared one (0, 1, 0).
        return std::tuple(isHere, IsPerkUnlocked(perk), !saved.IsShared);
    };
    PerkList choice;
    for (const auto& perk : _perks) {
        if (!IsFor(*perk, gear)) continue;
        // Each definition appears once. A better copy takes the place of the earlier one, so the
        // order stays; with equal worth the first is kept.
        const auto same = std::ranges::find(choice, perk->Data, &GearPerk::Data);
        if (same == choice.end())
            choice.push_back(perk);
        else if (worth(perk) > worth(*same))
            *same = perk;
    }
    return choice;
}

// Slots

int GearPerkService::GetMaxSlots(const Gear& gear) const {
    const auto& amounts = Config()->SlotAmountByRarity;
    // Without this check, size() - 1 below would wrap round to a huge number for an empty list.
    if (amounts.empty() || !gear.Rarity()) return 0;
    return amounts[std::clamp<std::size_t>(gear.Rarity()->Order, 0, amounts.size() - 1)];
}

int GearPerkService::GetUnlockedSlotAmount(const Gear& gear) const {
    // The rank opens the slots one by one up to the limit of the rarity: three slots at rank 2
    // give two, at rank 5 still three.
    return std::min(GetMaxSlots(gear), gear.Rank());
}

bool GearPerkService::HasEmptySlot(const Gear& gear) const {
    // Compares amounts without looking for the slot: two abilities in three open slots give true.
    // GetEmptySlot finds which one it is.
    return std::ssize(GetEquipedPerks(gear)) < GetUnlockedSlotAmount(gear);
}

int GearPerkService::GetEmptySlot(const Gear& gear) const {
    // Goes upwards, so the lowest free slot is returned, or -1 if all open ones are taken.
    for (int slot = 0; slot < GetUnlockedSlotAmount(gear); ++slot) {
        if (!TryGetPerkAtSlot(gear, slot)) return slot;
    }
    return -1;
}

int GearPerkService::GetSlotIndexOf(const GearPerk& perk) const { return SavedOf(perk).Slot; }

std::shared_ptr<Gear> GearPerkService::GetGearOf(const GearPerk& perk) const {
    const int index = SavedOf(perk).GearIndex;
    return index < 0 ? nullptr : _gearService->Inventory()[index];
}

std::shared_ptr<GearPerk> GearPerkService::TryGetPerkAtSlot(const Gear& gear, int slot) const {
    const PerkList& perks = GetEquipedPerks(gear);
    // The place in EquipedPerks isn't the slot, since abilities are appended as they are put in.
    // The slot has to come from the saved entry.
    const auto found =
        std::ranges::find(perks, slot, [&](const auto& perk) { return GetSlotIndexOf(*perk); });
    return found == perks.end() ? nullptr : *found;
}

void GearPerkService::EquipPerkOnGear(const std::shared_ptr<Gear>& gear, int slot, ItemNames id) {
    const auto find = [&](const PerkList& perks, bool isShared) {
        const auto found = std::ranges::find_if(
            perks, [&](const auto& perk) { return perk->Id() == id && SavedOf(*perk).IsShared == isShared; });
        return found == perks.end() ? nullptr : *found;
    };
    // The gear's own ability is preferred to a shared one with the same id. An own ability of
    // another gear is never taken, because the second search accepts shared ones alone.
    auto perk = find(ModuleOf(*gear).SpecificPerks, false);
    if (!perk) perk = find(GetAllPerks(), true);
    if (!perk) throw NotFoundError("The player has no " + NameOf(id) + " for a " + NameOf(gear->Id()) + ".");
    EquipPerkOnGear(gear, slot, perk);
}

void GearPerkService::EquipPerkOnGear(const std::shared_ptr<Gear>& gear, int slot,
                                      const std::shared_ptr<GearPerk>& perk) {
    const int gearIndex = _gearService->Inventory().IndexOf(gear);
    if (gearIndex < 0) throw NotFoundError("The player doesn't own this " + NameOf(gear->Id()) + ".");
    GearPerkSerializer& saved = SavedOf(*perk);
    if (saved.Slot >= 0 && saved.GearIndex >= 0) {
        // An ability that is already in a slot of this gear stays where it is, whichever slot is
        // asked for.
        if (saved.GearIndex == gearIndex) return;
        // An ability can be in one gear at a time, so it leaves the list of the other one. Its
        // entry is overwritten further on, here or in SwapPerkOnGear.
        std::erase(_gearPerks[_gearService->Inventory()[saved.GearIndex]->Data].EquipedPerks, perk);
    }
    // A taken slot is exchanged in one go, with one onSwapPerk instead of separate events for
    // taking out and putting in.
    if (const auto previous = TryGetPerkAtSlot(*gear, slot))
        return SwapPerkOnGear(gear, slot, perk, previous);
    _gearPerks[gear->Data].EquipedPerks.push_back(perk);
    saved.Slot = slot;
    saved.GearIndex = gearIndex;
    GetData<GearData>()->Save();
    onEquipPerk.Raise({gear, perk, slot});
}

namespace {

// An own ability keeps its gear index, because PutInOrder deletes own entries without a gear. A
// shared one has no tie to the gear once it is out of the slot.
void LeaveSlot(GearPerkSerializer& saved) {
    saved.Slot = -1;
    if (saved.IsShared) saved.GearIndex = -1;
}

}  // namespace

void GearPerkService::SwapPerkOnGear(const std::shared_ptr<Gear>& gear, int slot,
                                     const std::shared_ptr<GearPerk>& added,
                                     const std::shared_ptr<GearPerk>& removed) {
    PerkList& equipped = _gearPerks[gear->Data].EquipedPerks;
    equipped.push_back(added);
    std::erase(equipped, removed);
    SavedOf(*added).Slot = slot;
    // Must be copied before LeaveSlot, which sets the index of a shared ability to -1.
    SavedOf(*added).GearIndex = SavedOf(*removed).GearIndex;
    LeaveSlot(SavedOf(*removed));
    GetData<GearData>()->Save();
    onSwapPerk.Raise({gear, removed, slot}, {gear, added, slot});
}

void GearPerkService::UnequipPerkFromGear(const std::shared_ptr<Gear>& gear, int slot) {
    // Holds its own pointer to the perk, which is still needed for the entry and the event after
    // the list has let go of it. An empty slot causes no save and no event.
    const auto perk = TryGetPerkAtSlot(*gear, slot);
    if (!perk) return;
    std::erase(_gearPerks[gear->Data].EquipedPerks, perk);
    LeaveSlot(SavedOf(*perk));
    GetData<GearData>()->Save();
    onUnequipPerk.Raise({gear, perk, slot});
}

// What is granted

void GearPerkService::Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList&,
                            const RegisterRewardData& onGranted) {
    const auto ability = definition.As<GearPerkSO>();
    if (!ability) throw NotFoundError(NameOf(definition->Id) + " is no ability.");
    int count = RollCount(amount);
    // Just the shared copy counts as owned. A gear's own ability with the same definition doesn't
    // turn the first grant into shards.
    const bool isOwned = std::ranges::any_of(
        _perks, [&](const auto& perk) { return perk->Data == ability && SavedOf(*perk).IsShared; });
    // The first one becomes the ability itself and the rest become shards: a count of 3 gives one
    // ability and two shards, or three shards if it is owned already.
    if (count > 0 && !isOwned) {
        const auto perk = AddPerk(ability, -1, -1);
        perk->SetTag(GearPerkNotifTag::NEW, true);
        UpdateCanUpgradeNotif(*perk);
        onGranted({std::make_shared<ItemPerk>(perk), 1, {}});
        --count;
    }
    AddPerkUpgradeShard(*ability, count, onGranted);
}

void GearPerkService::AddPerkUpgradeShard(const GearPerkSO& definition, int amount,
                                          const RegisterRewardData& onGranted) {
    // This is the usual end when a single new ability was granted, since nothing is left to turn
    // into shards.
    if (amount <= 0) return;
    if (!definition.UpgradeShard)
        return Log::Error("Upgrade shard currency is null for perk " + definition.Asset::Name() + "!");
    _currencyService->Claim(definition.UpgradeShard, amount, {}, onGranted);
}

// Levels

int GearPerkService::GetMaxLevel(const GearPerk& perk) const {
    return static_cast<int>(perk.Data->Levels.size());
}

std::shared_ptr<ITransaction> GearPerkService::GetUpgradeTransaction(const GearPerk&) const {
    return std::make_shared<FreeTransaction>();
}

bool GearPerkService::CanUpgradeAndPayPerk(const GearPerk& perk) const {
    // Asks for the level first, so no transaction is made for an ability that can't be upgraded.
    return CanUpgradePerk(perk) && GetUpgradeTransaction(perk)->PurchasableChecker()->IsPurchasable();
}

void GearPerkService::UpgradePerk(const std::shared_ptr<GearPerk>& perk) {
    if (IsMaxLevel(*perk)) return;
    // Raises the object and its entry in one step, so that the two can't differ when the save is
    // written.
    SavedOf(*perk).Level = ++perk->_level;
    GetData<GearData>()->Save();
    onPerkUpgrade.Raise(perk);
}

void GearPerkService::UpdateCanUpgradeNotif(GearPerk& perk) const {
    // Sets or clears the flag by the state at this moment; it has to be called again after a
    // change.
    perk.SetTag(GearPerkNotifTag::CAN_UPGRADE, CanUpgradePerk(perk));
}

Ref<GearPerkService> GetGearPerkService() { return BaseGameContext::Get<GearPerkService>(); }

}  // namespace ombrik
