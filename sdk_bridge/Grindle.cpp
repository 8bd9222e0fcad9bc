/*
 * Passes the game's calls on to one exchangeable backend and carries the answers back to listeners
 * and events. Everything shared sits in one State: the backend, the result of its initialisation,
 * the listeners and the session context. The first call that needs the backend creates and
 * initialises it. Analytics events go through Track, and results of purchases through
 * ReportPurchase, which finishes a purchase only when the listeners have accepted it.
 */
#include "sdk_bridge/Grindle.h"

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/system/Build.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/AnalyticsManager.h"
#include "sdk_bridge/CrashReport.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

namespace {

// Replaced as a whole by a reset, so a new field needs no clean-up code of its own, only a proper
// initial value.
struct State {
    std::unique_ptr<IGrindleBackend> Backend;
    std::optional<GrindleInitCallbackResult> InitResult;
    Event<GrindleInitCallbackResult> InitFinished;
    std::vector<Ref<Object>> Listeners;
    Json SessionContext = Json::Members();
    double GameStartedAt = 0;  // in real time
    bool IsInteractable = false;
};

State state;
const ResetHook reset([] { state = State(); });

// Calls each listener of one kind. The list may grow meanwhile.
template <class Listener, class Call>
void TellListeners(Call call) {
    // The loop runs over a copy, because a listener may register another one during the call, and
    // the growing vector would invalidate the iterators.
    for (const Ref<Object>& listener : std::vector(state.Listeners)) {
        if (const auto target = listener.As<Listener>())
            Guarded("a purchase listener", [&] { call(*target); });
    }
}

// Completes an event with the session context and hands it to the backend. Values of the event
// itself win: with "mode" = "a" in the context and "mode" = "b" in the event, "b" is sent.
void Track(std::string kind, std::string name, Json properties,
           std::vector<AnalyticsProvider> providers = {}) {
    if (properties.IsNull()) properties = Json::Members();
    for (const auto& [key, value] : state.SessionContext.AsObject()) {
        if (!properties.Find(key)) properties.Set(key, value);
    }
    Grindle::Backend().Track({std::move(kind), std::move(name), std::move(properties), std::move(providers)});
}

// Whether every listener has handled the purchase.
bool IsHandled(const ProductReceivedInfo& product) {
    int asked = 0, handled = 0;
    TellListeners<IPurchaseListener>([&](IPurchaseListener& listener) {
        // Counted before the call, so a listener that throws leaves `handled` one behind, and the
        // purchase counts as not handled.
        ++asked;
        if (listener.OnPurchaseComplete(product)) ++handled;
    });
    // With no listeners nobody could have granted anything, so that is not handled either. Two
    // listeners of which one refuses give 1 of 2, also not handled; both have been asked by then.
    return asked > 0 && handled == asked;
}

// Sorts a result into deferred, failed or bought, in this order. A deferred purchase is neither
// finished nor raised as an event of AnalyticsManager.
void ReportPurchase(const PurchaseResult& result) {
    const ProductReceivedInfo& product = result.Product;
    if (result.IsDeferred) {
        TellListeners<IPurchaseListener>([&](auto& listener) { listener.OnPurchaseDeferred(product); });
    } else if (result.Failure) {
        TellListeners<IPurchaseListener>([&](auto& listener) {
            listener.OnPurchaseFailure(*result.Failure, product, result.Description);
        });
        AnalyticsManager::Events().OnPurchaseFailed.RaiseGuarded("AnalyticsManager",
                                                                 {product, *result.Failure});
    } else if (IsHandled(product)) {
        // Finishing comes after the listeners have granted the product. The other way round, a
        // crash in between would lose what the player paid for. It is guarded by itself, so that
        // the event below is raised even if it fails.
        Guarded("the end of a purchase", [&] { Grindle::Backend().FinishPurchase(product.TransactionID); });
        AnalyticsManager::Events().OnPurchaseRewarded.RaiseGuarded("AnalyticsManager", {product});
    } else {
        Log::Warning("The purchase of " + product.ProductId + " was not handled; the store keeps it.");
    }
}

void TellStoreState(IStoreListener& listener) {
    listener.OnInitializationStateChanged({"local", Grindle::GetIAPStatus()});
}

// Creates the record by its runtime type and reads the values over its defaults; an empty object
// leaves the defaults as they are.
std::unique_ptr<IRemoteConfig> ReadRecord(const Type& type, const Json& values) {
    std::unique_ptr<IRemoteConfig> record(&dynamic_cast<IRemoteConfig&>(*type.Create().release()));
    JsonReader().Read(*record, values);
    return record;
}

// Sends an event to analytics, with the values of its record.
void TrackRecord(std::string kind, std::string name, const auto& parameters) {
    Json properties = parameters.eventContextProperties;
    const Json values = JsonWriter().Write(parameters);
    // The record's fields are set after the context properties and replace those of the same name.
    // Track then adds the session context, which has the lowest rank.
    for (const auto& [key, value] : values.AsObject()) properties.Set(key, value);
    Track(std::move(kind), std::move(name), std::move(properties));
}

}  // namespace

