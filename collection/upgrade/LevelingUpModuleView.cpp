/*
 * Lets the player buy several levels for a gear at once. Initialize works out how many levels can
 * be offered and sets up the slider; moving the slider or tapping plus or minus changes
 * _levelGain, and ShowChoice then redraws the preview and gives the button a new price. Once the
 * button reports a payment, OnPurchase raises the gear and presents the result. If no level is on
 * offer, the button gets no price.
 */
#include <algorithm>

#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/MissingCurrency.h"
#include "collection/upgrade/UpgradeModule.h"
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Slider.h"
#include "run/analytics/GameplayAnalyticsService.h"

namespace ombrik {

// Raises a gear by levels that cost gear experience and coins; a slider chooses how many.
class LevelingUpModuleView : public UpgradeModule {
    DESCRIBED_CLASS(LevelingUpModuleView, UpgradeModule)

public:
    void Initialize(const std::shared_ptr<Gear>& gear) override {
        UpgradeModule::Initialize(gear);
        // Set after the base call and before AffordableLevels, which reads both _upgradingGear and
        // _maxLevel.
        _maxLevel = GetGearService()->UpgradeSystem().GetMaxLevel(*gear);
        const bool isMaxLevel = gear->Level() >= _maxLevel;
        int levels = AffordableLevels();
        // With restrictions ignored, one level is offered even without the experience, but not
        // beyond the maximum level.
        if (GetGearService()->IgnoreDeckUpgradeRestrictions && !isMaxLevel) levels = std::max(levels, 1);
        // With experience for 7 levels and a limit of 5, the slider offers 5.
        _offered =
            std::min(levels, GetRemoteConfiguration<GearGxpUpgradeSystem>()->MaxSimultaneousLevelUpgrades);

        const bool hasChoice = _offered > 1;
        _minusBtn->Owner()->SetActive(hasChoice);
        _plusBtn->Owner()->SetActive(hasChoice);
        _slider->SetWholeNumbers(true);
        _slider->SetInteractable(hasChoice);
        // Without a choice the range is 0 to 1, so the locked slider stands at its start for no
        // level and at its end for one.
        _slider->SetRange(hasChoice ? 1 : 0, static_cast<float>(std::max(_offered, 1)));
        // The handler isn't called here, so _levelGain is set by hand below.
        _slider->SetValueWithoutNotify(static_cast<float>(std::min(_offered, 1)));
        _levelGain = std::min(_offered, 1);
        _sliderUsed = false;

        // At the maximum level AffordableLevels returns 0, so the groups for a possible and a
        // missing level-up both stay hidden.
        SetShown(_activateOnCanLevelup, _offered > 0);
        SetShown(_activateOnCantLevelup, _offered == 0 && !isMaxLevel);
        SetShown(_activateOnMaxLevel, isMaxLevel);
        SetShown(_deactivateOnMaxLevel, !isMaxLevel);
        ShowChoice();
    }

    void Activate() override {
        UpgradeModule::Activate();
        // Goes back to one level. The call below redraws in any case, also when there is no choice
        // and the slider stays put.
        if (_offered > 1) _slider->SetValue(_slider->MinValue());
        ShowChoice();
    }

    void OnCreated() override {
        _slider->ValueChanged.Add(this, &LevelingUpModuleView::OnSliderValueChanged);
        _summonMore->Clicked.Add(this, &LevelingUpModuleView::GoToSummonMenu);
        // Both buttons move the slider instead of _levelGain, so that every change takes the same
        // way through OnSliderValueChanged.
        _minusBtn->Clicked.Add([this] { _slider->SetValue(_slider->Value() - 1); });
        _plusBtn->Clicked.Add([this] { _slider->SetValue(_slider->Value() + 1); });
    }

private:
    // The levels for which the player has enough experience. The button checks the coins.
    int AffordableLevels() const {
        const double experience = GetWallet()->Get(ItemNames::Gxp)->Amount();
        int levels = 0;
        // The level is checked first, so no cost is asked for beyond the maximum. The cost covers
        // all levels + 1 levels together: if one level needs 100, two need 250 and three need 450,
        // then 300 experience gives 2.
        while (_upgradingGear->Level() + levels < _maxLevel &&
               experience >= GetGearService()->UpgradeSystem().GetExpToLevelUp(*_upgradingGear, levels + 1))
            ++levels;
        return levels;
    }

    void OnSliderValueChanged(float value) {
        _sliderUsed = true;
        _levelGain = static_cast<int>(Round(value));
        ShowChoice();
    }

    void ShowChoice() {
        // The text names the maximum instead of a number once the choice reaches it.
        _levelupAmount->SetText(_upgradingGear->Level() + _levelGain < _maxLevel
                                    ? std::to_string(_levelGain)
                                    : Localization::GetTranslation("l_max_level"));
        _preview->PreviewLevels(_levelGain);
        // There is no transaction for zero levels.
        if (_levelGain == 0) return;
        // The price depends on the number of levels, so the button is set up again for each
        // choice.
        _purchaseLevelup->Initialize(
            GetGearService()->UpgradeSystem().GetLevelupTransaction(*_upgradingGear, _levelGain),
            [this](bool paid) { OnPurchase(paid); });
    }

    void OnPurchase(bool paid) const {
        if (!paid) return SayMissing(*_purchaseLevelup, ItemNames::Gxp);
        // The record is copied before the level-up, or the report would have no earlier state to
        // compare with.
        const UpgradeReport report{_upgradingGear, _upgradingGear->Data->Copy()};
        _purchaseLevelup->ForceBlockPurchase(true);  // so that a second tap can't pay
        GetGearService()->UpgradeSystem().LevelUpGear(*_upgradingGear, _levelGain);
        // Runs after the level-up, so the last argument is the new level. There may be no
        // analytics service.
        if (const auto analytics = GetGameplayAnalyticsService())
            analytics->OnLevelUp(_upgradingGear->Id(), _sliderUsed, _offered, _levelGain,
                                 _upgradingGear->Level());
        PresentUpgrade<GearGxpLevelupAnimationPopup, GearLevelupPopup>(report);
    }

    void GoToSummonMenu() {
        CloseScreen();
        if (const auto menu = GetMainMenuScreen()) menu->SimulateClickOnTab(TabId::Gacha, false);
    }

    Ref<GearPreview> _preview;
    Ref<Button> _summonMore, _minusBtn, _plusBtn;
    std::vector<Ref<SceneObject>> _activateOnMaxLevel, _deactivateOnMaxLevel;
    // Shown if at least one level is on offer, and if none is although the gear is below its
    // maximum.
    std::vector<Ref<SceneObject>> _activateOnCanLevelup, _activateOnCantLevelup;
    Ref<PurchaseButton> _purchaseLevelup;
    Ref<Slider> _slider;
    Ref<Text> _levelupAmount;
    // _levelGain is the number chosen and _offered the highest that can be chosen; both are 0 if
    // no level is on offer.
    int _levelGain = 0, _offered = 0, _maxLevel = 0;
    bool _sliderUsed = false;
};
DESCRIBE(LevelingUpModuleView, _preview, _summonMore, _minusBtn, _plusBtn, _activateOnMaxLevel,
         _deactivateOnMaxLevel, _activateOnCanLevelup, _activateOnCantLevelup, _purchaseLevelup, _slider,
         _levelupAmount)

}  // namespace ombrik
