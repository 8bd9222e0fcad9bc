#include "battlefield/stage/CrowdView.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <limits>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopContour.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopView.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"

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

void CrowdView::Add(TroopView& view) {
    const auto picture = view.Owner()->GetComponent<SortingGroup>();
    if (!picture) return;
    const auto sprite = view.DisplaySprite ? view.DisplaySprite->Sprite() : nullptr;
    const bool yields = view.Troop()->MovementController && !TroopHelper::IsBossOrStructure(*view.Troop());
    Unit& unit = _units.emplace_back(Unit{.View = &view,
                                          .Picture = picture,
                                          .Order = _count++,
                                          .Kind = sprite ? std::abs(sprite->InstanceId()) : 0,
                                          .Yields = yields});
    if (yields) picture->Aside = unit.Home = {Random::Looks().Float(-0.4f, 0.4f), 0};
}

Vec3 CrowdView::AsideOf(const SceneObject& unit) {
    const auto group = unit.GetComponent<SortingGroup>();
    return group ? Vec3{group->Aside.X, group->Aside.Y, 0} : Vec3{};
}

void CrowdView::Gather(const Camera& camera) {
    std::erase_if(_units, [](const Unit& unit) { return !unit.View; });
    _doubles.clear();
    for (Unit& unit : _units) {
        const Vec3 place = unit.View->Owner()->Position();
        unit.Place = Vec2{place.X, place.Y + camera.GroundShift(place.Y)} + unit.Picture->Aside;
        unit.Y = place.Y;
        unit.Breadth = unit.View->Breadth();
        unit.IsAlly = unit.View->Troop()->IsAlly();
        unit.IsBeast = unit.View->Troop()->IsBeast;
        unit.Push = {};
        unit.Pushes = 0;
        unit.NeighboursBefore = std::exchange(unit.Neighbours, 0);
        unit.Covers = std::numeric_limits<float>::infinity();
        unit.HasDouble = false;
    }
    std::ranges::sort(_units, {}, [](const Unit& unit) { return unit.Place.X; });
}

void CrowdView::Compare(Unit& one, Unit& other) {
    const Vec2 way = other.Place - one.Place;
    const float breadth = one.Breadth + other.Breadth;
    const float x = way.X / breadth, y = way.Y / Height;
    const float distance = std::sqrt(x * x + y * y);
    Unit &first = one.Order < other.Order ? one : other, &later = one.Order < other.Order ? other : one;
    if (one.IsAlly == other.IsAlly && one.IsBeast == other.IsBeast && one.Kind == other.Kind) {
        const float crush = Clamp01(static_cast<float>(first.NeighboursBefore - Crowd) / 6);
        // Whoever is hidden stays so a little longer, and nobody flickers.
        const float reach = std::lerp(0.5f, 1.0f, crush) + (first.Picture->IsHidden ? 0.3f : 0);
        if (distance < reach) _doubles.emplace_back(&first, &later);
    }
    if (distance >= 1) return;
    ++one.Neighbours;
    ++other.Neighbours;
    if (one.Picture->IsHidden || other.Picture->IsHidden) return;
    // Sideways they get out of each other's sight soonest.
    const float room = 1 - distance;
    const Vec2 push{x < 0 ? -room : room, 0.5f * room * y / std::max(distance, 0.1f)};
    one.Push -= push;
    other.Push += push;
    ++one.Pushes;
    ++other.Pushes;
    if (one.IsAlly == other.IsAlly) return;
    Unit &front = one.Y < other.Y ? one : other, &back = one.Y < other.Y ? other : one;
    front.Covers = std::min(front.Covers, back.Y);
}

// Whoever came last is seen, and stands for those beside him. Decided from him backwards: otherwise two who wait for each
// other's last decision would come and go in turns.
void CrowdView::HideDoubles() {
    const auto isHidden = [](const Unit& unit) {
        const int crowd = unit.Picture->IsHidden ? Crowd - 3 : Crowd;  // no flicker
        return unit.Yields && unit.HasDouble && unit.Neighbours >= crowd;
    };
    std::ranges::sort(_doubles, std::greater(), [](const auto& pair) { return pair.first->Order; });
    for (const auto& [unit, later] : _doubles) unit->HasDouble |= !isHidden(*later);
    for (const Unit& unit : _units) unit.Picture->IsHidden = isHidden(unit);
}

void CrowdView::Move(Unit& unit, float rightEdge, float seconds) {
    Vec2& aside = unit.Picture->Aside;
    if (unit.Yields) {
        const Vec2 push = unit.Push / std::max(1.0f, 0.3f * static_cast<float>(unit.Pushes));
        aside += (push * Eagerness + (unit.Home - aside) * Return) * seconds;
        const Vec2 reach = unit.IsAlly ? Vec2{-Backwards, Forwards} : Vec2{-Forwards, Backwards};
        aside = {Clamp(aside.X, reach.X, reach.Y), Clamp(aside.Y, -Upwards, Upwards)};
    } else if (!unit.IsAlly) {
        // Blows drive him back, but not out of sight.
        const float outside = unit.Place.X - aside.X + unit.Breadth - rightEdge;
        unit.HasCome |= outside <= 0;
        const float goal = unit.HasCome ? -std::clamp(outside, 0.0f, Backwards) : 0;
        aside.X += (goal - aside.X) * std::min(Eagerness * seconds, 1.0f);
    }
}

void CrowdView::LateUpdate() {
    const auto manager = CameraManager2D::Instance();
    if (_units.empty() || !manager) return;
    Gather(*manager->Cam());
    constexpr float widest = 2.4f;
    for (auto one = _units.begin(); one != _units.end(); ++one) {
        for (auto other = one + 1; other != _units.end() && other->Place.X - one->Place.X < widest; ++other)
            Compare(*one, *other);
    }
    HideDoubles();
    const float seconds = std::min(static_cast<float>(Clock::DeltaTime()), 0.1f);
    const float rightEdge = manager->Field().Max().X;
    for (Unit& unit : _units) {
        Move(unit, rightEdge, seconds);
        const auto& contour = unit.View->Contour();
        if (!contour) continue;
        using Army = TroopContour::Army;
        if (unit.IsBeast)
            contour->Show(Army::Beast, RoundToInt(-1000 * unit.Y) - 1);  // above all who stand behind
        else
            contour->Show(unit.IsAlly ? Army::Ally : Army::Enemy, std::isfinite(unit.Covers)
                                                                      ? RoundToInt(-1000 * unit.Covers) + 1
                                                                      : LowestLayer - unit.Kind % 100);
    }
}

}  // namespace ombrik
