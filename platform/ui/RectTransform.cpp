/*
 * Works out where a UI rectangle lies from its anchors, pivot, position and size, and reads the
 * short text form of these. Nothing derived is kept: Size() and LocalPosition() start from the
 * nearest placement above, or from the canvas when that fills the screen, and the world and screen
 * queries build on them. The setters solve the same formulas backwards, so both directions have to
 * change together.
 */
#include "platform/ui/RectTransform.h"

#include <fmt/format.h>

#include <sstream>

#include "platform/content/TemplateReader.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ElementFrame.h"

namespace ombrik {

class RectShapeType : public valueTypes::Record<RectShape> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (!json.IsString()) return Record::Read(value, json, reader);
        try {
            *static_cast<RectShape*>(value) = RectShape::FromText(json.AsString());
        } catch (const FormatError& error) {
            reader.Fail(error.what());
        }
    }
};

DESCRIBE(RectShape, (AnchorMin, "anchorMin"), (AnchorMax, "anchorMax"), (Pivot, "pivot"),
         (Position, "position"), (Size, "size"))
DESCRIBE(RectTransform, _shape, _depth)

static const TemplateReader::ShortName shortName("rect", &RectTransform::StaticType);

namespace {

Vec2 Times(Vec2 a, Vec2 b) { return {a.X * b.X, a.Y * b.Y}; }
Vec2 Between(Vec2 from, Vec2 to, Vec2 t) { return from + Times(to - from, t); }

float ReadNumber(std::string_view text) {
    const std::optional<double> number = ParseDouble(text);
    if (!number) throw FormatError(fmt::format("\"{}\" is no number", text));
    return static_cast<float>(*number);
}

std::pair<std::string_view, std::string_view> Split(std::string_view text, char separator) {
    const auto at = text.find(separator);
    if (at == std::string_view::npos) throw FormatError(fmt::format("\"{}\" has to be two numbers", text));
    return {text.substr(0, at), text.substr(at + 1)};
}

Vec2 ReadPair(std::string_view text) {
    const auto [x, y] = Split(text, ',');
    return {ReadNumber(x), ReadNumber(y)};
}

// One side of a size: a length, or a part of the parent's with a length on top: "80", "*", "*-20", "50%+8".
struct Length {
    float Part = 0;
    float Fixed = 0;

    // "50%+8" gives Part 0.5 and Fixed 8, "*-20" gives 1 and -20, and a plain "80" leaves Part at
    // 0.
    explicit Length(std::string_view text) {
        const auto end = text.find_first_of("*%");
        if (end == std::string_view::npos) {
            Fixed = ReadNumber(text);
            return;
        }
        Part = text[end] == '*' ? 1 : ReadNumber(text.substr(0, end)) / 100;
        // A plus is skipped, while a minus stays with the number as its sign.
        if (text.size() > end + 1) Fixed = ReadNumber(text.substr(end + 1 + (text[end + 1] == '+')));
    }
};

}  // namespace

// Takes the words in any order, a later one replacing an earlier one of its kind, and converts
// them once all are known.
RectShape RectShape::FromText(std::string_view text) {
    Vec2 place{0.5f, 0.5f};  // of the parent, and what of the rectangle lies there
    std::optional<std::pair<Length, Length>> size;
    Vec2 distance{0, 0}, pivot{0.5f, 0.5f};
    std::istringstream words{std::string(text)};
    for (std::string word; words >> word;) {
        if (word == "fill")
            size = {Length("*"), Length("*")};
        else if (word == "left")
            place.X = 0;
        else if (word == "right")
            place.X = 1;
        else if (word == "bottom")
            place.Y = 0;
        else if (word == "top")
            place.Y = 1;
        else if (word == "pivot" && words >> word)
            pivot = ReadPair(word);
        else if (word.find(',') != std::string::npos)
            distance = ReadPair(word);
        else if (word.find('x') != std::string::npos) {
            const auto [width, height] = Split(word, 'x');
            size = {Length(width), Length(height)};
        } else
            throw FormatError(fmt::format("\"{}\" is no part of a rectangle", word));
    }
    if (!size) throw FormatError(fmt::format("\"{}\" says no size, such as 400x100", text));

    const Vec2 part{size->first.Part, size->second.Part};
    const Vec2 fixed{size->first.Fixed, size->second.Fixed};
    RectShape shape;
    // The part of the parent that stays free is shared out by the place: "right 50%x*" leaves 0.5
    // in X, all of it on the left, so the anchors run from (0.5, 0) to (1, 1).
    shape.AnchorMin = Times(place, Vec2{1, 1} - part);
    shape.AnchorMax = shape.AnchorMin + part;
    shape.Pivot = pivot;
    shape.Size = fixed;
    // Leads from the place to the pivot, which is what Position measures: "top 400x100 0,-20" has
    // pivot - place = (0, -0.5), so Position is (0, -70) and the upper edge, 50 higher, ends at
    // -20.
    shape.Position = distance + Times(pivot - place, fixed);
    return shape;
}

// Nothing else places objects.
Ref<RectTransform> RectTransform::Of(const SceneObject& object) {
    return static_cast<RectTransform*>(object.Placement());
}

void RectTransform::SetAnchoredPosition3D(Vec3 position) {
    _shape.Position = Vec2::Of(position);
    _depth = position.Z;
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    _shape.AnchorMin = min;
    _shape.AnchorMax = max;
}

