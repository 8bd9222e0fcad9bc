#pragma once

#include "platform/physics/Rigidbody.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A conveyor belt: whatever lies on it moves with it.
class ConveyerController : public Component, public IContactListener {
    DESCRIBED_CLASS(ConveyerController, Component)

public:
    void OnContact(const Contact& contact) override;

private:
    Vec2 _forceVector;
};

}  // namespace ombrik
