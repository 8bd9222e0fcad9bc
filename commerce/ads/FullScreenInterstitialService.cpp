/*
 * Takes a game trigger through to a full-screen ad and remembers which players no longer see any.
 * PostInitializeAsync comes first, since it fetches the configuration and registers for purchases.
 * ShowInterstitialAsync asks IsAllowed, then either shows a popup whose buttons carry on the work
 * or goes on to ShowInterstitialWithTimeoutAsync, which waits for the ad's answer or a deadline.
 * Purchases arrive in OnPurchaseComplete, which sets the _isAdFree flag that IsAllowed reads. The
 * save holds the passed gate and the popup's history.
 */
#include "commerce/ads/FullScreenInterstitialService.h"

#include <algorithm>
#include <cmath>

#include "commerce/ads/InterstitialPopUps.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/popups/WarningPopup.h"
#include "framework/views/UIService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(FullScreenInterstitialService, _remoteConfigService, _uiService, _nakamaManager)

namespace {

constexpr double PatienceSeconds = 5;  // until an ad has to be on the screen

// Blocks all input as long as it exists.
class BlockedInput {
public:
    explicit BlockedInput(std::string token) : _token(std::move(token)) { BlockInput(_token); }
    ~BlockedInput() {
        // The game context may already be gone when the last holder is destroyed; then the input
        // is left alone.
        if (BaseGameContext::Instance()) UnblockInput(_token);
    }
    // A copy would unblock the same token twice, so holders share one object through a shared_ptr.
    BlockedInput(const BlockedInput&) = delete;
    BlockedInput& operator=(const BlockedInput&) = delete;

private:
    std::string _token;
};

const char* TypeOf(const std::string& triggerId) {
    using Constants = FullScreenInterstitialService::Constants;
    // Triggers other than the end of a match count as in-game, unknown ones included.
    return triggerId == Constants::TRIGGER_END_MATCH ? Constants::FS_TYPE_LOSS : Constants::FS_TYPE_IN_GAME;
}

// Developers can drop half of the answers, to test that the game continues without them.
Task<> ShowInterstitialInternalAsync(double seconds, std::string fsType,
                                     std::function<void(bool)> onCompleted) {
    if (seconds > 0) co_await tasks::DelayRealtime(seconds);
    // Answering at once spares the waiting caller the full timeout when no ad is ready.
    if (!Grindle::IsInterstitialAvailable()) {
        onCompleted(false);
        co_return;
    }
    Log::Information("All conditions met, interstitial available, trying to show interstitial");
    const bool losesAnswers = Preferences::GetInt("cheat_callback_fail") == 1;
    Grindle::ShowInterstitial(
        [onCompleted, losesAnswers](bool isShown) {
            if (!losesAnswers || Random::Looks().Double() >= 0.5) onCompleted(isShown);
        },
        false, losesAnswers ? "" : fsType);
}

// The unnamed last parameter is there for its lifetime: it stays in the coroutine's frame and
// keeps input blocked until the ad has been answered. The other arguments are values too, because
// the task runs on after the button's handler has returned.
Task<> ShowThenTell(Ref<FullScreenInterstitialService> service, std::string triggerId, std::string fsType,
                    std::function<void(bool)> tell, std::shared_ptr<BlockedInput>) {
    tell(co_await service->ShowInterstitialWithTimeoutAsync(triggerId, fsType));
}

}  // namespace

Task<> FullScreenInterstitialService::PostInitializeAsync() {
    // Until this is set, AreAdsOn() is false and no interstitial is allowed.
    _remoteConfig = _remoteConfigService->GetRemoteConfiguration<FullScreenInterstitialRemoteConfig>();
    CalculateInstallAge();
    Grindle::RegisterIAPListener(this);
    IAPPurchaseHandler::OnPurchaseConcluded().Add(&FullScreenInterstitialService::NotePurchase);
    // The flag belongs to an account, so a new player must not inherit it from the previous one.
    NakamaManager::OnPlayerChanged().Add(this, [this] { _isAdFree = false; });  // CheckData follows
    CheckData();
    return Task<>::Completed();
}

Ref<FullScreenInterstitialSaveData> FullScreenInterstitialService::Save() const {
    return _nakamaManager->GetData<FullScreenInterstitialSaveData>();
}

