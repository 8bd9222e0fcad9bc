/*
 * Turns objects, steadily or to a fixed rotation, and writes the build version into a label.
 */
#include "common/components/SceneHelpers.h"

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/TextLabel.h"
#include "platform/system/Build.h"

namespace ombrik {

DESCRIBE(Rotator, _rotation)
DESCRIBE(GameVersionDisplay, (_text, Optional))
DESCRIBE(ItemRescaleRotationController, _rotation)

void Rotator::Update() {
    // Scaled by the frame's length to keep the speed independent of the frame rate: 90 degrees a
    // second make 1.8 in a frame of 0.02 s.
    const Vec3 turn = _rotation * static_cast<float>(Clock::DeltaTime());
    Owner()->SetLocalRotation(Owner()->LocalRotation() * Quaternion::FromEuler(turn));
}

void GameVersionDisplay::OnCreated() {
    if (_text) _text->SetText("v" + build::Version());
}

void ItemRescaleRotationController::DoRotate() {
    Owner()->SetLocalRotation(Quaternion::FromEuler(_rotation));
}

}  // namespace ombrik
