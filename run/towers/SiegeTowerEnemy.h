#pragma once

#include "battlefield/structures/TowerStructure.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class SiegeTowerEnemySkin;
class SpriteRenderer;

DESCRIBED_ENUM(EnemyTowerWaveSkin, Default, Checkpoint, Final)

// The tower from which the enemies of a fight are thrown. It falls by itself when all of them have come and fallen.
class SiegeTowerEnemy : public TowerStructure {
    DESCRIBED_CLASS(SiegeTowerEnemy, TowerStructure)

public:
    ItemNames ItemID() const override;
    void InitializeForWave(double fightPower);
    void SetSkin(EnemyTowerWaveSkin skin);
    void ApplySkin() { SetSkin(EnemyTowerWaveSkin::Default); }

    Ref<SceneObject> SpawnTransform() const { return _spawnTransform; }
    float SpawnAnimationDelay() const { return _spawnAnimationDelay; }

    void OnFirstFrame() override;
    void Update() override;
    void OnDisabled() override;

private:
    Ref<SpriteRenderer> _towerRenderer;
    Ref<SceneObject> _spawnTransform;
    Ref<SceneObject> _characterTransform;  // the commander on it
    float _spawnAnimationDelay = 1.75f;
    // Higher towers need a higher place for the health bar.
    float _checkpointHealthBarYOffset = 0, _finalWaveHealthBarYOffset = 0;
    Vec2 _checkpointCharacterOffset, _finalWaveCharacterOffset;

    Ref<SiegeTowerEnemySkin> _skin;  // that of the chapter
    Vec3 _characterDefaultLocalPos;
};

}  // namespace ombrik
