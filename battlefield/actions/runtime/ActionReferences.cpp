/*
 * Describes the record of a named scene object and unhooks a source's triggers in one go.
 */
#include "battlefield/actions/runtime/ActionReferences.h"

#include <utility>

#include "battlefield/actions/triggers/Trigger.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GameObjectReference, ID, GameObject)

void IActionSource::UnhookAllTriggers() {
    // The list is emptied first, so an Unhook that calls RemoveTrigger can't disturb the loop.
    for (const auto& trigger : std::exchange(_hookedTriggers, {})) trigger->Unhook();
}

}  // namespace ombrik
