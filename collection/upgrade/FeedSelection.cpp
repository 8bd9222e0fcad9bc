/*
 * Decides which gears may be fed to one gear, and what that gives and costs. Candidates and their
 * statuses share an index, which callers use to name a gear. Each change goes through SetSelected,
 * which updates the experience and the copies left of a kind; Refresh then rebuilds the selected
 * list, the preview and finally the lock, which depends on both. The questions about spare, plain
 * or affordable candidates read this state and change nothing.
 */
#include "collection/upgrade/FeedSelection.h"

#include <algorithm>

#include "framework/RemoteConfigService.h"
#include "items/gears/GearService.h"
#include "items/gears/GearSorting.h"
#include "items/prices/CurrencyTransactions.h"

namespace ombrik {

// The empty slots of the deck are counted once. If the deck or the inventory changes, a new
// selection is needed.
FeedSelection::FeedSelection(const Ref<GearService>& service, std::shared_ptr<Gear> fed, DeckRule rule)
    : _service(service),
      _fed(std::move(fed)),
      _rule(rule),
      _emptySlotAmount(service->Deckbuilding().GetEmptySlotAmount()) {
    std::ranges::copy_if(service->Inventory(), std::back_inserter(_candidates),
                         [this](const auto& gear) { return gear != _fed; });
    // The fed gear counts as well: if it is the second copy of a kind, the other copy isn't the
    // last and may be eaten.
    for (const auto& gear : service->Inventory()) ++_left[gear->Id()];
    // Has to come before the statuses are filled, since they match the candidates by index.
    GearSorting::SortGearLevelupScreen(_candidates, _fed->Faction());
    for (const auto& gear : _candidates)
        _status.push_back(gear->IsEquipped ? GearStatus::Locked : GearStatus::None);
    Refresh();
}

bool FeedSelection::CanLevelUpNow(const std::shared_ptr<Gear>& gear) {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    // With this system active, levelling doesn't depend on other gears, so no candidates are
    // looked at.
    if (GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate)
        return upgrades.CanLevelUp(*gear) && upgrades.CanPayLevelup(*gear);
    // Copies and sorts the whole inventory for one answer, so it is costly to ask for many gears
    // in a row.
    return FeedSelection(GetGearService(), gear, DeckRule::LeavesKinds).HasGoodFood();
}

// Whether the gear could go into an empty slot of the deck. Unless the rule is LeavesGears, a gear
// doesn't count if the same one is equipped already.
bool FeedSelection::CanFillDeck(const Gear& gear) const {
    return !gear.IsEquipped && !gear.IsDummy() &&
           (_rule == DeckRule::LeavesGears || !_service->Deckbuilding().GetSameGearEquiped(gear));
}

LockReason FeedSelection::ShouldLockGearSelection() const {
    if (IsPreviewMaxLevel()) return LockReason::MaxLevel;
    if (_service->IgnoreDeckUpgradeRestrictions || _emptySlotAmount == 0) return LockReason::None;
    // Counts the gears that could still fill the deck, the fed one included. With 2 empty slots
    // and 3 such gears, one more may go. Then 2 are left, 2 < 2 is false and the selection locks,
    // so both slots can still be filled.
    int left = CanFillDeck(*_fed);
    for (std::size_t i = 0; i < _candidates.size(); ++i)
        left += _status[i] != GearStatus::Selected && CanFillDeck(*_candidates[i]);
    return _emptySlotAmount < left ? LockReason::None : LockReason::NotEnoughGearInDeck;
}

void FeedSelection::SetGearSelectionLock() {
    const LockReason lock = ShouldLockGearSelection();
    // Stores the new lock and compares it with the old one. The statuses are rewritten only when
    // the lock changes.
    if (std::exchange(_lock, lock) == lock) return;
    for (std::size_t i = 0; i < _candidates.size(); ++i) {
        const Gear& gear = *_candidates[i];
        // Selected gears stay selected so that they can be taken back, and equipped ones stay
        // locked whatever the lock is.
        if (_status[i] == GearStatus::Selected || gear.IsEquipped) continue;
        // When the deck runs short, gears that couldn't fill it anyway remain free. At the maximum
        // level all the rest is locked.
        const bool isFree =
            lock == LockReason::None || (lock == LockReason::NotEnoughGearInDeck && !CanFillDeck(gear));
        _status[i] = isFree ? GearStatus::None : GearStatus::Locked;
    }
}

// Expects a real change: selecting a gear twice would count its experience twice. Select, Unselect
// and AutoSelect check the status before they call this.
void FeedSelection::SetSelected(int candidate, bool on) {
    const auto place = static_cast<std::size_t>(candidate);
    _status.at(place) = on ? GearStatus::Selected : GearStatus::None;
    const float experience = _service->UpgradeSystem().GetSacrificeExp(*_fed, *_candidates[place]);
    _totalExp += on ? experience : -experience;
    _left[_candidates[place]->Id()] += on ? -1 : 1;
    Refresh();
}

void FeedSelection::Refresh() {
    _selected.clear();
    for (std::size_t i = 0; i < _candidates.size(); ++i) {
        if (_status[i] == GearStatus::Selected) _selected.push_back(_candidates[i]);
    }
    // The lock asks whether the preview has reached the maximum level, so the preview has to be
    // made first.
    _preview = _service->UpgradeSystem().CreateGearSerializerWithExp(*_fed, _totalExp);
    SetGearSelectionLock();
}

void FeedSelection::Select(int candidate) {
    if (StatusOf(candidate) == GearStatus::None) SetSelected(candidate, true);
}
void FeedSelection::Unselect(int candidate) {
    if (StatusOf(candidate) == GearStatus::Selected) SetSelected(candidate, false);
}

// The count already leaves out what is selected. Of 3 copies with 2 selected, 1 is left and the
// third is the last.
bool FeedSelection::IsLast(const Gear& gear) const { return !gear.IsDummy() && _left.at(gear.Id()) <= 1; }

bool FeedSelection::IsSpare(int candidate) const {
    return StatusOf(candidate) == GearStatus::None &&
           !IsLast(*_candidates[static_cast<std::size_t>(candidate)]);
}

// What AutoSelect may take without asking: a spare gear of low rarity that hasn't been levelled
// and has the fed gear's faction or none.
bool FeedSelection::IsPlain(int candidate) const {
    const Gear& gear = *_candidates.at(static_cast<std::size_t>(candidate));
    return IsSpare(candidate) && gear.Rarity()->Order <= 1 && gear.ELevel == 1 &&
           (!gear.Faction() || gear.Faction() == _fed->Faction());
}

std::shared_ptr<Gear> FeedSelection::LastOfItsKind() const {
    // Selecting the single copy of a kind brings its count to 0, so a selected gear with 0 left
    // means that the kind would be gone.
    const auto isLost = [this](const auto& gear) { return !gear->IsDummy() && _left.at(gear->Id()) == 0; };
    const auto lost = std::ranges::find_if(_selected, isLost);
    return lost == _selected.end() ? nullptr : *lost;
}

// On top of what is selected.
std::unique_ptr<CurrencyTransaction> FeedSelection::PriceWith(int candidate) const {
    const auto& upgrades = _service->UpgradeSystem();
    const double experience =
        _totalExp + upgrades.GetSacrificeExp(*_fed, *_candidates[static_cast<std::size_t>(candidate)]);
    return upgrades.GetLevelupTransaction(*_fed, experience);
}

bool FeedSelection::CanPayFor(int candidate) const {
    return PriceWith(candidate)->PurchasableChecker()->IsPurchasable();
}

// The smallest sum that is missing for one more gear. With 250 coins and prices of 300 and 450 it
// is 50. Candidates that can be paid are passed over, and 0 means that nothing is missing or
// nothing is free.
double FeedSelection::MissingCoins() const {
    const bool hasPlain = HasPlainCandidate();
    double least = 0;
    for (int i = 0; i < std::ssize(_candidates); ++i) {
        // While there are plain candidates the others don't count, as AutoSelect wouldn't take
        // them.
        if (StatusOf(i) != GearStatus::None || (hasPlain && !IsPlain(i))) continue;
        const auto price = PriceWith(i);
        const double missing = price->Amount() - price->Currency()->Amount();
        // A `least` of 0 stands for no result yet, so the first shortage is taken as it is.
        if (missing > 0) least = least > 0 ? std::min(least, missing) : missing;
    }
    return least;
}

bool FeedSelection::HasAny(bool (FeedSelection::*isMeant)(int candidate) const) const {
    for (int i = 0; i < std::ssize(_candidates); ++i) {
        if ((this->*isMeant)(i)) return true;
    }
    return false;
}

bool FeedSelection::HasPlainCandidate() const { return HasAny(&FeedSelection::IsPlain); }
bool FeedSelection::HasSpareCandidate() const { return HasAny(&FeedSelection::IsSpare); }

int FeedSelection::AutoSelect() {
    int taken = 0;
    // The lock is read again each time, because SetSelected may have closed the selection at the
    // maximum level or for the deck's sake.
    for (int i = 0; i < std::ssize(_candidates) && _lock == LockReason::None; ++i) {
        if (!IsPlain(i)) continue;
        // The price includes what was taken so far. Until a first gear is taken, a cheaper one may
        // follow, so the search goes on; afterwards the first that can't be paid ends it.
        if (CanPayFor(i)) {
            SetSelected(i, true);
            ++taken;
        } else if (taken > 0) {
            break;
        }
    }
    return taken;
}

bool FeedSelection::HasFreeCandidate() const {
    return std::ranges::find(_status, GearStatus::None) != _status.end();
}

// Needs the preview that Refresh makes, which the constructor calls before anyone can ask.
bool FeedSelection::IsPreviewMaxLevel() const {
    return _preview->Level >= _service->UpgradeSystem().GetMaxLevel(*_fed);
}

std::unique_ptr<ITransaction> FeedSelection::Price() const {
    return _service->UpgradeSystem().GetLevelupTransaction(*_fed, _totalExp);
}

bool FeedSelection::IsGoodFood(int candidate) const {
    // The index may lie beyond the end, which gives false. It is checked first because the other
    // two calls index the list.
    return candidate < std::ssize(_candidates) && IsSpare(candidate) && CanPayFor(candidate);
}

bool FeedSelection::HasGoodFood() const {
    return _lock == LockReason::None && HasAny(&FeedSelection::IsGoodFood);
}

// Asks whether the candidate that gives the least experience could be paid, starting from no
// selection at all. What is selected now doesn't count.
bool FeedSelection::CanLevelup() const {
    if (_lock != LockReason::None) return false;
    const auto& upgrades = _service->UpgradeSystem();
    std::vector<float> experience;
    for (const auto& gear : _candidates) {
        if (!gear->IsEquipped) experience.push_back(upgrades.GetSacrificeExp(*_fed, *gear));
    }
    // The minimum of an empty range is undefined, so this has to come before it.
    if (experience.empty()) return false;
    const double least = std::ranges::min(experience);
    return upgrades.GetLevelupTransaction(*_fed, least)->PurchasableChecker()->IsPurchasable();
}

}  // namespace ombrik
