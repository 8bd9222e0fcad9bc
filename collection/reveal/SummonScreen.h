#pragma once

#include <optional>
#include <vector>

#include "collection/summon/BannerSO.h"
#include "framework/screens/Screen.h"

namespace ombrik {

class Animator;
class BannerFeatureGauge;
class AudioSource;
class Button;
class CanvasGroup;
class Image;
class ParticleSystem;
class PurchaseButton;
class Text;
class UnitFigure;

// The page of one banner: its prices, what the player gets for many summons, and the portal through which gears come.
class SummonScreen : public Screen {
    DESCRIBED_CLASS(SummonScreen, Screen)

public:
    void Initialize(const Ref<BannerSO>& banner);
    // Opens the portal and shows the result of a summon, which may have been made elsewhere.
    void PlayVisuals(const SummonResult& result);

    // Fixes the result of the next summon, for tutorials.
    void SetOverrideRewards(std::vector<RewardData> rewards) { _overrideRewards = std::move(rewards); }
    bool HasOverrideRewards() const { return _overrideRewards.has_value(); }
    bool CanTryToShowRV() const { return _banner && BannerUtility::CanTryToShowRV(*_banner); }

    Event<const std::vector<RewardData>&> OnSummoned;
    Event<> OnAnimFinished;  // the player has seen the result and doesn't summon again

    void OnCreated() override;
    void Update() override;

protected:
    void OnClose() override;

private:
    void BindButtons();
    void BindButton(PurchaseButton& button, SummonType type);
    void BindFeatures();
    void ShowWinnable();
    void ColorPortal(Color color, float seconds);
    void RefreshTimes();
    const char* Placement() const;  // the name for analytics of a summon without a price; null for others
    // Static, since a video may outlast the page: the summon that it pays for is made all the same.
    static void Summon(const Ref<SummonScreen>& page, const Ref<BannerSO>& banner, int amount,
                       const char* placement, bool isForGems);
    void SetControlsActive(bool isActive);
    void ShowReveal(const SummonResult& result);

    Ref<Text> _bannerNameText, _bannerDescriptionText;
    Ref<Text> _freeSummonTimer;  // may be null
    Ref<CanvasGroup> _uiElementGroup;
    Ref<PurchaseButton> _summonX1Button, _summonX10Button, _rvSummonButton;
    Ref<Button> _infosButton;
    Ref<SceneObject> _x1SummonWarning, _x10SummonWarning;
    std::vector<Ref<BannerFeatureGauge>> _linkedFeatureViews;
    std::vector<Ref<UnitFigure>> _winnable;  // the best units that the banner may give
    std::vector<Ref<Image>> _bannerColored;
    Ref<Animator> _portal;
    std::vector<Ref<ParticleSystem>> _particleImages;
    Ref<AudioSource> _portalChargeSource, _portalOpenSource;
    Ref<SceneObject> _portalSpawnPoint;

    Ref<BannerSO> _banner;
    std::optional<std::vector<RewardData>> _overrideRewards;
    std::vector<ScopedConnection> _connections;  // to the banner
    // Tells when the next free summon is due. Held, since the button shows another price until then.
    std::shared_ptr<PurchasableChecker> _timedPrice;
    ScopedConnection _x1Change, _x10Change;  // whether the summons can be paid
    bool _lastWasForGems = true;  // after a token or a free summon, gems aren't taken without a question
};

}  // namespace ombrik
