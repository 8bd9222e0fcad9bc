/*
 * Carries the enemy's tower through the waves of a run: every wave gives it new health and enters
 * it afresh on the enemy side's list, and during a fight each frame checks whether its time to
 * fall has come. Its look is set apart from that, from a set of sprites that the first frame takes
 * from the chapter's settings. Both the number of spawns left and the list that the tower stands
 * in belong to the enemy manager, which is reached through the stage's container.
 */
#include "run/towers/SiegeTowerEnemy.h"

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/stage/IsInCombat.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/SpriteRenderer.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/ChapterSetupController.h"
#include "run/towers/SiegeTowerEnemySkin.h"

namespace ombrik {

DESCRIBE(SiegeTowerEnemy, _towerRenderer, _spawnTransform, _characterTransform, _spawnAnimationDelay,
         _checkpointHealthBarYOffset, _finalWaveHealthBarYOffset, _checkpointCharacterOffset,
         _finalWaveCharacterOffset)

namespace {

Ref<EnemyManager> Side() {
    const auto sides = CharacterManagerContainer::Instance();
    return sides ? sides->EnemyManager : nullptr;
}

}  // namespace

ItemNames SiegeTowerEnemy::ItemID() const { return ItemNames::SiegeTowerEnemy; }

void SiegeTowerEnemy::OnFirstFrame() {
    TowerStructure::OnFirstFrame();
    _characterDefaultLocalPos = _characterTransform->LocalPosition();
    if (const auto chapter = ChapterSetupController::GetCurrentChapterSettings())
        _skin = chapter->SiegeTowerEnemySkin;
    ApplySkin();
}

void SiegeTowerEnemy::Update() {
    TowerStructure::Update();
    if (!IsInCombat() || !IsAlive()) return;
    const auto side = Side();
    // InitializeForWave puts the tower itself on this list, so it counts as one. With no spawns
    // left, the tower and one enemy make 2 and it stands; once that enemy is gone, 1 remains and
    // the tower takes its whole health as damage.
    if (side->NumSpawnsRemaining() <= 0 && side->AllCharacters().size() < 2)
        HealthController->DamageThis(HealthController->Health());
}

// Makes sure that nobody attacks it while it is hidden.
void SiegeTowerEnemy::OnDisabled() {
    if (const auto side = Side()) side->UnregisterTroop(*this);
}

void SiegeTowerEnemy::InitializeForWave(double fightPower) {
    constexpr double healthPerPower = 10;
    // Rounded in two steps: a power of 12.34 gives 123.4, so 123, and a share of 0.7 makes that
    // 86.1, so 86.
    const double health = Round(Round(fightPower * healthPerPower) *
                                GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->EnemyTowerHealthShare);
    Reset(health, health);
    Side()->UnregisterTroop(*this);
    Side()->AddCharacterToList(*this);
}

void SiegeTowerEnemy::SetSkin(EnemyTowerWaveSkin skin) {
    // Before OnFirstFrame there is no skin, so an early call changes nothing and can't use the
    // commander's default position before it has been read.
    if (!_skin) return;
    Ref<Sprite> sprite = _skin->TowerSprite;
    float lift = 0;
    Vec2 offset;
    if (skin == EnemyTowerWaveSkin::Checkpoint) {
        // A chapter without this sprite keeps the normal one, but the checkpoint's offsets still
        // apply.
        if (_skin->CheckPointsSkin) sprite = _skin->CheckPointsSkin;
        lift = _checkpointHealthBarYOffset;
        offset = _checkpointCharacterOffset;
    } else if (skin == EnemyTowerWaveSkin::Final) {
        if (_skin->FinalWaveSkin) sprite = _skin->FinalWaveSkin;
        lift = _finalWaveHealthBarYOffset;
        offset = _finalWaveCharacterOffset;
    }
    if (sprite) _towerRenderer->SetSprite(sprite);
    if (const auto bar = HealthController->HealthBar()) bar->SetPositionOffset({0, lift, 0});
    // Starts from the stored default and not from the present position, so that repeated changes
    // of skin don't add up.
    _characterTransform->SetLocalPosition(_characterDefaultLocalPos + Vec3{offset.X, offset.Y, 0});
}

}  // namespace ombrik
