#include "battlefield/stage/CrowdView.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopContour.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopSortingController.h"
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
constexpr int BossLayer = 4500;                // above all units, also those in the air

int OrderAt(float y) { return RoundToInt(-1000 * y); }

// How far the picture of a unit reaches to its left and to its right.
Vec2 ReachOf(const SceneObject& unit) {
    const float x = unit.Position().X;
    Vec2 reach;
    const auto body = unit.Find("Tilt");
    if (!body) return reach;
    for (const auto& part : body->GetComponentsInChildren<SpriteRenderer>()) {
        const Rect area = part->Sprite() ? part->Bounds() : Rect{x, 0, 0, 0};
        reach = {std::max(reach.X, x - area.X), std::max(reach.Y, area.Max().X - x)};
    }
    return reach;
}

}  // namespace

void CrowdView::Add(TroopView& view) {
    const auto picture = view.Owner()->GetComponent<SortingGroup>();
    if (!picture) return;
    const auto sprite = view.DisplaySprite ? view.DisplaySprite->Sprite() : nullptr;
    const bool yields = view.Troop()->MovementController && !TroopHelper::IsBossOrStructure(*view.Troop());
    Unit& unit = _units.emplace_back(Unit{.View = &view,
                                          .Picture = picture,
                                          .Sorting = view.Owner()->GetComponent<TroopSortingController>(),
                                          .Number = _count++,
                                          .Kind = sprite ? std::hash<std::string>()(sprite->Path()) : 0,
                                          .Yields = yields,
                                          .IsBoss = TroopHelper::IsBoss(*view.Troop()),
                                          .Height = view.Troop()->HealthController->TopObjectsOffset().Y});
    if (!yields) unit.Reach = ReachOf(*view.Owner());
    if (yields) picture->Aside = unit.Home = {Random::Looks().Float(-0.4f, 0.4f), 0};
}

Vec3 CrowdView::AsideOf(const SceneObject& unit) {
    const auto group = unit.GetComponent<SortingGroup>();
    return group ? Vec3{group->Aside.X, group->Aside.Y, 0} : Vec3{};
}

Vec2 CrowdView::OnScreen(const SceneObject& unit) {
    const auto view = CameraManager2D::Instance();
    const auto camera = view ? view->Cam() : Camera::Main();
    const Vec3 place = unit.Position();
    if (!camera) return Vec2::Of(place);
    return Vec2::Of(camera->WorldToScreen(place + AsideOf(unit) + Vec3{0, camera->GroundShift(place.Y), 0}));
}

bool CrowdView::ShowsBossIn(const Rect& area) const {
    const auto manager = CameraManager2D::Instance();
    return manager && std::ranges::any_of(_units, [&](const Unit& unit) {
               if (!unit.IsBoss || !unit.View) return false;
               const auto& camera = *manager->Cam();
               const Vec3 low = camera.WorldToScreen({unit.Place.X - unit.Reach.X, unit.Place.Y, 0});
               const Vec3 high =
                   camera.WorldToScreen({unit.Place.X + unit.Reach.Y, unit.Place.Y + unit.Height, 0});
               return Rect::Between(Vec2::Of(low), Vec2::Of(high)).Overlaps(area);
           });
}

void CrowdView::Gather(const Camera& camera) {
    std::erase_if(_units, [](const Unit& unit) { return !unit.View; });
    _doubles.clear();
    for (Unit& unit : _units) {
        const Vec3 place = unit.View->Owner()->Position();
        unit.Place = Vec2{place.X, place.Y + camera.GroundShift(place.Y)} + unit.Picture->Aside;
        unit.Order = OrderAt(place.Y);
        unit.Least = unit.IsBoss ? BossLayer : unit.Order;
        unit.Breadth = unit.View->Breadth();
        unit.IsAlly = unit.View->Troop()->IsAlly();
        unit.IsBeast = unit.View->Troop()->IsBeast;
        unit.Push = {};
        unit.Pushes = 0;
        unit.NeighboursBefore = std::exchange(unit.Neighbours, 0);
        unit.Covers = LowestLayer;
        unit.HasDouble = false;
    }
    std::ranges::sort(_units, {}, [](const Unit& unit) { return unit.Place.X; });
}

