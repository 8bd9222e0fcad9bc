/*
 * Declares the popup that shows a pass, its variants for the season and the tower, and the
 * season's info popup. The base holds two groups of fields: the parts it is set up with, and the
 * views and the pass that Initialize adds. Variants extend it by overriding Initialize and the
 * popup's own hooks, and call the base first.
 */
#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "platform/motion/Tween.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class BattlePassTierVisualView;
class BattlePassTrackView;
class Image;
class MainBattlePassProgressIndicator;
class PurchaseButton;
class ScrollRect;
class Text;

// Tells which prefab draws a type of track. The first entry with a matching type is used.
struct TrackViewDefinition {
    DESCRIBED_RECORD(TrackViewDefinition)
    int Type = 0;  // a TrackData::TrackType
    Ref<BattlePassTrackView> Prefab;
};

// Shows a pass: a column for each track, and one with the numbers of the tiers, which is filled from the
// bottom.
class BattlePassPopup : public Popup {
    DESCRIBED_CLASS(BattlePassPopup, Popup)

public:
    // Meant for one call per popup: a second would add another set of views to the first.
    virtual void Initialize(const Ref<ABattlePass>& pass);
    // Does nothing until a pass has been set.
    void Refresh();
    void JumpToIndex(int fromLevel, int toLevel);  // call it after the layout
    void ClaimAllAvailableRewards();
    void OnPurchasePremiumPass(bool success);

    void Update() override;
    void LateUpdate() override;

protected:
    void OnClose() override;
    const Ref<ABattlePass>& Pass() const { return _battlePass; }

private:
    void OnPhaseChanged();
    void ShowTimer() const;
    void ShowPurchaseButton();
    void RefreshFill() const;
    Routine Jump(int fromLevel, int toLevel);
    float NormalizedPositionOf(int tier) const;

    Ref<SceneObject> _tracksContainer, _conditionTrackContainer;
    Ref<Text> _timer;
    Ref<ScrollRect> _scrollRect;
    // Added to half the window's height when a tier is centred, so a positive value leaves the
    // tier lower in the window.
    float _scrollOffset = 0;
    Ref<BattlePassTierVisualView> _conditionTrackTierViewPrefab;
    int _siblingIndex = 1;  // the place of the numbers among the tracks
    Ref<PurchaseButton> _premiumPurchaseButton;
    std::vector<TrackViewDefinition> _trackViews;
    Ref<Image> _fill;
    Easing _animationEase = Ease::InOutSine;

    Ref<ABattlePass> _battlePass;
    // The index is the tier.
    std::vector<Ref<BattlePassTierVisualView>> _conditionTrackTierViews;
    // In the order of the tracks, without those that have no entry in _trackViews.
    std::vector<Ref<BattlePassTrackView>> _trackViewsInstances;
    // Kept so that a new jump can stop the one before.
    Tween _scrollRectTween;
};

class MainBattlePassHubPopup : public BattlePassPopup {
    DESCRIBED_CLASS(MainBattlePassHubPopup, BattlePassPopup)

public:
    // Shared by all hubs of the season, so a listener needs no popup at hand.
    static Event<>& Opened();
    void Initialize(const Ref<ABattlePass>& pass) override;
    void OnCreated() override;

protected:
    void OnOpen() override;

private:
    Ref<MainBattlePassProgressIndicator> _progressIndicator;
    Ref<Button> _infoButton;
};

// Adds nothing to the base; a type of its own lets the tower's pass open a popup of its own.
class TowerBattlePassHubPopup : public BattlePassPopup {
    DESCRIBED_CLASS(TowerBattlePassHubPopup, BattlePassPopup)
};

// Explains the season.
class MainBattlePassInfoPopup : public Popup {
    DESCRIBED_CLASS(MainBattlePassInfoPopup, Popup)

public:
    static PopupBuilder<MainBattlePassInfoPopup> Open(bool allowBackgroundClosing);
};

}  // namespace ombrik
