#pragma once

#include <optional>
#include <vector>

#include "commerce/chains/ChainedOfferButton.h"
#include "commerce/chains/OmbrikFeaturePopUp.h"

namespace ombrik {

class ProgressBar;
class ScrollRect;
class Text;
class UIConfig;
namespace Tesker {
class Countdown;
}

// The chances of a banner, a line for each rarity. Any press takes it away.
class DropRatesTooltip : public Component {
    DESCRIBED_CLASS(DropRatesTooltip, Component)

public:
    void Show(const Ref<SceneObject>& place, const BannerSO& banner);
    void Update() override;

private:
    std::vector<Ref<Text>> _tooltipLines;  // the lowest rarity first
};

// Shows the grand prize at the end of a chain. Once the last step
// is paid the player owns it already; here he only claims it.
class GrandPrizeInfoPopup : public Popup {
    DESCRIBED_CLASS(GrandPrizeInfoPopup, Popup)

public:
    void Initialize(const LiveOpsReward& grandPrize, const Ref<Sprite>& art, bool isClaimable);

private:
    Ref<Image> _icon;
    Ref<Text> _rewardText;
    Ref<Button> _claimButton, _notClaimableButton;
    Ref<SceneObject> _prizeRoot;
    ShownRewards _prize;

protected:
    void OnClose() override { _prize.Release(); }
};

// A chained offer: its steps wind down to the grand prize, and are bought one after the other. The player's
// position is the one in his ChainedOfferSave; the position that the package keeps isn't used.
class ChainedOfferPopup : public OmbrikFeaturePopUp {
    DESCRIBED_CLASS(ChainedOfferPopup, OmbrikFeaturePopUp)

public:
    void Initialize(const std::shared_ptr<Tesker::IFeature>& feature) override;
    bool IsAbout(const LiveFeatureDefinition& feature) const { return _liveFeatureDefinition == feature; }
    Ref<ChainedOfferButton> GetFirstButton() const;  // or null
    ChainedOfferButton::State GetStateForIndex(int index) const;

    void OnDisabled() override;

protected:
    void OnOpen() override;

private:
    void SetUp(const std::string& title);
    void SpawnButtons();
    void RefreshButtonsStates();
    void OnChainedOfferClaimed(LiveFeatureDefinition feature, ChainStep step,
                               std::vector<RewardData> rewards);
    // Before the last step is paid, `rewards` is empty and it only shows what the prize will be.
    void OpenGrandPrize(const std::vector<RewardData>& rewards);
    void ShowCompletion(const std::vector<RewardData>& rewards, const LiveOpsReward& prize);
    float PositionOfCurrentStep() const;
    Routine ScrollAtOnce();
    Routine SellUntilItsEnd();

    Ref<ChainedOfferButton> _offerItemPrefab, _lastItemPrefab;
    Ref<SceneObject> _emptyItemPrefab, _offersLinePrefab;  // the first fills the last row, the second is one
    Ref<Image> _promoImage;
    Ref<SceneObject> _offersContainer, _infoPopup;
    Ref<Button> _infoButton;
    Ref<Text> _titleTxt;
    Ref<ScrollRect> _scrollRect;
    Ref<DropRatesTooltip> _dropRateTooltip;
    Ref<ProgressBar> _progressBar;
    Ref<AudioSource> _completeSource;
    Ref<Tesker::Countdown> _timerText;

    std::shared_ptr<Tesker::NPO> _npo;
    std::vector<Ref<ChainedOfferButton>> _spawnedButtons;
    std::shared_ptr<ChainedOfferSave> _save;
    Ref<UIConfig> _uiConfig;
    std::shared_ptr<ChainedOfferTracking> _tracking;
    std::optional<LiveFeatureDefinition> _liveFeatureDefinition;
};

}  // namespace ombrik
