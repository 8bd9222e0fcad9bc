#pragma once

#include <memory>
#include <optional>

#include "battlefield/stage/CharacterManager.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class EnemyStructureController;
class FightDetail;
struct EnemyDetail;
enum class GameState;

// The units of a wave: they come from the right, or out of the structure of their fight, and each that falls pays its part of
// what the fight is worth.
class EnemyManager : public CharacterManager {
    DESCRIBED_CLASS(EnemyManager, CharacterManager)

public:
    Announcement<FightDetail&> OnFightStarted;
    Announcement<FightDetail&> OnFightEnded;  // it was won
    Announcement<> OnEnemyThrown;
    // Of endless fights: how much of the wait for the next sub-wave is over, and the seconds that are left; the index of
    // the one that begins.
    Announcement<float, float> WaveDelayUpdated;
    Announcement<int> NewWaveStarted;

    // Lets the enemies come, each at its time, or earlier when the structure loses health. Returns how many will.
    int StartFight(std::shared_ptr<FightDetail> fight, Ref<EnemyStructureController> spawnedStructure,
                   std::optional<Vec3> spawnOrigin = std::nullopt);
    // It was won: nobody comes any more, and who is left falls.
    void OnFightFinished() override;
    int NumSpawnsRemaining() const { return _numSpawnsRemaining; }  // planned, and not yet landed
    int GetUnspawnedCoinValue() const { return std::max(_unspawnedCoinValue, 0); }
    bool ReportsKills = true;  // of those who join from now on, to quests and the like

    void AddCharacterToList(TroopController& unit) override;
    float GetSideBound() const override;
    float GetSideDirection() const override { return 1; }
    bool IsEnemyManager() const override { return true; }

private:
    struct Source {
        Ref<EnemyStructureController> Structure;
        std::optional<Vec3> Origin;  // otherwise they come from the edge
    };
    struct Schedule {
        float Multiplier = 1;    // of the delays; in steps: the time from one enemy to the next
        float MaximumDelay = 0;  // a structure that has lost all health would release this one
        bool IsInSteps = false;
    };

    void ShareCoins(const FightDetail& fight);
    void SpawnEnemies(const Source& source, const Schedule& schedule);
    Routine SpawnLater(EnemyDetail enemy, int coins, double time, float healthThreshold, Source source);
    void Spawn(const EnemyDetail& enemy, int coins, const Source& source);
    Routine SpawnEndlessly(Source source);
    Routine StormTheCastle();
    static void OverrideTroops(FightDetail& fight, int wave);
    void OnGameStateChanged(GameState state);
    void ReportKill(TroopController& unit);

    int _numSpawnsRemaining = 0;
    int _valuePerKill = 0;
    int _valueRemainder = 0;  // so many of the first enemies pay one coin more
    int _unspawnedCoinValue = 0;
    std::shared_ptr<FightDetail> _activeFight;
};

}  // namespace ombrik
