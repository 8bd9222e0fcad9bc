#include "platform/draw/Painter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "platform/core/Error.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Material.h"
#include "platform/draw/PictureForms.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/TextureCache.h"

namespace ombrik {

namespace {

constexpr int longestSide = 2048;  // of a picture in pixels: enough for a whole screen

// Fades a colour.
Color Times(Color color, float alpha) { return color.WithAlpha(color.A * alpha); }

int PixelsOf(float size) { return std::clamp(int(std::lround(size)), 1, longestSide); }

// A convex piece of a picture on its way to the screen. Each corner has its place in the area that is filled
// and in the picture, both from (0, 0) to (1, 1).
struct Corner {
    Vec2 Place;
    Vec2 Uv;
};

class Piece {
public:
    Piece() = default;
    Piece(const Rect& place, const Rect& uv) : _count(4) {
        const auto corner = [&](float x, float y) {
            return Corner{{place.X + x * place.Width, place.Y + y * place.Height},
                          {uv.X + x * uv.Width, uv.Y + y * uv.Height}};
        };
        _corners = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
    }

    std::span<Corner> Corners() { return {_corners.data(), std::size_t(_count)}; }

    // Cuts off the part for which `measure` is negative. It must be linear.
    template <class Measure>
    void Cut(Measure measure) {
        Piece rest;
        for (int i = 0; i < _count; ++i) {
            const Corner& from = _corners[std::size_t(i)];
            const Corner& to = _corners[std::size_t((i + 1) % _count)];
            const float a = measure(from), b = measure(to);
            if (a >= 0) rest.Add(from);
            if ((a >= 0) != (b >= 0)) {
                const float part = a / (a - b);
                rest.Add({Lerp(from.Place, to.Place, part), Lerp(from.Uv, to.Uv, part)});
            }
        }
        *this = rest;
    }

private:
    void Add(const Corner& corner) {
        if (_count < int(_corners.size())) _corners[std::size_t(_count++)] = corner;
    }

