/*
 * Shows a unit's facing, shadow, status signs and short effects. Init must come first, because it
 * stores the controller that most other methods read, subscribes to its side changes and, when a
 * display is open, fits the signs to the body and measures the breadth. A later change of side
 * turns the unit and swaps its shadow. Landing, growing into a beast and a boss's death act on the
 * child named "Tilt", so the root keeps its own position and scale.
 */
#include "battlefield/units/TroopView.h"

#include <algorithm>

#include "battlefield/effects/GiantFall.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/statuses/StatusDisplayerContainer.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopContour.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "common/pooling/ResourceManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"

namespace ombrik {

DESCRIBE(TroopReferenceContainer, (DisplaySprite, Optional), (DeathObjectAllies, Optional),
         (DeathObjectEnemies, Optional), (FreezeObject, Optional), (StunnedObject, Optional),
         (SuperUnitAuraVfx, Optional), (MeatObject, Optional), (RainbowObject, Optional),
         (TargetPointProjectile, Optional))
DESCRIBE(TroopScaleRoot)
DESCRIBE(TroopView, (DisplaySprite, Optional), ReferencedObjects, (_statusEffectDisplayer, Optional),
         (_shadow, Optional), (_allyShadow, Optional), (_enemyShadow, Optional), (_contour, Optional),
         (_giantFall, Optional))

void TroopView::Init(TroopController& troop) {
    _troop = &troop;
    troop.OnSideChanged.Add(this, &TroopView::OnSideChanged);
    if (_statusEffectDisplayer && Display::IsOpen())
        _statusEffectDisplayer->Init(troop, *this, troop.HealthController->TopObjectsOffset());
    if (Display::IsOpen()) FitConditions();
    ShowSide(troop.IsAlly());
    RefreshDirection();
    if (!Display::IsOpen()) return;
    // Without a sprite the default of 0.4 stays, which is below what ShowBlow calls large.
    if (DisplaySprite && DisplaySprite->Sprite()) _breadth = DisplaySprite->Bounds().Width / 2;
    if (const auto crowd = CrowdView::Instance()) crowd->Add(*this);
    if (troop.MovementController) Land();
}

// The unit was thrown here: it is squashed for a moment.
void TroopView::Land() {
    constexpr float wider = 1.3f, lower = 0.65f, seconds = 0.28f;
    const auto body = Owner()->Find("Tilt");
    if (!body) return;
    // The present size is the goal of the tween, so the body starts 1.3 times as wide and 0.65
    // times as high and springs back to exactly this.
    const Vec3 size = body->LocalScale();
    body->SetLocalScale({size.X * wider, size.Y * lower, size.Z});
    Tween::Scale(body, size, seconds).SetEase(Ease::OutBack);
}

void TroopView::FitConditions() {
    const auto references = _troop->References;
    if (!references || !DisplaySprite) return;
    const Rect body = DisplaySprite->Bounds();
    // The middle of the sprite's lower edge. It is an offset in the world but serves as a local
    // position below, which fits only while the unit isn't turned; Init therefore has to call this
    // before RefreshDirection.
    const Vec3 feet = Vec3{body.Center().X, body.Y, 0} - Owner()->Position();
    if (const auto stars = references->StunnedObject) stars->SetLocalPosition(feet + Vec3{0, body.Height, 0});
    constexpr float usualHeight = 1.1f, smallest = 0.9f;  // a bat's wings would hide smaller signs
    // A body 2.2 high gives 2; one 0.55 high would give 0.5 and is raised to 0.9.
    const float size = std::max(body.Height / usualHeight, smallest);
    for (const auto& sign :
         {references->SuperUnitAuraVfx, references->MeatObject, references->RainbowObject}) {
        if (!sign) continue;
        // Place and scale are multiplied where they stand, so a second call would enlarge the
        // signs again.
        sign->SetLocalPosition(feet + sign->LocalPosition() * size);
        sign->SetLocalScale(sign->LocalScale() * size);
    }
    const auto ice =
        references->FreezeObject ? references->FreezeObject->GetComponent<SpriteRenderer>() : nullptr;
    // Without ice the rectangle is empty and the method ends below, which also keeps zero out of
    // the divisions.
    const Rect usual = ice ? ice->Bounds() : Rect{};
    if (usual.Width == 0 || usual.Height == 0) return;
    const Vec3 scale = ice->Owner()->LocalScale();
    constexpr float wider = 1.25f, higher = 1.1f;
    // Dividing by the drawn size makes the result independent of the picture: ice 0.5 wide on a
    // body 1 wide is stretched by 1.25 * 1 / 0.5 = 2.5.
    ice->Owner()->SetLocalScale(
        {scale.X * wider * body.Width / usual.Width, scale.Y * higher * body.Height / usual.Height, scale.Z});
    ice->Owner()->SetLocalPosition({feet.X, feet.Y, 0});
}

void TroopView::RefreshDirection(std::optional<bool> right) {
    // Allies go to the right, which is the unturned rotation; the other side gets half a turn.
    Owner()->SetLocalRotation(right.value_or(_troop->IsAlly()) ? Quaternion{} : Quaternion{0, 1, 0, 0});
}

// Front is where the side goes: true gives right for an ally and left for an enemy, and false the
// reverse.
void TroopView::ForceDirection(bool front) { RefreshDirection(front == _troop->IsAlly()); }

void TroopView::ShowSide(bool isAlly) const {
    if (const auto& shadow = isAlly ? _allyShadow : _enemyShadow; _shadow && shadow)
        _shadow->SetSprite(shadow);
    // Equal pictures beside each other are drawn at once.
    if (const auto layer = _shadow ? _shadow->Owner()->GetComponent<SortingGroup>() : nullptr)
        layer->SetSortingOrder(isAlly ? -6000 : -6001);
}

// RefreshDirection asks the controller for its side, so the controller must have changed it before
// it raises the event.
void TroopView::OnSideChanged(bool isAlly) {
    RefreshDirection();
    ShowSide(isAlly);
    if (const auto bar = _troop->HealthController->HealthBar()) bar->RefreshHealthImageColor(isAlly);
}

void TroopView::ShowBlow(const SceneObject& struck) {
    constexpr float large = 0.7f;
    constexpr double pause = 0.3;  // a swing may hit many
    // After dust at second 10, further blows before 10.3 return here and don't stop the hand
    // either. Growth into a beast counts, since ShowBeast changes _breadth too.
    if (_breadth < large || Clock::Time() < _nextDust) return;
    _nextDust = Clock::Time() + pause;
    if (_troop->AnimationController) _troop->AnimationController->StopHand();
    ResourceManager::SpawnFromPool("BlowDust", struck.Position() + CrowdView::AsideOf(struck));
}

void TroopView::ShowSweep(const SceneObject& struck, float reach) const {
    // In the middle of all lanes, since he strikes people in each of them.
    const auto sweep = ResourceManager::SpawnFromPool("Sweep", {struck.Position().X, 0, 0});
    if (!sweep) return;
    sweep->SetLocalScale({reach, reach, 1});
    sweep->GetComponent<ParticleSystem>()->Play();
}

void TroopView::ShowBeast(bool isBeast) {
    constexpr float seconds = 0.5f;
    // Calming undoes growth by the reciprocal, so the calls have to alternate: two growths in a
    // row would multiply scale and breadth twice.
    const float growth = isBeast ? TroopContour::BeastSize : 1 / TroopContour::BeastSize;
    const auto body = Owner()->Find("Tilt");
    if (!body || !Display::IsOpen()) return;
    // The new goal is computed from the present scale, so a tween that still runs, such as that of
    // Land, has to reach its end first.
    Tween::CompleteAllSilently(body);
    const Vec3 top = _troop->HealthController->TopObjectsOffset();
    // The body grows from its own origin. With a growth of 1.4, a top at 2 and the body at 0.5,
    // the bar rises by 0.4 * 1.5 = 0.6; calming sets the offset back to 0.
    const float higher = isBeast ? (growth - 1) * (top.Y - body->LocalPosition().Y) : 0;
    Tween::Scale(body, body->LocalScale() * growth, seconds).SetEase(Ease::OutBack).OnComplete([=, this] {
        if (const auto bar = _troop->HealthController->HealthBar()) bar->SetPositionOffset({0, higher, 0});
    });
    _breadth *= growth;
    if (!isBeast)
        ResourceManager::SpawnFromPool("Calm", Owner()->Position() + CrowdView::AsideOf(*Owner()) + top);
}

void TroopView::ShowDeath() {
    const auto body = Owner()->Find("Tilt");
    if (!_giantFall || !body || !TroopHelper::IsBoss(*_troop)) return;
    // The body and the fall get the same offset, so they stay together when Begin receives the
    // body.
    const Vec3 aside = CrowdView::AsideOf(*Owner());
    body->SetPosition(body->Position() + aside);
    Instantiate(_giantFall, Owner()->Position() + aside, Owner()->Rotation())->Begin(body);
}

// If several entries have the same ID, the first one wins.
Ref<SceneObject> TroopView::TryGetObject(std::string_view id) const {
    for (const GameObjectReference& reference : ReferencedObjects) {
        if (reference.ID == id) return reference.GameObject;
    }
    return nullptr;
}

}  // namespace ombrik
