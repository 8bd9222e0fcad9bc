#pragma once

#include <optional>

#include "collection/upgrade/FeedSelection.h"
#include "collection/upgrade/ILevelupScreen.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearPreview;
class LevelupPurchaseButton;
class RectTransform;
class ScrollGrid;
class ScrollRect;
class Text;

// The list of gears that can be fed to one, and the price of the meal. It shows the choice; FeedSelection has the rules.
class FeedPanel : public Component, public ILevelupScreen {
    DESCRIBED_CLASS(FeedPanel, Component)

public:
    // `onDone` runs when the player has seen the result of feeding.
    void Initialize(const std::shared_ptr<Gear>& gear, FeedSelection::DeckRule rule,
                    const Ref<GearPreview>& preview, std::function<void()> onDone);
    void Restart();  // clears the selection
    void Clear();
    bool AutoSelect();  // false if there was nothing to select
    const FeedSelection& Selection() const { return *_selection; }
    Event<> SelectionChanged;  // or the coins that it costs
    Event<Ref<GearView>> LockedGearTapped;

    const std::vector<std::shared_ptr<Gear>>& SelectedGears() const override;
    const std::shared_ptr<Gear>& LevelingUpGear() const override { return _gear; }
    std::shared_ptr<Gear> LastOfItsKind() const override {
        return _selection ? _selection->LastOfItsKind() : nullptr;
    }
    std::vector<Ref<GearView>> GetViews() const override;
    bool IsPreviewMaxLevel() const override { return _selection && _selection->IsPreviewMaxLevel(); }
    void ScrollToGear(const Ref<GearView>& card, std::function<void()> onComplete, float seconds) override;

private:
    void Setup();
    void ShowCard(GearView& card, int candidate) const;
    void OnGearSelected(const Ref<GearView>& card);
    void Refresh();
    void OnLevelupPurchased(bool paid);

    Ref<Text> _currentlySelectedAmount;
    Ref<LevelupPurchaseButton> _purchaseButton;
    Ref<ScrollRect> _scrollRect;
    Ref<ScrollGrid> _scrollGrid;
    Ref<GearView> _gearViewPrefab;
    Ref<RectTransform> _autoScrollRect;  // what counts as visible
    float _autoScrollOffset = 55;

    std::shared_ptr<Gear> _gear;
    Ref<GearPreview> _preview;
    FeedSelection::DeckRule _rule{};
    std::function<void()> _onDone;
    std::optional<FeedSelection> _selection;
};

}  // namespace ombrik
