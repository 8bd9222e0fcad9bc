#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "battlefield/effects/PictureShape.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr int Columns = 4, Rows = 4;
constexpr float LineWidth = 0.07f;

// How far a piece of the picture reaches below its middle once it has turned. Without a value nothing of the building is
// in it.
std::optional<float> Depth(const PictureShape& shape, const std::vector<Vec2>& corners, Vec2 middle,
                           float turn) {
    std::optional<float> depth;
    constexpr int steps = 5;
    for (int x = 0; x <= steps; ++x) {
        for (int y = 0; y <= steps; ++y) {
            const float right = static_cast<float>(x) / steps, up = static_cast<float>(y) / steps;
            const Vec2 point =
                Lerp(Lerp(corners[0], corners[1], right), Lerp(corners[3], corners[2], right), up);
            if (!shape.Has(point)) continue;
            const float below = -Affine::Turned(turn).Apply(point - middle).Y;
            depth = std::max(below, depth.value_or(below));
        }
    }
    return depth;
}

// The parts of a piece's outline that lie inside the building.
std::vector<std::vector<Vec2>> CracksAround(const PictureShape& shape, const std::vector<Vec2>& corners) {
    std::vector<std::vector<Vec2>> cracks;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        constexpr int steps = 6;
        std::vector<Vec2> crack;
        for (int step = 0; step <= steps; ++step) {
            const Vec2 point =
                Lerp(corners[i], corners[(i + 1) % corners.size()], static_cast<float>(step) / steps);
            if (shape.Has(point)) crack.push_back(point);
        }
        if (crack.size() > 1) cracks.push_back(std::move(crack));
    }
    return cracks;
}

}  // namespace

// A building that falls apart where it stood: it trembles, its walls break into pieces that tip over, and they lie there
// as rubble. A part of what is shown when its unit dies.
class Collapse : public Renderer {
    DESCRIBED_CLASS(Collapse, Renderer)

public:
    void Draw(Painter& painter, const Affine& toScreen) const override {
        if (!_picture) return;
        const auto seconds = static_cast<float>(Clock::Time() - _start);
        const Affine transform = toScreen * Plane() * _place;
        const std::vector<int> triangles{0, 1, 2, 0, 2, 3};
        for (const Piece& piece : _pieces) {
            const Affine movement = Movement(piece, seconds);
            std::vector<MeshVertex> corners;
            for (const Vec2 corner : piece.Corners) {
                const Vec2 uv{(corner.X - _area.X) / _area.Width, (corner.Y - _area.Y) / _area.Height};
                corners.push_back({movement.Apply(corner), uv, {}});
            }
            painter.DrawTriangles(corners, triangles, transform, _picture.Get(), _area.Size());
            for (const auto& crack : piece.Cracks) {
                std::vector<Vec2> line;
                for (const Vec2 point : crack) line.push_back(movement.Apply(point));
                painter.DrawLine(line, LineWidth, LineWidth, InkColor, InkColor, transform);
            }
        }
    }
    Rect Bounds() const override {
        const float around = _area.Width / 2;
        constexpr float below = 0.5f;
        return BoundsOf({_area.X - around, _area.Y - below, _area.Width + 2 * around, _area.Height + below},
                        Plane() * _place);
    }
    void OnEnabled() override {
        if (!_building || !_building->Sprite() || !_pieces.empty()) return;
        _picture = _building->Sprite();
        _place = Plane().Inverse() * PlaneOf(*_building->Owner());
        _area = _picture->Bounds();
        _start = Clock::Time();
        Break();
        _building->SetEnabled(false);
        // While it falls it is drawn above everything; afterwards whoever stands before it hides it again.
        const auto group = Owner()->GetComponent<SortingGroup>();
        if (!group) return;
        constexpr int beforeAll = 4700;
        group->SetSortingOrder(beforeAll);
        const int order = RoundToInt(-1000 * _building->Owner()->Position().Y);
        Tween::DelayedCall(_trembles + _falls, [group, order] {
            group->SetSortingOrder(order);
        }).BindTo(group);
    }

private:
    // All places are those of the picture, with its feet at the origin.
    struct Piece {
        std::vector<Vec2> Corners;
        // Where it broke from its neighbours, inside the building's shape.
        std::vector<std::vector<Vec2>> Cracks;
        Vec2 Middle, Rest;  // where it is at first, and at last
        float Turn = 0, Delay = 0;
    };

    // Into a grid whose corners are shifted at random.
    void Break() {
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
                piece.Cracks = CracksAround(shape, piece.Corners);
                const float side = 2 * (static_cast<float>(x) + 0.5f) / Columns - 1;
                const float height = static_cast<float>(y) / (Rows - 1);
                piece.Turn = -side * random.Float(20, 75) + random.Float(-15, 15);
                piece.Delay = 0.22f * height + random.Float(0, 0.08f);
                const auto depth = Depth(shape, piece.Corners, piece.Middle, piece.Turn);
                if (!depth) continue;
                // Pieces from above come to lie in front, and those from the middle on top of others.
                const float front = 0.2f * height + random.Float(0, 0.12f);
                piece.Rest = {piece.Middle.X + side * (0.15f + 0.5f * height) + random.Float(-0.15f, 0.15f),
                              _area.Y + *depth - front + (1 - std::abs(side)) * 0.3f * height};
                _pieces.push_back(std::move(piece));
            }
        }
        // Those from above come to lie in front.
        std::ranges::stable_sort(_pieces, {}, [](const Piece& piece) { return piece.Middle.Y; });
    }
    Affine Movement(const Piece& piece, float seconds) const {
        if (seconds < _trembles) {
            const float strength = 0.06f * seconds / _trembles;
            return Affine::Moved({strength * std::sin(seconds * 90), 0});
        }
        const float part = Clamp01((seconds - _trembles - piece.Delay) / _falls);
        const Vec2 middle{std::lerp(piece.Middle.X, piece.Rest.X, part),
                          std::lerp(piece.Middle.Y, piece.Rest.Y, part * part)};
        return Affine::Moved(middle) * Affine::Turned(piece.Turn * part) * Affine::Moved(-piece.Middle);
    }

    Ref<SpriteRenderer> _building;
    float _trembles = 0.25f, _falls = 0.7f;  // seconds

    Ref<Sprite> _picture;
    Affine _place;  // of the building, seen from here
    Rect _area;
    std::vector<Piece> _pieces;
    double _start = 0;
};
DESCRIBE(Collapse, _building, _trembles, _falls)

}  // namespace ombrik
