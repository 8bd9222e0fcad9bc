/*
 * Declares a component that ties its object to a TargetID and carries one of three registration
 * behaviours, WhileEnabled by default, with a flag for whether it has registered.
 */
#pragma once

#include <string>

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/scene/Component.h"

namespace ombrik {

DESCRIBED_ENUM(RegisterBehaviourType, OnCreated, OnFirstActivation, WhileEnabled)

// Lets lessons point at its object:
//
//     "TutorialTarget": "UIMenu_FightButton"
class TutorialTarget : public Component {
    DESCRIBED_CLASS(TutorialTarget, Component)

public:
    std::string TargetID;
    Event<> OnTargetDisabled;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void Register();
    // Const, so it can't reset _hasRegistered; a caller that isn't const has to.
    void Unregister() const;

    RegisterBehaviourType _registerBehaviourType = RegisterBehaviourType::WhileEnabled;
    bool _hasRegistered = false;
};

}  // namespace ombrik