void CrowdView::Compare(Unit& one, Unit& other) {
    if (one.IsAlly != other.IsAlly) one.IsAlly ? Reveal(one, other) : Reveal(other, one);
    const Vec2 way = other.Place - one.Place;
    const float breadth = one.Breadth + other.Breadth;
    const float x = way.X / breadth, y = way.Y / Height;
    const float distance = std::sqrt(x * x + y * y);
    Unit &first = one.Number < other.Number ? one : other, &later = one.Number < other.Number ? other : one;
    if (one.IsAlly == other.IsAlly && one.IsBeast == other.IsBeast && one.Kind == other.Kind) {
        const float crush = Clamp01(static_cast<float>(first.NeighboursBefore - Crowd) / 6);
        // A hidden unit only appears again when it is a little farther away, so that nobody flickers.
        const float reach = std::lerp(0.5f, 1.0f, crush) + (first.Picture->IsHidden ? 0.3f : 0);
        if (distance < reach) _doubles.emplace_back(&first, &later);
    }
    if (distance >= 1) return;
    ++one.Neighbours;
    ++other.Neighbours;
    if (one.Picture->IsHidden || other.Picture->IsHidden) return;
    // They part sideways above all, where they get out of each other's sight soonest.
    const float room = 1 - distance;
    const Vec2 push{x < 0 ? -room : room, 0.5f * room * y / std::max(distance, 0.1f)};
    one.Push -= push;
    other.Push += push;
    ++one.Pushes;
    ++other.Pushes;
    if (one.IsAlly == other.IsAlly) return;
    const int order = one.Picture->SortingOrder(), orderOfOther = other.Picture->SortingOrder();
    Unit& front = order > orderOfOther ? one : other;
    front.Covers = std::max(front.Covers, std::min(order, orderOfOther));
}

// Whoever is fought comes to the front of those who would hide most of him.
void CrowdView::Reveal(const Unit& ally, Unit& enemy) {
    if (ally.Order < enemy.Order) return;
    if (ally.Place.Y + ally.Height < enemy.Place.Y + enemy.Height / 2) return;
    if (std::abs(ally.Place.X - enemy.Place.X) > ally.Breadth + enemy.Breadth) return;
    enemy.Least = std::max(enemy.Least, ally.Order + 2);  // the enemy's contour lies between them
}

// Of many equal units beside each other only the latest is seen. Decided from him backwards: otherwise two who wait for each
// other's last decision would come and go in turns.
void CrowdView::HideDoubles() {
    const auto isHidden = [](const Unit& unit) {
        const int crowd = unit.Picture->IsHidden ? Crowd - 3 : Crowd;  // no flicker
        return unit.Yields && unit.HasDouble && unit.Neighbours >= crowd;
    };
    std::ranges::sort(_doubles, std::greater(), [](const auto& pair) { return pair.first->Number; });
    for (const auto& [unit, later] : _doubles) unit->HasDouble |= !isHidden(*later);
    for (const Unit& unit : _units) unit.Picture->IsHidden = isHidden(unit);
}

void CrowdView::Move(Unit& unit, const Rect& seen, float seconds) {
    Vec2& aside = unit.Picture->Aside;
    if (unit.Yields) {
        const Vec2 push = unit.Push / std::max(1.0f, 0.3f * static_cast<float>(unit.Pushes));
        aside += (push * Eagerness + (unit.Home - aside) * Return) * seconds;
        const Vec2 reach = unit.IsAlly ? Vec2{-Backwards, Forwards} : Vec2{-Forwards, Backwards};
        aside = {Clamp(aside.X, reach.X, reach.Y), Clamp(aside.Y, -Upwards, Upwards)};
    } else if (!unit.IsAlly) {
        // A boss may be driven back to the edge of the picture, or stand at the castle: he is always drawn inside of it.
        const float x = unit.Place.X - aside.X;
        const float left = seen.X - (x - unit.Reach.X), right = x + unit.Reach.Y - seen.Max().X;
        unit.HasCome |= right <= 0;
        const float goal = left > 0 ? left : unit.HasCome ? -std::clamp(right, 0.0f, Backwards) : 0;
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
    const Rect picture = manager->Cam()->Bounds(), field = manager->Field();
    const Rect seen = Rect::Between(picture.Min(), {field.Max().X, picture.Max().Y});
    for (Unit& unit : _units) {
        Move(unit, seen, seconds);
        if (unit.Sorting) unit.Sorting->StandBefore(unit.Least);
        const auto& contour = unit.View->Contour();
        if (!contour) continue;
        using Army = TroopContour::Army;
        const int below = std::max(unit.Order, unit.Least) - 1;  // its own body, above all who stand behind
        if (unit.IsBeast)
            contour->Show(Army::Beast, below);
        else
            contour->Show(unit.IsAlly ? Army::Ally : Army::Enemy,
                          unit.Covers > LowestLayer ? std::min(unit.Covers + 1, below)
                                                    : LowestLayer - static_cast<int>(unit.Kind % 100));
    }
}

}  // namespace ombrik
