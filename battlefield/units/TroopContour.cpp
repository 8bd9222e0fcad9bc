/*
 * Draws the line around a unit from the silhouettes of its sprites. OnCreated sorts the sprites
 * into shapes while the unit is at rest, and nothing is drawn until Show has set the army and
 * layer. Each draw works out sizes in pixels and asks the texture cache; only if the picture is
 * missing there are the sprites of a shape rasterized, merged by their alpha and outlined.
 */
#include "battlefield/units/TroopContour.h"

#include <algorithm>
#include <cmath>

#include "battlefield/effects/PictureShape.h"
#include "platform/data/Around.h"
#include "platform/data/Describe.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Painter.h"
#include "platform/draw/PictureForms.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/TextureCache.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TroopContour, _body)

namespace {

constexpr float LineWidth = 0.045f, RimWidth = 0.03f;  // in units of the battlefield
constexpr Color EnemyColor{0.976f, 0.376f, 0.353f, 1}, BeastColor{0.69f, 0.38f, 0.933f, 1};

// Lays a picture over another one, as far as only their shapes count.
void Lay(Bitmap& below, const Bitmap& picture, int left, int top) {
    // Both loops start and end where the pictures overlap, so parts that reach beyond the bitmap
    // are cut off.
    for (int y = std::max(0, -top); y < picture.Height() && y + top < below.Height(); ++y) {
        const std::uint8_t* from = picture.Row(y);
        std::uint8_t* to = below.Row(y + top);
        for (int x = std::max(0, -left); x < picture.Width() && x + left < below.Width(); ++x) {
            std::uint8_t& alpha = to[(x + left) * 4 + 3];
            // The larger alpha counts, not the sum: 200 over 120 gives 200, so overlapping soft
            // edges do not grow harder.
            alpha = std::max(alpha, from[x * 4 + 3]);
        }
    }
}

int PixelsOf(float length) { return static_cast<int>(std::lround(length)); }
// At least one pixel, so that tiny sprites do not ask for an empty bitmap.
int SidePixels(float length, float scale) { return std::max(PixelsOf(length * scale), 1); }

}  // namespace

void TroopContour::OnCreated() {
    _group = Owner()->GetComponent<SortingGroup>();
    _size = _body->LocalScale().X;
    const auto pictures = _body->GetComponentsInChildren<SpriteRenderer>(true);
    if (pictures.empty()) return;
    // Places are taken relative to the first sprite, whose transform later carries the whole
    // shape.
    const Affine toFirst = PlaneOf(*pictures.front()->Owner()).Inverse();
    _shapes.emplace_back();
    for (const auto& picture : pictures) {
        const std::string name = picture->Owner()->Name();
        // The names of the objects decide this. Any other sprite becomes a shape with a line of
        // its own, drawn with its own transform.
        const bool movesWithBody = picture == pictures.front() || name == "Jaw" || name.ends_with("Foot");
        if (!movesWithBody)
            _shapes.push_back({{{picture, {}}}});
        else
            _shapes.front().Parts.push_back({picture, toFirst * PlaneOf(*picture->Owner())});
    }
}

void TroopContour::Show(Army army, int layer) {
    _army = army;
    _isShown = true;
    if (_group) _group->SetSortingOrder(layer);
}

void TroopContour::Draw(Painter& painter, const Affine& toScreen) const {
    if (!_isShown) return;
    for (const Shape& shape : _shapes) Draw(shape, painter, toScreen);
}

void TroopContour::Draw(const Shape& shape, Painter& painter, const Affine& toScreen) const {
    const auto& first = shape.Parts.front().Picture;
    // The first sprite speaks for its shape: if it is gone, hidden or transparent, the other parts
    // get no line either.
    if (!first || !first->Sprite() || !first->IsActiveAndEnabled() || first->Alpha() <= 0) return;
    const bool isBeast = _army == Army::Beast;
    // The picture keeps its size while the unit breathes, and is only stretched.
    const float scale = toScreen.ScaleX() * _size * (isBeast ? BeastSize : 1) * std::abs(Owner()->Scale().X);
    const float lineWidth = isBeast ? 2.5f * LineWidth : LineWidth;
    // At 80 pixels per unit the line has 3.6, rounded to 4 pixels, and 2.4, rounded to 2, are
    // added for the rim, which makes 6.
    const int line = std::clamp(PixelsOf(lineWidth * toScreen.ScaleX()), 1, 32);
    const int rim = line + std::clamp(PixelsOf(RimWidth * toScreen.ScaleX()), 1, 32);
    const Rect area = shape.Area();
    const auto make = [&] {
        const Color color = isBeast ? BeastColor : _army == Army::Ally ? AllyColor : EnemyColor;
        return PictureForms::Contour(shape.Silhouette(scale), line, color, rim, InkColor);
    };
    constexpr int contours = 1000;  // beyond the forms that painters use
    // Three numbers per rim keep the armies apart: rim 6 gives 1018 to 1020, and rim 7 starts at
    // 1021. Of the sprites only the first is in the key, so units that share it share the line of
    // all its parts.
    const auto found =
        TextureCache::Get({first->Sprite()->InstanceId(), contours + 3 * rim + static_cast<int>(_army), {}},
                          SidePixels(area.Width, scale), SidePixels(area.Height, scale), make);
    // The rim in units of the sprite, since the texture reaches that far beyond the area: 6 pixels
    // at a scale of 120 are 0.05.
    const float margin = static_cast<float>(rim) / scale;
    painter.DrawTexture(found.Texture,
                        {area.X - margin, area.Y - margin, area.Width + 2 * margin, area.Height + 2 * margin},
                        toScreen * PlaneOf(*first->Owner()), Color{1, 1, 1, first->Alpha()});
}

bool TroopContour::Shape::Part::IsShown() const { return Picture && Picture->Sprite(); }

Rect TroopContour::Shape::Part::Area() const {
    const Rect area = Picture->Sprite()->Bounds();
    // Only the offset counts; a part is taken as neither turned nor scaled against the first
    // sprite.
    return {area.X + Place.Origin.X, area.Y + Place.Origin.Y, area.Width, area.Height};
}

Rect TroopContour::Shape::Area() const {
    Rect area = Parts.front().Picture->Sprite()->Bounds();
    for (const Part& part : Parts) {
        if (part.IsShown()) area = Around(area, part.Area());
    }
    return area;
}

Bitmap TroopContour::Shape::Silhouette(float scale) const {
    const Rect area = Area();
    Bitmap whole(SidePixels(area.Width, scale), SidePixels(area.Height, scale));
    for (const Part& part : Parts) {
        if (!part.IsShown()) continue;
        const Rect own = part.Area();
        const Bitmap picture =
            part.Picture->Sprite()->Rasterize(SidePixels(own.Width, scale), SidePixels(own.Height, scale));
        // Rows count from the top while Y grows upwards, so the distance is taken between the
        // upper edges: 2 and 1.5 at a scale of 100 put the part 50 rows down.
        Lay(whole, picture, PixelsOf((own.X - area.X) * scale),
            PixelsOf((area.Max().Y - own.Max().Y) * scale));
    }
    return whole;
}

Rect TroopContour::Bounds() const {
    const Vec2 place = Vec2::Of(Owner()->Position());
    // A fixed square of 6 by 6 units around the unit, not derived from its shapes. Larger units
    // would need a larger reach.
    constexpr float reach = 3;
    return {place.X - reach, place.Y - reach, 2 * reach, 2 * reach};
}

}  // namespace ombrik
