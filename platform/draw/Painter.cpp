/*
 * Turns sprites, rectangles, lines and meshes into triangles with pixel corners and hands them to
 * the rasterizer in batches. A sprite passes through `Effects`, which reads its material, and
 * `PictureDrawing`, which picks a pixel size and lays one or more forms of the picture over each
 * other, with textures from the cache. Everything ends in one `Batch`, which collects triangles as
 * long as texture, blend and clip stay the same. The order of calls is the order on the screen,
 * and the last triangles wait until `Flush`.
 */
#include "platform/draw/Painter.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "platform/core/Error.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Material.h"
#include "platform/draw/PictureForms.h"
#include "platform/draw/PicturePieces.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/TextureCache.h"

namespace ombrik {

namespace {

constexpr int LongestSide = 2048;  // of a picture in pixels: enough for a whole screen

// Fades a colour.
Color Times(Color color, float alpha) { return color.WithAlpha(color.A * alpha); }

int PixelsOf(float size) { return std::clamp(int(std::lround(size)), 1, LongestSide); }

// The number is part of the cache's key. `Outline` has to stay last, so that 3 plus a line of 6
// pixels, 9, means no other form.
enum Form { Colored, Grey, Silhouette, Outline };  // an outline's width is added to its number

// What a material asks for, as far as it can be drawn.
struct Effects {
    float Alpha = 1;
    float Greyness = 0;
    Color Overlay{1, 1, 1, 0};
    Color White{1, 1, 1, 0};
    float Flash = 0;
    Color OutlineColor{0, 0, 0, 0};
    float OutlineWidth = 0;
    float ClippedBelow = 0;
    Vec2 Offset;
    const Sprite* Texture = nullptr;

    explicit Effects(const MaterialProperties* material) {
        if (!material || material->IsEmpty()) return;
        // Both fade together: an `_Alpha` of 0.8 and a `_FadeAmount` of 0.25 give 0.8 * 0.75 =
        // 0.6.
        Alpha =
            material->GetFloat("_Alpha", 1) * (1 - std::clamp(material->GetFloat("_FadeAmount"), 0.f, 1.f));
        Greyness = std::clamp(material->GetFloat("_GreyscaleBlend"), 0.f, 1.f);
        Flash = std::clamp(material->GetFloat("_FlashAmount"), 0.f, 1.f);
        White.A = std::clamp(material->GetFloat("_WhiteOverlayAmount"), 0.f, 1.f);
        Overlay =
            Times(material->GetColor("_HitEffectColor", Overlay), material->GetFloat("_HitEffectBlend", 1));
        OutlineColor =
            Times(material->GetColor("_OutlineColor", OutlineColor), material->GetFloat("_OutlineAlpha", 1));
        OutlineWidth = material->GetFloat("_OutlineWidth", 0.02f);
        const Vec2 remap = material->GetVector("_RemapY", {0, 1});
        if (material->Has("_ClipUvDown")) {
            // With `_RemapY` (0.2, 0.8) a clip of 0.5 cuts at 0.2 + 0.6 * 0.5 = 0.5 of the height.
            ClippedBelow = remap.X + (remap.Y - remap.X) * material->GetFloat("_ClipUvDown");
        }
        Texture = material->GetTexture().Get();
        Offset = material->GetTextureOffset() +
                 Vec2{material->GetFloat("_OffsetUvX"), material->GetFloat("_OffsetUvY")};
    }
};

}  // namespace

// What waits to be drawn in one call: triangles with one texture, and the clip that holds for them.
class Painter::Batch {
public:
    // Has to come before `Count` and `Add`: the flush empties the corners, and numbers taken
    // earlier would point at nothing.
    void Use(const std::shared_ptr<Texture>& texture, Blend blend) {
        if (texture == _texture && blend == _blend) return;
        Flush();
        _texture = texture;
        _blend = blend;
    }

