#include "tutorial/firstlevel/FieldPanel.h"

#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(FieldPanel, _mostWidth, _mostHeight, _margin)

void FieldPanel::LateUpdate() {
    const Rect picture = CameraManager2D::Instance()->Cam()->Bounds();
    const auto shape = RectTransform::Of(*Owner());
    const float scale =
        std::min(_mostWidth * picture.Width / shape->Width(), _mostHeight * picture.Height / shape->Height());
    Owner()->SetLocalScale({scale, scale, 1});
    const Vec3 corner{picture.X + picture.Width - _margin - shape->Width() * scale / 2,
                      picture.Y + _margin + shape->Height() * scale / 2, 0};
    Owner()->SetPosition(corner + Owner()->Parent()->LocalPosition());
}

}  // namespace ombrik
