#pragma once

#include "common/config/IABTest.h"
#include "framework/popups/Popup.h"

namespace ombrik {

class BannerSO;
class GearView;
class ItemView;
class RaritySO;
class ScrollRect;
class Text;
struct SummonCategory;

class ABTestingGearDropRateDisplay : public IABTest {
    DESCRIBED_CLASS(ABTestingGearDropRateDisplay, IABTest)

public:
    bool IsEnabled() const override { return Enable; }

    bool Enable = false;
};

class SummonCategoryHeader : public Component {
    DESCRIBED_CLASS(SummonCategoryHeader, Component)

public:
    void Initialize(const std::string& title, float dropRate);
    void Initialize(const RaritySO& rarity, float dropRate, float perGear);
    void SetGearDropChance(float perGear);  // shown only in a variant of the game

private:
    Ref<Text> _titleText, _gearDropChanceText;
};

// The odds of a banner: all that it can give, with the chance of each.
class DropRatesPopup : public Popup {
    DESCRIBED_CLASS(DropRatesPopup, Popup)

public:
    static void Show(const Ref<BannerSO>& banner);
    // Uses the decimal separator of the device.
    static std::string Percent(float rate, std::string_view format = "{0:0.00}%");
    void Initialize(const BannerSO& banner);

private:
    void Add(const SummonCategory& category);

    Ref<ScrollRect> _scrollRect;
    Ref<GearView> _itemViewPrefab;
    Ref<ItemView> _gxpViewPrefab;
    Ref<SummonCategoryHeader> _categoryHeaderPrefab;
    Ref<SceneObject> _gridDropViewPrefab, _dropViewRoot;
};

}  // namespace ombrik
