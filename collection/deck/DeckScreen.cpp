/*
 * Shows the deck's slots and the grid of gears outside it, and turns taps into requests to the
 * gear service. A tap selects a gear and puts the action panel on its card; the panel's buttons
 * equip, remove, break or upgrade it. If the gear can't simply be added, the page switches to
 * replacing, where a tapped slot is swapped. The service's events then come back to handlers that
 * move the cards. The grid draws from _unequipedGears, so list and grid have to change together.
 * Closing the panel clears the selection, so methods copy the selected gear before closing it.
 */
#include "collection/deck/DeckScreen.h"

#include <algorithm>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/GearNeighbours.h"
#include "collection/deck/UpgradeBanner.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearSortingView.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "collection/upgrade/popups/BreakGearPopup.h"
#include "collection/upgrade/popups/GearUpgradePopup.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "framework/widgets/ScrollGrid.h"
#include "framework/widgets/ScrollRectExtensions.h"
#include "items/NumberExtension.h"
#include "items/config/Economy.h"
#include "items/gears/GearNotifTags.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/input/Input.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

DESCRIBE(DeckScreen, _deckInfos, _deckCount, _autoScrollRect, _scrollRect, _scrollGrid, _outsideClickable,
         _collectionSorting, _sortingView, _gearContainer, _fakeGear, _gearViewPrefab, _replacer,
         _replaceGearView, _gearSlotPrefab, _gearSlotContainer, _upgradeBanner, _upgradeBannerVariant,
         _actionView, (_dummyInfoTooltip, Optional), _dummyInfoTooltipOffset, _landing, _nothingLeft,
         _summonMore, OnClickOutside, GoToSummons)

namespace {

constexpr const char* UpgradePopupId = "upgrade";
constexpr float SortTime = 0.4f;

// Chooses between two ways of upgrading: a popup over the deck when active, the separate upgrade
// screen otherwise. Breaking gears and the second banner depend on it too.
bool HasExperienceCards() { return GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate; }

void FadeTray(bool isShown) {
    if (const auto menu = GetMainMenuScreen())
        menu->TabsController()->FadeBottomTray(isShown ? 1.0f : 0.0f, true);
}

// Makes a handler for closing popups. The page is checked when the popup closes, as it may be gone
// by then.
auto ShowCurrencies(const Ref<DeckBuildingScreen>& page) {
    return [page](Popup&) {
        if (page) page->SetActiveCurrencies(true);
    };
}

// Compares pointers, not ids, so two gears of the same kind have different places. Gives -1 for a
// gear that isn't in the list.
int IndexIn(const GearSorting::GearList& gears, const std::shared_ptr<Gear>& gear) {
    const auto found = std::ranges::find(gears, gear);
    return found == gears.end() ? -1 : static_cast<int>(found - gears.begin());
}

std::string Line(const char* key, const std::string& value) {
    return Format(Localization::GetTranslation(key), value);
}

}  // namespace

// Opening

