#pragma once

#include <memory>
#include <vector>

#include "liveops/offers/IFeature.h"

namespace ombrik::Tesker {

class TransactionReceipt;

// Reports what happens to one feature to analytics, and makes the store's own events say which offer the
// player is buying.
class FeatureListener {
public:
    explicit FeatureListener(std::shared_ptr<IFeature> feature);
    virtual ~FeatureListener() = default;

protected:
    // The one that is being bought.
    virtual std::shared_ptr<IFeature> ClickedFeature() const { return _feature; }
    virtual void OnFeatureStatusChanged(const std::string& status);
    virtual bool IsPurchaseOver(const std::string& status) const;
    virtual bool IsTransactionSuccess(const std::string& status) const;
    virtual void AddContextParams();
    virtual void RemoveContextParams();

    std::shared_ptr<IFeature> _feature;

private:
    std::shared_ptr<TransactionReceipt> GetTransaction() const;  // null when none is under way
    bool IsNonCashTransaction(const std::string& status) const;
    void TrackNonCashTransaction();

    std::vector<ScopedConnection> _connections;
};

// Creates a listener for each single offer, wheel and chain.
class FeatureTracker {
public:
    void Initialize(const std::vector<std::shared_ptr<IFeature>>& features);

private:
    std::vector<std::unique_ptr<FeatureListener>> _listeners;
};

}  // namespace ombrik::Tesker