    // Pixels come in with Y upwards and go out with Y downwards: on a screen 1080 high, 100
    // becomes 980. The opacity is worked into the corner here, so a later change of it leaves
    // waiting corners as they are.
    int Add(Vec2 pixel, Vec2 uv, Color color) {
        const auto byte = [](float value) { return std::uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
        _vertices.push_back(
            {pixel.X,
             float(Display::Height()) - pixel.Y,
             {byte(color.R), byte(color.G), byte(color.B), byte(color.A * Opacity)},
             std::clamp(uv.X, 0.f, 1.f),  // graphics cards refuse what lies beside the picture
             std::clamp(1 - uv.Y, 0.f, 1.f)});
        return int(_vertices.size()) - 1;
    }
    float Opacity = 1;
    void Triangle(int a, int b, int c) { _indices.insert(_indices.end(), {a, b, c}); }
    int Count() const { return int(_vertices.size()); }

    void Flush() {
        if (!_indices.empty()) {
            std::optional<Rasterizer::Clip> clip;
            // The clip is read now, not when the triangles came, so whoever changes it has to
            // flush first.
            if (!_clips.empty()) clip = PixelsIn(_clips.back());
            Display::GetRasterizer().Draw(_texture, _blend, _vertices, _indices, clip);
        }
        _vertices.clear();
        _indices.clear();
    }

    void PushClip(Rect clip) {
        Flush();
        if (!_clips.empty()) {
            // Cuts the new clip down to the outer one: from 80 to 130 inside 0 to 100 leaves 80 to
            // 100. Without overlap the width or height turns negative, also for clips inside this
            // one, and `PixelsIn` makes that an empty clip.
            const Rect& outer = _clips.back();
            const float right = std::min(clip.X + clip.Width, outer.X + outer.Width);
            const float top = std::min(clip.Y + clip.Height, outer.Y + outer.Height);
            clip.X = std::max(clip.X, outer.X);
            clip.Y = std::max(clip.Y, outer.Y);
            clip.Width = right - clip.X;
            clip.Height = top - clip.Y;
        }
        _clips.push_back(clip);
    }

    void PopClip() {
        if (_clips.empty()) throw InvalidOperationError("There is no clip to take away.");
        Flush();
        _clips.pop_back();
    }

    // All pieces of a sprite in one of its forms. `margin` is what the form's picture has around the sprite.
    void Draw(PicturePieces& pieces, const std::shared_ptr<Texture>& texture, Vec2 margin, const Rect& area,
              const Affine& transform, Blend blend, Color tint, Color topTint) {
        Use(texture, blend);
        for (PicturePiece& piece : pieces) {
            const int first = Count();
            for (const PictureCorner& corner : piece.Corners()) {
                const Vec2 place{area.X + corner.Place.X * area.Width, area.Y + corner.Place.Y * area.Height};
                // The form's picture is larger than the sprite, so places in it shrink: with a
                // margin of 0.1 the sprite's left edge, 0, lies at 0.1 / 1.2 = 0.083 and its right
                // one at 0.917.
                const Vec2 uv{(corner.Uv.X + margin.X) / (1 + 2 * margin.X),
                              (corner.Uv.Y + margin.Y) / (1 + 2 * margin.Y)};
                Add(transform.Apply(place), uv, Lerp(tint, topTint, std::clamp(corner.Place.Y, 0.f, 1.f)));
            }
            // A fan around the first corner: four corners give 0 1 2 and 0 2 3, fewer than three
            // give nothing. It fits convex pieces only.
            for (int i = first + 2; i < Count(); ++i) Triangle(first, i - 1, i);
        }
    }

private:
    static Rasterizer::Clip PixelsIn(const Rect& rect) {
        const int left = int(std::lround(rect.X)), right = int(std::lround(rect.X + rect.Width));
        const int bottom = int(std::lround(rect.Y)), top = int(std::lround(rect.Y + rect.Height));
        // An empty one lies beside the screen: to some graphics cards it would mean no clip at all.
        if (right <= left || top <= bottom) return {-2, -2, 1, 1};
        return {left, Display::Height() - top, right - left, top - bottom};
    }

    std::shared_ptr<Texture> _texture;
    Blend _blend = Blend::Normal;
    std::vector<Rasterizer::Vertex> _vertices;
    std::vector<int> _indices;
    std::vector<Rect> _clips;
};

// One picture, drawn in as many forms over each other as its look asks for.
class Painter::PictureDrawing {
public:
    PictureDrawing(Batch& batch, const Sprite& sprite, const Rect& area, const Affine& place,
                   const SpriteLook& look, const Effects& effects)
        : _batch(batch), _sprite(sprite), _area(area), _transform(place), _look(look), _effects(effects) {
        // Mirrors about the middle of the area, before the rest of the transform: with X 10 and
        // width 100, 10 goes to 110 and 110 to 10.
        if (look.IsFlippedX) _transform = _transform * Affine{{-1, 0}, {0, 1}, {2 * area.X + area.Width, 0}};
        if (look.IsFlippedY) _transform = _transform * Affine{{1, 0}, {0, -1}, {0, 2 * area.Y + area.Height}};
    }

