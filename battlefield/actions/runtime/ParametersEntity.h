#pragma once

#include <memory>

#include "battlefield/actions/runtime/Action.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ActionSequenceRunner;

// An object that an action has put into the scene, where it carries on the action's work.
class ParametersEntity : public Component {
    DESCRIBED_CLASS(ParametersEntity, Component)

public:
    virtual void Initialize(const LiveContext& context) { _context = context; }
    virtual void Refresh() {}

protected:
    LiveContext _context;
};

// Performs actions of its own, and undoes them when it goes.
class ActionExecutorEntity : public ParametersEntity, public IActionSourceView {
    DESCRIBED_CLASS(ActionExecutorEntity, ParametersEntity)

public:
    void Initialize(const LiveContext& context) override;
    Ref<ombrik::Animator> Animator() const override { return _animator; }
    Ref<SceneObject> Transform() const override { return Owner(); }
    std::span<const GameObjectReference> ReferencedGameObjects() const override {
        return _referencedGameObjects;
    }

    void OnDestroyed() override;

private:
    ActionDataList _actionsData;
    Ref<ombrik::Animator> _animator;
    std::vector<GameObjectReference> _referencedGameObjects;
    std::shared_ptr<ActionSequenceRunner> _runner;
};

// Shows a link to a unit while that lives.
class LinkEntity : public ParametersEntity {
    DESCRIBED_CLASS(LinkEntity, ParametersEntity)

public:
    void Refresh() override;

    void LateUpdate() override;

private:
    TroopParameter _targetParameter;
    Ref<SceneObject> _root;          // shown while the link holds
    Ref<SceneObject> _targetAnchor;  // follows the unit
    Vec3 _targetOffset;
    Ref<TroopController> _target;
};

}  // namespace ombrik
