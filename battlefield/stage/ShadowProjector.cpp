/*
 * Holds a shadow at a stored ground height and scales it by how far the tracked object is above
 * that. OnFirstFrame reads height and scale from the scene if _initializeOnStart is set.
 */
#include "battlefield/stage/ShadowProjector.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ShadowProjector, _shadowTransform, _trackingTransform, _initializeOnStart)

void ShadowProjector::OnFirstFrame() {
    if (!Display::IsOpen()) SetEnabled(false);
    if (!_initializeOnStart) return;
    _yPosition = _trackingTransform->Position().Y;
    _startingScale = _shadowTransform->LocalScale();
}

void ShadowProjector::LateUpdate() {
    Vec3 position = _shadowTransform->Position();
    position.Y = _yPosition;
    _shadowTransform->SetPosition(position);
    const float height = std::max(_trackingTransform->Position().Y - _yPosition, 0.0f);
    const float length = _startingScale.Length();
    // A starting scale of length 5 at height 4 loses 4 * 0.25 / 5, so 0.8 remains.
    const float left = length == 0 ? 0 : std::max(0.0f, 1 - height * ScaleUnitPerYOffset / length);
    _shadowTransform->SetLocalScale(_startingScale * left);
}

}  // namespace ombrik
