#pragma once

#include <functional>
#include <utility>

#include "platform/core/Event.h"
#include "platform/core/Object.h"

namespace ombrik {

// Knows whether a price can be paid now, and tells its listeners whenever it has checked again. Nobody has to poll it.
class PurchasableChecker : public Object {
    DESCRIBED_CLASS(PurchasableChecker, Object)

public:
    bool IsPurchasable() const { return _isPurchasable; }
    // Also calls the listener at once.
    Connection Register(std::function<void(bool isPurchasable)> listener) {
        const auto connection = _onAvailabilityRefreshed.Add(listener);
        listener(_isPurchasable);
        return connection;
    }

protected:
    void SetPurchasable(bool isPurchasable) {
        if (std::exchange(_isPurchasable, isPurchasable) != isPurchasable) RefreshAvailability();
    }
    void RefreshAvailability() { _onAvailabilityRefreshed.Raise(_isPurchasable); }

private:
    bool _isPurchasable = false;
    Event<bool> _onAvailabilityRefreshed;
};

}  // namespace ombrik
