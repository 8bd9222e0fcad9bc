#include "platform/data/Describe.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A conveyor belt: whatever lies on it moves with it.
class ConveyerController : public Component, public IContactListener {
    DESCRIBED_CLASS(ConveyerController, Component)

public:
    void OnContact(const Contact& contact) override {
        if (!contact.OtherBody) return;
        contact.OtherBody->AngularVelocity = 0;
        contact.OtherBody->Velocity = _forceVector / contact.OtherBody->Mass;
    }

private:
    Vec2 _forceVector;
};
DESCRIBE(ConveyerController, _forceVector)

}  // namespace ombrik
