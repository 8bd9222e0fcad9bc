/*
 * Builds the shared part of a feature run. The definition is made from the stored instance,
 * because the parameter has been moved from by then.
 */
#include "liveops/instances/FeatureInstanceWrapper.h"

#include "persistence/session/NakamaServer.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FeatureInstanceWrapper)

FeatureInstanceWrapper::FeatureInstanceWrapper(FeatureInstance instance, Ref<NakamaServer> server)
    : _instance(std::move(instance)), _server(std::move(server)), _featureDefinition(_instance) {}

}  // namespace ombrik