    void Draw(float borderScale) {
        Prepare(borderScale);
        const Color tint = Times(_look.Tint, _effects.Alpha);
        const Color topTint = _look.TopTint ? Times(*_look.TopTint, _effects.Alpha) : tint;
        // The outline comes first and so lies under the picture. Its alpha follows the tint, as
        // that of the overlays does, so that they fade with the sprite.
        if (_effects.OutlineColor.A > 0) DrawOutline(Times(_effects.OutlineColor, tint.A));
        if (_effects.Greyness < 1) DrawPlain(Colored, tint, topTint, _look.Blend);
        // The grey form is laid over the coloured one: 0.3 covers it with three tenths. At 1 the
        // coloured one is left out above.
        if (_effects.Greyness > 0) {
            const float greyness = _effects.Greyness;
            DrawPlain(Grey, Times(tint, greyness), Times(topTint, greyness), _look.Blend);
        }
        for (const Color& overlay : {_effects.Overlay, _effects.White}) {
            if (overlay.A > 0)
                DrawPlain(Silhouette, Times(overlay, tint.A), Times(overlay, topTint.A), _look.Blend);
        }
        // Adds the picture to itself: at 1 its colours double, and black stays black.
        if (_effects.Flash > 0)
            DrawPlain(Colored, Times(tint, _effects.Flash), Times(topTint, _effects.Flash), Blend::Additive);
    }

private:
    // Where the picture is cut, and how many pixels it needs.
    void Prepare(float borderScale) {
        const Vec2 shape = _sprite.Size();
        Vec2 size = _area.Size();
        if (borderScale > 0) {
            size = shape * borderScale;
            const SpriteBorder& border = _sprite.Border();
            _columns =
                PictureCuts(border.Left * borderScale, border.Right * borderScale, size.X, _area.Width);
            _rows = PictureCuts(border.Bottom * borderScale, border.Top * borderScale, size.Y, _area.Height);
        }
        // The picture itself keeps its shape; it is stretched as it is drawn.
        const float wanted =
            std::max(size.X * _transform.ScaleX() / shape.X, size.Y * _transform.ScaleY() / shape.Y);
        // `wanted` is the larger need of both directions: a sprite of 100 by 50 on 200 by 50
        // pixels asks for 2 and 1, so it is made 200 by 100. The limit scales both sides together
        // and keeps the shape.
        const float scale = std::min(wanted, float(LongestSide) / std::max(shape.X, shape.Y));
        _width = PixelsOf(shape.X * scale);
        _height = PixelsOf(shape.Y * scale);
    }

    void DrawOutline(Color color) {
        // A part of the width in pixels, at least 1: 0.02 of 300 is 6. For a picture of 300 by 150
        // the margins are then 0.02 and 0.04, equal in pixels.
        const int line = std::clamp(int(std::lround(_effects.OutlineWidth * float(_width))), 1, 64);
        DrawForm(
            Outline + line, {float(line) / float(_width), float(line) / float(_height)},
            [&] { return PictureForms::Outline(_sprite.Rasterize(_width, _height), line); }, color, color,
            _look.Blend);
    }

