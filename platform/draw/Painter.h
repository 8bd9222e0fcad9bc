#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/draw/Affine.h"

namespace ombrik {

class MaterialProperties;
class Sprite;
class Texture;

enum class Blend { Normal, Additive, Multiply };

// Which part of a picture shows: a bar that grows from an edge, or a clock hand's sweep.
struct Fill {
    enum class Shape { Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };
    Shape From = Shape::Whole;  // the sweeps begin at the top
    float Amount = 1;
};

struct SpriteLook {
    Color Tint{1, 1, 1, 1};
    std::optional<Color> TopTint;  // makes the tint a gradient from the bottom to the top
    bool IsFlippedX = false;
    bool IsFlippedY = false;
    ombrik::Blend Blend = ombrik::Blend::Normal;
    ombrik::Fill Fill;
    const MaterialProperties* Material = nullptr;  // only read during the call
};

struct MeshVertex {
    Vec2 Position;
    Color Tint{1, 1, 1, 1};
    Vec2 Uv{0, 0};  // (0, 0) is the bottom left corner of the picture
};

// Draws one frame, each thing over those before. It collects what it can into few calls to the graphics card:
// neighbours that show the same picture are one call.
//
// A transform leads from the caller's coordinates to pixels of the screen, both with y up.
class Painter {
public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    void DrawSprite(const Sprite& sprite, const Rect& area, const Affine& transform,
                    const SpriteLook& look = {});
    // Stretches only the middle: the borders keep their size, `borderScale` units for each of the sprite's
    // pixels.
    void DrawSliced(const Sprite& sprite, const Rect& area, const Affine& transform,
                    const SpriteLook& look = {}, float borderScale = 1);

    void DrawRect(const Rect& area, const Affine& transform, Color color, std::optional<Color> topColor = {});
    // Through all points, with round joints and ends. Width and colour run evenly from one end to the other.
    void DrawLine(std::span<const Vec2> points, float width, Color color, const Affine& transform);
    void DrawLine(std::span<const Vec2> points, float startWidth, float endWidth, Color startColor,
                  Color endColor, const Affine& transform);
    // Any triangles; without a sprite they are plain colours. `size` is the picture's size in the caller's
    // coordinates, from which its sharpness follows.
    void DrawTriangles(const Sprite* sprite, Vec2 size, std::span<const MeshVertex> vertices,
                       std::span<const int> indices, const Affine& transform, Blend blend = Blend::Normal);
    // For those who make their textures themselves.
    void DrawTexture(const std::shared_ptr<Texture>& texture, const Rect& area, const Affine& transform,
                     Color tint);

    // Until the clip is taken away, nothing outside this part of the screen changes. Clips narrow each other.
    void PushClip(const Rect& pixels);
    void PopClip();

    // All that was collected goes to the graphics card.
    void Flush();
};

}  // namespace ombrik