void DeckScreen::Initialize() {
    _deckBuildingScreen = Owner()->GetComponentInParent<DeckBuildingScreen>();
    _gearSystem = GetGearService();
    // The first function makes a card, the second fills it. A card can be filled again with
    // another gear, so its tap handler asks for the gear at the time of the tap instead of
    // remembering one.
    _scrollGrid->Initialize<GearView>(
        0,
        [this](Ref<SceneObject> parent) {
            const auto card = Instantiate(_gearViewPrefab, parent);
            card->SetOnSelect([this, card](ItemView&) { OnGearSelected(card->AssociatedGear(), card); });
            return card;
        },
        [this](GearView& card, int index) {
            // Handlers shorten the list before they tell the grid, so an index past the end is
            // skipped.
            if (index < std::ssize(_unequipedGears)) card.Initialize(_unequipedGears[index]);
        });

    GearDeckbuilding& decks = _gearSystem->Deckbuilding();
    // OnClose doesn't remove these handlers. They can run while the screen is hidden, which is why
    // those for the deck and the inventory check whether it is active.
    decks.onReloadEquiped.Add(this, &DeckScreen::Reload);
    decks.onEquip.Add(this, &DeckScreen::OnEquip);
    decks.onUnequip.Add(this, &DeckScreen::OnUnequip);
    decks.onSwap.Add(this, &DeckScreen::OnSwap);
    _gearSystem->Inventory().onAdd.Add(this, &DeckScreen::OnGearAdded);
    _gearSystem->Inventory().onRemove.Add(this, &DeckScreen::OnGearRemoved);
    _gearSystem->UpgradeSystem().onUpgrade.Add(this, &DeckScreen::OnGearUpgraded);
    _gearSystem->onNotifUpdate.Add(this, &DeckScreen::OnNotifUpdate);

    for (const auto& button : _outsideClickable) button->Clicked.Add(this, &DeckScreen::OnClickOutside);
    _scrollRect->DragBegan.Add(this, &DeckScreen::OnClickOutside);
    _actionView->onClose.Add(this, &DeckScreen::ForgetSelection);
    _actionView->Upgrade->Clicked.Add(this, &DeckScreen::OpenUpgradePopup);
    _actionView->Add->Clicked.Add(this, &DeckScreen::EquipGear);
    _actionView->Break->Clicked.Add(this, &DeckScreen::BreakGear);
    _actionView->Remove->Clicked.Add(this, &DeckScreen::UnequipGear);
    _sortingView->onSortSettingChanged.Add(this, &DeckScreen::OnSortingSettingChanged);

    for (int slot = 0; slot < _gearSystem->Settings->EquipableAmount; ++slot) {
        const auto view = Instantiate(_gearSlotPrefab, _gearSlotContainer);
        view->View->SetOnSelect([this, slot](ItemView&) { OnEquipedGearSelected(slot); });
        _slots.push_back(view);
    }
}

void DeckScreen::OnOpen() {
    // Initialize fills the slots, so an empty list means that it hasn't run. Running it twice
    // would double the slots and the subscriptions.
    if (_slots.empty()) Initialize();
    _scrollRect->SetVerticalNormalizedPosition(1);
    FadeTray(true);
    Reload();
    const auto cards = GetViews();
    IViewRootExtension::DoChain({cards.begin(), cards.end()}, 0.015f);
}

void DeckScreen::Reload() {
    if (!Owner()->IsActiveInHierarchy()) return;
    // The reset can change the sort settings, so it has to come before the sort.
    _sortingView->Reset();
    _unequipedGears = _gearSystem->Unequipped();
    SortInventoryForDeckScreen();
    _scrollGrid->SetSize(static_cast<int>(_unequipedGears.size()));
    _scrollGrid->Rebuild();
    for (int slot = 0; slot < std::ssize(_slots); ++slot) ShowSlot(slot);
    // With the shown power already equal to the real one, RefreshSummary writes it at once instead
    // of counting up to it.
    _shownPower = static_cast<float>(_gearSystem->GetTotalPower());
    RefreshSummary();
    RefreshUpgradeBanner();
}

void DeckScreen::OnClose() {
    Tween::KillAll(TWEEN_SORTING_GEAR_ID);
    for (const auto& card : _gearContainer->GetComponentsInChildren<GearView>(true)) Destroy(card->Owner());
    // A flag left over from a flight or a sort would make the cards ignore taps on the next visit.
    _isAnimating = false;
    OnClickOutside();
}

void DeckScreen::ShowSlot(int slot) {
    const GearPointer gear = GearIn(slot);
    // The lock is shown only on a slot without a gear; a gear in a locked slot stays visible.
    if (!gear && (*_gearSystem->Deckbuilding().CurrentDeck())[slot].IsLocked())
        _slots[slot]->SetLocked();
    else
        _slots[slot]->SetContent(_gearSystem->Inventory().IndexOf(gear));
}

