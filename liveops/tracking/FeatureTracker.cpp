/*
 * Turns status changes of offers, chains and wheels into analytics events, and keeps session
 * context parameters filled while a purchase runs. FeatureTracker::Initialize picks a listener for
 * each feature; the listener's constructor subscribes it to the feature and to the store's
 * purchase events. A status goes first to the most derived OnFeatureStatusChanged, which handles
 * its own cases and passes others to the base class. When a purchase starts, the context is
 * filled; when it ends, the context is blanked. The base class finds the receipt in
 * TransactionRegistry to tell purchases without real money from the rest.
 */
#include "liveops/tracking/FeatureTracker.h"

#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/Spin.h"
#include "liveops/payments/TransactionRegistry.h"
#include "liveops/tracking/OfferEvents.h"
#include "platform/core/Log.h"
#include "sdk_bridge/AnalyticsManager.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

namespace {

void SetContext(const char* key, const Json& value) { Grindle::AddTANSessionContextParameter(key, value); }

// Empty text stands for a feature without a reward, so the event still has the parameter.
std::string NameOfReward(IFeature& feature) {
    const auto reward = feature.GetReward();
    return reward ? reward->ToText() : "";
}
std::string IdOfReward(IFeature& feature) {
    const auto reward = feature.GetReward();
    return reward ? reward->HashId : "";
}

class NPOListener : public FeatureListener {
public:
    // The reference stays valid because the base class shares ownership of the same object through
    // _feature.
    explicit NPOListener(const std::shared_ptr<NPO>& chain) : FeatureListener(chain), _npo(*chain) {}

private:
    // Can be null while nothing in the chain is selected, so callers check it.
    std::shared_ptr<IFeature> ClickedFeature() const override { return _npo.SelectedFeature; }
    // The base class asks this before it looks for a receipt. Without the two sub-feature
    // statuses, a purchase of one item in a chain would not be reported as a non-cash transaction.
    bool IsPurchaseOver(const std::string& status) const override {
        return FeatureListener::IsPurchaseOver(status) ||
               status == FeatureSetStatus::SubFeaturePurchaseSuccess ||
               status == FeatureSetStatus::SubFeaturePurchaseFailed;
    }
    bool IsTransactionSuccess(const std::string& status) const override {
        return FeatureListener::IsTransactionSuccess(status) ||
               status == FeatureSetStatus::SubFeaturePurchaseSuccess;
    }
    // The other types are sets, which have no steps.
    bool HasSteps() const { return _npo.Type == "NPO"; }
    // No value, rather than "0", for a chain that isn't endless: AddIfPresent then leaves the
    // parameter out.
    std::optional<std::string> CycleCount() const {
        return _npo.IsEndless ? std::optional(std::to_string(_npo.CurrentCycle)) : std::nullopt;
    }

    struct Clicked {
        // Members are initialized in the order of declaration, so Name and Type can copy Id. A
        // default Clicked therefore means the whole set.
        std::string Id = FeatureSet::BuyAllSetPurchaseId, Name = Id, Type = Id;
    };
    // Buying everything is checked first, because it takes precedence over a selected item. With
    // neither, all three texts are empty.
    Clicked WhatIsClicked() const {
        if (_npo.IsBuyAllTransactionStarted()) return {};
        const auto& clicked = _npo.SelectedFeature;
        return clicked ? Clicked{clicked->Id, clicked->Visual.Title, clicked->Type} : Clicked{"", "", ""};
    }

    void OnFeatureStatusChanged(const std::string& status) override {
        // Handled here without calling the base class, which would send a second click event under
        // the same name. Sets pass step 0 and no price type, and both parameters are then left
        // out.
        if (status == FeatureStatus::PurchaseStarted) {
            const Clicked clicked = WhatIsClicked();
            NPOClickedEvent(_npo.Id, _npo.Name, _npo.Type, clicked.Id, clicked.Name, clicked.Type,
                            CycleCount(), HasSteps() ? _npo.ChainStepNumber() : 0,
                            HasSteps() ? std::optional(_npo.CurrentStepPriceType()) : std::nullopt)
                .Track();
            AddContextParams();
        } else if (status == FeatureStatus::Shown && HasSteps()) {
            NPOOfferShownEvent(_npo.Id, _npo.Name, _npo.Campaign, _npo.CampaignId, _npo.Type,
                               _npo.LastTrigger, CycleCount(), _npo.ChainStepNumber(), _npo.TotalChainSteps(),
                               _npo.GetCurrentStepPriceAtShown())
                .Track();
        } else {
            FeatureListener::OnFeatureStatusChanged(status);
        }
    }
    // The base class goes first, so that the values of WhatIsClicked replace its feature_id and
    // feature_type. This matters when the whole set is bought, as the base class knows only the
    // selected item.
    void AddContextParams() override {
        FeatureListener::AddContextParams();
        const Clicked clicked = WhatIsClicked();
        SetContext("feature_id", clicked.Id);
        SetContext("feature_type", clicked.Type);
        SetContext("feature_name", clicked.Name);
        if (!HasSteps()) return;
        // A default Json replaces the count that an earlier endless chain may have set.
        SetContext("endless_offer_cycle_count", _npo.IsEndless ? Json(_npo.CurrentCycle) : Json());
        SetContext("offer_step_number", _npo.ChainStepNumber());
    }
    // Covers the keys that only AddContextParams of this class sets; the base class blanks the
    // others. A key added there needs a line here too.
    void RemoveContextParams() override {
        FeatureListener::RemoveContextParams();
        for (const char* key : {"endless_offer_cycle_count", "offer_step_number", "feature_name"})
            SetContext(key, {});
    }