// Without a first launch date the age keeps its last value, 0 at the start, so a condition that
// asks for some hours is not met.
void FullScreenInterstitialService::CalculateInstallAge() {
    if (const auto firstLaunch = AnalyticsStorageHelper::GetFirstAppLaunchDate())
        _installAgeHours = (Realtime::UtcNow() - *firstLaunch).TotalHours();
    else
        Log::Warning("First app launch date not found, can't calculate install age");
}

// This can set _isAdFree but does not clear it, which is why a change of player resets the flag
// separately. OnNoAdsPurchased is raised on each run for an ad-free player, so its listeners must
// cope with repeats.
void FullScreenInterstitialService::CheckData() {
    const auto save = Save();
    if (save && save->NoAdsPurchased) {
        Log::Information("No-ads already purchased!");
        _isAdFree = true;
    }
    // Players who have ever bought anything see no ads.
    if (!UserPurchasedProducts::All().empty() &&
        Preferences::GetInt("disable_previous_purchase_check", 1) >= 1)
        _isAdFree = true;
    if (_isAdFree) OnNoAdsPurchased.Raise();
}

bool FullScreenInterstitialService::ShouldActivateNoAdsSign() const {
    const auto save = Save();
    // AllConditionsSatisfied is saved when IsAllowed first succeeds, so the sign stays hidden
    // until the player has once qualified for an ad.
    return AreAdsOn() && save && save->AllConditionsSatisfied && !_isAdFree;
}

// Stored chapter, mission and fight numbers begin with 0, whereas the conditions count from 1: a
// stored level of 4 becomes mission 5. The install age is refreshed first because it grows during
// a session.
FullScreenInterstitialContext FullScreenInterstitialService::Here() {
    CalculateInstallAge();
    const auto params = _nakamaManager->GetData<GameParams>();
    const auto variables = _nakamaManager->GetData<GameVariables>();
    return {.InstallAgeHours = ToInt(_installAgeHours),
            .Chapter = WrappingAdd(params->SceneOn, 1),
            .Mission = WrappingAdd(variables->Level, 1),
            .Wave = _fightIndex() + 1};
}

// Success has a side effect: it saves that the player has passed the conditions. Calling this
// merely to ask would open that gate for good.
bool FullScreenInterstitialService::IsAllowed(const std::string& triggerId, bool evaluateExcludedWaves) {
    const auto save = Save();
    if (_isAdFree || !AreAdsOn() || !save) return false;
    if (!Grindle::AreInterstitialDisplayConditionsMet()) {
        Log::Information("Interstitial conditions are not met, skipping");
        return false;
    }
    // Developers can switch triggers on and off by preferences.
    const bool isEnabled = Preferences::Has(triggerId) ? Preferences::GetInt(triggerId) == 1
                                                       : _remoteConfig->IsTriggerEnabled(triggerId);
    if (!isEnabled) {
        Log::Information("Trigger " + triggerId + " is disabled, skipping interstitial");
        return false;
    }
    const FullScreenInterstitialContext here = Here();
    // The saved flag keeps the gate open once it has been passed. With a condition of wave 5, a
    // player who got there once also qualifies at wave 1 of a later run.
    const bool hasPassed =
        _remoteConfig->AreConditionsMet(here, evaluateExcludedWaves) || save->AllConditionsSatisfied;
    Log::Information(Format("Chapter: {0} Mission: {1} Wave: {2}", here.Chapter, here.Mission, here.Wave));
    Log::Information(Format("Grace period conditions: {0}, Trigger {1}, enabled: {2} , passed gate: {3}",
                            hasPassed, triggerId, isEnabled, save->AllConditionsSatisfied));
    if (!hasPassed) return false;
    // AreConditionsMet checks the excluded waves too, but the saved flag overrides its answer, so
    // the check has to be repeated here.
    const auto& excluded = _remoteConfig->ExcludeWaves;
    if (evaluateExcludedWaves && std::ranges::find(excluded, here.Wave) != excluded.end()) {
        Log::Information(Format("Excluded wave {0}, skipping interstitial", here.Wave));
        return false;
    }
    Log::Information("All conditions satisfied, saving data");
    save->AllConditionsSatisfied = true;
    save->Save();
    return true;
}

