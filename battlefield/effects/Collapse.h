#pragma once

#include <vector>

#include "platform/draw/Renderer.h"

namespace ombrik {

class Sprite;
class SpriteRenderer;

// A building that falls apart where it stood: it trembles, its walls break into pieces that tip over, and they lie there
// as rubble. A part of what is shown when its unit dies.
class Collapse : public Renderer {
    DESCRIBED_CLASS(Collapse, Renderer)

public:
    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    void OnEnabled() override;

private:
    // All places are those of the picture, with its feet at the origin.
    struct Piece {
        std::vector<Vec2> Corners;
        // Where it broke from its neighbours, inside the building's shape.
        std::vector<std::vector<Vec2>> Cracks;
        Vec2 Middle, Rest;  // where it is at first, and at last
        float Turn = 0, Delay = 0;
    };

    void Break();
    Affine Movement(const Piece& piece, float seconds) const;

    Ref<SpriteRenderer> _building;
    float _trembles = 0.25f, _falls = 0.7f;  // seconds

    Ref<Sprite> _picture;
    Affine _place;  // of the building in the world
    Rect _area;
    std::vector<Piece> _pieces;
    double _start = 0;
};

}  // namespace ombrik
