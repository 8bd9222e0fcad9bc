/*
 * Gives a thrown object the look of a unit and replaces it with the real one on landing.
 * Initialize stores what Convert later passes on, and it has to run before the first frame, since
 * the base class then reads the velocity profile and the landing height it may have overridden.
 * The flight itself is left to the base class; LeapIn and LateUpdate change only the picture.
 */
#include "battlefield/units/FallingTroopController.h"

#include <algorithm>
#include <utility>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/units/TroopContour.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "common/config/BoardVariants.h"
#include "common/pooling/ResourceManager.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(FallingTroopController, _enemyVelocityProfile, _displaySprite,
         (_superUnitLandingFeedbackPrefab, Optional))

void FallingTroopController::Initialize(Ref<ScriptableTroop> troop, bool isAlly, double power,
                                        float healthMultiplier, float damageMultiplier, SuperHyperTier tier) {
    if (!isAlly) OverrideVelocityProfile(_enemyVelocityProfile);
    _troop = troop;
    // Has to be set before the call of GetSpawnManager below, which chooses the side by it.
    _isAlly = isAlly;
    SetPower(power);
    _healthMultiplier = healthMultiplier;
    _damageMultiplier = damageMultiplier;
    _tier = tier;
    // The tier multiplies the scale the object already has, so a second call would multiply it
    // again.
    const float size = GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->GetSizeMultiplier(tier);
    Owner()->SetLocalScale(Owner()->LocalScale() * size);

    const auto sprite = isAlly ? troop->DisplaySpriteAlly : troop->DisplaySpriteEnemy;
    if (!sprite) Log::Error("Sprite is null in " + troop->Asset::Name(), this);
    if (isAlly) {
        MaterialProperties properties = _displaySprite->Properties();
        properties.SetColor("_OutlineColor", TroopContour::AllyColor);
        _displaySprite->SetProperties(std::move(properties));
    }
    _displaySprite->SetSprite(sprite);
    ShowParts(*troop);
    if (!isAlly) _displaySprite->Owner()->SetLocalRotation({0, 1, 0, 0});
    if (isAlly && troop->ShouldSpawnNearCenter(true))
        OverrideYPosition(GetSpawnManager()->GetYSpawnNearCenter());
}

// Shows the parts beside the body: a weapon, legs, wings.
void FallingTroopController::ShowParts(const ScriptableTroop& troop) {
    if (!Display::IsOpen() || !troop.troopController) return;
    const auto parts = troop.troopController->Owner()->GetComponent<TroopReferenceContainer>();
    if (!parts || !parts->DisplaySprite) return;
    const auto body = parts->DisplaySprite->Owner(), shown = _displaySprite->Owner();
    // The picture isn't under the body's parent here, so it takes over that parent's scale.
    shown->SetLocalScale(body->Parent()->LocalScale());
    // The copies become children of the picture: they move, turn and fade with it.
    for (const auto& part : body->Children()) Instantiate(Ref(part.get()), shown);
}

void FallingTroopController::LeapIn() {
    if (!Display::IsOpen()) return;
    constexpr float least = 1.6f, outside = 0.5f, seconds = 0.4f;
    const auto body = _displaySprite->Owner();
    const Vec3 place = body->LocalPosition();
    const float edge = CameraManager2D::Instance()->Cam()->Bounds().Max().X;  // wide pictures show more
    // Only the picture is shifted, so the landing isn't affected. With the edge at 9, a unit at 5
    // starts 9 + 0.5 - 5 = 4.5 to the right; one at 8 would get 1.5, so it takes the least, 1.6.
    const float way = std::max(least, edge + outside - Owner()->Position().X);
    body->SetLocalPosition(place + Vec3{way, 0, 0});
    Tween::LocalMove(body, Axis::X, place.X, seconds).SetEase(Ease::OutSine);
}

// While it flies up from the board it is drawn over the battlefield, so it fades where it would hide a boss.
void FallingTroopController::LateUpdate() {
    if (!Display::IsOpen()) return;
    constexpr float faded = 0.25f, seconds = 0.15f;
    const float step = static_cast<float>(Clock::DeltaTime()) / seconds;
    // The value moves towards its goal by at most one step: a frame of 0.015 s gives a step of
    // 0.1, so fading from 1 to 0.25 takes 8 such frames.
    const float alpha = std::clamp(IsBeforeBoss() ? faded : 1, _alpha - step, _alpha + step);
    // Stores the new value and compares it with the old one, so the renderers are touched only
    // while it changes.
    if (std::exchange(_alpha, alpha) == alpha) return;
    for (const auto& part : _displaySprite->Owner()->GetComponentsInChildren<SpriteRenderer>())
        part->SetAlpha(alpha);
}

bool FallingTroopController::IsBeforeBoss() const {
    const auto crowd = CrowdView::Instance();
    const auto camera = Camera::Main();
    // Without a crowd or a camera nothing counts as hidden, and the unit fades back in.
    if (!crowd || !camera) return false;
    const Rect body = _displaySprite->Bounds();
    const Vec3 low = camera->WorldToScreen({body.X, body.Y, 0});
    const Vec3 high = camera->WorldToScreen({body.Max().X, body.Max().Y, 0});
    return crowd->ShowsBossIn(Rect::Between(Vec2::Of(low), Vec2::Of(high)));
}

Ref<CharacterManager> FallingTroopController::GetSpawnManager() const {
    return TroopHelper::GetCharacterManager(_isAlly);
}

// Replaces the conversion of the base class entirely, so _itemSpawn isn't used. Listeners get the
// new unit before this object is destroyed.
void FallingTroopController::Convert() {
    const auto unit = _troop->InstantiateAndInitializeTroop(_isAlly, Power(), _healthMultiplier,
                                                            _damageMultiplier, _tier, LandingPlace());
    if (_tier != SuperHyperTier::None)
        ResourceManager::SpawnFromPool(_superUnitLandingFeedbackPrefab, LandingPlace());
    OnSpawned.Raise(*unit);
    Destroy(Owner());
}

}  // namespace ombrik