IGrindleBackend& Grindle::Backend() {
    if (!state.Backend) SetBackend(std::make_unique<LocalGrindleBackend>());
    return *state.Backend;
}

// Must come before the first use, since Backend() otherwise installs the local one. Each call also
// counts an app launch, so a second backend in the same run would count another.
void Grindle::SetBackend(std::unique_ptr<IGrindleBackend> backend) {
    // Stored before Initialize, because its callback asks for the store's status through
    // Backend(), which would create a local backend if none were set.
    state.Backend = std::move(backend);
    AnalyticsStorageHelper::CountAppLaunch();
    state.Backend->Initialize([](const GrindleInitCallbackResult& result) {
        // Saved before the event is raised, so that a handler that subscribes somebody else
        // meanwhile finds the result already there.
        state.InitResult = result;
        state.InitFinished.RaiseGuarded("Grindle.InitFinished", result);
        TellListeners<IStoreListener>(&TellStoreState);
    });
}

const GrindleInitCallbackResult* Grindle::InitResult() {
    // Asking for the result is enough to start the initialisation. The pointer leads into the
    // shared state and is null until the backend has reported.
    Backend();
    return state.InitResult ? &*state.InitResult : nullptr;
}

Event<GrindleInitCallbackResult>& Grindle::InitFinished() { return state.InitFinished; }

void Grindle::OnGameInteractable() {
    Track("game_interactable", {}, {});
    state.IsInteractable = true;
}

void Grindle::DeliverUnfinished(const std::string& productId) {
    // Until OnGameInteractable has set the flag, the request is dropped, not kept for later.
    if (!state.IsInteractable) return;
    for (const ProductReceivedInfo& product : Backend().UnfinishedPurchases()) {
        // Each purchase is copied into a task of its own, so the listeners hear of it after this
        // call has returned.
        if (productId.empty() || product.ProductId == productId)
            MainThread::Post([product] { ReportPurchase({.Product = product}); });
    }
}

// Unlike DeliverUnfinished, this tells the listeners inside the call. Their answer is ignored,
// because there is nothing left to finish, and no rewarded event is raised. For a product the
// backend doesn't know, they get just the two ids and default values.
void Grindle::DeliverAgain(const std::string& transactionId, const std::string& productId) {
    ProductReceivedInfo product = GetProduct(productId).value_or(ProductReceivedInfo());
    product.ProductId = productId;
    product.TransactionID = transactionId;
    IsHandled(product);
}

std::string Grindle::Version() { return build::Version(); }

bool Grindle::HasItem(const Type& type) { return Backend().FindRemoteItem(type.Name()) != nullptr; }

