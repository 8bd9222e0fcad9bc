/*
 * Keeps the list, the grid and the slots in step with what the deck and the inventory report. The
 * list and the grid change at once, while a temporary card flies between grid and slot to show the
 * move. A slot is emptied as the flight starts, and an arriving gear appears in it when its card
 * lands. Changes that can't be animated fall back to redrawing the slot or reloading.
 */
#include "collection/deck/DeckScreen.h"

#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "framework/widgets/ScrollGrid.h"
#include "items/gears/GearService.h"
#include "platform/sound/AudioSource.h"

// How DeckScreen shows changes of the deck and of gears.
namespace ombrik {
namespace {

constexpr float GridTime = 0.25f;

}  // namespace

// Source is an index in the inventory, Slot one in the deck. Events for a hidden screen are
// refused too; the reload in OnOpen makes up for them.
bool DeckScreen::IsValid(EquipEvent event) const {
    return Owner()->IsActiveInHierarchy() && event.Source >= 0 &&
           event.Source < _gearSystem->Inventory().Count() && event.Slot >= 0 &&
           event.Slot < std::ssize(_slots);
}

void DeckScreen::OnEquip(EquipEvent event) {
    ForgetSelection();
    // Killing the sort's timer clears _isAnimating, so this has to come before FlyIn sets it.
    Tween::KillAll(TWEEN_SORTING_GEAR_ID);
    if (!IsValid(event)) return;
    const GearPointer gear = _gearSystem->Inventory()[event.Source];
    const int place = IndexOf(gear);
    // The gear has no cell to fly from, so its slot is just redrawn.
    if (place < 0) return ShowSlot(event.Slot);
    _slots[event.Slot]->SetContent(-1);
    const auto card = DealCard(gear, PlaceOf(place));
    _unequipedGears.erase(_unequipedGears.begin() + place);
    _scrollGrid->RemoveElement(place, GridTime, true);
    FlyIn(card, event.Slot);
    RefreshSummary();
    RefreshUpgradeBanner();
}

void DeckScreen::OnUnequip(EquipEvent event) {
    if (!IsValid(event)) return;
    const GearPointer gear = _gearSystem->Inventory()[event.Source];
    if (gear == _selectedGear) _actionView->Close();
    _slots[event.Slot]->SetContent(-1);
    _unequipedGears.push_back(gear);
    // The gear's place is known only after sorting, so the lookup and the new cell have to wait
    // for it.
    SortInventoryForDeckScreen();
    const int place = IndexOf(gear);
    _scrollGrid->AddElement(place, GridTime, true);
    FlyOut(gear, event.Slot, place);
    RefreshSummary();
    RefreshUpgradeBanner();
}

void DeckScreen::OnSwap(EquipEvent removed, EquipEvent added) {
    ForgetSelection();
    Tween::KillAll(TWEEN_SORTING_GEAR_ID);
    if (!IsValid(added)) return;
    const GearPointer entering = _gearSystem->Inventory()[added.Source];
    const int removeIndex = IndexOf(entering);
    if (!IsValid(removed) || removeIndex < 0) return Reload();
    const GearPointer leaving = _gearSystem->Inventory()[removed.Source];
    _slots[added.Slot]->SetContent(-1);
    _unequipedGears.erase(_unequipedGears.begin() + removeIndex);
    _unequipedGears.push_back(leaving);
    SortInventoryForDeckScreen();
    const int place = IndexOf(leaving);
    // The grid counts the new place with the old cell still there. Removing 2 and ending up at 5
    // therefore asks for 6; removing 5 and ending up at 2 asks for 2.
    _scrollGrid->RemoveAndAddElement(removeIndex, removeIndex < place ? place + 1 : place, GridTime);
    FlyOut(leaving, added.Slot, place);
    FlyIn(DealCard(entering, _replaceGearView->Owner()->Position()), added.Slot);
    RefreshSummary();
    RefreshUpgradeBanner();
}

// Cards that fly

Ref<GearView> DeckScreen::DealCard(const GearPointer& gear, Vec3 place) const {
    const auto card = Instantiate(_gearViewPrefab, _gearContainer);
    const auto shape = RectTransform::Of(*card->Owner());
    shape->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    shape->SetSize(_scrollGrid->CellSize());
    card->Owner()->SetPosition(place);
    card->Initialize(gear);
    return card;
}

void DeckScreen::FlyIn(const Ref<GearView>& card, int slot) {
    _isAnimating = true;
    const auto object = card->Owner();
    const auto land = [this, object, slot] {
        _isAnimating = false;
        Destroy(object);
        ShowSlot(slot);
        const auto place = _slots[slot]->Owner();
        // An earlier punch is finished first, or the new one would start from a scale in
        // mid-swing.
        Tween::CompleteAll(place);
        Tween::Scale(place, 0.06f, 0.25f).AsPunch(4);
        if (OnEquipAnimationEnd) OnEquipAnimationEnd();
    };
    TweenSequence()
        .Append(Tween::Move(object, _slots[slot]->Owner()->Position(), 0.35f).SetEase(Ease::InOutQuart))
        .Join(Tween::Scale(object, 1.2f, 0.25f).SetEase(Ease::OutQuad))
        .AppendCallback([landing = _landing] { landing->Play(); })
        .Append(Tween::Scale(object, 1, 0.25f).SetEase(Ease::OutBack))
        .OnComplete(land);
}

// Takes as long as the grid's own animation, so card and gap arrive together. It leaves
// _isAnimating alone: only arriving cards block taps.
void DeckScreen::FlyOut(const GearPointer& gear, int slot, int gridIndex) const {
    const auto object = DealCard(gear, _slots[slot]->Owner()->Position())->Owner();
    Tween::Move(object, PlaceOf(gridIndex), GridTime).SetEase(Ease::InQuart).OnComplete([object] {
        Destroy(object);
    });
}

// What happens to gears

void DeckScreen::OnGearAdded(int, GearPointer) {
    if (Owner()->IsActiveInHierarchy()) Reload();
}

void DeckScreen::OnGearRemoved(int, GearPointer gear) {
    if (!Owner()->IsActiveInHierarchy()) return;
    if (const int place = IndexOf(gear); place >= 0) {
        _unequipedGears.erase(_unequipedGears.begin() + place);
        _scrollGrid->RemoveElement(place, GridTime, true);
    }
    UpdateSlotIndexes();
    RefreshSummary();
}

void DeckScreen::OnGearUpgraded(int inventoryIndex) {
    if (!Owner()->IsActiveInHierarchy()) return;
    RefreshUpgradeBanner();
    if (!_selectedGear) return;
    // An equipped gear keeps its slot, so redrawing its view is enough.
    if (_gearSystem->Inventory()[inventoryIndex]->IsEquipped) {
        _selectedView->Initialize(_selectedGear);
    } else {  // it may have another place now, and its card another gear
        SortInventoryForDeckScreen();
        _scrollGrid->Rebuild();
    }
    // Closing clears the selection, so it comes after the last use of the selected gear and view.
    _actionView->Close();
}

}  // namespace ombrik
