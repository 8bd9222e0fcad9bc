#pragma once

#include <memory>
#include <optional>
#include <span>

#include "platform/data/Enumeration.h"
#include "platform/draw/Affine.h"
#include "platform/draw/Rasterizer.h"

namespace ombrik {

class MaterialProperties;
class Sprite;

// Which part of a picture shows: a bar that grows from an edge, or the sweep of a clock's hand from the top.
DESCRIBED_ENUM(FillShape, Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise)

struct SpriteLook {
    Color Tint;
    std::optional<Color> TopTint;  // makes the tint run from the bottom to the top
    bool IsFlippedX = false;
    bool IsFlippedY = false;
    ombrik::Blend Blend = ombrik::Blend::Normal;
    FillShape Fill = FillShape::Whole;
    float FillAmount = 1;
    const MaterialProperties* Material = nullptr;  // only read during the call
};

struct MeshVertex {
    Vec2 Position;
    Vec2 Uv{0, 0};  // (0, 0) is the bottom left corner of the picture
    Color Tint;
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
    // pixels, unless the area is too small for them.
    void DrawSliced(const Sprite& sprite, const Rect& area, const Affine& transform,
                    const SpriteLook& look = {}, float borderScale = 1);

    void DrawRect(const Rect& area, const Affine& transform, Color color, std::optional<Color> topColor = {});
    // Through all points. Width and colour run evenly from one end to the other.
    void DrawLine(std::span<const Vec2> points, float startWidth, float endWidth, Color startColor,
                  Color endColor, const Affine& transform);
    // Any triangles, three indices each. Without a sprite they are plain colours; with one, `size` is the
    // picture's size in the caller's coordinates, from which its sharpness follows.
    void DrawTriangles(std::span<const MeshVertex> vertices, std::span<const int> indices,
                       const Affine& transform, const Sprite* sprite = nullptr, Vec2 size = {},
                       Blend blend = Blend::Normal);
    // For those who make their textures themselves.
    void DrawTexture(const std::shared_ptr<Texture>& texture, const Rect& area, const Affine& transform,
                     Color tint);

    // Until the clip is taken away, nothing outside this part of the screen changes. Clips narrow each other.
    void PushClip(const Rect& pixels);
    void PopClip();

    // Fades all that is drawn from now on.
    void SetOpacity(float opacity);

    // What was collected goes to the graphics card. The display does it at the end of the frame.
    void Flush();

private:
    void Draw(const Sprite& sprite, const Rect& area, const Affine& transform, const SpriteLook& look,
              float borderScale);

    class Batch;
    class PictureDrawing;
    std::unique_ptr<Batch> _batch;
};

}  // namespace ombrik
