#pragma once

#include <functional>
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

// The page of one banner: its prices, what many summons lead to, and the portal through which gears come.
class SummonScreen : public Screen {
    DESCRIBED_CLASS(SummonScreen, Screen)

public:
    void Initialize(const Ref<BannerSO>& banner);
    // The portal opens and shows what was summoned, here or elsewhere.
    void PlayVisuals(const SummonResult& result);

    // What the next summon gives, for tutorials.
    void SetOverrideRewards(std::vector<RewardData> rewards) { _overrideRewards = std::move(rewards); }
    bool HasOverrideRewards() const { return _overrideRewards.has_value(); }
    void ClearOverrideRewards() { _overrideRewards.reset(); }
    bool CanTryToShowRV() const { return _banner && BannerUtility::CanTryToShowRV(*_banner); }

    Event<const std::vector<RewardData>&> OnSummoned;
    Event<> OnAnimFinished;  // the player has seen it, and summons no more

    void OnCreated() override;
    void Update() override;

protected:
    void OnClose() override;

private:
    void BindButtons();
    void BindButton(PurchaseButton& button, SummonType type);
    void BindFeatures();
    void ShowWinnable();
    void RefreshTimes();
    const char* Placement() const;  // what analytics hear of a summon without a price; null for others
    // A video may outlast the page, and what it pays for is owned all the same.
    static void Summon(const Ref<SummonScreen>& page, const Ref<BannerSO>& banner, int amount,
                       const char* placement);
    void SetControlsActive(bool isActive);
    void ShowReveal(const SummonResult& result);
    void ShowDropRates();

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
    ScopedConnection _x1Change, _x10Change;      // of what can be paid
};

}  // namespace ombrik
