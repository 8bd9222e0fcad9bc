#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <utility>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"
#include "run/flow/IWave.h"

namespace ombrik {

class TroopSetSO;

// A special rule of a fight. The code that runs the fight asks for the rule that it knows; without it, it
// does the usual thing.
class IFightComponent {
public:
    virtual ~IFightComponent() = default;
};

// The first rule that is exactly a T, or null.
template <class T>
const T* TryGetExtraRule(const std::vector<std::shared_ptr<const IFightComponent>>& rules) {
    for (const auto& rule : rules) {
        const IFightComponent& component = *rule;
        if (typeid(component) == typeid(T)) return static_cast<const T*>(&component);
    }
    return nullptr;
}

// The times at which the units of an endless fight come. Sub-waves are counted from 0.
class FightSpawningComponent : public IFightComponent {
public:
    static constexpr float DELAY_BETWEEN_UNITS_DEFAULT = 5;

    FightSpawningComponent(float initialDelayBetweenWaves, std::vector<float> spawnDelayRangeBetweenWaves,
                           Vec2 delayBetweenUnits)
        : _initialDelayBetweenWaves(initialDelayBetweenWaves),
          _spawnDelayRangeBetweenWaves(std::move(spawnDelayRangeBetweenWaves)),
          _delayBetweenUnits(delayBetweenUnits) {}

    float GetDelayBetweenWaves(int wave) const;
    float GetDelayBetweenUnits() const;  // a new random value with each call

private:
    float _initialDelayBetweenWaves;
    std::vector<float> _spawnDelayRangeBetweenWaves;
    Vec2 _delayBetweenUnits;
};

// How much stronger the enemies of an endless fight become.
class FightEnemyPowerComponent : public IFightComponent {
public:
    FightEnemyPowerComponent(float initialMultiplier, std::vector<float> increments)
        : _initialEnemyPowerPerWaveMultiplier(initialMultiplier),
          _enemyPowerPerWaveIncrement(std::move(increments)) {}

    float GetPowerEvolution(int wave) const;

private:
    float _initialEnemyPowerPerWaveMultiplier;
    std::vector<float> _enemyPowerPerWaveIncrement;
};

// Which enemies come in the sub-waves of an endless fight, and how many.
class EnemiesWaveSpawnComponent : public IFightComponent {
public:
    EnemiesWaveSpawnComponent(Ref<TroopSetSO> troopSet, int troopSetEvolutionWaveSample, int initialNumber,
                              std::vector<int> increments)
        : _troopSetSo(troopSet),
          _troopSetEvolutionWaveSample(troopSetEvolutionWaveSample),
          _initialNumberOfEnemiesPerWave(initialNumber),
          _numberOfEnemiesPerWaveIncrement(std::move(increments)) {}

    const Ref<TroopSetSO>& GetTroopSet() const { return _troopSetSo; }  // null: that of the fight
    // The number of sub-waves after which the last units of the set may come.
    int GetTroopSetEvolutionWaveSample() const { return _troopSetEvolutionWaveSample; }
    int GetNumberOfEnemies(int wave) const;

private:
    Ref<TroopSetSO> _troopSetSo;
    int _troopSetEvolutionWaveSample;
    int _initialNumberOfEnemiesPerWave;
    std::vector<int> _numberOfEnemiesPerWaveIncrement;
};

// Changes the health of the structure: of the tower's portals with each floor, of a boss with each level.
class StructureHealthMultiplierComponent : public IFightComponent {
public:
    explicit StructureHealthMultiplierComponent(float healthMultiplier)
        : _healthMultiplier(healthMultiplier) {}
    float GetStructureHealthMultiplier() const { return _healthMultiplier; }

private:
    float _healthMultiplier;
};

// Makes the structure a child of that object, with which it moves.
class StructureParentComponent : public IFightComponent {
public:
    StructureParentComponent(std::function<Ref<SceneObject>()> getParent, Vec3 offset)
        : _getParentDelegate(std::move(getParent)), _offset(offset) {}
    Ref<SceneObject> GetParent() const { return _getParentDelegate(); }
    Vec3 GetOffset() const { return _offset; }

private:
    std::function<Ref<SceneObject>()> _getParentDelegate;
    Vec3 _offset;
};

// Sets the shop that opens before the fight, whether or not the fight has a structure.
class FightShopComponent : public IFightComponent {
public:
    explicit FightShopComponent(bool isPremiumShop) : _isPremiumShop(isPremiumShop) {}
    bool IsPremiumShop() const { return _isPremiumShop; }

private:
    bool _isPremiumShop;
};

// Reports the result of the fight.
class FightWaveEventComponent : public IFightComponent {
public:
    using Callback = std::function<void(CompletionStatus status, int wave)>;

    explicit FightWaveEventComponent(Callback onWaveCompleted)
        : _onWaveCompleted(std::move(onWaveCompleted)) {}
    void OnWaveFinished(CompletionStatus status, int wave) const { _onWaveCompleted(status, wave); }

private:
    Callback _onWaveCompleted;
};

// An animation between two fights, before the camera moves on.
class ITransition {
public:
    virtual ~ITransition() = default;
    virtual Task<> PlayTransitionAsync() = 0;
};

// The movement of the camera to this fight.
class FightCameraTransitionComponent : public IFightComponent {
public:
    FightCameraTransitionComponent(Vec3 direction, float distance, std::shared_ptr<ITransition> transition)
        : _direction(direction), _distance(distance), _transition(std::move(transition)) {}
    Vec3 GetCameraTransitionDirection() const { return _direction; }
    float GetCameraTransitionDistance() const { return _distance; }
    const std::shared_ptr<ITransition>& GetCameraTransition() const { return _transition; }

private:
    Vec3 _direction;
    float _distance;
    std::shared_ptr<ITransition> _transition;
};

class FightCheckpointComponent : public IFightComponent {
public:
    explicit FightCheckpointComponent(bool isCheckpoint) : _isCheckpoint(isCheckpoint) {}
    bool IsCheckpoint() const { return _isCheckpoint; }

private:
    bool _isCheckpoint;
};

}  // namespace ombrik
