#pragma once

#include <memory>
#include <optional>
#include <set>

#include "battlefield/stage/CharacterManager.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class EnemyStructureController;
class FightDetail;
struct EnemyDetail;
enum class GameState;

// The enemies of a fight. They come from the right or out of the fight's structure. Each that falls gives its
// share of the fight's coins.
class EnemyManager : public CharacterManager {
    DESCRIBED_CLASS(EnemyManager, CharacterManager)

public:
    Announcement<FightDetail&> OnFightStarted;
    Announcement<FightDetail&> OnFightEnded;  // raised when it is won
    Announcement<> OnEnemyThrown;
    // Events of endless fights: the part of the delay before the next sub-wave that is over, with the seconds
    // that are left; and the index of the sub-wave that begins.
    Announcement<float, float> WaveDelayUpdated;
    Announcement<int> NewWaveStarted;

    // Sends the enemies, each at its time, or earlier if the structure has lost enough health. Returns their number.
    int StartFight(std::shared_ptr<FightDetail> fight, Ref<EnemyStructureController> spawnedStructure,
                   std::optional<Vec3> spawnOrigin = std::nullopt);
    // For a won fight: no more enemies come, and those that are left fall.
    void OnFightFinished() override;
    int NumSpawnsRemaining() const { return _numSpawnsRemaining; }  // those that haven't landed yet, too
    int NumAttackers() const;  // on the field or just coming, without structures and bosses
    int GetUnspawnedCoinValue() const { return std::max(_unspawnedCoinValue, 0); }
    bool ReportsKills = true;  // whether quests and analytics count kills of enemies that join from now on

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
        float Multiplier = 1;    // for the delays; if IsInSteps, the time between two enemies
        float MaximumDelay = 0;  // used for the enemy that comes when the structure has lost all its health
        bool IsInSteps = false;
    };

    void Join(EnemyStructureController& structure);
    void ShareCoins(const FightDetail& fight);
    void SpawnEnemies(const Source& source, const Schedule& schedule);
    Routine ShortenPauses();
    Routine SpawnLater(EnemyDetail enemy, int coins, double time, float healthThreshold, Source source);
    void Spawn(const EnemyDetail& enemy, int coins, const Source& source);
    Routine SpawnEndlessly(Source source);
    Routine StormTheCastle();
    static void OverrideTroops(FightDetail& fight, int wave);
    void OnGameStateChanged(GameState state);
    void Ignore(TroopController& unit) override;
    void ReportKill(TroopController& unit);

    int _numSpawnsRemaining = 0, _numFalling = 0;
    std::multiset<double> _timesToCome;  // of the enemies that are still to come
    double _ahead = 0;                   // so many seconds earlier they come
    int _valuePerKill = 0;
    int _valueRemainder = 0;  // this many of the first enemies give one coin more
    int _unspawnedCoinValue = 0;
    std::shared_ptr<FightDetail> _activeFight;
};

}  // namespace ombrik
