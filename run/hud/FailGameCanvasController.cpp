/*
 * Runs the popup of a lost run on top of the common end popup: it picks at most one kind of revive
 * offer and handles both ways out. OnCreated connects the handlers that last as long as the popup,
 * and OnOpen chooses the offer from the mode, the remote configuration and the feature locks.
 * Accepted offers end in OnRevive, while collecting ends in Leave after an advertisement. Each way
 * out first clears the other's callback, so the run is either revived or ended, not both.
 */
#include "run/hud/FailGameCanvasController.h"

#include <optional>
#include <utility>

#include "commerce/CurrencyTransactionButton.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "commerce/prices/GemTransactionHelper.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "common/localization/Localization.h"
#include "common/localization/LocalizationParameter.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/localization/Translator.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/views/UIService.h"
#include "items/config/RunSettings.h"
#include "items/prices/TransactionSO.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/hud/ABTesting_DiamondSinksAlternativeReviveController.h"
#include "run/hud/BossReviveDiamondController.h"
#include "run/hud/ReviveMechanicService.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(FailGameCanvasController, _waveText, _revivePremiumGemHelper, _revivePremiumPrice,
         _reviveDiamondButton, _abTestingDiamondSinksAlternativeReviveController, _reviveBossDiamondButton,
         _reviveRVObject, _failHintText, (_failHintTextLocalizationParameter, Optional),
         (_gotoMenuRoot, Optional), (_gems, Optional), _continue)

namespace {

// How players pay for going on after a defeat; without a value, in the campaign's own way.
std::optional<ReviveOption> ReviveOptionOf(const IMode& mode) {
    // The mode's own module has the first word. An empty result and NO_REVIVE differ: the first
    // sends ShowReviveOffer to the campaign's rules, the second offers nothing.
    if (const auto revive = mode.TryGetModuleOfType<IReviveModeModule>()) return revive->GetReviveOption();
    if (!mode.ShouldUseAlternativeRevive()) return std::nullopt;
    const auto boss = BaseGameContext::Get<ReviveMechanicService>()->ReviveIsAvailableInBossMode();
    if (!boss) return ReviveOption::NO_REVIVE;
    const bool isFirstFree =
        boss->FirstReviveIsRVThenGems && GameProgressManager::Instance()->FailCount() == 1;
    // With FirstReviveIsRVThenGems set, a FailCount() of 1 gives the rewarded advertisement, and a
    // count of 2 gives the option from the boss settings.
    return isFirstFree ? ReviveOption::REVIVE_RV : boss->ReviveOption;
}

}  // namespace

void FailGameCanvasController::OnCreated() {
    EndGameCanvasController::OnCreated();
    // Connected here and not in OnOpen, which would add one more handler with each opening.
    _revivePremiumGemHelper->PurchaseSuccessful.Add(this, &FailGameCanvasController::OnRevive);
    _reviveRVObject->OnRewardedADCompleted->Add(this, [this](bool isEarned) {
        // An advertisement that earned nothing leaves the offer as it is.
        if (isEarned) OnRevive();
    });
}

void FailGameCanvasController::OnOpen() {
    EndGameCanvasController::OnOpen();
    const auto progress = GameProgressManager::Instance();
    // FightIndex() counts from zero. With 10 waves before the run, index 2 and 5 fights, the text
    // gets 13 and 15.
    const int before = WavesBeforeRun();
    _waveText->SetText(Format(Localization::GetTranslation(WaveLocalizationKey()),
                              before + progress->FightIndex() + 1, before + progress->FightCount()));
    const auto mode = CurrentMode();
    // Has to come before the lines below, which read from the buttons' active state what has been
    // offered.
    ShowReviveOffer(*mode);
    const bool isForGems = _revivePremiumGemHelper->Owner()->IsActive() ||
                           _reviveDiamondButton->Owner()->IsActive() ||
                           _reviveBossDiamondButton->Owner()->IsActive();
    if (_gems) _gems->SetActive(isForGems);
    // Beside a revive "Continue" would mean the run.
    const auto leave = _continue->GetComponentInChildren<Translator>();
    leave->Key = isForGems || _reviveRVObject->Owner()->IsActive() ? "l_end_run" : "l_continue";
    leave->Translate();
    ShowHint(*mode);
    if (_gotoMenuRoot) _gotoMenuRoot->SetActive(GetData<GameParams>()->Chapter() > 1);
}

void FailGameCanvasController::ShowHint(const IMode& mode) {
    const auto hint = mode.ShouldShowFailHints(_failHintTextLocalizationParameter);
    // Only a missing hint hides the text.
    _failHintText->Owner()->SetActive(hint.has_value());
    if (!hint) return;
    std::string text = *hint;
    // Turns a backslash followed by an n, two characters in the text, into a real line break. The
    // search goes on from the replaced place; a line break can't match again, so the loop comes to
    // an end.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    _failHintText->SetText(text);
}

// Reviving

void FailGameCanvasController::HideReviveOffer() {
    _revivePremiumGemHelper->Owner()->SetActive(false);
    _reviveDiamondButton->Owner()->SetActive(false);
    _reviveBossDiamondButton->Owner()->SetActive(false);
    _reviveRVObject->Owner()->SetActive(false);
    if (_gems) _gems->SetActive(false);
}

