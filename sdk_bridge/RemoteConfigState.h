#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(PlaxonServerType, tech, staging, dev)
DESCRIBED_ENUM(PlaxonStatus, live, wip, history)

// A segment, A/B test or cohort to which the device belongs.
struct PlaxonEntry {
    DESCRIBED_RECORD(PlaxonEntry)
    std::string Id;
    std::string Name;
};

struct PlaxonSandbox {
    DESCRIBED_RECORD(PlaxonSandbox)
    std::string Id;
    std::string Name;
    std::vector<std::string> Classes;
};

// The remote configuration that the SDK has chosen for this device. Usually the lists are empty and there is
// no sandbox.
struct PlaxonPersistentData {
    DESCRIBED_RECORD(PlaxonPersistentData)
    PlaxonServerType SavedServer = PlaxonServerType::tech;
    PlaxonStatus SavedStatus = PlaxonStatus::live;
    std::string SavedAppId;
    std::string SavedVersionId;
    std::vector<PlaxonEntry> SavedSegments;
    std::vector<PlaxonEntry> SavedABTests;
    std::vector<PlaxonEntry> SavedCohorts;
    std::optional<PlaxonSandbox> SavedSandbox;

    static const PlaxonPersistentData& Current();
};

class GrindleVariables {
public:
    // The parameters that the SDK adds to requests of other packages.
    static std::map<std::string, std::string> GetGRParams();
};

}  // namespace ombrik
