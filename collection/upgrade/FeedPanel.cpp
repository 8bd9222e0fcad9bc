/*
 * Shows the gears that can be fed to one gear, and sells the upgrade. A tap on a card changes the
 * FeedSelection, whose rules may lock or free other cards; then the grid, the preview of the level
 * and the price are brought up to date and SelectionChanged is raised. A paid upgrade feeds the
 * gear, shows the popups and starts over with a new selection. The selection exists between
 * Initialize and Clear, and handlers that can run outside that time check for it.
 */
#include "collection/upgrade/FeedPanel.h"

#include "collection/gears/GearView.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/LevelupPurchaseButton.h"
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/widgets/ScrollGrid.h"
#include "framework/widgets/ScrollRectExtensions.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(FeedPanel, _currentlySelectedAmount, _purchaseButton, _scrollRect, _scrollGrid, _gearViewPrefab,
         _autoScrollRect, _autoScrollOffset)

void FeedPanel::Setup() {
    // The grid starts empty and creates its cards on demand. Restart sets the real size once there
    // are candidates.
    _scrollGrid->Initialize<GearView>(
        0,
        [this](Ref<SceneObject> parent) {
            const auto card = Instantiate(_gearViewPrefab, parent);
            // The handler keeps the card and not its candidate, since a card may show different
            // gears over time. OnGearSelected asks the grid for the current index.
            card->SetOnSelect([this, card](ItemView&) { OnGearSelected(card); });
            return card;
        },
        [this](GearView& card, int candidate) { ShowCard(card, candidate); });
    _purchaseButton->Initialize(*this);
    GetWallet()->Get(ItemNames::BlueCoins)->onAmountChanged().Add(this, [this](double) {
        // The price stays the same but whether it can be paid may not, so listeners are told
        // without a full Refresh.
        if (_selection) SelectionChanged.Raise();
    });
}

void FeedPanel::Initialize(const std::shared_ptr<Gear>& gear, FeedSelection::DeckRule rule,
                           const Ref<GearPreview>& preview, std::function<void()> onDone) {
    // A missing gear marks the first call. Setting up again would add a second listener to the
    // wallet.
    if (!_gear) Setup();
    _gear = gear;
    _rule = rule;
    _preview = preview;
    _onDone = std::move(onDone);
    Restart();
}

void FeedPanel::Restart() {
    // The rules depend on the inventory and the deck at this moment, so a new selection is built
    // instead of emptying the old one.
    _selection.emplace(GetGearService(), _gear, _rule);
    _scrollGrid->SetSize(static_cast<int>(_selection->Candidates().size()));
    _scrollRect->SetVerticalNormalizedPosition(1);
    _scrollGrid->Rebuild();
    Refresh();
}

void FeedPanel::Clear() {
    _selection.reset();
    // Before the first Initialize the grid isn't set up, so there is nothing to empty.
    if (_gear) _scrollGrid->SetSize(0);
}

const std::vector<std::shared_ptr<Gear>>& FeedPanel::SelectedGears() const {
    // The result is a reference, so the empty list has to outlive the call.
    static const std::vector<std::shared_ptr<Gear>> none;
    return _selection ? _selection->Selected() : none;
}

std::vector<Ref<GearView>> FeedPanel::GetViews() const { return _scrollGrid->Views<GearView>(); }

void FeedPanel::ShowCard(GearView& card, int candidate) const {
    // The grid may ask for a card after Clear or with an index from a longer list; such a card is
    // left as it is.
    if (!_selection || candidate >= std::ssize(_selection->Candidates())) return;
    const auto& gear = _selection->Candidates()[static_cast<std::size_t>(candidate)];
    const GearStatus status = _selection->StatusOf(candidate);
    card.Initialize(gear);
    card.HideNotif();
    card.SetUnSelectable(status == GearStatus::Locked);
    card.SetLockReason(gear->IsEquipped ? Localization::GetTranslation("l_gear_used") : "");
    // Its glow recommends it.
    card.SetSameFaction(gear->Faction() == _gear->Faction() && _selection->IsSpare(candidate));
    card.SetSelected(status == GearStatus::Selected);
}

