#include "sdk_bridge/Grindle.h"

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/system/Build.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/AnalyticsManager.h"
#include "sdk_bridge/CrashReport.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

namespace {

struct State {
    std::unique_ptr<IGrindleBackend> Backend;
    std::optional<GrindleInitCallbackResult> InitResult;
    Event<GrindleInitCallbackResult> InitFinished;
    Event<bool> RewardedVideoLoaded;
    std::vector<Ref<Object>> Listeners;
    Json SessionContext = Json::Members();
    double GameStartedAt = 0;  // in real time
};

State state;
const ResetHook reset([] { state = State(); });

// Calls each listener of one kind. The list may grow meanwhile.
template <class Listener, class Call>
void TellListeners(Call call) {
    for (const Ref<Object>& listener : std::vector(state.Listeners)) {
        if (const auto target = listener.As<Listener>())
            Guarded("a purchase listener", [&] { call(*target); });
    }
}

void Track(std::string kind, std::string name, Json properties,
           std::vector<AnalyticsProvider> providers = {}) {
    if (properties.IsNull()) properties = Json::Members();
    for (const auto& [key, value] : state.SessionContext.AsObject()) {
        if (!properties.Find(key)) properties.Set(key, value);
    }
    Grindle::Backend().Track({std::move(kind), std::move(name), std::move(properties), std::move(providers)});
}

void ReportPurchase(const PurchaseResult& result) {
    TellListeners<IPurchaseListener>([&](IPurchaseListener& listener) {
        if (result.IsDeferred)
            listener.OnPurchaseDeferred(result.Product);
        else if (result.Failure)
            listener.OnPurchaseFailure(*result.Failure, result.Product, result.Description);
        else
            listener.OnPurchaseComplete(result.Product);
    });
    auto& events = AnalyticsManager::Events();
    if (result.Failure)
        events.OnPurchaseFailed.RaiseGuarded("AnalyticsManager", {result.Product, *result.Failure});
    else if (!result.IsDeferred)
        events.OnPurchaseRewarded.RaiseGuarded("AnalyticsManager", {result.Product});
}

}  // namespace

IGrindleBackend& Grindle::Backend() {
    if (!state.Backend) SetBackend(std::make_unique<LocalGrindleBackend>());
    return *state.Backend;
}

void Grindle::SetBackend(std::unique_ptr<IGrindleBackend> backend) {
    state.Backend = std::move(backend);
    AnalyticsStorageHelper::CountAppLaunch();
    state.Backend->Initialize([](const GrindleInitCallbackResult& result) {
        state.InitResult = result;
        state.InitFinished.RaiseGuarded("Grindle.InitFinished", result);
        TellListeners<IStoreListener>([](IStoreListener& listener) {
            listener.OnInitializationStateChanged({"local", Grindle::GetIAPStatus()});
        });
        state.RewardedVideoLoaded.RaiseGuarded("Grindle.RewardedVideoLoaded", IsRewardedVideoAvailable());
    });
}

const GrindleInitCallbackResult* Grindle::InitResult() {
    Backend();
    return state.InitResult ? &*state.InitResult : nullptr;
}

Event<GrindleInitCallbackResult>& Grindle::InitFinished() { return state.InitFinished; }

void Grindle::OnGameInteractable() { Track("game_interactable", {}, {}); }

std::string Grindle::Version() { return build::Version(); }

bool Grindle::HasItem(const Type& type) { return Backend().FindRemoteItem(type.Name()) != nullptr; }

std::unique_ptr<IRemoteConfig> Grindle::GetItemOrDefault(const Type& type) {
    const auto create = [&] {
        return std::unique_ptr<IRemoteConfig>(&dynamic_cast<IRemoteConfig&>(*type.Create().release()));
    };
    auto record = create();
    if (const Json* values = Backend().FindRemoteItem(type.Name())) {
        try {
            JsonReader().Read(*record, *values);
        } catch (const Error& error) {
            Log::Error("Remote configuration of " + type.Name() + " cannot be read: " + error.what());
            return create();
        }
    }
    return record;
}

void Grindle::OnGameStarted(const GameStartedParameters& parameters) {
    state.GameStartedAt = Clock::UnscaledTime();
    Json properties = parameters.eventContextProperties;
    properties.Set("level", parameters.level);
    properties.Set("ordinal", parameters.ordinal);
    Track("game_started", {}, std::move(properties));
}

void Grindle::OnGameFinished(const GameFinishedParameters& parameters) {
    AnalyticsStorageHelper::CountGame(parameters.level, parameters.status, parameters.score);
    GameFinishedParameters finished = parameters;
    finished.gameDuration = RoundToInt((Clock::UnscaledTime() - state.GameStartedAt) * 1000);
    Json properties = parameters.eventContextProperties;
    properties.Set("level", parameters.level);
    properties.Set("status", parameters.status);
    properties.Set("duration_ms", finished.gameDuration);
    Track("game_finished", {}, std::move(properties));
    AnalyticsManager::Events().OnGameFinishedEvent.RaiseGuarded("AnalyticsManager", finished);
}