// Needs a save, which IsAllowed has checked just before. A cooldown of -1 allows a single showing;
// otherwise the time since the last showing decides, and a player without a recorded time gets the
// popup.
bool FullScreenInterstitialService::ShouldShowPreFsPopUp() {
    const auto save = Save();
    const int cooldown = _remoteConfig->PreFsPopUpCooldown;
    if (cooldown == -1) {
        Log::Information(Format("Control group, pre-fs cooldown is -1, check if pre-fs is already seen :{0}",
                                save->IsWarningShown));
        if (save->IsWarningShown) return false;
        // The single showing is used up here, before the popup is on the screen.
        save->IsWarningShown = true;
        save->Save();
        return true;
    }
    if (!save->PreFsPopUpShownTime.IsSet()) return true;
    const double elapsed = (Realtime::UtcNow() - save->PreFsPopUpShownTime).TotalMilliseconds();
    Log::Information(Format("PreFsPopUp cooldown: {0}sec / {1}sec", ToInt(elapsed / 1000), cooldown / 1000));
    // With a cooldown of 60000, 45000 elapsed is too soon. If the clock was set back two minutes,
    // elapsed is -120000 and its absolute value lets the popup through, instead of holding it back
    // until the clock catches up.
    return std::abs(elapsed) >= cooldown;  // below 0 if the clock was ahead when the popup was shown
}

Task<bool> FullScreenInterstitialService::ShowInterstitialAsync(std::string triggerId,
                                                                std::function<void(bool)> onCompleted,
                                                                bool evaluateExcludedWaves) {
    // Lets the code below report a result without checking each time whether a callback was given.
    const auto complete = [onCompleted](bool isShown) {
        if (onCompleted) onCompleted(isShown);
    };
    if (!IsAllowed(triggerId, evaluateExcludedWaves)) {
        complete(false);
        co_return false;
    }
    const std::string fsType = TypeOf(triggerId);
    // Shared because the popup's handlers and the task they start can outlive this coroutine;
    // input is released when the last of them lets go.
    auto blockedInput = std::make_shared<BlockedInput>(triggerId);
    if (ShouldShowPreFsPopUp()) {
        // Input stays blocked as long as a button of the popup can be pressed, since an ad may follow.
        const auto data = std::make_shared<PreFsPopUpViewData>();
        // The ad starts after this task may have ended, so its outcome reaches the caller through
        // the callback alone.
        data->OnContinueWithAdsButtonClicked = [this, triggerId, fsType, complete, blockedInput] {
            ShowThenTell(this, triggerId, fsType, complete, blockedInput).Forget();
        };
        data->OnRemoveAdsButtonClicked = [this, complete, blockedInput] {
            OnRemoveAdsButtonClicked();
            complete(false);
        };
        const auto popup = co_await _uiService->ShowPopUp<PreFsPopUp>(data);
        // If the popup could not be shown, control falls through to the direct path below and the
        // ad is tried without it.
        if (popup) {
            const auto save = Save();
            // The cooldown counts from the showing, whichever button is pressed later.
            save->PreFsPopUpShownTime = Realtime::UtcNow();
            save->IsPreFsPopUpShown = true;
            save->Save();
            co_return true;
        }
    }
    Ref<AdBreakPopUp> adBreak;
    if (_remoteConfig->ShowAdBreakPopUp) {
        adBreak = co_await _uiService->ShowPopUp<AdBreakPopUp>();
        // The configuration holds milliseconds and the delay takes seconds: 1500 becomes 1.5.
        co_await tasks::DelayRealtime(_remoteConfig->DelayBeforeAdBreakPopUpIsShown / 1000);
    }
    const bool isShown = co_await ShowInterstitialWithTimeoutAsync(triggerId, fsType);
    if (adBreak) _uiService->HidePopUp(adBreak->Id());
    // Gives up this coroutine's hold before the callback runs, so that the game code called there
    // is not held up by it.
    blockedInput = nullptr;
    complete(isShown);
    co_return isShown;
}