    void DrawPlain(Form form, Color tint, Color topTint, Blend blend) {
        const auto make = [&] {
            Bitmap picture = _sprite.Rasterize(_width, _height);
            if (form == Grey) return PictureForms::Grey(std::move(picture));
            if (form == Silhouette) return PictureForms::Silhouette(std::move(picture));
            return picture;
        };
        DrawForm(form, {0, 0}, make, tint, topTint, blend);
    }

    // `margin` is what the form's picture has around the sprite.
    void DrawForm(int form, Vec2 margin, const std::function<Bitmap()>& make, Color tint, Color topTint,
                  Blend blend) {
        if (tint.A <= 0 && topTint.A <= 0) return;
        PicturePieces pieces = PiecesOf(_columns.Widened(margin.X), _rows.Widened(margin.Y));
        CutToFill(pieces, _look.Fill, _look.FillAmount);
        // Cut before the shift, so that the height is measured in the unmoved picture.
        if (_effects.ClippedBelow > 0) {
            for (PicturePiece& piece : pieces)
                piece.Cut([&](const PictureCorner& corner) { return corner.Uv.Y - _effects.ClippedBelow; });
        }
        if (margin == Vec2{0, 0}) Shift(pieces, _effects.Offset);
        // Tint and alpha are not in the key, as they travel in the corners: a sprite that fades
        // keeps its texture.
        const auto found = TextureCache::Get({_sprite.InstanceId(), form, {}}, _width, _height, make);
        _batch.Draw(pieces, found.Texture, margin, _area, _transform, blend, tint, topTint);
    }

