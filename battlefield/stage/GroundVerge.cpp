#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Scenery in front of those who fight. It lies as much lower as the camera draws them lower.
class GroundVerge : public Component {
    DESCRIBED_CLASS(GroundVerge, Component)

public:
    void OnCreated() override {
        _height = Owner()->LocalPosition().Y;
        SetEnabled(Display::IsOpen());
    }
    void LateUpdate() override {
        const auto view = CameraManager2D::Instance();
        if (!view) return;
        Vec3 place = Owner()->LocalPosition();
        place.Y = _height + std::min(view->Cam()->LowestGroundShift(), 0.0f);
        Owner()->SetLocalPosition(place);
    }

private:
    float _height = 0;  // without a fight
};
DESCRIBE(GroundVerge)

}  // namespace ombrik
