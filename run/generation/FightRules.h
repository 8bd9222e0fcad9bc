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

// A rule that makes a fight run differently. Whoever runs the fight asks it for the rule that he knows, and does the usual
// thing when there is none.
class IFightComponent {
public:
    virtual ~IFightComponent() = default;
};

// The first that is exactly a T, or null.
template <class T>
const T* TryGetExtraRule(const std::vector<std::shared_ptr<const IFightComponent>>& rules) {
    for (const auto& rule : rules) {
        const IFightComponent& component = *rule;
        if (typeid(component) == typeid(T)) return static_cast<const T*>(&component);
    }
    return nullptr;
}

// When the units of an endless fight come. Sub-waves count from 0.
class FightSpawningComponent : public IFightComponent {
public:
    static constexpr float DELAY_BETWEEN_UNITS_DEFAULT = 5;

    FightSpawningComponent(float initialDelayBetweenWaves, std::vector<float> spawnDelayRangeBetweenWaves,
                           Vec2 delayBetweenUnits)
        : _initialDelayBetweenWaves(initialDelayBetweenWaves),
          _spawnDelayRangeBetweenWaves(std::move(spawnDelayRangeBetweenWaves)),
          _delayBetweenUnits(delayBetweenUnits) {}

    float GetDelayBetweenWaves(int wave) const;
    float GetDelayBetweenUnits() const;  // drawn anew with each call

private:
    float _initialDelayBetweenWaves;
    std::vector<float> _spawnDelayRangeBetweenWaves;
    Vec2 _delayBetweenUnits;
};

// How the enemies of an endless fight grow stronger.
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

// Who comes in the sub-waves of an endless fight, and how many.
class EnemiesWaveSpawnComponent : public IFightComponent {
public:
    EnemiesWaveSpawnComponent(Ref<TroopSetSO> troopSet, int troopSetEvolutionWaveSample, int initialNumber,
                              std::vector<int> increments)
        : _troopSetSo(troopSet),
          _troopSetEvolutionWaveSample(troopSetEvolutionWaveSample),
          _initialNumberOfEnemiesPerWave(initialNumber),
          _numberOfEnemiesPerWaveIncrement(std::move(increments)) {}

    const Ref<TroopSetSO>& GetTroopSet() const { return _troopSetSo; }  // null: those of the fight
    // After so many sub-waves the last units of the set may come.
    int GetTroopSetEvolutionWaveSample() const { return _troopSetEvolutionWaveSample; }
    int GetNumberOfEnemies(int wave) const;

private:
    Ref<TroopSetSO> _troopSetSo;
    int _troopSetEvolutionWaveSample;
    int _initialNumberOfEnemiesPerWave;
    std::vector<int> _numberOfEnemiesPerWaveIncrement;
};

// The tower makes its portals stronger from floor to floor.
class StructureHealthMultiplierComponent : public IFightComponent {
public:
    explicit StructureHealthMultiplierComponent(float healthMultiplier)
        : _healthMultiplier(healthMultiplier) {}
    float GetStructureHealthMultiplier() const { return _healthMultiplier; }

private:
    float _healthMultiplier;
};

// The structure belongs to that object, and moves with it.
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

// Which shop opens before the fight, whatever stands there.
class FightShopComponent : public IFightComponent {
public:
    explicit FightShopComponent(bool isPremiumShop) : _isPremiumShop(isPremiumShop) {}
    bool IsPremiumShop() const { return _isPremiumShop; }

private:
    bool _isPremiumShop;
};

// Tells somebody how the fight ended.
class FightWaveEventComponent : public IFightComponent {
public:
    using Callback = std::function<void(CompletionStatus status, int wave)>;

    explicit FightWaveEventComponent(Callback onWaveCompleted)
        : _onWaveCompleted(std::move(onWaveCompleted)) {}
    void OnWaveFinished(CompletionStatus status, int wave) const { _onWaveCompleted(status, wave); }

private:
    Callback _onWaveCompleted;
};

// What is seen between two fights, before the camera moves on.
class ITransition {
public:
    virtual ~ITransition() = default;
    virtual Task<> PlayTransitionAsync() = 0;
};

// The way of the camera to this fight.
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