Vec2 RectTransform::OffsetMin() const { return _shape.Position - Times(_shape.Size, _shape.Pivot); }
Vec2 RectTransform::OffsetMax() const { return OffsetMin() + _shape.Size; }

// The inverse of OffsetMin() and OffsetMax(): with min (10, 10), max (-10, -10) and a centred
// pivot, Size becomes (-20, -20) and Position (0, 0).
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    _shape.Size = max - min;
    _shape.Position = Between(min, max, _shape.Pivot);
}

// The canvas beside it, when that fills the screen: then nothing above has a rectangle.
const Canvas* RectTransform::FilledScreen() const {
    const Ref<SceneObject> owner = Owner();
    const Ref<SceneObject> parent = owner->Parent();
    if (parent && parent->Placement()) return nullptr;
    const auto canvas = owner->GetComponent<Canvas>();
    return canvas && canvas->FillsScreen() ? canvas.Get() : nullptr;
}

Rect RectTransform::ParentArea() const {
    // Objects without a placement are skipped. With none above, the area is empty and only the
    // fixed Size counts.
    for (Ref<SceneObject> object = Owner()->Parent(); object; object = object->Parent()) {
        if (const IPlacement* placement = object->Placement()) return placement->Area();
    }
    return {};
}

Vec2 RectTransform::SizeIn(const Rect& parent) const {
    return Times(parent.Size(), _shape.AnchorMax - _shape.AnchorMin) + _shape.Size;
}

// The pivot picks a point between the anchors; adding the parent's Min() makes the result count
// from the parent's pivot.
Vec2 RectTransform::PivotIn(const Rect& parent) const {
    const Vec2 anchor = Between(_shape.AnchorMin, _shape.AnchorMax, _shape.Pivot);
    return parent.Min() + Times(parent.Size(), anchor) + _shape.Position;
}

Vec2 RectTransform::Size() const {
    if (const Canvas* canvas = FilledScreen()) return canvas->ScreenSize();
    return _shape.AnchorMin == _shape.AnchorMax ? _shape.Size : SizeIn(ParentArea());
}

// Takes the share of stretched anchors off first, so that Size() returns what was set, except on a
// canvas that fills the screen.
void RectTransform::SetSize(Vec2 size) {
    if (!(_shape.AnchorMin == _shape.AnchorMax))
        size -= Times(ParentArea().Size(), _shape.AnchorMax - _shape.AnchorMin);
    _shape.Size = size;
}

// Each axis decides by itself: a size that still equals the lent one gives the own size back,
// while a different one was set since and counts as the own size.
Vec2 RectTransform::OwnSizeDelta() const {
    return {_shape.Size.X == _lentSize.X ? _ownSize.X : _shape.Size.X,
            _shape.Size.Y == _lentSize.Y ? _ownSize.Y : _shape.Size.Y};
}

void RectTransform::LendSizeDelta(Vec2 size) {
    // Has to come before the overwrite. With own 100 and lent 150, lending 170 keeps 100 as the
    // own size; had somebody set 120 in between, it would be 120.
    _ownSize = OwnSizeDelta();
    _shape.Size = _lentSize = size;
}

Vec3 RectTransform::LocalPosition() const {
    if (const Canvas* canvas = FilledScreen()) {  // wherever what is above it stands
        // Converting the centre into the parent's space makes up for the transforms of the objects
        // above.
        const Ref<SceneObject> parent = Owner()->Parent();
        return parent ? parent->ToLocal(canvas->ScreenCenter()) : canvas->ScreenCenter();
    }
    const Vec2 pivot = PivotIn(ParentArea());
    return {pivot.X, pivot.Y, _depth};
}

void RectTransform::SetLocalPosition(Vec3 position) {
    // Adding the difference leaves the anchors' share alone: if the local X is 30 at a Position of
    // 10, setting 50 makes Position 30.
    _shape.Position += Vec2::Of(position - LocalPosition());
    _depth = position.Z;
}

Vec3 RectTransform::LocalScale(Vec3 own) const {
    const Canvas* canvas = FilledScreen();
    if (!canvas) return own;
    const float scale = canvas->ScaleFactor();
    return {scale, scale, scale};
}

Rect RectTransform::Area() const {
    const Vec2 size = Size();
    return {-size.X * _shape.Pivot.X, -size.Y * _shape.Pivot.Y, size.X, size.Y};
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Rect area = Area();
    const ElementFrame frame = ElementFrame::Of(*Owner());
    return {frame.ToWorld(area.Min()), frame.ToWorld({area.X, area.Y + area.Height}),
            frame.ToWorld(area.Max()), frame.ToWorld({area.X + area.Width, area.Y})};
}

Rect RectTransform::WorldRect() const {
    const ElementFrame frame = ElementFrame::Of(*Owner());
    return Renderer::BoundsOf({0, 0, frame.Area.Width, frame.Area.Height}, frame.Plane());
}

Vec2 RectTransform::ScreenToLocal(Vec2 point) const {
    // The inverse counts from the lower left corner; adding Min() makes it count from the pivot.
    return ElementFrame::ToScreen(*Owner()).Inverse().Apply(point) + Area().Min();
}

bool RectTransform::ContainsScreenPoint(Vec2 point) const {
    const Affine toScreen = ElementFrame::ToScreen(*Owner());
    // The scales are tested first because a transform flattened to zero has no inverse; such an
    // element contains no point.
    return toScreen.ScaleX() != 0 && toScreen.ScaleY() != 0 && Area().Contains(ScreenToLocal(point));
}

}  // namespace ombrik
