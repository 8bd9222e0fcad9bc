#pragma once

#include <optional>
#include <string>

#include "platform/core/Event.h"
#include "platform/data/DateTime.h"

namespace ombrik {

struct FeatureInstance;

// One run of a live feature.
struct LiveFeatureDefinition {
    explicit LiveFeatureDefinition(const FeatureInstance& instance);
    bool operator==(const LiveFeatureDefinition& other) const { return DictionaryID == other.DictionaryID; }

    std::string ID;
    std::string DictionaryID;  // the key of what the player has saved of it
    DateTime EndDate;          // in whole minutes
    std::optional<DateTime> StartDate;
};

// Keeps what players have reached in live features, see LiveOpsSave.
class SaveHandler {
public:
    // Ends a run: what it still owes is paid and shown. Nothing happens without a save, or while that can't end.
    static void TerminateLiveFeature(const LiveFeatureDefinition& feature);
    static Event<LiveFeatureDefinition>& OnLocalLiveFeatureTerminated();
};

}  // namespace ombrik
