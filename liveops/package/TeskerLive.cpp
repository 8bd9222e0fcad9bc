/*
 * Builds the offers and the shop as one package, starts it and connects it to the game's bridge
 * and views. `Initialize` and `Reload` both end in `Start`, which first waits for the shop and the
 * offers, then links the bridge and the views, and only then raises the event for listeners. The
 * host's objects and the listeners are kept beside the package, so a reload can replace the
 * package and link it to the same host again. A start that was overtaken by a reload ends without
 * linking anything.
 */
#include "liveops/package/TeskerLive.h"

#include "liveops/conditions/Factories.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/FeatureQueue.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/package/Host.h"
#include "liveops/package/PersistentData.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/package/TimeProvider.h"
#include "liveops/payments/NonConsumablesHelper.h"
#include "liveops/payments/Payment.h"
#include "liveops/payments/TransactionRegistry.h"
#include "liveops/shop/ShopManager.h"
#include "liveops/tracking/FeatureTracker.h"
#include "platform/core/Announcement.h"
#include "platform/scene/Engine.h"

namespace ombrik::Tesker {

namespace {

// Everything that a reload creates anew.
struct Package {
    PersistentData Blackboard{"TeskerLive_Global"};
    Ref<TeskerLiveSettings> Settings = TeskerLiveSettings::Load();
    std::shared_ptr<Tesker::FeatureClient> Client = std::make_shared<Tesker::FeatureClient>();
    FeatureQueue Queue;
    FeatureTracker Tracker;
    std::shared_ptr<Shop::ShopManager> ShopManager = std::make_shared<Shop::ShopManager>();
    ScopedConnection Transactions;
};

// What outlives a reload. Only `Current` is replaced by it; the factories, the bridge and the
// listeners stay for the next start.
struct State {
    std::shared_ptr<Package> Current;
    std::shared_ptr<IOperatorFactory> Operators;
    std::shared_ptr<IDecoratorFactory> Decorators;
    std::shared_ptr<ITeskerLiveBridge> Bridge;
    std::shared_ptr<IUIFactory> UIFactory;
    bool IsInitialized = false;
    Announcement<> OnTeskerLiveInitialized;
};
State state;
const ResetHook reset([] { state = {}; });

// Creates the package on first use, so the accessors at the end also work before `Initialize`.
Package& Current() {
    if (!state.Current) state.Current = std::make_shared<Package>();
    return *state.Current;
}

// Links unfinished purchases of an earlier start to their offers.
void RetrieveTransaction(const FeatureClient& client) {
    for (const auto& feature : client.GetActiveFeatures()) {
        const auto link = [&](const std::string& purchaseId) {
            if (const auto transaction = TransactionRegistry::GetTransactionByPurchaseId(purchaseId))
                feature->LinkTransaction(transaction);
        };
        link(feature->Id);  // for a chain this links all steps
        const auto chain = std::dynamic_pointer_cast<NPO>(feature);
        // A purchase may also be found under the id of the chain's current step. It is linked to
        // the chain, not to the step. `at` throws if the step is out of range.
        if (chain && !chain->Features.empty()) link(chain->Features.at(chain->CurrentStep)->Id);
    }
}

// Each function stored here holds the bridge by its own shared pointer, so the bridge lives as
// long as any of them is kept.
void LinkBridge(Package& package, const std::shared_ptr<ITeskerLiveBridge>& bridge) {
    const auto hasItem = [bridge](const std::string& item, int amount) {
        return bridge->HasItemQuantity(item, amount);
    };
    PurchaseFactory::CurrencyAvailability = hasItem;
    PurchaseFactory::CurrencyDebit = [bridge](const std::string& currency, int amount) {
        bridge->CurrencyDebit(currency, amount);
    };
    PurchaseFactory::PurchaseIAP = [bridge](const std::string& productId) { bridge->PurchaseIAP(productId); };
    TransactionRegistry::Initialize(
        [bridge](const auto& transaction) { return bridge->RewardingMethod(transaction); },
        [bridge](const auto& transaction) { return bridge->CanReward(transaction); });
    package.Transactions = TransactionRegistry::TransactionCompleted().Add([](const auto&, bool succeeded) {
        // Asks for the current package at each call instead of capturing `package`, which is only
        // a reference and may be gone after a reload.
        if (succeeded) Current().Client->RefreshValidity();
    });
    RetrieveTransaction(*package.Client);
    package.Client->CustomFeatureValidation.Add(
        [bridge](auto feature) { return bridge->ValidateFeature(feature); });
    // Has to come after `TransactionRegistry::Initialize`: products that were waiting for this
    // call are restored within it, and they go through the registry to the bridge.
    NonConsumablesHelper::Initialize(hasItem);
    package.Client->RefreshValidity();
}

void LinkUIFactory(Package& package, const std::shared_ptr<IUIFactory>& uiFactory) {
    package.Queue.Initialize(package.Client->GetActiveFeatures(),
                             [uiFactory](const auto& feature) { uiFactory->ShowFeature(feature); });
}

// Runs once the client has its features and before the bridge is linked, so the conditions are
// attached when `LinkBridge` refreshes the validity.
void LinkConditionFactories(const FeatureClient& client) {
    const auto& features = client.GetActiveFeatures();
    if (state.Operators) state.Operators->Process({features.begin(), features.end()});
    if (state.Decorators) state.Decorators->AttachDecorators(features);
}

// Takes the shared pointer by value. The coroutine then owns the package while it waits, even if a
// reload drops it from `state` in the meantime.
Task<> Start(std::shared_ptr<Package> package) {
    if (package->Settings->IsShopEnabled) co_await package->ShopManager->Init();
    if (package->Settings->IsOfferEnabled) {
        co_await package->Client->Initialize();
        package->Tracker.Initialize(package->Client->GetActiveFeatures());
        LinkConditionFactories(*package->Client);
    }
    // If a reload comes while the shop is still loading, `state.Current` is already another
    // package, and linking this one would direct the game's callbacks to the old offers. Nothing
    // below waits, so one check is enough.
    if (package != state.Current) co_return;  // reloaded meanwhile
    if (state.Bridge) LinkBridge(*package, state.Bridge);
    if (state.UIFactory) LinkUIFactory(*package, state.UIFactory);
    // Set before the event, so that a handler that asks `IsInitialized` gets true.
    state.IsInitialized = true;
    state.OnTeskerLiveInitialized.Raise();
}

}  // namespace

Task<> TeskerLive::Initialize(std::shared_ptr<ITeskerLiveBridge> bridge,
                              std::shared_ptr<IOperatorFactory> operators,
                              std::shared_ptr<IDecoratorFactory> decorators,
                              std::shared_ptr<IUIFactory> uiFactory,
                              std::shared_ptr<IDateTimeProvider> clock) {
    state.Bridge = std::move(bridge);
    state.UIFactory = std::move(uiFactory);
    if (state.IsInitialized) {
        TimeProvider::SetCurrent(clock ? clock : std::make_shared<DefaultDateTimeProvider>());
        // Done before the reload, or the old listeners would be called when it finishes.
        state.OnTeskerLiveInitialized.RemoveAll();
        return Reload();
    }
    if (clock) TimeProvider::SetCurrent(clock);
    state.Operators = std::move(operators);
    state.Decorators = std::move(decorators);
    Current();
    return Start(state.Current);
}

Task<> TeskerLive::Reload() {
    state.IsInitialized = false;
    // Released before the new package is created. If nothing else owns the old one, its blackboard
    // writes its waiting changes now, and the new blackboard then reads them from the same file.
    // The other way round, the new one would start with old values.
    state.Current.reset();
    Current();
    return Start(state.Current);
}

bool TeskerLive::IsInitialized() { return state.IsInitialized; }

Connection TeskerLive::SubscribeOnInitFinishedEvent(std::function<void()> handler) {
    // Has to be called before the next line, which moves the handler away.
    if (state.IsInitialized) handler();
    return state.OnTeskerLiveInitialized.Add(std::move(handler));
}

std::shared_ptr<Tesker::FeatureClient> TeskerLive::FeatureClient() { return Current().Client; }
std::shared_ptr<Shop::ShopManager> TeskerLive::ShopManager() { return Current().ShopManager; }
IBlackboard& TeskerLive::GlobalBlackboard() { return Current().Blackboard; }
const TeskerLiveSettings& TeskerLive::Settings() { return *Current().Settings; }

}  // namespace ombrik::Tesker
