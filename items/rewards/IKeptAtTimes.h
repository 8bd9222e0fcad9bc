#pragma once

#include "items/ItemSO.h"

namespace ombrik {

// An item that somebody keeps only at times. What a run has earned of it stays pending until then.
class IKeptAtTimes {
public:
    virtual ~IKeptAtTimes() = default;
    virtual bool CanBeGiven() const = 0;
};

inline bool CanBeGiven(const ItemSO& item) {
    const auto* atTimes = dynamic_cast<const IKeptAtTimes*>(&item);
    return !atTimes || atTimes->CanBeGiven();
}

}  // namespace ombrik
