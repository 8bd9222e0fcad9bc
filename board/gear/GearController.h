#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battlefield/actions/runtime/ActionReferences.h"
#include "battlefield/spells/IGear.h"
#include "battlefield/targeting/ITargeting.h"
#include "board/gear/AGearModule.h"
#include "board/gear/GearReferenceContainers.h"
#include "board/gear/GearType.h"
#include "board/gear/IFadable.h"
#include "board/gear/IGearHolder.h"
#include "common/names/ItemId.h"
#include "items/balancing/Components.h"

namespace ombrik {

class Gear;
class GearBuffModule;
class GearLockModule;
class GearMergeModule;
class GearPeg;
class GearPerkModule;
class GearPlacementModule;
class GearPurchaseModule;
class GearRotationModule;
class GearScoreModule;
class GearStatModule;
class GearVariableStateModule;
class GearVisualModule;
class ScriptableGear;

// A gear on the board, in the shop or in the player's hand. Its behaviour is divided among modules, which it
// creates when it is initialised: `gear->LockModule().Moveable()`. Derived classes replace some of them.
class GearController : public Component,
                       public IGear,
                       public IActionSource,
                       public IActionSourceView,
                       public IFadable,
                       public ITargetingSource {
    DESCRIBED_CLASS(GearController, Component)

public:
    GearController();
    ~GearController() override;

    virtual ombrik::GearType GearType() const = 0;
    virtual bool CanBeFrozen() const = 0;

    // Call one before the first frame. Without `gear` it is one of the template's kind, of level and rank 1.
    void Initialize();
    virtual void Initialize(std::shared_ptr<Gear> gear);
    bool IsInitialized() const { return _variableStateModule != nullptr; }

    Ref<IGearHolder> CurrentGearHolder() const { return _currentGearHolder; }
    // Takes the gear from its holder and gives it to the new one; null for none. The gear then glides there
    // by itself, or goes there at once with PlacementModule().JumpToPosition().
    virtual void SetCurrentGearHolder(Ref<IGearHolder> holder);
    Ref<GearPeg> CurrentPeg() const { return _currentPeg; }  // the holder, if it is a peg

    GearStatModule& StatsModule() const { return *_statsModule; }
    GearPerkModule& PerksModule() const { return *_perksModule; }
    GearLockModule& LockModule() const { return *_lockModule; }
    GearRotationModule& RotationModule() const { return *_rotationModule; }
    GearVariableStateModule& VariableStateModule() const { return *_variableStateModule; }
    GearVisualModule& VisualModule() const { return *_visualModule; }
    GearPlacementModule& PlacementModule() const { return *_placementModule; }
    GearMergeModule& MergeModule() const { return *_mergeModule; }
    GearPurchaseModule& PurchaseModule() const { return *_purchaseModule; }
    GearBuffModule& BuffModule() const { return *_buffModule; }
    GearScoreModule& ScoreModule() const { return *_scoreModule; }

    // Called for each change of the board, maybe often in a frame. So costly work has to wait for its end.
    virtual void OnBoardChanged() {}

    // What sets it apart from other gears of its definition, in a text for players; empty for most.
    virtual std::string Peculiarity() const { return {}; }

    int Luck() const;
    bool Destroyed() const { return _destroyed; }

    // As the source of actions.
    double Power() const override { return _power; }
    void SetPower(double power) override { _power = power; }
    bool IsAlly() const override { return true; }
    Ref<SceneObject> Transform() const override { return Owner(); }
    std::span<const GameObjectReference> ReferencedGameObjects() const override {
        return _referencedGameObjects;
    }
    float Width() const override { return 0; }
    Vec3 Position() const override;
    Ref<IStatHolder> StatHolder() const override;
    float GetKillPositionX() const override { return 0; }
    void Fade(float alpha, float duration) override;

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroyed() override;

    ItemNames gearName = NoItem;
    std::shared_ptr<Gear> Data;  // what it was made from
    std::string DrawnAs;         // the word of the board that it came with, if that is no usual gear
    Ref<ombrik::ScriptableGear> ScriptableGear;
    GearComponent GearData;  // its balancing
    Ref<GearBaseReferenceContainer> baseReferenceContainer;
    Ref<GearAudioReferenceContainer> audioContainer;  // null for a gear without sounds
    float targetGrayscale = 0;                        // where its picture is going: 1 is grey

    static inline bool ShowPowerLoadDebugValue = false;
    static void ResetShowPowerLoadDebugValue() { ShowPowerLoadDebugValue = false; }

protected:
    // Adds a module to those that are called; its owner keeps it.
    void RegisterModule(AGearModule& module);
    virtual std::unique_ptr<GearStatModule> CreateStatModule();
    virtual std::unique_ptr<GearPerkModule> CreatePerksModule();
    virtual std::unique_ptr<GearLockModule> CreateLockModule();
    virtual std::unique_ptr<GearRotationModule> CreateRotationModule();
    virtual std::unique_ptr<GearVariableStateModule> CreateVariableStateModule();
    virtual std::unique_ptr<GearVisualModule> CreateVisualModule();
    virtual std::unique_ptr<GearPlacementModule> CreatePlacementModule();
    virtual std::unique_ptr<GearMergeModule> CreateMergeModule();
    virtual std::unique_ptr<GearPurchaseModule> CreatePurchaseModule();
    virtual std::unique_ptr<GearBuffModule> CreateBuffModule();
    virtual std::unique_ptr<GearScoreModule> CreateScoreModule();
    // The modules are there.
    virtual void PostInitialize();
    virtual void StateChanged(GameState state);

private:
    void BuildModules();
    void DressForRarity();

    double _power = -1;
    bool _destroyed = false;
    Ref<IGearHolder> _currentGearHolder;
    Ref<GearPeg> _currentPeg;
    std::vector<GameObjectReference> _referencedGameObjects;

    std::unique_ptr<GearStatModule> _statsModule;
    std::unique_ptr<GearPerkModule> _perksModule;
    std::unique_ptr<GearLockModule> _lockModule;
    std::unique_ptr<GearRotationModule> _rotationModule;
    std::unique_ptr<GearVariableStateModule> _variableStateModule;
    std::unique_ptr<GearVisualModule> _visualModule;
    std::unique_ptr<GearPlacementModule> _placementModule;
    std::unique_ptr<GearMergeModule> _mergeModule;
    std::unique_ptr<GearPurchaseModule> _purchaseModule;
    std::unique_ptr<GearBuffModule> _buffModule;
    std::unique_ptr<GearScoreModule> _scoreModule;

    // In the order of their registration.
    std::vector<IModuleInitialize*> _initializeModules;
    std::vector<IModuleStart*> _startModules;
    std::vector<IModuleUpdate*> _updateModules;
    std::vector<IModuleLateUpdate*> _lateUpdateModules;
    std::vector<IModuleDestroy*> _destroyModules;
    std::vector<IModuleStateChanged*> _stateChangedModules;
};

}  // namespace ombrik
