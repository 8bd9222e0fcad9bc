#pragma once

#include <vector>

#include "battlefield/stage/IRun.h"
#include "common/utility/Singleton.h"
#include "framework/notifications/NotificationEvent.h"

namespace ombrik {

class Json;
class ScriptableSkill;
class TroopController;
class TroopHealthController;
enum class GameState;

// The player's coins and health during a run, and statistics of its last fight.
class GameWorldStatsManager : public Singleton<GameWorldStatsManager>, public IRun {
    DESCRIBED_CLASS(GameWorldStatsManager, Singleton<GameWorldStatsManager>)

public:
    Announcement<int> OnHealthChanged;
    Announcement<Vec2, int, CoinSource> OnCoinsCollected;  // place on the screen; before the coins are added

    void Init();  // call it at the start of a run; sets the coins that the mode gives
    void Recall(int coins, int health, int damageLastTurn);  // of a run that goes on

    int Coins() const override { return _coins; }
    void SetCoins(int coins);
    void IncrementCoins(int value) override;
    void CollectCoins(Vec2 screenPosition, int amount, CoinSource source) override;
    void CollectExtraCoins(Vec2 screenPosition, int amount, ItemNames gear, CoinSource source) override;
    bool TrySpendCoins(int amount) override;

    int CurrentHealth() const override { return _currentHealth; }
    int MaxHealth() const override { return _maxHealth; }
    void TakeDamage(int amount) override;
    void Heal(int amount);
    void UnlimitedHealth();

    // Statistics of the fight that began last.
    int DamageLastTurn() const { return _damageLastTurn; }
    double GetTotalDamage() const { return _totalDamageAgainstEnemies; }
    double GetDamagePerSecond() const;  // 0 at the start of the fight
    float GetFightDuration() const { return static_cast<float>(_fightEndTime - _fightStartTime); }
    int GetTotalTroopsSpawned() const { return _totalAlliedTroopSpawns; }
    int GetTotalTroopsAndSpellsSpawned() const { return _totalAlliedTroopSpawns + _totalSpellsSpawned; }
    int GetTotalSpellsSpawned() const { return _totalSpellsSpawned; }
    void RegisterSpellSpawned() override;
    void AddDelayBeforeAttack(float seconds) { _allDelaysBeforeAttack.push_back(seconds); }
    float GetAverageDelayBeforeAttack() const;  // 0 if there is none
    void AddSkillsToDictionary(Json& properties) const;

    int FightIndex() const override;
    double MaximumGearPower() const override;

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;

private:
    void StateChanged(GameState state);
    void BeginFight();
    int ComputeHealth() const;
    void SetFullHealth();
    void SetCurrentHealth(int health);
    void RecomputeMaxHealth(NotificationEventData);
    void EnemySpawned(TroopController& unit);
    void EnemyHealthChanged(TroopHealthController& enemy, double health);

    Ref<ScriptableSkill> healthSkill;
    std::vector<Ref<ScriptableSkill>> allSkillsToTrack;

    int _coins = 0;
    int _currentHealth = 0;
    int _maxHealth = 0;
    bool _hasInitializedHealth = false;
    double _lastCheckedHealth = 0;  // the health that the skill gave at the last check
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
