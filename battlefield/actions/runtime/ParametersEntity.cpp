/*
 * Scene objects that carry on an action's work with the context they are given. One runs its own
 * list of actions from Initialize on and undoes them when destroyed. The other looks up a unit in
 * Refresh and moves an anchor along with it in LateUpdate, for as long as its root is active.
 */
#include "battlefield/actions/runtime/ParametersEntity.h"

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "framework/sequences/SequenceService.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ParametersEntity)
DESCRIBE(ActionExecutorEntity, _actionsData, (_animator, Optional), _referencedGameObjects)
DESCRIBE(LinkEntity, _targetParameter, _root, _targetAnchor, _targetOffset)

void ActionExecutorEntity::Initialize(const LiveContext& context) {
    ParametersEntity::Initialize(context);
    // Must be set before the runner is built, because each action copies its references when it is
    // made.
    _context.References.SourceView = this;
    _runner = std::make_shared<ActionSequenceRunner>(_actionsData, _context, "ActionExecutorEntity");
    Run(_runner);
}

void ActionExecutorEntity::OnDestroyed() {
    if (!_runner) return;
    // Undoes what has ended and marks the running action, which is then undone when it is disposed
    // of.
    _runner->CleanupAll();
    Cancel(_runner);
}

void LinkEntity::Refresh() {
    _target = _context.Parameters->GetParameter(_targetParameter);
    _root->SetActive(_target && _target->IsAlive());
}

void LinkEntity::LateUpdate() {
    if (!_root->IsActive()) return;
    // When the unit no longer exists, the parameter is read again, which either finds another
    // living unit or hides the root.
    if (!_target) return Refresh();
    const Ref<SceneObject> point = _target->References->TargetPointProjectile;
    _targetAnchor->SetPosition(point->Position() + _targetOffset);
    _targetAnchor->SetRotation(point->Rotation());
}

}  // namespace ombrik
