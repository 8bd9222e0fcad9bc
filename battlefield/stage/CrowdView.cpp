#include "battlefield/stage/CrowdView.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopContour.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopView.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"

namespace ombrik {

DESCRIBE(CrowdView)

namespace {

// How far from its place a unit is drawn: towards the enemy, away from him, and up or down.
constexpr float Forwards = 0.6f, Backwards = 3.4f, Upwards = 0.3f;
constexpr float Eagerness = 5, Return = 1.2f;  // how fast they part, and come back
constexpr float Height = 1.3f;                 // of most bodies
constexpr int Crowd = 10;                      // with so many neighbours one may stand for others
constexpr int LowestLayer = -5000;             // below all who fight, above the ground

}  // namespace

void CrowdView::Add(TroopView& unit) { _views.emplace_back(&unit); }

Vec3 CrowdView::AsideOf(const SceneObject& unit) {
    const auto group = unit.GetComponent<SortingGroup>();
    return group ? Vec3{group->Aside.X, group->Aside.Y, 0} : Vec3{};
}

void CrowdView::Gather(const Camera& camera) {
    std::erase(_views, nullptr);
    _units.clear();
    _doubles.clear();
    for (const auto& view : _views) {
        const Vec3 place = view->Owner()->Position();
        const Vec2 seen{place.X, place.Y + camera.GroundShift(place.Y)};
        _units.push_back({.View = view.Get(),
                          .Place = seen + view->Aside,
                          .Y = place.Y,
                          .Breadth = view->Breadth,
                          .IsAlly = view->Troop()->IsAlly(),
                          .Order = static_cast<int>(_units.size())});
    }
    std::ranges::sort(_units, {}, [](const Seen& unit) { return unit.Place.X; });
}

void CrowdView::Compare(Seen& one, Seen& other) {
    const Vec2 way = other.Place - one.Place;
    const float breadth = one.Breadth + other.Breadth;
    const float x = way.X / breadth, y = way.Y / Height;
    const float distance = std::sqrt(x * x + y * y);
    Seen &first = one.Order < other.Order ? one : other, &later = one.Order < other.Order ? other : one;
    if (one.IsAlly == other.IsAlly && one.View->Kind == other.View->Kind) {
        const float crush = Clamp01(static_cast<float>(first.View->Neighbours - Crowd) / 6);
        const float reach = std::lerp(0.5f, 1.0f, crush) + (first.View->IsHidden ? 0.3f : 0);  // no flicker
        if (distance < reach) _doubles.emplace_back(&first, &later);
    }
    if (distance >= 1) return;
    ++one.Neighbours;
    ++other.Neighbours;
    if (one.View->IsHidden || other.View->IsHidden) return;
    // Sideways they get out of each other's sight soonest.
    const float room = 1 - distance;
    const Vec2 push{x < 0 ? -room : room, 0.5f * room * y / std::max(distance, 0.1f)};
    one.Push -= push;
    other.Push += push;
    ++one.Pushes;
    ++other.Pushes;
    if (one.IsAlly == other.IsAlly) return;
    Seen &front = one.Y < other.Y ? one : other, &back = one.Y < other.Y ? other : one;
    front.Covers = std::min(front.Covers, back.Y);
}

// Whoever came last is seen, and stands for those beside him. Decided from him backwards: otherwise two who wait for each
// other's last decision would come and go in turns.
void CrowdView::HideDoubles() {
    const auto isHidden = [](const Seen& unit) {
        const int crowd = unit.View->IsHidden ? Crowd - 3 : Crowd;  // no flicker
        return unit.View->Yields && unit.HasDouble && unit.Neighbours >= crowd;
    };
    std::ranges::sort(_doubles, std::greater(), [](const auto& pair) { return pair.first->Order; });
    for (const auto& [unit, later] : _doubles) unit->HasDouble |= !isHidden(*later);
    for (const Seen& unit : _units) {
        unit.View->IsHidden = isHidden(unit);
        unit.View->Neighbours = unit.Neighbours;
    }
}

void CrowdView::LateUpdate() {
    const auto manager = CameraManager2D::Instance();
    if (_views.empty() || !manager) return;
    const Camera& camera = *manager->Cam();
    Gather(camera);
    constexpr float widest = 2.4f;
    for (auto one = _units.begin(); one != _units.end(); ++one) {
        for (auto other = one + 1; other != _units.end() && other->Place.X - one->Place.X < widest; ++other)
            Compare(*one, *other);
    }
    HideDoubles();
    const float seconds = std::min(static_cast<float>(Clock::DeltaTime()), 0.1f);
    const float rightEdge = manager->Field().Max().X;
    for (Seen& unit : _units) {
        TroopView& view = *unit.View;
        if (view.Yields) {
            const Vec2 push = unit.Push / std::max(1.0f, 0.3f * static_cast<float>(unit.Pushes));
            view.Aside += (push * Eagerness + (view.Home - view.Aside) * Return) * seconds;
            const Vec2 reach = unit.IsAlly ? Vec2{-Backwards, Forwards} : Vec2{-Forwards, Backwards};
            view.Aside = {Clamp(view.Aside.X, reach.X, reach.Y), Clamp(view.Aside.Y, -Upwards, Upwards)};
        } else if (!unit.IsAlly) {
            // Blows drive him back, but not out of sight.
            const float outside = unit.Place.X - view.Aside.X + view.Breadth - rightEdge;
            view.HasCome |= outside <= 0;
            const float goal = view.HasCome ? -std::clamp(outside, 0.0f, Backwards) : 0;
            view.Aside.X += (goal - view.Aside.X) * std::min(Eagerness * seconds, 1.0f);
        }
        const bool isBehindEnemies = std::isfinite(unit.Covers);
        view.Show(unit.IsAlly,
                  isBehindEnemies ? RoundToInt(-1000 * unit.Covers) + 1 : LowestLayer - view.Kind % 100);
    }
}

}  // namespace ombrik
