#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// A canvas in the world at the lower right of the visible battlefield, as large as possible there. Its parent
// can move it.
class FieldPanel : public Component {
    DESCRIBED_CLASS(FieldPanel, Component)

public:
    void LateUpdate() override {
        const Rect picture = CameraManager2D::Instance()->Cam()->Bounds();
        const auto shape = RectTransform::Of(*Owner());
        const float scale = std::min(_mostWidth * picture.Width / shape->Width(),
                                     _mostHeight * picture.Height / shape->Height());
        Owner()->SetLocalScale({scale, scale, 1});
        const Vec3 corner{picture.X + picture.Width - _margin - shape->Width() * scale / 2,
                          picture.Y + _margin + shape->Height() * scale / 2, 0};
        Owner()->SetPosition(corner + Owner()->Parent()->LocalPosition());
    }

private:
    float _mostWidth = 0.95f, _mostHeight = 0.37f;  // as parts of the view
    float _margin = 0.4f;                           // in units of the world
};
DESCRIBE(FieldPanel, _mostWidth, _mostHeight, _margin)

}  // namespace ombrik
