#pragma once

#include <optional>

#include "run/hud/EndGameCanvasController.h"

namespace ombrik {

class ABTesting_DiamondSinksAlternativeReviveController;
class BossReviveDiamondController;
class CurrencyTransactionButton;
class GemTransactionHelper;
class IMode;
class LocalizationParameter;
class RewardedADButtonController;

// The popup for a lost run: shows how far the player came, and the price of a revive.
class FailGameCanvasController : public EndGameCanvasController {
    DESCRIBED_CLASS(FailGameCanvasController, EndGameCanvasController)

public:
    void SetOnRevive(std::function<void(bool isPremium)> onRevive) { _onRevive = std::move(onRevive); }
    void OnRevive();  // further calls do nothing
    void OnCollectPressed() override;

    void OnCreated() override;

protected:
    void OnOpen() override;
    virtual std::string WaveLocalizationKey() const { return "l_wave"; }
    virtual int WavesBeforeRun() const { return 0; }  // they count in what the player reads
    void HideReviveOffer();

private:
    void ShowReviveOffer(const IMode& mode);
    void RefreshNormalModeRevive();
    void ShowPremiumRevive();
    void ShowDiamondRevive(std::optional<int> price);
    void OnRevivePurchaseNotPurchasable();
    void ShowHint(const IMode& mode);
    Task<> LeaveAfterInterstitial();

    Ref<Text> _waveText;
    Ref<GemTransactionHelper> _revivePremiumGemHelper;
    Ref<Text> _revivePremiumPrice;
    Ref<CurrencyTransactionButton> _reviveDiamondButton;  // for prices that other code sets
    Ref<ABTesting_DiamondSinksAlternativeReviveController> _abTestingDiamondSinksAlternativeReviveController;
    Ref<BossReviveDiamondController> _reviveBossDiamondButton;
    Ref<RewardedADButtonController> _reviveRVObject;
    Ref<SceneObject> _gems;  // the player's gems, shown if he can spend some here
    Ref<Text> _failHintText;
    Ref<ombrik::LocalizationParameter> _failHintTextLocalizationParameter;
    Ref<SceneObject> _gotoMenuRoot;
    Ref<SceneObject> _continue;  // the button that ends the run

    std::function<void(bool isPremium)> _onRevive;
    bool _isPremiumRevive = false;
};

}  // namespace ombrik
