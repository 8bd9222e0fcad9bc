#pragma once

#include "board/gear/GearController.h"
#include "items/balancing/Components.h"
#include "platform/content/Asset.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class ParticleSystem;
class TroopController;

// A bonus that is attached to a gear and works as long as it stays there. A gear carries one of each kind.
class BoostController : public Component {
    DESCRIBED_CLASS(BoostController, Component)

public:
    Announcement<BoostController&> Destroyed;
    Ref<GearController> Giver;  // null if it comes from the place

    Ref<GearController> AttachedGear() const { return _attachedGear; }
    // If the gear has a boost of this kind already, this one destroys itself.
    virtual void Attach(GearController& gear);
    // What it adds to the production of its gear, as a part of the usual one. Templates know it, too.
    virtual float ProductionBoost() const = 0;
    void Detach();
    void Clear();  // fades away

    void LateUpdate() override;
    void OnDestroyed() override;

protected:
    virtual void ApplyGearModification(GearController& gear) = 0;
    virtual void RevertGearModification(GearController& gear) = 0;

private:
    Ref<GearController> _attachedGear;
    Ref<ParticleSystem> _system;
    Ref<SceneObject> _scalerTransform;
};

// Makes troops come faster, and some of them stronger.
class BrainBuffController : public BoostController {
    DESCRIBED_CLASS(BrainBuffController, BoostController)

public:
    float ProductionBoost() const override;
    void OnCreated() override;

protected:
    void ApplyGearModification(GearController& gear) override;
    void RevertGearModification(GearController& gear) override;

private:
    void OnCharacterSpawned(TroopController& troop);

    Ref<SceneObject> _simpleBuffDisplayForSpawnedCharacters;
    BrainComponent _data;
    float _probability = 0;
};

class PowerBuffController : public BoostController {
    DESCRIBED_CLASS(PowerBuffController, BoostController)

public:
    float ProductionBoost() const override { return _boostMultiplier; }

protected:
    void ApplyGearModification(GearController& gear) override;
    void RevertGearModification(GearController& gear) override;

private:
    float _boostMultiplier = 1.5f;
};

// Which boost a boost gear gives.
class ScriptableBoostDetails : public Asset {
    DESCRIBED_CLASS(ScriptableBoostDetails, Asset)

public:
    Ref<BoostController> InstantiateBuff() const;

    std::string ID;
    Ref<BoostController> buffPrefab;
};

}  // namespace ombrik
