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
    // The rewards that the player hasn't received yet, and the location with which they are booked.
    virtual std::vector<PendingReward> GetPendingRewards() const = 0;
    virtual TransactionLocation Location() const = 0;
    virtual bool CanTerminate(DateTime now) const { return true; }
    // Called when the ended feature has been paid out. True keeps the save, if the clock was wrong and the feature goes on.
    virtual bool StaysAfterEnd() { return false; }
    bool HasPendingRewards() const { return !GetPendingRewards().empty(); }
};

class LiveOpsSave : public ServerBaseData {
    DESCRIBED_CLASS(LiveOpsSave, ServerBaseData)

public:
    // By the feature's DictionaryID. Saves of features that this build doesn't know are kept unchanged.
    OrderedMap<std::string, OrUnknown<LiveFeatureSave>> LiveFeatureSaves;
};

}  // namespace ombrik
