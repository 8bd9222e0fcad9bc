#include "battlefield/effects/Collapse.h"

#include <algorithm>
#include <cmath>

#include "battlefield/effects/PictureShape.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Collapse, _building, _trembles, _falls)

namespace {

constexpr int Columns = 4, Rows = 4;
constexpr float LineWidth = 0.07f;

// What of a convex shape lies above the ground.
std::vector<MeshVertex> AboveGround(const std::vector<MeshVertex>& corners, float ground) {
    std::vector<MeshVertex> left;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const MeshVertex &from = corners[i], &to = corners[(i + 1) % corners.size()];
        const float a = from.Position.Y - ground, b = to.Position.Y - ground;
        if (a >= 0) left.push_back(from);
        if ((a >= 0) == (b >= 0)) continue;
        const float part = a / (a - b);
        left.push_back({Lerp(from.Position, to.Position, part), Lerp(from.Uv, to.Uv, part), from.Tint});
    }
    return left;
}

}  // namespace

void Collapse::OnEnabled() {
    if (!_building || !_building->Sprite() || !_pieces.empty()) return;
    _picture = _building->Sprite();
    _place = PlaneOf(*_building->Owner());
    _area = _picture->Bounds();
    _start = Clock::Time();
    Break();
    _building->SetEnabled(false);
    // Everybody shall see it fall; afterwards whoever stands before it hides it again.
    const auto group = Owner()->GetComponent<SortingGroup>();
    if (!group) return;
    constexpr int beforeAll = 4700;
    group->SetSortingOrder(beforeAll);
    const int order = RoundToInt(-1000 * _place.Origin.Y);
    Tween::DelayedCall(_trembles + _falls, [group, order] { group->SetSortingOrder(order); }).BindTo(group);
}

// Into a grid whose corners are shifted at random.
void Collapse::Break() {
    auto& random = Random::Looks();
    Vec2 corners[Columns + 1][Rows + 1];
    const Vec2 cell{_area.Width / Columns, _area.Height / Rows};
    for (int x = 0; x <= Columns; ++x) {
        for (int y = 0; y <= Rows; ++y) {
            const Vec2 shift{x % Columns == 0 ? 0 : random.Float(-0.28f, 0.28f),
                             y % Rows == 0 ? 0 : random.Float(-0.28f, 0.28f)};
            corners[x][y] = {_area.X + (static_cast<float>(x) + shift.X) * cell.X,
                             _area.Y + (static_cast<float>(y) + shift.Y) * cell.Y};
        }
    }
    const PictureShape shape(*_picture);
    for (int x = 0; x < Columns; ++x) {
        for (int y = 0; y < Rows; ++y) {
            Piece piece;
            piece.Corners = {corners[x][y], corners[x + 1][y], corners[x + 1][y + 1], corners[x][y + 1]};
            for (const Vec2 corner : piece.Corners) piece.Middle += corner / 4;
            for (std::size_t i = 0; i < 4; ++i) {
                constexpr int steps = 6;
                std::vector<Vec2> crack;
                for (int step = 0; step <= steps; ++step) {
                    const Vec2 point =
                        Lerp(piece.Corners[i], piece.Corners[(i + 1) % 4], static_cast<float>(step) / steps);
                    if (shape.Has(point)) crack.push_back(point);
                }
                if (crack.size() > 1) piece.Cracks.push_back(std::move(crack));
            }
            const float side = 2 * (static_cast<float>(x) + 0.5f) / Columns - 1;
            const float height = static_cast<float>(y) / (Rows - 1);
            piece.Rest = {piece.Middle.X + side * (0.15f + 0.5f * height) + random.Float(-0.15f, 0.15f),
                          random.Float(-0.1f, 0.15f) * cell.Y + (1 - std::abs(side)) * 0.3f * height};
            piece.Turn = -side * random.Float(20, 75) + random.Float(-15, 15);
            piece.Delay = 0.22f * height + random.Float(0, 0.08f);
            _pieces.push_back(std::move(piece));
        }
    }
    // Those from above come to lie in front.
    std::ranges::stable_sort(_pieces, {}, [](const Piece& piece) { return piece.Middle.Y; });
}

Affine Collapse::Movement(const Piece& piece, float seconds) const {
    if (seconds < _trembles) {
        const float strength = 0.06f * seconds / _trembles;
        return Affine::Moved({strength * std::sin(seconds * 90), 0});
    }
    const float part = Clamp01((seconds - _trembles - piece.Delay) / _falls);
    const Vec2 middle{std::lerp(piece.Middle.X, piece.Rest.X, part),
                      std::lerp(piece.Middle.Y, piece.Rest.Y, part * part)};
    return Affine::Moved(middle) * Affine::Turned(piece.Turn * part) * Affine::Moved(-piece.Middle);
}

void Collapse::Draw(Painter& painter, const Affine& toScreen) const {
    if (!_picture) return;
    const auto seconds = static_cast<float>(Clock::Time() - _start);
    const Affine transform = toScreen * _place;
    for (const Piece& piece : _pieces) {
        const Affine movement = Movement(piece, seconds);
        std::vector<MeshVertex> corners;
        for (const Vec2 corner : piece.Corners) {
            const Vec2 uv{(corner.X - _area.X) / _area.Width, (corner.Y - _area.Y) / _area.Height};
            corners.push_back({movement.Apply(corner), uv, {}});
        }
        const auto left = AboveGround(corners, _area.Y);
        std::vector<int> triangles;
        for (int i = 2; i < static_cast<int>(left.size()); ++i)
            triangles.insert(triangles.end(), {0, i - 1, i});
        if (!triangles.empty())
            painter.DrawTriangles(left, triangles, transform, _picture.Get(), _area.Size());
        for (const auto& crack : piece.Cracks) {
            std::vector<Vec2> line;
            for (const Vec2 point : crack) {
                const Vec2 place = movement.Apply(point);
                if (place.Y >= _area.Y) line.push_back(place);
            }
            if (line.size() > 1) painter.DrawLine(line, LineWidth, LineWidth, InkColor, InkColor, transform);
        }
    }
}

Rect Collapse::Bounds() const {
    const float around = _area.Width / 2;
    return BoundsOf({_area.X - around, _area.Y, _area.Width + 2 * around, _area.Height}, _place);
}

}  // namespace ombrik
