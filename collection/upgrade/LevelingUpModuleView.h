/*
 * Declares the module that sells levels for one gear. Initialize sets the limits, and the slider
 * then moves _levelGain within them.
 */
#pragma once

#include "collection/upgrade/UpgradeModule.h"

namespace ombrik {

class Button;
class GearPreview;
class PurchaseButton;
class Slider;
class Text;

// Raises a gear by levels that cost gear experience and coins; a slider chooses how many.
class LevelingUpModuleView : public UpgradeModule {
    DESCRIBED_CLASS(LevelingUpModuleView, UpgradeModule)

public:
    void Initialize(const std::shared_ptr<Gear>& gear) override;
    void Activate() override;

    void OnCreated() override;

private:
    // Looks at experience only, not at coins.
    int AffordableLevels() const;
    void OnSliderValueChanged(float value);
    // Must run after each change of _levelGain, or the button would keep the price of the former
    // choice.
    void ShowChoice();
    void OnPurchase(bool paid) const;
    void GoToSummonMenu();

    Ref<GearPreview> _preview;
    Ref<Button> _summonMore, _minusBtn, _plusBtn;
    std::vector<Ref<SceneObject>> _activateOnMaxLevel, _deactivateOnMaxLevel;
    std::vector<Ref<SceneObject>> _activateOnCanLevelup, _activateOnCantLevelup;
    Ref<PurchaseButton> _purchaseLevelup;
    Ref<Slider> _slider;
    Ref<Text> _levelupAmount;
    int _levelGain = 0, _offered = 0, _maxLevel = 0;
    // Reported to analytics with the purchase; it doesn't affect the price.
    bool _sliderUsed = false;
};

}  // namespace ombrik
