/*
 * Shows features that are linked to a banner as gauges on the page, and gives the extra summon a
 * popup of its own. Validate answers whether a view suits a feature, and Initialize hands the
 * feature over as a shared pointer. BannerFeatureGauge holds that feature and the common widgets,
 * while PitySummonButton and SummonTokenGauge supply the check, the error text and the reaction to
 * a tap. SummonPopup stands outside that interface and works with an AdditionalSummon directly.
 */
#pragma once

#include <memory>

#include "collection/summon/BannerLinkedFeature.h"
#include "framework/popups/Popup.h"

namespace ombrik {

class Button;
class CanvasGroup;
class Image;
class SummonScreen;
class Text;
class UIProgressBar;

// Shows a feature that is linked to a banner, such as a reward for many summons.
class IBannerFeatureView {
public:
    virtual ~IBannerFeatureView() = default;
    // Const for both the view and the feature, so a view can be asked about a feature without
    // taking it on.
    virtual bool Validate(const BannerLinkedFeature& feature) const = 0;
    virtual void Initialize(const std::shared_ptr<BannerLinkedFeature>& feature) = 0;
};

// Shows how many of the required summons the player has made.
class BannerFeatureGauge : public Component, public IBannerFeatureView {
    DESCRIBED_CLASS(BannerFeatureGauge, Component)

public:
    void Initialize(const std::shared_ptr<BannerLinkedFeature>& feature) override;

    void OnCreated() override;
    void Update() override;

protected:
    // Pure virtual like OnTapped, so a bare gauge can't be created. The subclasses return string
    // literals, which nobody has to free.
    virtual const char* NotInitialized() const = 0;
    virtual void OnTapped() = 0;
    void Refresh();

    // Empty until a feature is set. It is held by its base type, so a subclass that needs more
    // than BannerLinkedFeature offers has to cast it.
    std::shared_ptr<BannerLinkedFeature> _feature;

private:
    Ref<Image> _gaugeFillBar;
    Ref<Text> _gaugeText, _nameText;
    Ref<SceneObject> _availableRoot;
    Ref<Button> _button;
};

class PitySummonButton : public BannerFeatureGauge {
    DESCRIBED_CLASS(PitySummonButton, BannerFeatureGauge)

public:
    bool Validate(const BannerLinkedFeature& feature) const override;

protected:
    const char* NotInitialized() const override { return "AdditionalSummon is not initialized."; }
    void OnTapped() override;
};

class SummonTokenGauge : public BannerFeatureGauge {
    DESCRIBED_CLASS(SummonTokenGauge, BannerFeatureGauge)

public:
    bool Validate(const BannerLinkedFeature& feature) const override;
    // Replaces the gauge's own Initialize, also for calls through IBannerFeatureView. The base
    // version runs only where this one calls it.
    void Initialize(const std::shared_ptr<BannerLinkedFeature>& feature) override;

protected:
    const char* NotInitialized() const override { return "SummonTokenFeature is not initialized."; }
    void OnTapped() override;

private:
    Ref<SceneObject> _infoPanel;  // explains the feature for a moment
    Ref<Text> _infoText;
};

// Here the player makes the extra summon that many others have earned.
class SummonPopup : public Popup {
    DESCRIBED_CLASS(SummonPopup, Popup)

public:
    void Initialize(const std::shared_ptr<AdditionalSummon>& feature);

    void TrySummon();
    void ShowInfos();

private:
    void Refresh();
    void Play(const SummonResult& result);
    void Return();

    Ref<SceneObject> _screenParent;
    Ref<Text> _titleText, _conditionText, _progressText;
    Ref<UIProgressBar> _progressBar;
    Ref<Image> _ticket, _summonButton;
    Ref<Sprite> _summonButtonSprite, _summonButtonDisabledSprite;
    Ref<CanvasGroup> _rootCanvasGroup;
    Ref<SceneObject> _notEnoughText;
    // Shared, so the feature stays alive for as long as the popup holds it.
    std::shared_ptr<AdditionalSummon> _additionalSummon;
    Ref<SummonScreen> _summonScreen;  // for its portal
};

}  // namespace ombrik