void FeedPanel::OnGearSelected(const Ref<GearView>& card) {
    // The index is looked up by the card's cell and is negative if the grid doesn't show it.
    const auto cell = RectTransform::Of(*card->Owner());
    const int candidate = _scrollGrid->IndexOf(cell);
    if (!_selection || candidate < 0) return;
    const GearStatus status = _selection->StatusOf(candidate);
    if (status == GearStatus::Locked) {
        // Undoes what an earlier punch may have left of the scale, so that quick taps don't add
        // up.
        card->ResetRootTransform();
        Tween::Scale(card->Root(), -0.15f, 0.5f).AsPunch(1);
        LockedGearTapped.Raise(card);
        return;
    }
    // Kept to notice below whether this very tap brings the lock. Without the comparison the popup
    // would come again on later taps under the same lock.
    const LockReason lock = _selection->Lock();
    if (status == GearStatus::Selected)
        _selection->Unselect(candidate);
    else
        _selection->Select(candidate);
    // A change can lock or free other cards and move their glow, so all visible ones are redrawn,
    // not just the tapped one.
    _scrollGrid->Refresh();  // another gear may be the last of its kind now
    if (_selection->Lock() != lock && _selection->Lock() == LockReason::NotEnoughGearInDeck &&
        !_selection->HasFreeCandidate())
        CannotSacrificePopup::Show();
    Refresh();
    ScrollRectExtensions::TryScrollToTarget(_scrollRect, _autoScrollRect, cell, nullptr, _autoScrollOffset);
}

bool FeedPanel::AutoSelect() {
    if (!_selection || _selection->AutoSelect() == 0) return false;
    _scrollGrid->Refresh();
    Refresh();
    return true;
}

void FeedPanel::Refresh() {
    const bool isEmpty = SelectedGears().empty();
    _currentlySelectedAmount->SetText(
        Format("{0}\n<size={1}%>{2} {3}</size>", Localization::GetTranslation("l_select_gear"), 62,
               SelectedGears().size(), Localization::GetTranslation("l_selected_gear")));
    // Needs a selection: the callers have either just made one or checked for it.
    _preview->PreviewLevelup(_selection->TotalExp());
    // The qualified name picks PurchaseButton's own version, which takes a price. Setup used the
    // button's other one, which takes the panel.
    _purchaseButton->PurchaseButton::Initialize(_selection->Price(),
                                                [this](bool paid) { OnLevelupPurchased(paid); });
    // An empty selection may have a price that can be paid, so the purchase is blocked explicitly.
    _purchaseButton->ForceBlockPurchase(isEmpty);
    _purchaseButton->SetStateNogear(isEmpty);
    SelectionChanged.Raise();
}

// Called during the payment, so the gears are fed at once. The popups only show it.
void FeedPanel::OnLevelupPurchased(bool paid) {
    if (!paid) return;
    auto& upgrades = GetGearService()->UpgradeSystem();
    // Made before feeding, because it holds a copy of the gear's old data for the popups to
    // compare with. The experience and the gears have to be read before Restart replaces the
    // selection.
    const UpgradeReport report{_gear, _gear->Data->Copy(), _selection->TotalExp(), SelectedGears()};
    upgrades.FeedGear(_gear, report.Eaten);
    PresentUpgrade<GearLevelupAnimationPopup, GearLevelupPopup>(report, _onDone);
    _preview->Initialize(_gear);
    Restart();
}

void FeedPanel::ScrollToGear(const Ref<GearView>& card, std::function<void()> onComplete, float seconds) {
    // Every path ends here, also without a card or without a need to scroll, so a caller that
    // waits for the callback isn't left hanging.
    const auto arrive = [onComplete = std::move(onComplete)] {
        if (onComplete) onComplete();
    };
    const int index = card ? _scrollGrid->IndexOf(RectTransform::Of(*card->Owner())) : -1;
    if (index < 0) return arrive();
    Tween::CompleteAll(_scrollRect);  // also calls back those who wait for an earlier scroll
    // Positions count downwards as negative, and half of the viewport is taken off to bring the
    // card to its middle. A card at -900 in a viewport 600 high gives 900 - 300 = 600 above the
    // visible part.
    const float above = -_scrollGrid->GetPosition(index).Y - _scrollRect->Viewport()->Height() / 2;
    const float target = ScrollRectExtensions::PositionBelowTop(*_scrollRect, above);
    // Within 5 % of the scroll range the card counts as reached, and no tween is started.
    if (std::abs(_scrollRect->VerticalNormalizedPosition() - target) <= 0.05f) return arrive();
    Tween::To(_scrollRect, &ScrollRect::VerticalNormalizedPosition,
              &ScrollRect::SetVerticalNormalizedPosition, target, seconds)
        .SetEase(Ease::OutCubic)
        .OnComplete(arrive);
}

}  // namespace ombrik