    NPO& _npo;
};

class SpinListener : public FeatureListener {
public:
    explicit SpinListener(const std::shared_ptr<Spin>& wheel) : FeatureListener(wheel), _spin(*wheel) {}

private:
    // Rerolls are bought as well, so their two results count as the end of a purchase and can lead
    // to a non-cash transaction event.
    bool IsPurchaseOver(const std::string& status) const override {
        return FeatureListener::IsPurchaseOver(status) || status == SpinStatus::RerollPurchased ||
               status == SpinStatus::RerollFailed;
    }
    bool IsTransactionSuccess(const std::string& status) const override {
        return FeatureListener::IsTransactionSuccess(status) || status == SpinStatus::RerollPurchased;
    }

    void OnFeatureStatusChanged(const std::string& status) override {
        const bool isPaidLater = _spin.SpinType == SpinType::SPIN_FIRST;
        // With SPIN_FIRST the payment comes after the spin, so this status is a click on pay and
        // not on the offer. The early return keeps the base class from sending its click event.
        if (isPaidLater && status == FeatureStatus::PurchaseStarted) {
            SpinPayClickedEvent(_spin.Id, _spin.RerollCount(), _spin.Id, IdOfReward(_spin),
                                NameOfReward(_spin))
                .Track();
            AddContextParams();
            return;
        }
        // The base class runs first: for a reroll bought without real money, the transaction event
        // goes out before the reroll event below.
        FeatureListener::OnFeatureStatusChanged(status);
        if (status == SpinStatus::SpinCompleted) {
            // The offer click that was held back for SPIN_FIRST is sent with the first result. At
            // reroll count 0 it is sent, at 1 it is not, so rerolls don't repeat it.
            if (isPaidLater && _spin.RerollCount() <= 0)
                OfferClickedEvent(_spin.Id, _spin.Name, _spin.Type, _spin.Id, _spin.Type).Track();
            SpinCompletedEvent(_spin.Id, _spin.RerollCount(), _spin.Id, IdOfReward(_spin),
                               NameOfReward(_spin))
                .Track();
        } else if (status == SpinStatus::SpinLimitedReached) {
            RerollLimitReachedEvent(_spin.Id, _spin.RerollLimit).Track();
        } else if (status == SpinStatus::RerollStarted) {
            // A reroll starts a purchase without PurchaseStarted, so the context has to be filled
            // here.
            AddContextParams();
        } else if (status == SpinStatus::RerollPurchased) {
            RerollSucceededEvent(_spin.Id, _spin.Id, IdOfReward(_spin), NameOfReward(_spin)).Track();
        }
    }

    Spin& _spin;
};

}  // namespace

// The callbacks capture this, so a listener must stay at its address; the tracker holds it by
// unique_ptr for that reason. The virtual calls happen when an event arrives and so reach the
// derived class.
FeatureListener::FeatureListener(std::shared_ptr<IFeature> feature) : _feature(std::move(feature)) {
    _connections.push_back(
        _feature->StatusChanged.Add([this](auto status, const auto&) { OnFeatureStatusChanged(status); }));
    // The product may be any of the store's.
    auto& events = AnalyticsManager::Events();
    // Purchases with real money don't pass through TrackNonCashTransaction, so their context is
    // blanked by these two events.
    _connections.push_back(events.OnPurchaseRewarded.Add([this](const auto&) { RemoveContextParams(); }));
    _connections.push_back(events.OnPurchaseFailed.Add([this](const auto&) { RemoveContextParams(); }));
}

