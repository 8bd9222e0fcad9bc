#include "board/spare/ConveyerController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ConveyerController, _forceVector)

void ConveyerController::OnContact(const Contact& contact) {
    if (!contact.OtherBody) return;
    contact.OtherBody->AngularVelocity = 0;
    contact.OtherBody->Velocity = _forceVector / contact.OtherBody->Mass;
}

}  // namespace ombrik
