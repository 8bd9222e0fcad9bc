/*
 * Lets the player put abilities into the slots of the gear that is being upgraded. A tap on an
 * ability or a slot only asks the gear perk service for a change; the service's events then redraw
 * the slots, the hints and the collection. The service holds the state, and the views are filled
 * from it anew each time.
 */
#include "collection/upgrade/AbilitiesModule.h"

#include "common/localization/Localization.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(AbilityView, _gearIcon, _locked, _stars, _opensAt)
DESCRIBE(AbilitiesModule, _collection, _slots, _hint, _nothing, _noSlots, _equipped)

namespace {

std::string TextOfRank(int rank) { return Format(Localization::GetTranslation("l_opens_at_rank"), rank); }

// Null for a null perk and for a perk of another type, so callers can use it as a type check.
std::shared_ptr<GearPerk> AbilityOf(const std::shared_ptr<IPerk>& perk) {
    return std::dynamic_pointer_cast<GearPerk>(perk);
}

}  // namespace

void AbilityView::Initialize(const std::shared_ptr<IPerk>& perk) {
    PerkView::Initialize(perk);
    const auto ability = AbilityOf(perk);
    if (!ability) return;
    const auto service = GetGearPerkService();
    // Asks for the gear only if the ability is in a slot; otherwise the icon is hidden.
    const auto gear = service->GetSlotIndexOf(*ability) >= 0 ? service->GetGearOf(*ability) : nullptr;
    _gearIcon->Owner()->SetActive(gear != nullptr);
    if (gear) _gearIcon->SetSprite(gear->Icon());
    const bool isUnlocked = service->IsPerkUnlocked(ability);
    _locked->SetActive(!isUnlocked);
    _stars->SetActive(isUnlocked);
    _opensAt->SetText(TextOfRank(service->RankThatUnlocks(ability)));
}

bool AbilitiesModule::ShouldAccessBeHidden() const { return !GetGearPerkService()->Config()->Enable; }

void AbilitiesModule::Initialize(const std::shared_ptr<Gear>& gear) {
    UpgradeModule::Initialize(gear);
    // The module's own views stay untouched while abilities are disabled, so nothing below runs
    // and no events are listened to.
    if (ShouldAccessBeHidden()) return;
    const auto service = GetGearPerkService();
    _collection->Initialize(
        [this] { return Choice(); },
        [this](const std::shared_ptr<IPerk>& perk, PerkSelectionView&) { Choose(AbilityOf(perk)); });
    // Initialize can run again for another gear. Dropping the earlier connections first keeps one
    // event from playing the sound and redrawing twice.
    _listening.clear();
    _listening.emplace_back(service->onEquipPerk.Add([this](const GearPerkEvent&) {
        _equipped->Play();
        Refresh();
    }));
    _listening.emplace_back(service->onSwapPerk.Add([this](const GearPerkEvent&, const GearPerkEvent&) {
        _equipped->Play();
        Refresh();
    }));
    _listening.emplace_back(service->onUnequipPerk.Add([this](const GearPerkEvent&) { Refresh(); }));
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        // Reads the gear at the time of the tap, so the slots act on the gear that is shown then.
        _slots[i]->Initialize(static_cast<int>(i), [this](int slot, PerkSlotView&) {
            GetGearPerkService()->UnequipPerkFromGear(_upgradingGear, slot);
        });
    }
    Refresh();
}

std::vector<std::shared_ptr<IPerk>> AbilitiesModule::Choice() const {
    const auto choice = GetGearPerkService()->ChoiceFor(*_upgradingGear);
    // Copies the pointers into a list of the base type, which is what the collection shows.
    return {choice.begin(), choice.end()};
}

void AbilitiesModule::Refresh() const {
    ShowSlots();
    // Without slots the note about them replaces the hint. An empty choice shows its own note in
    // either case, so both notes can be visible together.
    const bool hasSlots = GetGearPerkService()->GetMaxSlots(*_upgradingGear) > 0;
    const bool hasChoice = !Choice().empty();
    _noSlots->SetActive(!hasSlots);
    _hint->SetActive(hasSlots && hasChoice);
    _nothing->SetActive(!hasChoice);
    _collection->UpdateCollection();
}

void AbilitiesModule::ShowSlots() const {
    const auto service = GetGearPerkService();
    for (int slot = 0; slot < std::ssize(_slots); ++slot) {
        const auto& view = _slots[slot];
        // There may be more slot views than the gear can have slots; the surplus ones are hidden
        // but still filled below.
        view->Owner()->SetActive(slot < service->GetMaxSlots(*_upgradingGear));
        const auto perk = service->TryGetPerkAtSlot(*_upgradingGear, slot);
        view->Initialize(perk);
        // A filled slot names the rank that its ability needs, an empty one the rank that opens
        // the slot itself.
        view->SetDescription(TextOfRank(perk ? service->RankThatUnlocks(perk) : service->RankOfSlot(slot)));
        // An ability can sit in a slot while it is still locked. For an empty slot the index
        // decides: with 2 unlocked slots, 0 and 1 are empty and 2 is locked.
        if (perk)
            view->SetState(service->IsPerkUnlocked(perk) ? PerkSlotStates::FILLED
                                                         : PerkSlotStates::LOCKED_BUT_FILLED);
        else
            view->SetState(slot < service->GetUnlockedSlotAmount(*_upgradingGear) ? PerkSlotStates::EMPTY
                                                                                  : PerkSlotStates::LOCKED);
    }
}

// An ability that is in one of the slots is taken out. If all slots are full, a new one replaces the last.
void AbilitiesModule::Choose(const std::shared_ptr<GearPerk>& ability) const {
    const auto service = GetGearPerkService();
    const int slot = service->GetSlotIndexOf(*ability);
    // The gear is compared too, because the slot index may belong to another gear. In that case
    // the ability goes on to be equipped here.
    if (slot >= 0 && service->GetGearOf(*ability) == _upgradingGear)
        return service->UnequipPerkFromGear(_upgradingGear, slot);
    const int free = service->GetEmptySlot(*_upgradingGear);
    // A negative index means that no slot is free. With 3 unlocked slots the last is 2; with none
    // unlocked this gives -1 and the tap does nothing.
    const int chosen = free >= 0 ? free : service->GetUnlockedSlotAmount(*_upgradingGear) - 1;
    if (chosen >= 0) service->EquipPerkOnGear(_upgradingGear, chosen, ability);
}

}  // namespace ombrik