void FeatureListener::OnFeatureStatusChanged(const std::string& status) {
    const IFeature& feature = *_feature;
    if (status == FeatureStatus::Triggered) {
        OfferTryShowEvent(feature.Id, feature.Name, feature.Type, feature.LastTrigger).Track();
    } else if (status == FeatureStatus::InQueue) {
        OfferInQueueEvent(feature.Id, feature.Name, feature.LastTrigger).Track();
    } else if (status == FeatureStatus::Shown) {
        OfferShownEvent(feature.Id, feature.Name, feature.Campaign, feature.CampaignId, feature.Type,
                        feature.LastTrigger)
            .Track();
    } else if (status == FeatureStatus::PurchaseStarted) {
        const auto clicked = ClickedFeature();
        OfferClickedEvent(feature.Id, feature.Name, feature.Type, clicked ? clicked->Id : "",
                          clicked ? clicked->Type : "")
            .Track();
        AddContextParams();
    } else if (IsNonCashTransaction(status)) {
        TrackNonCashTransaction();
    } else if (status == FeatureStatus::InvalidData) {
        _connections.clear();
    }
}

// A set bought as a whole is registered under its own id, a single item under the item's id. Null
// if nothing is selected or the registry has no transaction for the id.
std::shared_ptr<TransactionReceipt> FeatureListener::GetTransaction() const {
    const auto* set = dynamic_cast<const FeatureSet*>(_feature.get());
    const auto bought = set && set->IsBuyAllTransactionStarted() ? _feature : ClickedFeature();
    const auto transaction = bought ? TransactionRegistry::GetTransactionByPurchaseId(bought->Id) : nullptr;
    return transaction ? transaction->Receipt() : nullptr;
}

bool FeatureListener::IsPurchaseOver(const std::string& status) const {
    return status == FeatureStatus::PurchaseFailed || status == FeatureStatus::PurchaseRewarded;
}

bool FeatureListener::IsTransactionSuccess(const std::string& status) const {
    return status == FeatureStatus::PurchaseRewarded;
}

// The status is checked first, so the registry is searched only when a purchase has ended. A
// receipt without a price counts as neither kind and gives false.
bool FeatureListener::IsNonCashTransaction(const std::string& status) const {
    if (!IsPurchaseOver(status)) return false;
    const auto receipt = GetTransaction();
    return receipt && receipt->Price && !std::dynamic_pointer_cast<RealCurrencyPrice>(receipt->Price);
}

// The context is blanked before the receipt is looked up, so it is cleared even if there is none.
// Success is read from the feature's current status, which must still be the one that ended the
// purchase.
void FeatureListener::TrackNonCashTransaction() {
    RemoveContextParams();
    if (const auto receipt = GetTransaction())
        NonCashTransactionEvent(IsTransactionSuccess(_feature->Status()), *_feature, ClickedFeature(),
                                *receipt)
            .Track();
    else
        Log::Error("Could not find Transaction receipt for feature " + _feature->Name);
}

void FeatureListener::AddContextParams() {
    SetContext("offer_id", _feature->Id);
    SetContext("offer_name", _feature->Name);
    SetContext("offer_type", _feature->Type);
    SetContext("reward_name", NameOfReward(*_feature));
    SetContext("reward_id", IdOfReward(*_feature));
    // Without a clicked feature, both keys keep the values they had.
    if (const auto clicked = ClickedFeature()) {
        SetContext("feature_id", clicked->Id);
        SetContext("feature_type", clicked->Type);
    }
}

// The keys are overwritten with empty text, not removed. The list has to match the keys set in
// AddContextParams.
void FeatureListener::RemoveContextParams() {
    for (const char* key :
         {"offer_id", "offer_name", "offer_type", "reward_name", "reward_id", "feature_id", "feature_type"})
        SetContext(key, "");
}

// Chains and wheels are tested before Offer, so that one which is also an Offer gets its special
// listener. Other types and null pointers get none. Each call appends, so a feature passed twice
// would report its events twice.
void FeatureTracker::Initialize(const std::vector<std::shared_ptr<IFeature>>& features) {
    for (const auto& feature : features) {
        if (const auto chain = std::dynamic_pointer_cast<NPO>(feature))
            _listeners.push_back(std::make_unique<NPOListener>(chain));
        else if (const auto wheel = std::dynamic_pointer_cast<Spin>(feature))
            _listeners.push_back(std::make_unique<SpinListener>(wheel));
        else if (std::dynamic_pointer_cast<Offer>(feature))
            _listeners.push_back(std::make_unique<FeatureListener>(feature));
    }
}

}  // namespace ombrik::Tesker