// Slots refer to gears by inventory index, which shifts when an earlier gear is removed: once the
// gear at 3 is gone, the one at 7 is found at 6.
void DeckScreen::UpdateSlotIndexes() {
    for (int slot = 0; slot < std::ssize(_slots); ++slot) {
        if (!_slots[slot]->IsEmpty())
            _slots[slot]->UpdateIndex(_gearSystem->Inventory().IndexOf(GearIn(slot)));
    }
}

void DeckScreen::RefreshSummary() {
    const auto show = [this](float power) {
        _shownPower = power;
        _deckInfos->SetText(Line("l_total_power", NumberExtension::Format(power)));
    };
    const auto power = static_cast<float>(_gearSystem->GetTotalPower());
    // Stops a count that is still running. _shownPower keeps the value it had reached, so the next
    // count goes on from there: stopped at 150 on the way from 100 to 200, it runs from 150 to a
    // new total of 120 without a jump.
    Tween::KillAll(_deckInfos);
    if (power == _shownPower)
        show(power);
    else
        Tween::Value(_shownPower, power, 0.6f, show).SetId(_deckInfos).BindTo(_deckInfos);
    _deckCount->SetText(Line("l_collected", std::to_string(_gearSystem->Inventory().Count())));
    _nothingLeft->SetActive(_unequipedGears.empty());
    const auto menu = GetMainMenuScreen();
    _summonMore->SetActive(menu && menu->IsTabUnlocked(TabId::Gacha));
}

// Where gears are

DeckScreen::GearPointer DeckScreen::GearIn(int slot) const {
    const auto* deck = _gearSystem->Deckbuilding().CurrentDeck();
    return deck && deck->Has(slot) ? (*deck)[slot].Content() : nullptr;
}

int DeckScreen::IndexOf(const GearPointer& gear) const { return IndexIn(_unequipedGears, gear); }

Vec3 DeckScreen::PlaceOf(int gridIndex) const {
    const auto content = _scrollRect->Content();
    // Grid positions are offsets from the content's top left corner. With that corner at (-300,
    // 0), a cell at (100, -250) lies at (-200, -250) before the change to world coordinates.
    const Vec2 place = Vec2(content->Area().X, content->Area().Max().Y) + _scrollGrid->GetPosition(gridIndex);
    return content->Owner()->ToWorld(place);
}

std::vector<Ref<GearView>> DeckScreen::GetViews() const { return _scrollGrid->Views<GearView>(); }

Ref<GearView> DeckScreen::GetGearView(const GearPointer& gear) const {
    const auto cell = _scrollGrid->TryGet(IndexOf(gear));
    return cell ? cell->Owner()->GetComponent<GearView>() : nullptr;
}

// The grid has cards only for cells near the window, so a gear further away is scrolled to first.
// A gear in the deck needs no scrolling, and its slot's own view is returned.
Ref<GearView> DeckScreen::CardOf(const GearPointer& gear) {
    const int slot = _gearSystem->Deckbuilding().FindEquipedIndex(gear);
    if (slot >= 0) return _slots[slot]->View;
    if (IndexOf(gear) < 0) return nullptr;
    if (!GetGearView(gear)) {
        // The height to hide above the viewport so that the cell's position comes to its middle.
        // Positions run downwards as negative Y: a cell at -900 in a viewport 600 high gives 900 -
        // 300 = 600.
        const float above =
            -_scrollGrid->GetPosition(IndexOf(gear)).Y - _scrollRect->Viewport()->Height() / 2;
        _scrollRect->SetVerticalNormalizedPosition(
            ScrollRectExtensions::PositionBelowTop(*_scrollRect, above));
        // Without this the card for the new scroll position might not exist yet when it is looked
        // up below.
        _scrollGrid->Rebuild();
    }
    return GetGearView(gear);
}

void DeckScreen::ScrollToGear(const Ref<GearView>& card, std::function<void()> onComplete, bool center) {
    ScrollToGear(card ? card->AssociatedGear() : nullptr, std::move(onComplete), center);
}

