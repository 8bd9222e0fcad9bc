#include <algorithm>
#include <string>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

namespace {

void FillParent(SceneObject& object, float scale) {
    const float margin = (1 - 1 / scale) / 2;
    RectTransform::Of(object)->SetAnchors({margin, margin}, {1 - margin, 1 - margin});
    object.SetLocalScale({scale, scale, 1});
}

}  // namespace

// Fills its parent, and shows everything in it larger where the screen is wide enough: pages that are made
// for phones would be small on a tablet.
class Enlarged : public Component {
    DESCRIBED_CLASS(Enlarged, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Update(); }
    void Update() override { Show(Scale()); }

protected:
    float Scale() const { return std::min(_largest, RectTransform::Of(*Owner())->ParentSize().X / _width); }

    void Show(float scale) const { FillParent(*Owner(), scale); }
    float _width = 1080;  // the width that must fit in any case

private:
    float _largest = 1.3333f;
};
DESCRIBE(Enlarged, _width, _largest)

// Pages that have one column on high and square screens, and two on wide ones. They are as large as possible
// with both columns side by side. Elements below it use their WideShape when there are two.
class TwoColumns : public Enlarged {
    DESCRIBED_CLASS(TwoColumns, Enlarged)

public:
    TwoColumns() { _width = 2160; }
    // Whether the screen has room for two.
    static bool Fit() { return 10 * Display::Width() >= 11 * Display::Height(); }

    void Update() override { Show(Fit() ? Scale() : 1); }
};
DESCRIBE(TwoColumns)

// Shrinks as a whole if its parent is lower than this height: for pages that can't scroll.
class LeastHeight : public Component {
    DESCRIBED_CLASS(LeastHeight, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Update(); }
    void Update() override {
        const float height = std::max(_height, _growing ? _growing->Height() + _around : 0);
        const float scale = std::min(1.0f, RectTransform::Of(*Owner())->ParentSize().Y / height);
        if (_keepsFilling) return FillParent(*Owner(), scale);
        Owner()->SetLocalScale({scale, scale, 1});
    }

private:
    float _height = 0;
    Ref<RectTransform> _growing;  // optional: something below that grows, and needs so much room around it
    float _around = 0;
    bool _keepsFilling = false;  // still fills its parent, so that a window in it can grow to its full height
};
DESCRIBE(LeastHeight, _height, (_growing, Optional), _around, _keepsFilling)

// The place and size of the element while the screen is wide enough for two columns. Such a screen has less
// height, but room at the sides:
//
//     "rect": "top *x700", "WideShape": "left 50%x*"
//
// With a "scale" it is drawn larger there, as far as its parent has room.
class WideShape : public Component {
    DESCRIBED_CLASS(WideShape, Component)

public:
    using Requires = RectTransform;

    // Refuses what is no shape: only few screens would show it.
    void OnRead() const { RectShape::FromText(_shape); }
    void OnEnabled() override { Fit(); }
    void Update() override { Fit(); }

private:
    void Fit() {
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

    std::string _shape;  // as in "rect"
    RectShape _usualShape;
    float _scale = 1, _usualScale = 1;
    float _room = 0;  // the parent's width for which the scale was last set
    bool _isWide = false;
};
DESCRIBE(WideShape, _shape, _scale)

}  // namespace ombrik
