/*
 * Maps the configuration's state to JSON keys and passes both static queries on to the current
 * backend. Current returns a reference to the backend's own data; with the local backend that
 * exists only after Initialize has loaded the settings.
 */
#include "sdk_bridge/RemoteConfigState.h"

#include "platform/data/Describe.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

DESCRIBE(PlaxonEntry, (Id, "id"), (Name, "name"))
DESCRIBE(PlaxonSandbox, (Id, "id"), (Name, "name"), (Classes, "classes"))
DESCRIBE(PlaxonPersistentData, (SavedServer, "server"), (SavedStatus, "status"), (SavedAppId, "appId"),
         (SavedVersionId, "versionId"), (SavedSegments, "segments"), (SavedABTests, "abTests"),
         (SavedCohorts, "cohorts"), (SavedSandbox, "sandbox"))

const PlaxonPersistentData& PlaxonPersistentData::Current() { return Grindle::Backend().RemoteConfigState(); }

std::map<std::string, std::string> GrindleVariables::GetGRParams() {
    return Grindle::Backend().RequestParameters();
}

}  // namespace ombrik