Task<bool> FullScreenInterstitialService::ShowInterstitialWithTimeoutAsync(std::string triggerId,
                                                                           std::string fsType) {
    // Shared because the ad may answer after this coroutine has ended. The optional tells "no
    // answer yet" from an answer of false, and the first value stored wins.
    const auto result = std::make_shared<std::optional<bool>>();
    const auto report = [result](bool isShown) {
        if (!*result) *result = isShown;
    };
    const double delay = _remoteConfig->DelayBeforeInterstitialIsShown / 1000;
    ShowInterstitialInternalAsync(delay, fsType, report).Forget();
    // The deadline starts together with the delay above, so a delay of 2000 ms leaves about 3
    // seconds for the ad to open. While the ad is open the deadline keeps moving, so a video of 30
    // seconds does not time out, and its answer has another 5 seconds after closing.
    co_await tasks::Until([result, end = Clock::UnscaledTime() + PatienceSeconds]() mutable {
        if (AdsManager::Interstitial().IsOpen()) end = Clock::UnscaledTime() + PatienceSeconds;
        return result->has_value() || Clock::UnscaledTime() >= end;
    });
    // Tests whether there is an answer, not what it says: false also returns here, without a
    // timeout event.
    if (*result) co_return **result;
    *result = false;  // a later answer is ignored
    Log::Warning("Interstitial timeout reached for " + triggerId + "! Forcing unblock.");
    Grindle::TrackCustomEventWithContext(
        "fs_service", Json::Members{{"event", "interstitial_timeout"}, {"trigger", triggerId}}, {},
        {AnalyticsProvider::AppAnalytics});
    co_return false;
}

void FullScreenInterstitialService::OnRemoveAdsButtonClicked() {
    constexpr float atMostSeconds = 8;
    // The returned function closes the popup. It is kept so that success and failure can both end
    // the wait.
    _closeProcessingPopup = ProcessingPopup::Show(atMostSeconds);
    Grindle::Purchase(Bundle(NO_ADS_PRODUCT));
}

void FullScreenInterstitialService::CloseProcessingPopup() {
    // Empties the member before calling it, so a second call, even from within close, does
    // nothing.
    if (const auto close = std::exchange(_closeProcessingPopup, nullptr)) close();
}

// Returning true settles the purchase. Besides the two products that end ads, another purchase
// counts if ads are on and its price reaches the minimum: with the default of 4.99, a product at
// 5.99 ends the ads and one at 1.99 changes nothing. AreAdsOn is tested before the price because
// the configuration may still be null.
bool FullScreenInterstitialService::OnPurchaseComplete(const ProductReceivedInfo& product) {
    const bool endsAds = product.ProductId == NO_ADS_PRODUCT || product.ProductId == OFFER_WITHOUT_ADS;
    const auto save = Save();
    // The purchase that ends the ads is noted even if ads are switched off at the moment.
    if (!endsAds && (!AreAdsOn() || product.UsdPrice < _remoteConfig->MinimumPurchaseUsd)) return true;
    if (!save) return false;  // the store reports the purchase again
    save->NoAdsPurchased = true;
    save->Save();
    _isAdFree = true;
    OnNoAdsPurchased.Raise();
    // Must come before CloseProcessingPopup, which clears this member. A purchase that arrives
    // with nobody waiting, such as a restored one, brings no message.
    if (_closeProcessingPopup)  // set while the player waits
        WarningPopup::Tell(Localization::GetTranslation("l_remove_ads"),
                           Localization::GetTranslation("l_no_ads_info"), WarningPopup::News::Good);
    CloseProcessingPopup();
    return true;
}

// OnPurchaseComplete grants it in the same frame.
void FullScreenInterstitialService::NotePurchase(const ProductReceivedInfo& product, bool succeeded) {
    // Restored purchases are left out, so that an old transaction is not noted as a new one.
    if (succeeded && !product.IsRestorationPurchase && product.ProductId == NO_ADS_PRODUCT)
        GetData<CurrencySave>()->NotePurchase(product.TransactionID, product.ProductId);
}

void FullScreenInterstitialService::OnPurchaseFailure(TeskerPurchaseFailureReason reason,
                                                      const ProductReceivedInfo& product,
                                                      const std::string& description) {
    Log::Information(
        Format("Purchase failed: {0}, {1}, {2}", NameOf(reason), product.ProductId, description));
    // Closes the popup whichever product failed, since the product is not compared here.
    CloseProcessingPopup();
}

Ref<FullScreenInterstitialService> GetFullScreenInterstitialService() {
    return BaseGameContext::Get<FullScreenInterstitialService>();
}

}  // namespace ombrik