    std::array<Corner, 16> _corners;  // each cut adds one at most
    int _count = 0;
};

using Pieces = std::vector<Piece>;

// Cuts the pieces to the part that the fill shows.
void CutToFill(Pieces& pieces, FillShape shape, float amount) {
    amount = std::clamp(amount, 0.f, 1.f);
    const auto cutAll = [&](auto measure) {
        for (Piece& piece : pieces) piece.Cut(measure);
    };
    switch (shape) {
        case FillShape::Whole:
            return;
        case FillShape::FromLeft:
            return cutAll([=](const Corner& c) { return amount - c.Place.X; });
        case FillShape::FromRight:
            return cutAll([=](const Corner& c) { return c.Place.X - (1 - amount); });
        case FillShape::FromBottom:
            return cutAll([=](const Corner& c) { return amount - c.Place.Y; });
        case FillShape::FromTop:
            return cutAll([=](const Corner& c) { return c.Place.Y - (1 - amount); });
        case FillShape::Clockwise:
        case FillShape::CounterClockwise:
            break;
    }
    // A sweep is the part of its first half before the hand, or the whole first half and that part of the
    // second one.
    if (amount == 1) return;
    const float side = shape == FillShape::Clockwise ? 1 : -1;
    const float angle = amount * 2 * 3.14159265f;
    const Vec2 hand{side * std::sin(angle), std::cos(angle)};
    const auto fromMiddle = [](const Corner& corner) { return corner.Place - Vec2{0.5f, 0.5f}; };
    const auto inFirstHalf = [=](const Corner& corner) { return side * fromMiddle(corner).X; };
    const auto inSecondHalf = [=](const Corner& corner) { return -side * fromMiddle(corner).X; };
    const auto beforeHand = [=](const Corner& corner) {
        const Vec2 place = fromMiddle(corner);
        return side * (place.Y * hand.X - place.X * hand.Y);
    };
    Pieces swept;
    for (const Piece& piece : pieces) {
        Piece first = piece;
        first.Cut(inFirstHalf);
        if (amount <= 0.5f) first.Cut(beforeHand);
        swept.push_back(first);
        if (amount <= 0.5f) continue;
        Piece second = piece;
        second.Cut(inSecondHalf);
        second.Cut(beforeHand);
        swept.push_back(second);
    }
    pieces = std::move(swept);
}

// Moves the picture; what leaves it on one side comes in on the other.
void Shift(Pieces& pieces, Vec2 offset) {
    offset = {offset.X - std::floor(offset.X), offset.Y - std::floor(offset.Y)};
    if (offset == Vec2{0, 0}) return;
    Pieces shifted;
    for (const Piece& piece : pieces) {
        for (int column = 0; column < 2; ++column) {
            for (int row = 0; row < 2; ++row) {
                Piece part = piece;
                const Vec2 by = offset - Vec2{float(column), float(row)};
                for (Corner& corner : part.Corners()) corner.Uv = corner.Uv + by;
                part.Cut([](const Corner& corner) { return corner.Uv.X; });
                part.Cut([](const Corner& corner) { return 1 - corner.Uv.X; });
                part.Cut([](const Corner& corner) { return corner.Uv.Y; });
                part.Cut([](const Corner& corner) { return 1 - corner.Uv.Y; });
                shifted.push_back(part);
            }
        }
    }
    pieces = std::move(shifted);
}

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
    void Use(const std::shared_ptr<Texture>& texture, Blend blend) {
        if (texture == _texture && blend == _blend) return;
        Flush();
        _texture = texture;
        _blend = blend;
    }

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
            if (!_clips.empty()) clip = PixelsIn(_clips.back());
            Display::GetRasterizer().Draw(_texture, _blend, _vertices, _indices, clip);
        }
        _vertices.clear();
        _indices.clear();
    }

    void PushClip(Rect clip) {
        Flush();
        if (!_clips.empty()) {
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
    void Draw(Pieces& pieces, const std::shared_ptr<Texture>& texture, Vec2 margin, const Rect& area,
              const Affine& transform, Blend blend, Color tint, Color topTint) {
        Use(texture, blend);
        for (Piece& piece : pieces) {
            const int first = Count();
            for (const Corner& corner : piece.Corners()) {
                const Vec2 place{area.X + corner.Place.X * area.Width, area.Y + corner.Place.Y * area.Height};
                const Vec2 uv{(corner.Uv.X + margin.X) / (1 + 2 * margin.X),
                              (corner.Uv.Y + margin.Y) / (1 + 2 * margin.Y)};
                Add(transform.Apply(place), uv, Lerp(tint, topTint, std::clamp(corner.Place.Y, 0.f, 1.f)));
            }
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

Painter::Painter() : _batch(std::make_unique<Batch>()) {}
Painter::~Painter() = default;

namespace {

// Where a picture is cut along one side, in parts of the area and of the picture: not at all for a plain one,
// beside its borders for one that is stretched.
struct Cuts {
    std::array<float, 4> Places{0, 1};
    std::array<float, 4> Uvs{0, 1};
    int Count = 1;

    Cuts() = default;
    Cuts(float start, float end, float pictureLength, float areaLength) {
        // Borders that do not fit are squeezed.
        const float squeeze = std::min(1.f, areaLength / std::max(start + end, 1e-6f));
        const float placeStart = start * squeeze / areaLength, placeEnd = end * squeeze / areaLength;
        Places = {0, placeStart, 1 - placeEnd, 1};
        Uvs = {0, start / pictureLength, 1 - end / pictureLength, 1};
        Count = 3;
    }

    // With room for a margin around the picture, which grows as its outermost parts do.
    Cuts Widened(float margin) const {
        Cuts wide = *this;
        const auto last = std::size_t(Count);
        const auto slope = [&](std::size_t i) {
            const float length = Uvs[i + 1] - Uvs[i];
            return length > 0 ? (Places[i + 1] - Places[i]) / length : 1;
        };
        wide.Places[0] -= margin * slope(0);
        wide.Uvs[0] -= margin;
        wide.Places[last] += margin * slope(last - 1);
        wide.Uvs[last] += margin;
        return wide;
    }
};

Pieces PiecesOf(const Cuts& columns, const Cuts& rows) {
    Pieces pieces;
    const auto rect = [](const std::array<float, 4>& x, std::size_t column, const std::array<float, 4>& y,
                         std::size_t row) {
        return Rect{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
    };
    for (std::size_t column = 0; column < std::size_t(columns.Count); ++column) {
        for (std::size_t row = 0; row < std::size_t(rows.Count); ++row) {
            pieces.emplace_back(rect(columns.Places, column, rows.Places, row),
                                rect(columns.Uvs, column, rows.Uvs, row));
        }
    }
    return pieces;
}

}  // namespace

void Painter::Draw(const Sprite& original, const Rect& area, const Affine& place, const SpriteLook& look,
                   float borderScale) {
    const Effects effects(look.Material);
    const Sprite& sprite = effects.Texture ? *effects.Texture : original;
    if (area.Width <= 0 || area.Height <= 0 || sprite.Size().X <= 0) return;

    Affine transform = place;
    if (look.IsFlippedX) transform = transform * Affine{{-1, 0}, {0, 1}, {2 * area.X + area.Width, 0}};
    if (look.IsFlippedY) transform = transform * Affine{{1, 0}, {0, -1}, {0, 2 * area.Y + area.Height}};

    Cuts columns, rows;
    Vec2 size{area.Width, area.Height};
    if (borderScale > 0) {
        size = sprite.Size() * borderScale;
        const SpriteBorder& border = sprite.Border();
        columns = Cuts(border.Left * borderScale, border.Right * borderScale, size.X, area.Width);
        rows = Cuts(border.Bottom * borderScale, border.Top * borderScale, size.Y, area.Height);
    }
    // The picture itself keeps its shape; it is stretched as it is drawn.
    const Vec2 shape = sprite.Size();
    const float wanted =
        std::max(size.X * transform.ScaleX() / shape.X, size.Y * transform.ScaleY() / shape.Y);
    const float scale = std::min(wanted, float(longestSide) / std::max(shape.X, shape.Y));
    const int width = PixelsOf(shape.X * scale), height = PixelsOf(shape.Y * scale);

    Blend blend = look.Blend;
    const auto drawForm = [&](int form, Vec2 margin, const std::function<Bitmap()>& make, Color tint,
                              Color topTint) {
        if (tint.A <= 0 && topTint.A <= 0) return;
        Pieces pieces = PiecesOf(columns.Widened(margin.X), rows.Widened(margin.Y));
        CutToFill(pieces, look.Fill, look.FillAmount);
        if (effects.ClippedBelow > 0) {
            for (Piece& piece : pieces) {
                piece.Cut([&](const Corner& corner) { return corner.Uv.Y - effects.ClippedBelow; });
            }
        }
        if (margin == Vec2{0, 0}) Shift(pieces, effects.Offset);
        const auto found = TextureCache::Get({sprite.InstanceId(), form, {}}, width, height, make);
        _batch->Draw(pieces, found.Texture, margin, area, transform, blend, tint, topTint);
    };
    const auto drawPlain = [&](Form form, Color tint, Color topTint) {
        drawForm(
            form, {0, 0},
            [&] {
                Bitmap picture = sprite.Rasterize(width, height);
                if (form == Grey) return PictureForms::Grey(std::move(picture));
                if (form == Silhouette) return PictureForms::Silhouette(std::move(picture));
                return picture;
            },
            tint, topTint);
    };

    const Color tint = Times(look.Tint, effects.Alpha);
    const Color topTint = look.TopTint ? Times(*look.TopTint, effects.Alpha) : tint;
    if (effects.OutlineColor.A > 0) {
        const int line = std::clamp(int(std::lround(effects.OutlineWidth * float(width))), 1, 64);
        const Color color = Times(effects.OutlineColor, tint.A);
        drawForm(
            Outline + line, {float(line) / float(width), float(line) / float(height)},
            [&] { return PictureForms::Outline(sprite.Rasterize(width, height), line); }, color, color);
    }
    if (effects.Greyness < 1) drawPlain(Colored, tint, topTint);
    if (effects.Greyness > 0)
        drawPlain(Grey, Times(tint, effects.Greyness), Times(topTint, effects.Greyness));
    for (const Color& overlay : {effects.Overlay, effects.White}) {
        if (overlay.A > 0) drawPlain(Silhouette, Times(overlay, tint.A), Times(overlay, topTint.A));
    }
    if (effects.Flash > 0) {
        blend = Blend::Additive;
        drawPlain(Colored, Times(tint, effects.Flash), Times(topTint, effects.Flash));
    }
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
    Pieces pieces{Piece({0, 0, 1, 1}, {0, 0, 1, 1})};
    _batch->Draw(pieces, nullptr, {0, 0}, area, transform, Blend::Normal, color, topColor.value_or(color));
}

void Painter::DrawTexture(const std::shared_ptr<Texture>& texture, const Rect& area, const Affine& transform,
                          Color tint) {
    Pieces pieces{Piece({0, 0, 1, 1}, {0, 0, 1, 1})};
    _batch->Draw(pieces, texture, {0, 0}, area, transform, Blend::Normal, tint, tint);
}

void Painter::DrawLine(std::span<const Vec2> points, float startWidth, float endWidth, Color startColor,
                       Color endColor, const Affine& transform) {
    std::vector<Vec2> pixels;
    for (const Vec2& point : points) {
        const Vec2 pixel = transform.Apply(point);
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
        across = squared > 0.1f ? across / squared : Vec2{-after.Y, after.X};
        const float part = float(i) / float(pixels.size() - 1);
        const float half = std::max((startWidth + (endWidth - startWidth) * part) * scale / 2, soft);
        const Color color = Lerp(startColor, endColor, part);
        for (const float distance : {half + soft, half - soft, soft - half, -half - soft}) {
            const bool isInner = std::abs(distance) < half;
            _batch->Add(pixels[i] + across * distance, {0, 0}, Times(color, isInner ? 1.f : 0.f));
        }
    }
    for (int corner = first; corner + 4 < _batch->Count(); ++corner) {
        if ((corner - first) % 4 == 3) continue;
        _batch->Triangle(corner, corner + 1, corner + 4);
        _batch->Triangle(corner + 1, corner + 5, corner + 4);
    }
}

void Painter::DrawTriangles(std::span<const MeshVertex> vertices, std::span<const int> indices,
                            const Affine& transform, const Sprite* sprite, Vec2 size, Blend blend) {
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
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        _batch->Triangle(first + indices[i], first + indices[i + 1], first + indices[i + 2]);
    }
}

void Painter::PushClip(const Rect& pixels) { _batch->PushClip(pixels); }
void Painter::PopClip() { _batch->PopClip(); }
void Painter::SetOpacity(float opacity) { _batch->Opacity = opacity; }
void Painter::Flush() { _batch->Flush(); }

}  // namespace ombrik