void DeckScreen::ScrollToGear(const GearPointer& gear, std::function<void()> onComplete, bool center) {
    const int index = IndexOf(gear);
    if (index < 0) {  // it is in the deck, which is always visible
        if (onComplete) onComplete();
        return;
    }
    // The gear may have no card at the moment, so a marker at its cell is the target of the
    // scrolling.
    _fakeGear->SetAnchoredPosition(_scrollGrid->GetPosition(index));
    ScrollRectExtensions::TryScrollToTarget(_scrollRect, _autoScrollRect, _fakeGear, std::move(onComplete),
                                            -_scrollGrid->CellSize().Y * 0.6f, center);
}

void DeckScreen::ScrollToVerticalNormalizedPosition(float position, float duration, Ease ease,
                                                    std::function<void()> onComplete) {
    Tween::To(_scrollRect, &ScrollRect::VerticalNormalizedPosition,
              &ScrollRect::SetVerticalNormalizedPosition, position, duration)
        .SetEase(ease)
        .OnComplete([=] {
            if (onComplete) onComplete();
        });
}

void DeckScreen::GoToSummons() { GetMainMenuScreen()->SimulateClickOnTab(TabId::Gacha, false); }

// Sorting

void DeckScreen::SortInventoryForDeckScreen() {
    GearSorting::SortDeckScreenWithUniqueFirst(_unequipedGears, SortBehaviour, SortDirection);
}

// The sorting view also raises this when it is reset, but then all gears are sorted anyway.
void DeckScreen::OnSortingSettingChanged(ombrik::SortBehaviour behaviour, bool descending, bool animated) {
    SortBehaviour = behaviour;
    SortDirection = descending;
    if (!animated) return;
    // The selected card is about to move or get another gear, so the selection goes first.
    OnClickOutside();
    RecalculateGrid();
}

void DeckScreen::RecalculateGrid() {
    // Finishing the previous sort clears _isAnimating. Done later, it would clear the flag of the
    // new sort.
    Tween::CompleteAll(TWEEN_SORTING_GEAR_ID);
    const auto before = _unequipedGears;
    SortInventoryForDeckScreen();
    std::vector<ScrollGrid::SortElement> moves;
    // Collects the cards that leave a visible place and those that arrive at one. When A B C D
    // becomes D C B A and only the first two places are visible, the moves are 0 to 3, 3 to 0, 1
    // to 2 and 2 to 1. Moves wholly out of sight are left out.
    for (int i = 0; i < std::ssize(before); ++i) {
        if (!_scrollGrid->IsInWindow(i)) continue;
        moves.push_back({i, IndexIn(_unequipedGears, before[i])});
        moves.push_back({IndexIn(before, _unequipedGears[i]), i});
    }

    _isAnimating = true;
    _scrollGrid->Sort(moves, SortTime);
    const auto end = [this] { _isAnimating = false; };
    // The flag is cleared on a kill as well, since OnEquip, OnSwap and OnClose can cut the sort
    // short.
    Tween::DelayedCall(SortTime, end).SetId(TWEEN_SORTING_GEAR_ID).BindTo(this).OnKill(end);
}

// Choosing a gear

void DeckScreen::OnGearSelected(const GearPointer& gear, const Ref<GearView>& card) {
    if (_isSelectingGearToUnequip || _isAnimating) return;
    // Compared before OnClickOutside forgets the selection. A second tap on the same gear thus
    // only closes its panel.
    const bool isSelected = gear == _selectedGear;
    if (_selectedGear) OnClickOutside();
    if (!isSelected) ForceOpenGearAction(gear, card);
}

