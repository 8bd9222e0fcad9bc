#pragma once

#include <string>

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// Fills its parent, and shows all that lies in it larger where the screen is wide enough: what is made for phones would be
// small on a tablet.
class Enlarged : public Component {
    DESCRIBED_CLASS(Enlarged, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Update(); }
    void Update() override { Show(Scale()); }

protected:
    float Scale() const;
    void Show(float scale) const;
    float _width = 1080;  // has to fit

private:
    float _largest = 1.3333f;
};

// Pages in one column on high and on square screens, and in two on wide ones: as large as both columns fit beside each
// other. Elements below it take their WideShape with the second column.
class TwoColumns : public Enlarged {
    DESCRIBED_CLASS(TwoColumns, Enlarged)

public:
    TwoColumns() { _width = 2160; }
    static bool Fit();  // two of them
    void Update() override { Show(Fit() ? Scale() : 1); }
};

// Is made smaller as a whole while its parent is lower than that: for what can't scroll.
class LeastHeight : public Component {
    DESCRIBED_CLASS(LeastHeight, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Update(); }
    void Update() override;

private:
    float _height = 0;
    bool _keepsFilling = false;  // its parent, so that a window in it can grow to the height that it asked for
};

// The place and size that the element beside it has while the screen is half as wide again as high, or wider. There is
// less height for everything then, and room beside it:
//
//     "rect": "top *x700", "WideShape": "left 50%x*"
class WideShape : public Component {
    DESCRIBED_CLASS(WideShape, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override;
    void Update() override { Fit(); }

private:
    void Fit();

    std::string _shape;  // as in "rect"
    RectShape _usualShape;
    float _scale = 1, _usualScale = 1;
    bool _isWide = false;
    bool _isColumn = false;
};

}  // namespace ombrik
