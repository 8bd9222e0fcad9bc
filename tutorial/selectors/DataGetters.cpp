/*
 * Finds a step's scene object by looking up its target ID in the shared registry, and returns null
 * instead of failing while there is no registry.
 */
#include "tutorial/selectors/DataGetters.h"

#include "collection/gears/GearView.h"
#include "platform/data/Describe.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik::FTUE {

DESCRIBE(GearViewGetter, _operationType)
DESCRIBE(MigrationValuesGetter, _operationType)
DESCRIBE(ITransformSelector)
DESCRIBE(GetFromTutorialTarget, _targetID)

Ref<SceneObject> GetFromTutorialTarget::GetTransform() const {
    const auto registry = TutorialTargetRegistry::Instance();
    return registry ? registry->GetTarget(_targetID) : nullptr;
}

}  // namespace ombrik::FTUE