void DeckScreen::OnEquipedGearSelected(int slot) {
    if (!_isSelectingGearToUnequip) return OnGearSelected(GearIn(slot), _slots[slot]->View);
    // The deck already has a gear of this kind, and only that one may make way for the new one.
    if (_duplicateSlotIndex >= 0 && _duplicateSlotIndex != slot) return;
    // OnSwap clears _selectedGear while the swap is under way, so the gear is held here.
    const GearPointer gear = _selectedGear;
    SetGearReplacerActive(false);
    _gearSystem->Deckbuilding().Swap(gear, slot);
}

void DeckScreen::ForceOpenGearAction(const GearPointer& gear, const Ref<GearView>& card) {
    _selectedView = card;
    _selectedGear = UpgradingGear = gear;
    gear->NotifTag = Without(gear->NotifTag, GearNotifTag::New);
    card->HideNewNotif();
    // BreakGear needs the selection, so it is forgotten only afterwards. The popup has its own
    // copy of the gear by then.
    if (gear->IsDummy() && HasExperienceCards()) {  // nobody can be fed
        BreakGear(true);
        return ForgetSelection();
    }
    _actionView->View->Initialize(gear);
    // Without experience cards a dummy gets just the tooltip; the action panel stays closed.
    if (gear->IsDummy()) {
        if (!_dummyInfoTooltip) return;
        _dummyInfoTooltip->SetActive(true);
    } else {
        _actionView->SetBreakButtonActive(CanShowBreakButton(*gear));
        _actionView->Open(GearActionView::UpgradeAction |
                          (gear->IsEquipped ? GearActionView::RemoveAction : GearActionView::AddAction));
        _actionView->Add->SetHasAccess(true);
        _actionView->Upgrade->SetHasAccess(true);
        _actionView->Break->SetHasAccess(true);
        _actionView->NotifUpgrade->SetActive(Has(gear->NotifTag, GearNotifTag::CanLevelup) ||
                                             _gearSystem->UpgradeSystem().CanPayRankup(*gear));
    }
    // The panel is placed at once and then follows the card in LateUpdate while the grid scrolls.
    PutPanelOnCard();
    ScrollToGear(gear, nullptr, false);
}

void DeckScreen::ReopenGearAction() {
    if (_selectedGear) ForceOpenGearAction(_selectedGear, _selectedView);
}

// Keeps the panel's buttons on the page, even for a card at its lower edge.
void DeckScreen::PutPanelOnCard() {
    const Vec3 place = _selectedView->Owner()->Position();
    const auto panel = RectTransform::Of(*_actionView->Owner());
    panel->Owner()->SetPosition(place);
    // The lowest anchored Y at which the buttons still fit, measured from the panel's top around a
    // centred anchor. With a page 1000 high, a panel of 200 and buttons reaching down 300, it is
    // 300 - 600 = -300, so a card at -350 gets its panel at -300.
    const float lowest = _actionView->Height() - (panel->Height() + panel->ParentSize().Y) / 2;
    panel->SetAnchoredY(std::max(panel->AnchoredY(), lowest));
    if (!_dummyInfoTooltip) return;
    _dummyInfoTooltip->SetPosition(place);
    const auto tooltip = RectTransform::Of(*_dummyInfoTooltip);
    const Vec2 wanted = tooltip->AnchoredPosition() + _dummyInfoTooltipOffset;
    // How far the tooltip may be from the middle without crossing the page's sides: 300 either way
    // for a width of 400 on a page 1000 wide.
    const float reach = (tooltip->ParentSize().X - tooltip->Width()) / 2;
    tooltip->SetAnchoredPosition({Clamp(wanted.X, -reach, reach), wanted.Y});
}

void DeckScreen::LateUpdate() {
    if (!_selectedGear || _isSelectingGearToUnequip) return;
    // The grid may have given the card to another gear or hidden it while scrolling. The panel
    // would then sit on the wrong card, so the selection ends.
    const bool isInSight = _selectedView && _selectedView->AssociatedGear() == _selectedGear &&
                           _selectedView->Owner()->IsActiveInHierarchy();
    const bool endsTooltip = _dummyInfoTooltip && _dummyInfoTooltip->IsActive() &&
                             (Input::IsAnyKeyHeld() || Input::IsPointerHeld());
    if (isInSight && !endsTooltip) return PutPanelOnCard();
    OnClickOutside();
}

