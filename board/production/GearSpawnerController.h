#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "board/gear/GearController.h"
#include "board/grid/GearRotationModule.h"
#include "board/production/GearSpawnerReferenceContainer.h"
#include "board/production/ProductionDisplayModule.h"
#include "board/production/SpawnerProductionCalculator.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class SpellCaster;
enum class ChainKind;

class IGearProductionUpdater {
public:
    virtual ~IGearProductionUpdater() = default;
    virtual void TriggerPendingValueUpdate() = 0;  // runs once after this frame, however often it is called
};

// A gear that releases something onto the battlefield. Each step of rotation that reaches it in combat is a tick of energy;
// when its requirement is used up it releases, and in the shop it shows how often it would.
//
// Kinds say what they release: a copy of the template that the reference container names, unless InstantiateSpawnObject
// makes something else.
class GearSpawnerController : public GearController, public IGearProductionUpdater {
    DESCRIBED_CLASS(GearSpawnerController, GearController)

public:
    static constexpr int Order = 20;  // after all that may change its chain

    static inline Announcement<float> OnAnyProductionFeedback;  // with the difference, for every spawner
    Announcement<GearSpawnerController&, Ref<SceneObject>> OnObjectSpawned;

    bool CanBeFrozen() const override { return true; }
    void TriggerPendingValueUpdate() override { _pendingValueUpdate = true; }
    void OnBoardChanged() override { TriggerPendingValueUpdate(); }

    // Bonuses from other objects: 0.5 adds half of the usual production. Each source has at most one.
    void AddExternalProductionModifier(const Ref<Object>& source, float additionalMultiplier);
    void RemoveExternalProductionMultiplier(const Ref<Object>& source);

    float RequiredNumber() const;  // the energy of one release
    float Cooldown() const;  // seconds of pause after a release; shorter while the blessing of speed runs
    int BaseOutputCount() const {
        return _spawnerData.BaseOutputCount > 1 ? _spawnerData.BaseOutputCount : 1;
    }
    const SpawnerComponent& SpawnerData() const { return _spawnerData; }
    bool IsActiveProducer() const;  // on the board, and not frozen
    bool IsOnCooldown() const { return _currentCooldown > 0; }
    bool PendingLaunch() const { return _pendingLaunch; }  // full, but it has nobody to release to
    float Gathered01() const;                              // of the energy that the next release needs
    void SetGathered01(float part);
    int NumberOfReleases() const { return _numberOfReleases; }    // since it was made
    float LastDisplayValue() const { return _lastDisplayValue; }  // releases a second, as shown last
    float RoundedDisplayValue() const { return RoundToDisplayPrecision(_lastDisplayValue); }
    float RawProductionValue() const { return _rawProductionPerSecond; }
    // Energy per second or per tick, depending on the model of production.
    float ActualProductionOutput() const { return _actualProductionOutput; }
    float ExternalProductionMultiplier() const { return _externalProductionMultiplier; }
    const std::vector<std::pair<Ref<Object>, float>>& ExternalProductionModifiers() const {
        return _allExternalProductionMultipliers;
    }
    float RoundToDisplayPrecision(float value) const;
    void SetFillValue01(float value) { _targetFillValue = value; }
    ProductionDisplayModule& DisplayModule() const { return *_displayModule; }

    void TakeEnergyTick();

    virtual bool IsTargetedSpell() const { return false; }  // whether what it releases chooses an enemy
    const std::shared_ptr<SpellCaster>& Caster();           // from where that aims

    // Shows what this gear would release a second if the held gear were dropped now. No value ends that.
    void ShowForecast(std::optional<float> production);
    // The production of this gear in that chain, if bonuses multiplied it like this.
    ProductionCalculationResult Calculate(GearChain& chain, float externalMultiplier) const;
    static ChainKind ChainsThatCount();

    void OnCreated() override;
    void LateUpdate() override;
    void OnDestroyed() override;

    bool ProductionLocked = false;
    // Whether each new phase and each change of the board costs the energy that it has gathered. What the shop
    // promises is true only without that.
    bool ResetProgressBetweenFights = false;

protected:
    std::unique_ptr<GearRotationModule> CreateRotationModule() override;
    std::unique_ptr<GearMergeModule> CreateMergeModule() override;
    void PostInitialize() override;
    void StateChanged(GameState state) override;

    // The steps of a release, which derived classes change.
    virtual void DoSpawn(int spawnNumber);  // releases that many objects, one after the other
    bool CanReleaseSpawn();
    virtual void DoSpawnAction();
    virtual Ref<SceneObject> InstantiateSpawnObject();
    Ref<SceneObject> SpawnObject(bool setPosition);
    virtual float ReleaseSeconds() const { return 0; }      // before the cooldown begins
    virtual bool KeepsSpawnPlace() const { return false; }  // whether what it releases stays in place
    virtual void ObjectSpawned(const Ref<SceneObject>& object) = 0;
    void InvokeOnObjectSpawned(const Ref<SceneObject>& object) { OnObjectSpawned.Raise(*this, object); }
    // What the gear shows for that many releases a second: each may bring several objects.
    virtual float GetProductionDisplayValue(float output) const;
    virtual std::string GetProductionDisplayText(float output) const;
    // For a new phase or another production. Resets the energy, unless ResetProgressBetweenFights is off.
    virtual void RestartProduction(GameState state);

    // For kinds that release in their own way.
    void CountRelease();  // towards the most that it may release in this phase
    bool IsLocked() const { return _isLocked; }
    void SetPendingLaunch(bool isPending) { _pendingLaunch = isPending; }
    void StartCooldown() { _currentCooldown = Cooldown(); }
    void RestartRequirement() { _currentNumber = _fullNumber = RequiredNumber(); }
    const Ref<GearSpawnerReferenceContainer>& Parts() const { return _parts; }

private:
    Routine DelaySpin();
    Routine DelaySpawn(int spawnNumber);
    int TakeWholeFills();
    void ShowTick();
    void LockAtLimit();
    void UpdateProduction();
    void CoolDown();
    void RefreshExternalProductionMultiplier();

    SpawnerComponent _spawnerData;
    Ref<GearSpawnerReferenceContainer> _parts;
    std::vector<std::pair<Ref<Object>, float>> _allExternalProductionMultipliers;
    std::unique_ptr<ProductionDisplayModule> _displayModule;
    std::shared_ptr<SpellCaster> _caster;
    Vec2 _fillSpriteYRemap{0, 1};
    float _lastDisplayValue = 0;
    float _targetFillValue = 0;
    float _currentCooldown = 0;
    float _currentNumber = 0;  // the energy that is still missing
    float _fullNumber = 0;     // what was missing at the start
    bool _pendingValueUpdate = false;
    bool _pendingLaunch = false;
    bool _isLocked = false;
    int _lockNum = 0;
    int _numberOfReleases = 0;
    float _externalProductionMultiplier = 1;
    float _energyPerTick = 0;
    float _totalTicksPerSecond = 0;
    float _rawProductionPerSecond = 0;
    float _actualProductionOutput = 0;
    bool _hasInitializedDisplayValue = false;
};

// Turns the steps that it takes into energy.
class SpawnerRotationModule : public GearRotationModule {
public:
    explicit SpawnerRotationModule(GearSpawnerController& spawner)
        : GearRotationModule(spawner), _spawner(spawner) {}

    void Rotate(float rotation, const Ref<GearPeg>& previousPeg, bool isAccepted) override;

private:
    GearSpawnerController& _spawner;
};

}  // namespace ombrik
