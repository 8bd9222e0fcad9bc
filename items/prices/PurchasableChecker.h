#pragma once

#include <functional>
#include <utility>

#include "platform/core/Event.h"
#include "platform/core/Object.h"

namespace ombrik {

// Tells whether a price can be paid now, and everybody who asked whenever that is judged anew. Nothing polls.
class PurchasableChecker : public Object {
    DESCRIBED_CLASS(PurchasableChecker, Object)

public:
    bool IsPurchasable() const { return _isPurchasable; }
    // Calls the listener at once, too.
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