void DeckScreen::OnClickOutside() {
    // For a dummy the panel was never opened, so clearing the selection isn't left to its onClose
    // event.
    _actionView->Close();
    ForgetSelection();
}

void DeckScreen::ForgetSelection() {
    _selectedGear = nullptr;
    _selectedView = nullptr;
    // Only while replacing, so that an ordinary deselection doesn't touch the tray, the sorting
    // and the grid.
    if (_isSelectingGearToUnequip) SetGearReplacerActive(false);
    if (_dummyInfoTooltip) _dummyInfoTooltip->SetActive(false);
}

// Gears that are needed to fill the deck can't be broken.
bool DeckScreen::CanShowBreakButton(const Gear& gear) const {
    // One gear more than the empty slots is needed, since breaking takes one away. With two empty
    // slots the button shows from three unequipped gears on.
    return HasExperienceCards() && !gear.IsEquipped &&
           _gearSystem->Deckbuilding().GetEmptySlotAmount() < std::ssize(_unequipedGears);
}

void DeckScreen::SayTrainingOnly() const {
    Popup::New<InfoPopupController>()
        .OnOpen([place = _actionView->Owner()->Position()](InfoPopupController& bubble) {
            bubble.Activate(Localization::GetTranslation("l_training_only"), place);
        })
        .SetBackdrop(BackdropUsage::None);
}

// Changing the deck

void DeckScreen::EquipGear(bool hasAccess) {
    if (!hasAccess) return SayTrainingOnly();
    const GearPointer gear = _selectedGear;
    if (!gear) return;
    GearDeckbuilding& decks = _gearSystem->Deckbuilding();
    // A deck holds one gear of a kind. If this kind is equipped already, its slot is the only
    // choice for the swap; if the deck is merely full, -1 leaves every slot open.
    const int sameKind = decks.FindEquipedIndexById(gear->Id());
    const bool fits = sameKind < 0 && decks.HasFreeSlot();
    _actionView->Close();
    if (fits)
        decks.Equip(gear);
    else
        OpenReplaceScreenWithAnimation(gear, sameKind);
}

void DeckScreen::UnequipGear() {
    if (_selectedGear) _gearSystem->Deckbuilding().Unequip(_selectedGear);
    RefreshUpgradeBanner();
}

