#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/screens/Screen.h"
#include "items/Item.h"
#include "items/gears/GearSorting.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class AudioSource;
class Button;
class DeckBuildingScreen;
class GearActionView;
class GearService;
class GearSlotView;
class GearSortingView;
class GearView;
class RectTransform;
class ScrollGrid;
class ScrollRect;
class Text;
class UpgradeBanner;

// The current deck, and below it the gears that are not in it. The deck itself is changed by what the player does here;
// its events then move the cards.
class DeckScreen : public Screen {
    DESCRIBED_CLASS(DeckScreen, Screen)

public:
    // What the player can do. These work with the gear whose panel is open, and do nothing without one.
    void EquipGear(bool hasAccess);
    void UnequipGear();
    void BreakGear(bool hasAccess);
    void OpenUpgradePopup(bool hasAccess);
    void OpenUpgradePopupByModule(bool isRankUpModule);
    void OpenNextGearUpgrade() { OpenNextGearInDirection(1); }
    void OpenPrevGearUpgrade() { OpenNextGearInDirection(-1); }
    void ReopenGearAction();
    void OnClickOutside();
    void GoToSummons();

    void SortInventoryForDeckScreen();
    void HideUpgradeBanner();
    void RefreshUpgradeBanner();

    // Each calls `onComplete` when the card can be seen, or when there is no such card. With `center` it also
    // scrolls to a card that is visible already.
    void ScrollToGear(const Ref<GearView>& card, std::function<void()> onComplete, bool center);
    void ScrollToGear(const std::shared_ptr<Gear>& gear, std::function<void()> onComplete, bool center);
    void ScrollToVerticalNormalizedPosition(float position, float duration, Ease ease,
                                            std::function<void()> onComplete);

    std::vector<Ref<GearView>> GetViews() const;                         // what the grid shows, in order
    Ref<GearView> GetGearView(const std::shared_ptr<Gear>& gear) const;  // null when it is out of sight
    // The card of a gear in the deck or below it, scrolled into sight if need be. Null for a gear that isn't there.
    Ref<GearView> CardOf(const std::shared_ptr<Gear>& gear);
    const Ref<ombrik::ScrollRect>& ScrollRect() const { return _scrollRect; }
    const std::vector<Ref<GearSlotView>>& Slots() const { return _slots; }
    const Ref<GearActionView>& ActionView() const { return _actionView; }
    bool IsAnimating() const { return _isAnimating; }  // cards ignore taps meanwhile

    ombrik::SortBehaviour SortBehaviour{};
    bool SortDirection = true;            // descending
    std::shared_ptr<Gear> UpgradingGear;  // the gear whose panel was opened last
    std::function<void()> OnEquipAnimationEnd;

    void LateUpdate() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    using GearPointer = std::shared_ptr<Gear>;

    void Initialize();
    void Reload();
    void ShowSlot(int slot);
    void UpdateSlotIndexes();
    void RefreshSummary();
    GearPointer GearIn(int slot) const;
    int IndexOf(const GearPointer& gear) const;  // in the grid; -1 when it isn't there
    Vec3 PlaceOf(int gridIndex) const;           // in world coordinates

    void OnSortingSettingChanged(ombrik::SortBehaviour behaviour, bool descending, bool animated);
    void RecalculateGrid();

    void OnGearSelected(const GearPointer& gear, const Ref<GearView>& card);
    void OnEquipedGearSelected(int slot);
    void ForceOpenGearAction(const GearPointer& gear, const Ref<GearView>& card);
    void PutPanelOnCard();
    void ForgetSelection();
    bool CanShowBreakButton(const Gear& gear) const;
    void SayTrainingOnly() const;
    void OpenNextGearInDirection(int direction);

    void OpenReplaceScreenWithAnimation(const GearPointer& gear, int onlySlot);
    void SetGearReplacerActive(bool on);

    void OnEquip(EquipEvent event);
    void OnUnequip(EquipEvent event);
    void OnSwap(EquipEvent removed, EquipEvent added);
    bool IsValid(EquipEvent event) const;
    void OnGearAdded(int, GearPointer gear);
    void OnGearRemoved(int, GearPointer gear);
    void OnGearUpgraded(int inventoryIndex);
    void OnNotifUpdate();

    Ref<GearView> DealCard(const GearPointer& gear, Vec3 place) const;
    void FlyIn(const Ref<GearView>& card, int slot);
    void FlyOut(const GearPointer& gear, int slot, int gridIndex) const;

    static constexpr const char* TWEEN_SORTING_GEAR_ID = "sorting_gear";

    Ref<DeckBuildingScreen> _deckBuildingScreen;
    Ref<Text> _deckInfos, _deckCount;
    Ref<RectTransform> _autoScrollRect;  // what counts as visible
    Ref<ombrik::ScrollRect> _scrollRect;
    Ref<ScrollGrid> _scrollGrid;
    std::vector<Ref<Button>> _outsideClickable;
    Ref<SceneObject> _collectionSorting;
    Ref<GearSortingView> _sortingView;
    Ref<SceneObject> _gearContainer;  // holds the cards that fly
    Ref<RectTransform> _fakeGear;     // marks a place in the grid
    Ref<GearView> _gearViewPrefab;
    Ref<SceneObject> _replacer;
    Ref<GearView> _replaceGearView;
    Ref<GearSlotView> _gearSlotPrefab;
    Ref<SceneObject> _gearSlotContainer;
    Ref<UpgradeBanner> _upgradeBanner, _upgradeBannerVariant;  // the second one for experience cards
    Ref<GearActionView> _actionView;
    Ref<SceneObject> _dummyInfoTooltip;  // may be null
    Vec2 _dummyInfoTooltipOffset;
    Ref<SceneObject> _nothingLeft, _summonMore;  // shown while all gears are in the deck
    Ref<AudioSource> _landing;                   // of a card in its slot

    Ref<GearService> _gearSystem;
    std::vector<GearPointer> _unequipedGears;  // as the grid shows them
    std::vector<Ref<GearSlotView>> _slots;
    GearPointer _selectedGear;
    Ref<GearView> _selectedView;
    float _shownPower = 0;  // counts up or down to the real one
    bool _isAnimating = false;
    bool _isSelectingGearToUnequip = false;
    bool _returnsTray = false;     // the page had the tray before that; the tower's deck has none
    int _duplicateSlotIndex = -1;  // the only one that may be replaced; -1: any
};

}  // namespace ombrik
