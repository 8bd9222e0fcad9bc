#pragma once

#include <memory>
#include <string>
#include <vector>

#include "items/rewards/RewardsSave.h"
#include "items/rewards/TransactionLocation.h"
#include "platform/data/DateTime.h"
#include "platform/data/OrUnknown.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// What the player has reached in one live feature, as long as that runs.
class LiveFeatureSave : public Described {
    DESCRIBED_CLASS(LiveFeatureSave, Described)

public:
    // What the feature still owes, and where that is booked.
    virtual std::vector<PendingReward> GetPendingRewards() const = 0;
    virtual TransactionLocation Location() const = 0;
    virtual bool CanTerminate(DateTime now) const { return true; }
    // All is paid. True for a save that stays, since the clock that said so may be wrong and the feature go on.
    virtual bool StaysAfterEnd() { return false; }
    bool HasPendingRewards() const { return !GetPendingRewards().empty(); }
};

class LiveOpsSave : public ServerBaseData {
    DESCRIBED_CLASS(LiveOpsSave, ServerBaseData)

public:
    // By the feature's DictionaryID. What features have saved that this build doesn't know stays as it is.
    OrderedMap<std::string, OrUnknown<LiveFeatureSave>> LiveFeatureSaves;
};

}  // namespace ombrik
