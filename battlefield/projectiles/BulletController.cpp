/*
 * Moves a bullet along its direction, hits the enemies near it and leaves its trail and impact
 * behind when it lands. The spawner sets the direction and the damage; each late update then
 * moves, hits and checks the ground, in this order, so that the last step can still hit. A second
 * component places an effect once, on its first frame, relative to the camera.
 */
#include "battlefield/projectiles/BulletController.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(BulletController, Direction, _movementSpeed, _deltaForImpact, (_trailRenderer, Optional),
         (_impactObject, Optional))
DESCRIBE(SimpleAttackCameraPositioner, _centerX, _centerY, _forcePositionY, _forcedYPosition)

void BulletController::SetAttackInformation(double damage, double structureDamage, float critMultiplier) {
    _damage = damage;
    _structureDamage = structureDamage;
    _critMultiplier = critMultiplier;
}

void BulletController::OnFirstFrame() {
    // The lower edge of the allies' spawn range serves as the ground.
    _killY = TroopHelper::GetCharacterManager(true)->YSpawnRange().X;
    Destroy(Owner(), 5);  // in case it never hits the ground
}

void BulletController::LateUpdate() {
    const auto seconds = static_cast<float>(Clock::DeltaTime());
    Owner()->SetPosition(Owner()->Position() + Direction * (_movementSpeed * seconds));
    HitTouched();
    if (Owner()->Position().Y <= _killY) Land();
}

void BulletController::HitTouched() {
    const Vec3 place = Owner()->Position();
    // Loops over a copy, since an attack may change the list of troops.
    for (const auto& troop : std::vector(TroopHelper::GetAllyTroops(false))) {
        if (!troop || std::ranges::find(_ignoreCharacters, troop) != _ignoreCharacters.end()) continue;
        if (Vec2::Of(troop->Owner()->Position() - place).Length() >= _deltaForImpact) continue;
        TroopCombatController::ApplyAttack(troop,
                                           {.Damage = troop->IsStructureKind() ? _structureDamage : _damage,
                                            .CritMultiplier = _critMultiplier});
        // Remembered so that the following frames pass over this unit while the bullet is still
        // near it.
        _ignoreCharacters.push_back(troop);
    }
}

void BulletController::Land() {
    // Moves it back, in small steps, to where it went through the ground.
    constexpr float step = 0.1f;
    // With the ground at -2, the bullet at -2.25 and a direction of (0, -1), the quotient is 2.5,
    // rounded up to 3 steps. It moves back by 0.3 to -1.95, so it ends on the ground or less than
    // a step above it.
    const Vec3 place = Owner()->Position();
    if (Direction.Y < 0)
        Owner()->SetPosition(place -
                             Direction * (step * std::ceil((place.Y - _killY) / (step * Direction.Y))));
    // Trail and impact leave the bullet before it is destroyed, or they would go with it.
    if (_trailRenderer) _trailRenderer->SetParent(nullptr, true);
    if (_impactObject) {
        _impactObject->SetActive(true);
        _impactObject->SetParent(nullptr, true);
    }
    Destroy(Owner());
}

void SimpleAttackCameraPositioner::OnFirstFrame() {
    const Vec3 camera = CameraManager2D::Instance()->Owner()->Position();
    Vec3 place = Owner()->Position();
    if (_centerX) place.X = camera.X;
    if (_centerY) place.Y = camera.Y;
    // Comes last, so a forced height wins over the camera's.
    if (_forcePositionY) place.Y = _forcedYPosition;
    Owner()->SetPosition(place);
}

}  // namespace ombrik