void FailGameCanvasController::ShowReviveOffer(const IMode& mode) {
    // Cleared at each opening, since OnRevive passes the flag on and an earlier premium offer must
    // not mark this revive as premium.
    _isPremiumRevive = false;
    HideReviveOffer();
    const auto option = ReviveOptionOf(mode);
    if (!option) return RefreshNormalModeRevive();
    switch (*option) {
        case ReviveOption::NO_REVIVE:
            return;
        case ReviveOption::REVIVE_RV:
            return _reviveRVObject->Owner()->SetActive(true);
        case ReviveOption::REVIVE_GEMS:
            // Gems have two buttons: a mode with a revive module sets its own price on the diamond
            // button, while other modes use the boss button, which gets no price from here.
            if (const auto revive = mode.TryGetModuleOfType<IReviveModeModule>())
                return ShowDiamondRevive(revive->GetPrice());
            // The button keeps this callback and may outlive the popup, so it holds a Ref and
            // tests it before the call.
            return _reviveBossDiamondButton->Initialize([self = Ref(this)] {
                if (self) self->OnRevive();
            });
    }
    // Each case above returns, so this is reached only with a value outside the three options.
    throw OutOfRangeError("There is no such revive option.");
}

void FailGameCanvasController::RefreshNormalModeRevive() {
    const auto improvements = GetRemoteConfiguration<ReviveImprovementsConfig>();
    // The configuration can lift the lock on the shop display, but not the check of
    // ReviveIsAvailable() that follows.
    if (!improvements->IgnoreIAPShopDisplayGate && !GetFeatureUnlockerService()->IsUnlocked("IAPShopDisplay"))
        return;
    if (!BaseGameContext::Get<ReviveMechanicService>()->ReviveIsAvailable()) return;
    const auto sinks = GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>();
    // The alternative offer takes the place of the premium one and leaves _isPremiumRevive false,
    // so OnRevive reports it as not premium.
    if (sinks->Enable)
        _abTestingDiamondSinksAlternativeReviveController->Initialize([self = Ref(this)] {
            if (self) self->OnRevive();
        });
    else
        ShowPremiumRevive();
}

void FailGameCanvasController::ShowPremiumRevive() {
    _isPremiumRevive = true;
    _revivePremiumGemHelper->Owner()->SetActive(true);
    _revivePremiumPrice->SetText(std::to_string(_revivePremiumGemHelper->GemCost()));
    // The helper's own popup is allowed exactly when OnRevivePurchaseNotPurchasable would show
    // none, so a player short of gems doesn't get two.
    _revivePremiumGemHelper->SetAllowDefaultGemsPopup(
        !GetRemoteConfiguration<ReviveImprovementsConfig>()->ShowShopWhenNotEnoughGems);
    _revivePremiumGemHelper->SetOnPurchaseFailed([this] { OnRevivePurchaseNotPurchasable(); });
}

// Without a price nothing is shown: the player has died more often than there are prices.
void FailGameCanvasController::ShowDiamondRevive(std::optional<int> price) {
    if (!price) return;
    _reviveDiamondButton->Owner()->SetActive(true);
    _reviveDiamondButton->Initialize(*price, [self = Ref(this)] {
        if (self) self->OnRevive();
    });
}

void FailGameCanvasController::OnRevivePurchaseNotPurchasable() {
    const auto improvements = GetRemoteConfiguration<ReviveImprovementsConfig>();
    if (!improvements->ShowShopWhenNotEnoughGems) return;
    const Vec3 position = _revivePremiumGemHelper->Owner()->Position();
    auto data = std::make_shared<GetMoreGemsViewData>();
    // Amount is the price of the revive, whereas the two packs are looked up by the configured
    // minimums, whatever the price.
    data->Amount = _revivePremiumGemHelper->GemCost();
    data->FlyingCurrencyPosition = {position.X, position.Y};
    data->ReviveSmallPack = GetMoreGemsPopUp::GetClosestUpperGemPackProduct(improvements->SmallPackMinGems);
    data->ReviveLargePack = GetMoreGemsPopUp::GetClosestUpperGemPackProduct(improvements->LargePackMinGems);
    data->TransactionLocation = TransactionLocation::Revive;
    // Not awaited. This popup stays open and _onRevive is kept, so the revive is still on offer
    // afterwards.
    GetUIService()->ShowPopUp<GetMoreGemsPopUp>(data).Forget();
}

void FailGameCanvasController::OnRevive() {
    // Empty after the first revive and also once the player has chosen to leave; later payments or
    // advertisements then end here.
    const auto onRevive = std::exchange(_onRevive, nullptr);
    if (!onRevive) return;
    // Cleared before the run goes on, so that a later Leave returns at once and can't end the
    // revived run.
    SetOnContinue(nullptr);
    onRevive(_isPremiumRevive);
    GetNotificationService()->Notify(NotificationGameplay::Revive);
    Close();
}

// Leaving

void FailGameCanvasController::OnCollectPressed() {
    // The revive is given up before the advertisement starts, and the popup takes no more input
    // while that is showing.
    _onRevive = nullptr;
    SetInteractable(false);
    LeaveAfterInterstitial().Forget();
}

Task<> FailGameCanvasController::LeaveAfterInterstitial() {
    // The coroutine can resume after the popup is gone, so leaving goes through this Ref instead
    // of this.
    const Ref<FailGameCanvasController> self(this);
    const auto leave = [self] {
        if (self) self->Leave();
    };
    try {
        // The callback ignores its argument: the run ends whatever came of the advertisement. If
        // it has run and an exception still follows, the second leave does nothing, since Leave
        // has used up its callback.
        co_await BaseGameContext::Get<FullScreenInterstitialService>()->ShowInterstitialAsync(
            "triggerEndMatch", [leave](bool) { leave(); });
    } catch (...) {
        Log::Exception(std::current_exception(), "the advertisement after a lost run");
        // Without this, a failed advertisement would leave the player in a popup that no longer
        // reacts.
        leave();
    }
}

}  // namespace ombrik
