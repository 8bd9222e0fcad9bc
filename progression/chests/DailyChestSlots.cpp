// The slots of the lobby: what lies in them, how it gets better, and how it is opened.
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/DailyChestService.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/Realtime.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/PlayerLevel.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"

namespace ombrik {

namespace {

// Limited, so that a wrong remote value can't keep the game from starting.
int SlotCount(const DailyChestConfig& config) { return std::clamp(config.SlotsMax, 0, 100); }

constexpr int Attempts = 4;  // to make a chest a better one

// Attempts are used from the front: after a failure and a success the next one is index 2. With
// none left it returns the list's length, so check UpgradeLeft before using it as an index.
int GetNextChestUpgradeSlot(const SlotSave& slot) {
    return static_cast<int>(std::ranges::find(slot.UpgradeStatuses, ChestUpgradeStatus::None) -
                            slot.UpgradeStatuses.begin());
}

// The last ones first. Those with a chest stay until it is opened, or a new day takes it.
void RemoveSlots(std::vector<SlotSave>& slots, int amount) {
    // Going backwards keeps the indexes still to visit valid after an erase. If too many slots
    // hold chests, more than wanted remain, and the next InitializeSave tries again.
    for (int slot = static_cast<int>(slots.size()) - 1; slot >= 0 && amount > 0; --slot) {
        const bool hasChest = slots[slot].Status == SlotStatus::Unlocked &&
                              ItemNamesHelper::IsDailyChest(slots[slot].ChestItemId);
        if (hasChest) continue;
        slots.erase(slots.begin() + slot);
        --amount;
    }
}

// One gem for an attempt. The slot is checked again at the payment, as the chest may have been
// opened or have used up its attempts since the price was made. In that case the transaction
// reports failure without running the payment.
class UpgradeTransaction : public CurrencyTransaction {
public:
    UpgradeTransaction(const Ref<CurrencySO>& currency, int slot)
        : CurrencyTransaction(currency, 1), _slot(slot) {}

    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override {
        if (GetDailyChestService()->CanUpgradeChestAtSlot(_slot))
            CurrencyTransaction::ExecuteTransaction(std::move(onComplete), location);
        else if (onComplete)
            onComplete(false);
    }

private:
    int _slot;
};

}  // namespace

// Their days

void DailyChestService::InitializeSave() {
    const auto& config = Config();
    DailyChestSave& save = Save();
    // The period starts with the first slots. Later changes of their number leave the reset time
    // as it is.
    if (save.Slots.empty()) save.NextReset = Timer::ToBinary(Realtime::UtcNow() + Period());
    const int count = SlotCount(config), before = static_cast<int>(save.Slots.size());
    if (before == count) return;
    if (before > count)
        RemoveSlots(save.Slots, before - count);
    else
        save.Slots.resize(count);
    // Runs just for added slots. With SlotsDefault 2 and growth from 1 to 4, slot 1 is unlocked,
    // while 2 and 3 are locked.
    for (int slot = before; slot < count; ++slot) {
        save.Slots[slot] = {slot < config.SlotsDefault ? SlotStatus::Unlocked : SlotStatus::Locked,
                            {},
                            -1,
                            std::vector<ChestUpgradeStatus>(Attempts)};
    }
    save.Save();
}

void DailyChestService::OnReset() {
    DailyChestSave& save = Save();
    const DateTime last = Timer::FromBinary(save.NextReset), now = Realtime::UtcNow();
    const std::int64_t period = Period().Ticks();
    // Adds whole periods, which keeps the rhythm of the resets. If one is 53 hours overdue with a
    // period of 24, 53 / 24 + 1 = 3 periods are added, and the next comes in 19 hours. A reset
    // called early keeps the planned time.
    if (last <= now)
        save.NextReset =
            Timer::ToBinary(last + TimeSpan::FromTicks(((now - last).Ticks() / period + 1) * period));
    StartResetTimer();
    _chests.resize(save.Slots.size());
    for (int slot = 0; slot < std::ssize(save.Slots); ++slot) {
        if (const auto chest = std::exchange(_chests[slot], nullptr))
            EconomyReports::ItemTransaction(*chest, -1, TransactionLocation::DailyChestReset);
        SlotSave& state = save.Slots[slot];
        // Locked slots stay locked, while opened ones become usable again.
        state = {state.Status == SlotStatus::Locked ? SlotStatus::Locked : SlotStatus::Unlocked,
                 {},
                 0,
                 std::vector<ChestUpgradeStatus>(Config().UgradeAmount())};
    }
    save.Save();
}

// What lies in them

const std::vector<SlotSave>& DailyChestService::Slots() const { return Save().Slots; }

std::shared_ptr<Chest> DailyChestService::ChestAt(int slot) const {
    // Negative slots give null, so the -1 of GetFirstChest can be passed in.
    return slot >= 0 && slot < std::ssize(_chests) ? _chests[slot] : nullptr;
}

int DailyChestService::GetFirstChest() const {
    for (int slot = 0; slot < std::ssize(_chests); ++slot) {
        // Opened chests stay in _chests too, so the status has to be checked as well.
        if (_chests[slot] && Slots()[slot].Status == SlotStatus::Unlocked) return slot;
    }
    return -1;
}

int DailyChestService::GetEmptySlot() const {
    // Looks at the save, so it also works while _chests is empty. An opened slot isn't free before
    // the reset, as its status is Consumed.
    const auto found = std::ranges::find_if(Slots(), [](const SlotSave& slot) {
        return slot.Status == SlotStatus::Unlocked && !ItemNamesHelper::IsDailyChest(slot.ChestItemId);
    });
    return found == Slots().end() ? -1 : static_cast<int>(found - Slots().begin());
}

bool DailyChestService::HasAvailableSlot() const {
    const int slot = GetEmptySlot();
    const auto waiting = std::ranges::count_if(
        _itemService->Reward().GetPendingRewards(),
        [](const PendingReward& reward) { return ItemNamesHelper::IsDailyChest(reward.Id); });
    // With 4 slots and the first free one at index 1, 2 waiting chests leave room for another, as
    // 2 < 4 - 1, but 3 don't.
    return slot >= 0 && waiting < std::ssize(Slots()) - slot;
}

std::shared_ptr<Chest> DailyChestService::NewChest(const Ref<ChestSO>& settings, int level) const {
    const auto drops = _serializedDrops.find(settings->Id);
    if (drops == _serializedDrops.end())
        return std::make_shared<Chest>(settings, std::vector<std::shared_ptr<ItemDrop>>());
    return std::make_shared<Chest>(settings, drops->second.ToDrops(level));
}

void DailyChestService::PutChest(int slot, const Ref<ChestSO>& settings) {
    const int level = PlayerLevel();
    // The slot must exist and be loaded, as neither index is checked. The level goes into the
    // save, so that the chest is rebuilt for the level at which it was won.
    SlotSave& state = Save().Slots[slot];
    state = {state.Status, settings->Id, level, std::vector<ChestUpgradeStatus>(Attempts)};
    _chests[slot] = NewChest(settings, level);
    Save().Save();
    onChestGain.Raise(_chests[slot]);
}

void DailyChestService::EnsureHasChest() {
    if (GetFirstChest() < 0)
        _itemService->Reward().Claim(_settings->Chests.at(0), 1, TransactionLocation::LevelWinningRewards);
}

// Better chests

int DailyChestService::GetChestIndex(const ChestSO& chest) const {
    const auto found =
        std::ranges::find_if(_settings->Chests, [&](const auto& each) { return each == &chest; });
    return found == _settings->Chests.end() ? -1 : static_cast<int>(found - _settings->Chests.begin());
}

int DailyChestService::GetMaxUpgrade(ItemNames chest) const {
    const auto& chests = _settings->Chests;
    const auto found = std::ranges::find(chests, chest, [](const auto& each) { return each->Id; });
    // Of 5 kinds, the second has 5 - 1 - 1 = 3 better ones. An id that isn't listed, as in an
    // empty slot, gives all 5.
    return static_cast<int>(found == chests.end() ? std::ssize(chests) : chests.end() - found - 1);
}

int DailyChestService::UpgradeLeft(const SlotSave& slot) const {
    if (slot.Status != SlotStatus::Unlocked) return 0;
    const auto open = std::ranges::count(slot.UpgradeStatuses, ChestUpgradeStatus::None);
    // The smaller number counts: 3 open attempts on the second-best chest still leave 1 upgrade.
    return std::min(static_cast<int>(open), GetMaxUpgrade(slot.ChestItemId));
}

bool DailyChestService::CanUpgradeChestAtSlot(int slot) const {
    return ChestAt(slot) && UpgradeLeft(Slots()[slot]) > 0;
}

bool DailyChestService::CanDropUpgradeGems() const {
    if (!IsFeatureEnabled()) return false;
    int usable = 0;
    // Empty unlocked slots count as well, with their open attempts, so gems for chests still to
    // come are included.
    for (const SlotSave& slot : Slots()) usable += UpgradeLeft(slot);
    return _settings->UpgradeCurrency->Amount() < usable;
}

std::shared_ptr<CurrencyTransaction> DailyChestService::GetUpgradeTransaction(int slot) const {
    auto price = std::make_shared<UpgradeTransaction>(_settings->UpgradeCurrency, slot);
    price->PriceWithIcon = false;
    return price;
}

float DailyChestService::UpgradeChanceAtSlot(int slot) const {
    if (!CanUpgradeChestAtSlot(slot)) return 0;
    if (_forcedUpgradeRate >= 0) return _forcedUpgradeRate;
    const auto rarity = GetChestIndex(*_chests[slot]->ChestSO());
    const auto& rates = Config().ChestsUpgradeRate;
    return rarity < std::ssize(rates) ? rates[rarity] : 0;
}

ChestUpgradeStatus DailyChestService::UpgradeChestAtSlot(int slot) {
    if (!CanUpgradeChestAtSlot(slot)) return ChestUpgradeStatus::Fail;
    SlotSave& state = Save().Slots[slot];
    const auto before = _chests[slot];
    // The chance has to be read before the attempt is marked, because it becomes 0 once no upgrade
    // is left. At a chance of 0.3, a draw of 0.25 succeeds.
    const bool isBetter = Random::Shared().Float(0, 1) <= UpgradeChanceAtSlot(slot);
    const auto status = isBetter ? ChestUpgradeStatus::Succeed : ChestUpgradeStatus::Fail;
    state.UpgradeStatuses[GetNextChestUpgradeSlot(state)] = status;
    if (isBetter) {
        // A next kind exists, since CanUpgradeChestAtSlot needs at least one better. The new chest
        // keeps the level of the old one.
        const auto& settings = _settings->Chests[GetChestIndex(*before->ChestSO()) + 1];
        state.ChestItemId = settings->Id;
        _chests[slot] = NewChest(settings, state.ChestLevel);
    }
    // Saved before the listeners hear of it, so that they find the new state.
    Save().Save();
    if (isBetter) onChestUpgradeAtSlot.Raise(slot);
    TrackSlot(slot, state);
    if (isBetter) {
        EconomyReports::ItemTransaction(*before, -1, TransactionLocation::ChestUpgrade);
        EconomyReports::ItemTransaction(*_chests[slot], 1, TransactionLocation::ChestUpgrade);
    }
    return status;
}

void DailyChestService::EnsureHasBossGems(int amount) {
    const int slot = GetFirstChest();
    const int used = slot < 0 ? 0 : GetNextChestUpgradeSlot(Slots()[slot]);
    // Attempts already used on the first chest count towards the amount: with 3 wanted, 1 attempt
    // used and 1 gem in the wallet, 1 is granted.
    const int missing = amount - used - ToInt(_settings->UpgradeCurrency->Amount());
    if (missing > 0)
        _itemService->Reward().Claim(_settings->UpgradeCurrency, missing,
                                     TransactionLocation::EliteEnemiesRewards);
}

// Opening them

std::vector<RewardData> DailyChestService::OpenChest(int slot, TransactionLocation location) {
    const auto chest = ChestAt(slot);
    if (!chest || Slots()[slot].Status != SlotStatus::Unlocked) return {};
    SlotSave& state = Save().Slots[slot];
    // The copy keeps the level for SlotChanged, while the saved slot loses it.
    SlotSave opened = state;
    opened.Status = state.Status = SlotStatus::Consumed;
    state.ChestLevel = -1;
    // Saved as opened before the contents are granted, so a second call finds nothing to open.
    Save().Save();
    const auto rewards = _itemService->Reward().Claim(chest->Content(), 1, location);
    onChestOpenAtSlot.Raise(slot);
    TrackSlot(slot, opened);
    EconomyReports::ItemTransaction(*chest, -1, TransactionLocation::DailyChestOpen);
    NotifyChestOpen(chest->Id());
    return rewards;
}

void DailyChestService::NotifyChestOpen(ItemNames chest) const {
    _notificationService->Notify(NotificationMeta::ChestOpen,
                                 NotificationEventData().SetValue("chestType", static_cast<int>(chest)));
}

void DailyChestService::TrackSlot(int slot, const SlotSave& state) const {
    // Needs the timer that LoadSave starts.
    SlotChanged.Raise(_resetTimer->TimeLeft(), slot, state);
}

}  // namespace ombrik
