#include "battlefield/units/TroopAnimationController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopAnimationController, _animator)

void TroopAnimationController::OnCreated() {
    ValueMultiplierHelper.OnMultiplierChanged.Add(
        std::function<void(float)>([this](float speed) { _animator->SetSpeed(speed); }));
}

}  // namespace ombrik