void Grindle::OnItemTransaction(const ItemTransactionParameters& parameters) {
    Json properties = parameters.eventContextProperties;
    properties.Set("item_type", NameOf(parameters.item.itemType));
    properties.Set("transaction_type", NameOf(parameters.transactionType));
    properties.Set("amount", parameters.nbUnits);
    properties.Set("level", parameters.level);
    properties.Set("placement", parameters.placement);
    if (!parameters.subPlacement.empty()) properties.Set("sub_placement", parameters.subPlacement);
    if (parameters.balance) properties.Set("balance", *parameters.balance);
    Track("item_transaction", parameters.item.itemName, std::move(properties));
}

void Grindle::TrackCustomEventWithContext(const std::string& eventName, const Json& eventContextProperties,
                                          const std::string& type,
                                          const std::vector<AnalyticsProvider>& providers) {
    Json properties = eventContextProperties;
    if (!type.empty()) properties.Set("type", type);
    Track("custom", eventName, std::move(properties), providers);
}

void Grindle::TrackFunnel(const std::string& funnel, const std::string& step, const Json& contextProperties) {
    Json properties = contextProperties;
    properties.Set("step", step);
    Track("funnel", funnel, std::move(properties));
}

void Grindle::AddTANSessionContextParameter(const std::string& key, const Json& value) {
    if (value.IsNull() || (value.IsString() && value.AsString().empty())) {
        std::erase_if(state.SessionContext.AsObject(),
                      [&](const Json::Member& member) { return member.first == key; });
    } else {
        state.SessionContext.Set(key, value);
    }
}

void Grindle::OnRewardedVideoButtonShown(const std::string& placement) {
    Track("rewarded_video_button_shown", placement, {});
}

void Grindle::LogException(const std::exception& error) {
    Json properties;
    for (const auto& [key, value] : CrashReportWrapper::CustomData()) properties.Set(key, value);
    Track("exception", error.what(), std::move(properties));
}

bool Grindle::IsIAPEnabled() {
    return GetIAPStatus().iapInitializationState != IAPInitializationState::Disabled;
}

IAPStatus Grindle::GetIAPStatus() { return Backend().StoreStatus(); }

void Grindle::RegisterIAPListener(const Ref<Object>& listener) { state.Listeners.push_back(listener); }

void Grindle::Purchase(const Bundle& bundle) { Backend().Purchase(bundle, &ReportPurchase); }

void Grindle::RestorePurchases(std::function<void(bool, std::string)> callback) {
    std::vector<ProductReceivedInfo> products = Backend().PurchasedProducts();
    MainThread::Post([products, callback] {
        for (ProductReceivedInfo product : products) {
            product.IsRestorationPurchase = true;
            ReportPurchase({.Product = product});
        }
        if (callback) callback(true, {});
    });
}

std::vector<ProductReceivedInfo> UserPurchasedProducts::All() {
    return Grindle::Backend().PurchasedProducts();
}

std::optional<ProductReceivedInfo> Grindle::GetProduct(const std::string& productId) {
    return Backend().FindProduct(productId);
}

std::string Grindle::GetLocalizedProductPrice(const std::string& productId) {
    const auto product = GetProduct(productId);
    return product ? product->LocalizedPriceInfo.formattedPrice : std::string();
}

bool Grindle::IsRewardedVideoAvailable() { return Backend().IsAdAvailable(true); }

void Grindle::ShowRewardedVideo(std::function<void(bool)> onCompleted, const std::string& placement) {
    Track("rewarded_video", placement, {});
    AdsManager::RewardedVideo().Show(std::move(onCompleted));
}

Event<bool>& Grindle::RewardedVideoLoaded() { return state.RewardedVideoLoaded; }

Event<>& Grindle::RewardedVideoNotAvailable() { return AdsManager::OnRewardedVideoNotAvailableEvent(); }

bool Grindle::IsInterstitialAvailable() { return Backend().IsAdAvailable(false); }

bool Grindle::AreInterstitialDisplayConditionsMet() { return IsInterstitialAvailable(); }

void Grindle::ShowInterstitial(std::function<void(bool)> onCompleted, bool ignoreConditions,
                               const std::string& interstitialType) {
    if (!ignoreConditions && !AreInterstitialDisplayConditionsMet()) {
        MainThread::Post([onCompleted] { onCompleted(false); });
        return;
    }
    Track("interstitial", interstitialType, {});
    AdsManager::Interstitial().Show(std::move(onCompleted));
}

void Grindle::ShowGDPRSettings(std::function<void()> onClosed) {
    Backend().ShowConsentSettings(std::move(onClosed));
}

}  // namespace ombrik
