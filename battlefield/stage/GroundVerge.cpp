#include "battlefield/stage/GroundVerge.h"

#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GroundVerge)

void GroundVerge::OnCreated() {
    _height = Owner()->LocalPosition().Y;
    SetEnabled(Display::IsOpen());
}

void GroundVerge::LateUpdate() {
    const auto view = CameraManager2D::Instance();
    if (!view) return;
    Vec3 place = Owner()->LocalPosition();
    place.Y = _height + std::min(view->Cam()->LowestGroundShift(), 0.0f);
    Owner()->SetLocalPosition(place);
}

}  // namespace ombrik