    Batch& _batch;
    const Sprite& _sprite;
    const Rect& _area;
    Affine _transform;
    const SpriteLook& _look;
    const Effects& _effects;
    PictureCuts _columns, _rows;
    int _width = 0, _height = 0;  // in pixels
};

Painter::Painter() : _batch(std::make_unique<Batch>()) {}
Painter::~Painter() = default;

void Painter::Draw(const Sprite& original, const Rect& area, const Affine& place, const SpriteLook& look,
                   float borderScale) {
    const Effects effects(look.Material);
    const Sprite& sprite = effects.Texture ? *effects.Texture : original;
    // Asks the sprite that is really drawn, which the material may have replaced; `Prepare`
    // divides by its width.
    if (area.Width <= 0 || area.Height <= 0 || sprite.Size().X <= 0) return;
    PictureDrawing(*_batch, sprite, area, place, look, effects).Draw(borderScale);
}

void Painter::DrawSprite(const Sprite& sprite, const Rect& area, const Affine& transform,
                         const SpriteLook& look) {
    Draw(sprite, area, transform, look, 0);
}

void Painter::DrawSliced(const Sprite& sprite, const Rect& area, const Affine& transform,
                         const SpriteLook& look, float borderScale) {
    Draw(sprite, area, transform, look, borderScale);
}

void Painter::DrawRect(const Rect& area, const Affine& transform, Color color,
                       std::optional<Color> topColor) {
    PicturePieces pieces{PicturePiece({0, 0, 1, 1}, {0, 0, 1, 1})};
    _batch->Draw(pieces, nullptr, {0, 0}, area, transform, Blend::Normal, color, topColor.value_or(color));
}

void Painter::DrawTexture(const std::shared_ptr<Texture>& texture, const Rect& area, const Affine& transform,
                          Color tint) {
    PicturePieces pieces{PicturePiece({0, 0, 1, 1}, {0, 0, 1, 1})};
    _batch->Draw(pieces, texture, {0, 0}, area, transform, Blend::Normal, tint, tint);
}

void Painter::DrawLine(std::span<const Vec2> points, float startWidth, float endWidth, Color startColor,
                       Color endColor, const Affine& transform) {
    std::vector<Vec2> pixels;
    for (const Vec2& point : points) {
        const Vec2 pixel = transform.Apply(point);
        // A repeated pixel has no direction to the next one and would spoil the corners around it.
        if (pixels.empty() || !(pixels.back() == pixel)) pixels.push_back(pixel);
    }
    if (pixels.size() < 2) return;
    const float scale = (transform.ScaleX() + transform.ScaleY()) / 2;
    const auto direction = [&](std::size_t i) { return (pixels[i + 1] - pixels[i]).Normalized(); };

    // Four corners across the line at each point: the outer ones are transparent, which smooths the edges.
    constexpr float soft = 0.7f;
    _batch->Use(nullptr, Blend::Normal);
    const int first = _batch->Count();
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        const Vec2 before = direction(i == 0 ? 0 : i - 1);
        const Vec2 after = direction(i + 1 == pixels.size() ? i - 1 : i);
        Vec2 across{-(before.Y + after.Y) / 2, (before.X + after.X) / 2};
        // Longer where the line turns, but sharp corners do not stick out.
        const float squared = Dot(across, across);
        // Dividing by the square keeps the width in a bend: at a right angle (-0.5, 0.5) becomes
        // (-1, 1), 1.41 long. Where the line almost turns back the square nears 0 and the length
        // would run away, so the next piece's plain normal is taken.
        across = squared > 0.1f ? across / squared : Vec2{-after.Y, after.X};
        const float part = float(i) / float(pixels.size() - 1);
        // At least `soft`, so that the inner corners do not cross. A half width of 2 puts corners
        // at 2.7, 1.3, -1.3 and -2.7; the inner two are below 2 and keep their colour.
        const float half = std::max((startWidth + (endWidth - startWidth) * part) * scale / 2, soft);
        const Color color = Lerp(startColor, endColor, part);
        for (const float distance : {half + soft, half - soft, soft - half, -half - soft}) {
            const bool isInner = std::abs(distance) < half;
            _batch->Add(pixels[i] + across * distance, {0, 0}, Times(color, isInner ? 1.f : 0.f));
        }
    }
    // Joins a corner with its neighbour and the same two at the next point, 4 further on: 0 1 4
    // and 1 5 4. The fourth corner of a point has no neighbour and is passed over; two points give
    // six triangles.
    for (int corner = first; corner + 4 < _batch->Count(); ++corner) {
        if ((corner - first) % 4 == 3) continue;
        _batch->Triangle(corner, corner + 1, corner + 4);
        _batch->Triangle(corner + 1, corner + 5, corner + 4);
    }
}

void Painter::DrawTriangles(std::span<const MeshVertex> vertices, std::span<const int> indices,
                            const Affine& transform, const Sprite* sprite, Vec2 size, Blend blend) {
    // All are tested before the batch is touched, so an error leaves nothing half drawn.
    for (const int index : indices) {
        if (index < 0 || std::size_t(index) >= vertices.size())
            throw OutOfRangeError("A triangle has no such corner.");
    }
    std::shared_ptr<Texture> texture;
    if (sprite) {
        const int width = PixelsOf(size.X * transform.ScaleX()),
                  height = PixelsOf(size.Y * transform.ScaleY());
        texture = TextureCache::Get({sprite->InstanceId(), Colored, {}}, width, height, [&] {
                      return sprite->Rasterize(width, height);
                  }).Texture;
    }
    _batch->Use(texture, blend);
    const int first = _batch->Count();
    for (const MeshVertex& vertex : vertices)
        _batch->Add(transform.Apply(vertex.Position), vertex.Uv, vertex.Tint);
    // The batch may hold corners of earlier drawings: with 8 of them, index 2 means corner 10. One
    // or two indices left over at the end are ignored.
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        _batch->Triangle(first + indices[i], first + indices[i + 1], first + indices[i + 2]);
    }
}

void Painter::PushClip(const Rect& pixels) { _batch->PushClip(pixels); }
void Painter::PopClip() { _batch->PopClip(); }
void Painter::SetOpacity(float opacity) { _batch->Opacity = opacity; }
// Has to be called after the last drawing: the destructor does not draw what still waits.
void Painter::Flush() { _batch->Flush(); }

}  // namespace ombrik
