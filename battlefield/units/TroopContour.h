#pragma once

#include <vector>

#include "platform/draw/Renderer.h"

namespace ombrik {

class Bitmap;
class SpriteRenderer;

// The line around a unit that says whose it is. It lies in a sorting group of its own, so that those of an army can be
// drawn below all its bodies: then they close to one line around the army. CrowdView says where it belongs.
//
// Body, legs and jaw share a picture of their line, made as the unit stands at rest, since crowds are drawn in each frame.
class TroopContour : public Renderer {
    DESCRIBED_CLASS(TroopContour, Renderer)

public:
    static constexpr Color AllyColor{91 / 255.0f, 231 / 255.0f, 74 / 255.0f, 1};
    static constexpr float BeastSize = 1.4f;  // of its body, compared with its like

    enum class Army { Enemy, Ally, Beast };  // a beast has a line of its own, and a thicker one
    void Show(Army army, int layer);

    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    void OnCreated() override;

private:
    // Sprites that move together with the first one.
    struct Shape {
        struct Part {
            Ref<SpriteRenderer> Picture;
            Affine Place;  // seen from the first one

            bool IsShown() const;
            Rect Area() const;
        };
        std::vector<Part> Parts;

        Rect Area() const;
        Bitmap Silhouette(float scale) const;  // with so many pixels for a unit of length
    };
    void Draw(const Shape& shape, Painter& painter, const Affine& toScreen) const;

    Ref<SceneObject> _body;
    Ref<SortingGroup> _group;
    std::vector<Shape> _shapes;
    float _size = 1;  // of the body at rest
    Army _army{};
    bool _isShown = false;
};

}  // namespace ombrik
