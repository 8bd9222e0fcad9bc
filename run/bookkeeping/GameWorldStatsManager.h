#pragma once

#include <vector>

#include "common/names/ItemNames.h"
#include "common/utility/Singleton.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/core/Announcement.h"
#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class IPlayerHealthModeModule;
class Json;
class ScriptableSkill;
class TroopController;
class TroopHealthController;
enum class GameState;

DESCRIBED_ENUM(CoinSource, GENERIC, KILL, EXTRA_INCOME)

// The player's purse and health during a run, and how its last fight went.
class GameWorldStatsManager : public Singleton<GameWorldStatsManager> {
    DESCRIBED_CLASS(GameWorldStatsManager, Singleton<GameWorldStatsManager>)

public:
    Announcement<float> OnCoinsChanged;
    Announcement<int> OnHealthChanged;
    Announcement<Vec2, int, CoinSource> OnCoinsCollected;  // from where on the screen; before they are there

    void Init();  // at the start of a run: the coins that its mode gives

    int Coins() const { return _coins; }
    void SetCoins(int coins);
    void IncrementCoins(int value);
    // What somebody earns: the coins fly from there to the counter.
    void CollectCoins(Vec2 screenPosition, int amount, CoinSource source);
    void CollectExtraCoins(Vec2 screenPosition, int amount, ItemNames gear, CoinSource source);
    bool TrySpendCoins(int amount);  // false: there are too few, and nothing happens

    int CurrentHealth() const { return _currentHealth; }
    int MaxHealth() const { return _maxHealth; }
    // An enemy has reached the player. Its sign doesn't matter.
    void TakeDamage(int amount);
    void Heal(int amount);
    void UnlimitedHealth();

    // Of the fight that was begun last.
    int DamageLastTurn() const { return _damageLastTurn; }
    double GetTotalDamage() const { return _totalDamageAgainstEnemies; }
    double GetDamagePerSecond() const;  // 0 before any time has passed
    float GetFightDuration() const { return static_cast<float>(_fightEndTime - _fightStartTime); }
    int GetTotalTroopsSpawned() const { return _totalAlliedTroopSpawns; }
    int GetTotalTroopsAndSpellsSpawned() const { return _totalAlliedTroopSpawns + _totalSpellsSpawned; }
    int GetTotalSpellsSpawned() const { return _totalSpellsSpawned; }
    void RegisterSpellSpawned();  // by whatever releases one
    void AddDelayBeforeAttack(float seconds) { _allDelaysBeforeAttack.push_back(seconds); }
    float GetAverageDelayBeforeAttack() const;  // 0 when none was recorded
    void AddSkillsToDictionary(Json& properties) const;

    void OnFirstFrame() override;
    void Update() override;

private:
    void StateChanged(GameState state);
    void BeginFight();
    int ComputeHealth() const;
    void SetFullHealth();
    void SetCurrentHealth(int health);
    void RecomputeMaxHealth(NotificationEventData);
    void SkillChanged(double value);
    void AllySpawned(TroopController& unit);
    void EnemySpawned(TroopController& unit);
    void EnemyHealthChanged(TroopHealthController& enemy, double health);

    Ref<ScriptableSkill> healthSkill;
    std::vector<Ref<ScriptableSkill>> allSkillsToTrack;

    int _coins = 0;
    int _currentHealth = 0;
    int _maxHealth = 0;
    bool _hasInitializedHealth = false;
    double _lastCheckedHealth = 0;  // what the skill gave then
    GameState _previousState{};

    int _damageLastTurn = 0;
    int _totalAlliedTroopSpawns = 0;
    int _totalSpellsSpawned = 0;
    double _totalDamageAgainstEnemies = 0;
    double _totalTimer = 0;
    double _fightStartTime = 0, _fightEndTime = 0;
    std::vector<float> _allDelaysBeforeAttack;
};

}  // namespace ombrik
