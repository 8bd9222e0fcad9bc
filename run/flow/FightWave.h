#pragma once

#include <optional>

#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "run/flow/IWave.h"

namespace ombrik {

class AllyManager;
class EnemyManager;
class EnemyStructureController;
class GameWorldStatsManager;
class Sprite;
class StructureSpawnWaveHook;
class TroopController;

// The settings that every wave gets.
struct WaveSetting {
    std::shared_ptr<FightDetail> Fight;
    Ref<ombrik::EnemyManager> EnemyManager;
    Ref<ombrik::AllyManager> AllyManager;
    Ref<GameWorldStatsManager> StatsManager;
};

// The combat of a fight. It is won when all enemies have come and fallen, and lost when the player has no health left.
class FightWave : public IWave, public std::enable_shared_from_this<FightWave> {
public:
    explicit FightWave(WaveSetting setting);

    Announcement<CompletionStatus, int> OnWaveFinished;  // with the index of the fight

    Task<CompletionStatus> StartWave(int fightIndex, bool isLastWave, CancellationToken run) override;
    void SkipWave(CompletionStatus status) override;
    const FightDetail& Fight() const { return *_setting.Fight; }

protected:
    virtual Ref<EnemyStructureController> SpawnedStructure() const { return nullptr; }
    virtual std::optional<Vec3> SpawnOrigin() const { return std::nullopt; }
    virtual void OnHealthChanged(int health);
    virtual void OnCharacterKilled(TroopController& unit);
    virtual bool EndsWithItsEnemies() const { return true; }
    virtual bool HasFelledGiant() const { return false; }  // a building or a boss, which is worth a look
    void SetOutcome(CompletionStatus outcome);             // only the first call counts
    void CountKill(const TroopController& unit);

    const WaveSetting _setting;
    bool _isLast = false;  // of the run

private:
    Task<> FinishWon(int fightIndex, bool isLastWave, CancellationToken run);

    std::optional<TaskSource<CompletionStatus>> _onStatusChanged;  // while the combat runs
    int _totalSpawned = 0;
    bool _isSkipping = false;
};

// Won when the structure falls, even if more enemies were to come.
class StructureWave : public FightWave {
public:
    StructureWave(WaveSetting setting, std::shared_ptr<StructureSpawnWaveHook> structure)
        : FightWave(std::move(setting)), _structure(std::move(structure)) {}

protected:
    Ref<EnemyStructureController> SpawnedStructure() const override;
    void OnCharacterKilled(TroopController& unit) override;
    bool EndsWithItsEnemies() const override { return false; }
    bool HasFelledGiant() const override { return !_hasGotThrough; }
    virtual void OnStructureKilled() { SkipWave(CompletionStatus::SUCCESS); }

    bool _hasGotThrough = false;  // the boss has walked into the castle: nobody has beaten him

private:
    std::shared_ptr<StructureSpawnWaveHook> _structure;
};

// The same against a boss. A mini-boss leaves its head behind.
class BossWave : public StructureWave {
public:
    using StructureWave::StructureWave;

    Task<CompletionStatus> StartWave(int fightIndex, bool isLastWave, CancellationToken run) override;

protected:
    void OnStructureKilled() override;
};

// The head that a beaten mini-boss drops. Created before the combat, since the mini-boss is gone afterwards.
class MiniBossHeadDrop {
public:
    explicit MiniBossHeadDrop(const Ref<EnemyStructureController>& structure);
    void DropIfWon(CompletionStatus outcome) const;

private:
    Ref<Sprite> _headSprite;
    Vec3 _position;
    ScopedConnection _fall;
};

}  // namespace ombrik
