#pragma once

#include <string>

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// Fills its parent, and shows everything in it larger where the screen is wide enough: pages that are made
// for phones would be small on a tablet.
class Enlarged : public Component {
    DESCRIBED_CLASS(Enlarged, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Update(); }
    void Update() override { Show(Scale()); }

protected:
    float Scale() const;
    void Show(float scale) const;
    float _width = 1080;  // the width that must fit in any case

private:
    float _largest = 1.3333f;
};

// Pages that have one column on high and square screens, and two on wide ones. They are as large as possible
// with both columns side by side. Elements below it use their WideShape when there are two.
class TwoColumns : public Enlarged {
    DESCRIBED_CLASS(TwoColumns, Enlarged)

public:
    TwoColumns() { _width = 2160; }
    static bool Fit();  // whether the screen has room for two
    void Update() override { Show(Fit() ? Scale() : 1); }
};

// Shrinks as a whole if its parent is lower than this height: for pages that can't scroll.
class LeastHeight : public Component {
    DESCRIBED_CLASS(LeastHeight, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Update(); }
    void Update() override;

private:
    float _height = 0;
    Ref<RectTransform> _growing;  // optional: something below that grows, and needs so much room around it
    float _around = 0;
    bool _keepsFilling = false;  // still fills its parent, so that a window in it can grow to its full height
};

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
    void Fit();

    std::string _shape;  // as in "rect"
    RectShape _usualShape;
    float _scale = 1, _usualScale = 1;
    float _room = 0;  // the parent's width for which the scale was last set
    bool _isWide = false;
};

}  // namespace ombrik