std::unique_ptr<IRemoteConfig> Grindle::GetItemOrDefault(const Type& type) {
    if (const Json* values = Backend().FindRemoteItem(type.Name())) {
        try {
            return ReadRecord(type, *values);
        } catch (const std::exception& error) {
            Log::Error("Remote configuration of " + type.Name() + " cannot be read: " + error.what());
        }
    }
    // After a failure a new record is made from an empty object, so that no half-read values get
    // out.
    return ReadRecord(type, Json::Members());
}

void Grindle::OnGameStarted(const GameStartedParameters& parameters) {
    state.GameStartedAt = Clock::UnscaledTime();
    TrackRecord("game_started", {}, parameters);
}

void Grindle::OnGameFinished(const GameFinishedParameters& parameters) {
    AnalyticsStorageHelper::CountGame(parameters.level, parameters.status, parameters.score);
    GameFinishedParameters finished = parameters;
    // Replaces the caller's value with the real time since the last OnGameStarted, in
    // milliseconds: from 12.5 s to 75.25 s gives 62750.
    finished.gameDuration = RoundToInt((Clock::UnscaledTime() - state.GameStartedAt) * 1000);
    TrackRecord("game_finished", {}, finished);
    AnalyticsManager::Events().OnGameFinishedEvent.RaiseGuarded("AnalyticsManager", finished);
}

void Grindle::OnItemTransaction(const ItemTransactionParameters& parameters) {
    TrackRecord("item_transaction", parameters.item.itemName, parameters);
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
    // Null or an empty text removes the key; 0 and false are values like others and stay.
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

// Only Disabled counts as off. A store that is still starting or has failed to start gives true.
bool Grindle::IsIAPEnabled() {
    return GetIAPStatus().iapInitializationState != IAPInitializationState::Disabled;
}

IAPStatus Grindle::GetIAPStatus() { return Backend().StoreStatus(); }

void Grindle::RegisterIAPListener(const Ref<Object>& listener) {
    // Added before InitResult, which may start the backend: its callback tells the listeners that
    // are on the list by then. If the result is there already, the task below informs the late
    // one.
    state.Listeners.push_back(listener);
    if (!InitResult()) return;
    MainThread::Post([listener] {
        if (const auto store = listener.As<IStoreListener>()) TellStoreState(*store);
    });
}

void Grindle::Purchase(const Bundle& bundle) { Backend().Purchase(bundle, &ReportPurchase); }

void Grindle::RestorePurchases(std::function<void(bool, std::string)> callback) {
    MainThread::Post([callback] {
        for (ProductReceivedInfo product : Backend().PurchasedProducts()) {
            // Consumables are skipped, since restoring them would grant again what may be used up.
            // The rest takes the normal way through ReportPurchase, marked as restored.
            if (product.ProductType == PurchaseProductType::Consumable) continue;
            product.IsRestorationPurchase = true;
            ReportPurchase({.Product = product});
        }
        // Comes after all products have been reported, and gives true even if there was nothing to
        // restore.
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

// This event belongs to the backend, not to the state here, so handlers have to be added after the
// final backend is set.
Event<bool>& Grindle::RewardedVideoLoaded() { return Backend().RewardedVideoLoaded; }

Event<>& Grindle::RewardedVideoNotAvailable() { return AdsManager::OnRewardedVideoNotAvailableEvent(); }

bool Grindle::IsInterstitialAvailable() { return Backend().IsAdAvailable(false); }

bool Grindle::AreInterstitialDisplayConditionsMet() {
    return Backend().AreInterstitialDisplayConditionsMet();
}

void Grindle::ShowInterstitial(std::function<void(bool)> onCompleted, bool ignoreConditions,
                               const std::string& interstitialType) {
    if (!ignoreConditions && !AreInterstitialDisplayConditionsMet()) {
        // No event is tracked for an interstitial that is held back. The answer is posted, so the
        // caller never gets it inside its own call.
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