void DeckScreen::BreakGear(bool hasAccess) {
    if (!hasAccess || !_selectedGear) return;
    // The popup keeps its own reference to the gear, so it doesn't matter if the selection is
    // cleared before it opens.
    Popup::New<BreakGearPopup>()
        .OnOpen([self = Ref(this), gear = _selectedGear](BreakGearPopup& popup) {
            popup.Initialize(gear, [self] { self->_actionView->Close(); });
            self->_deckBuildingScreen->SetActiveCurrencies(false);
        })
        .OnClose(ShowCurrencies(_deckBuildingScreen))
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void DeckScreen::OpenReplaceScreenWithAnimation(const GearPointer& gear, int onlySlot) {
    // EquipGear has closed the panel, which cleared the selection; OnEquipedGearSelected needs it
    // for the swap.
    _selectedGear = gear;
    // Set before the replacer is switched on, which reads it to mark the slots.
    _duplicateSlotIndex = onlySlot;
    SetGearReplacerActive(true);
    _replaceGearView->Initialize(gear);
    _replaceGearView->ResetRootTransform();
    const auto card = _replaceGearView->Root();
    // The card starts where the panel was and glides to its own place, the zero position in its
    // parent.
    card->SetPosition(_actionView->Owner()->Position());
    Tween::Scale(card, 1.2f, 0.25f).SetEase(Ease::OutBack);
    Tween::LocalMove(card, {}, 0.25f).SetDelay(0.1f);
}

void DeckScreen::SetGearReplacerActive(bool on) {
    const auto menu = GetMainMenuScreen();
    // Asked only on the way in and before the tray is faded out below. On the way out the
    // remembered answer decides whether the tray comes back.
    if (on) _returnsTray = menu && menu->TabsController()->TakesInput();
    _isSelectingGearToUnequip = on;
    _collectionSorting->SetActive(!on);
    _scrollRect->Owner()->SetActive(!on);
    _replacer->SetActive(on);
    FadeTray(!on && _returnsTray);
    for (int slot = 0; slot < std::ssize(_slots); ++slot) {
        // With the same kind in slot 2, slot 2 is replaceable and the others can't be selected.
        // With -1 every slot is replaceable, and with the replacer off none is marked either way.
        const bool isUnselectable = on && _duplicateSlotIndex >= 0 && slot != _duplicateSlotIndex;
        _slots[slot]->View->SetReplaceable(on && !isUnselectable);
        _slots[slot]->View->SetUnSelectable(isUnselectable);
    }
    if (on) return HideUpgradeBanner();
    _duplicateSlotIndex = -1;
    RefreshUpgradeBanner();
}

void DeckScreen::OnNotifUpdate() {
    if (!HasExperienceCards()) return;
    for (const auto& slot : _slots) slot->View->UpdateNotif();
}

// Upgrades

void DeckScreen::OpenUpgradePopup(bool hasAccess) {
    if (!hasAccess) return SayTrainingOnly();
    OpenUpgradePopupByModule(false);
}

void DeckScreen::OpenUpgradePopupByModule(bool isRankUpModule) {
    const GearPointer gear = _selectedGear;
    if (!gear) return;
    // The upgrade screen takes the deck's place on the page, so it is given a way to open the deck
    // again. The popup below leaves the deck open beneath it.
    if (!HasExperienceCards()) {
        const auto screen = _deckBuildingScreen->OpenUpgradeScreen();
        screen->Initialize(gear, [page = _deckBuildingScreen] { page->OpenDeck(); });
        if (isRankUpModule) screen->ActivateRankUpModule();
        return;
    }
    // The id lets OpenNextGearInDirection close this popup before it opens one for the
    // neighbouring gear.
    Popup::New<GearUpgradePopup>(UpgradePopupId)
        .OnOpen([self = Ref(this), gear, isRankUpModule](GearUpgradePopup& popup) {
            popup.Initialize(
                gear, [self] { self->OpenNextGearUpgrade(); }, [self] { self->OpenPrevGearUpgrade(); });
            if (isRankUpModule) popup.ActivateRankUpModule();
            self->_deckBuildingScreen->SetActiveCurrencies(false);
        })
        .OnClose(ShowCurrencies(_deckBuildingScreen))
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void DeckScreen::OpenNextGearInDirection(int direction) {
    // Copied first, as closing the panel clears the selection and the neighbour is looked up from
    // this gear.
    const GearPointer gear = _selectedGear;
    if (!gear) return;
    Popup::Close(UpgradePopupId);
    _actionView->Close();
    const GearPointer next =
        GearNeighbours::Find(*_gearSystem->Deckbuilding().CurrentDeck(), _unequipedGears, gear, direction);
    // Selects the neighbour, which OpenUpgradePopup then reads; the other way round there would be
    // no gear to upgrade. CardOf may scroll the grid to get its card.
    ForceOpenGearAction(next, CardOf(next));
    OpenUpgradePopup(true);
}

// Hides both banners, so it needn't know which one the configuration uses.
void DeckScreen::HideUpgradeBanner() {
    _upgradeBanner->Hide();
    _upgradeBannerVariant->Hide();
}

void DeckScreen::RefreshUpgradeBanner() {
    (HasExperienceCards() ? _upgradeBannerVariant : _upgradeBanner)->RefreshOnTabBattleClicked();
}

}  // namespace ombrik
