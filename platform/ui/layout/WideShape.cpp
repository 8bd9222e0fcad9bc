#include "platform/ui/layout/WideShape.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Enlarged, _width, _largest)
DESCRIBE(TwoColumns)
DESCRIBE(LeastHeight, _height, (_growing, Optional), _around, _keepsFilling)
DESCRIBE(WideShape, _shape, _scale)

namespace {

void FillParent(SceneObject& object, float scale) {
    const float margin = (1 - 1 / scale) / 2;
    RectTransform::Of(object)->SetAnchors({margin, margin}, {1 - margin, 1 - margin});
    object.SetLocalScale({scale, scale, 1});
}

}  // namespace

float Enlarged::Scale() const {
    return std::min(_largest, RectTransform::Of(*Owner())->ParentSize().X / _width);
}

void Enlarged::Show(float scale) const { FillParent(*Owner(), scale); }

bool TwoColumns::Fit() { return 10 * Display::Width() >= 11 * Display::Height(); }

void LeastHeight::Update() {
    const float height = std::max(_height, _growing ? _growing->Height() + _around : 0);
    const float scale = std::min(1.0f, RectTransform::Of(*Owner())->ParentSize().Y / height);
    if (_keepsFilling) return FillParent(*Owner(), scale);
    Owner()->SetLocalScale({scale, scale, 1});
}

void WideShape::Fit() {
    const bool isWide = TwoColumns::Fit();
    if (isWide == _isWide && (!isWide || _scale == 1)) return;
    const auto rect = RectTransform::Of(*Owner());
    if (isWide != _isWide) {
        if (isWide) {
            _usualShape = {rect->AnchorMin(), rect->AnchorMax(), rect->Pivot(), rect->AnchoredPosition(),
                           rect->SizeDelta()};
            _usualScale = Owner()->LocalScale().X;
        }
        rect->SetShape(isWide ? RectShape::FromText(_shape) : _usualShape);
        _isWide = isWide;
        _room = 0;
    }
    const float room = rect->ParentSize().X;
    if (room == _room) return;
    _room = room;
    const bool isFixed = rect->AnchorMin().X == rect->AnchorMax().X && rect->Width() > 0;
    const float scale = !isWide ? _usualScale : isFixed ? std::min(_scale, room / rect->Width()) : _scale;
    Owner()->SetLocalScale({scale, scale, 1});
}

}  // namespace ombrik
