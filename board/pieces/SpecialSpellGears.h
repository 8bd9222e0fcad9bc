#pragma once

#include "board/grid/IWorn.h"
#include "board/production/GearSpellSpawnerController.h"

namespace ombrik {

class TroopController;

// Releases coins.
class GearCoinController : public GearSpellSpawnerController {
    DESCRIBED_CLASS(GearCoinController, GearSpellSpawnerController)

protected:
    void DoSpawnAction() override;
};

// Lets all spinners run faster for a while.
class GearSpeedBurstController : public GearSpellSpawnerController {
    DESCRIBED_CLASS(GearSpeedBurstController, GearSpellSpawnerController)

protected:
    void DoSpawnAction() override;

private:
    Routine BurstAfterOthers();
};

// Releases pick-axes, which also break the stone open: from then on it pays coins.
class GearStoneController : public GearSpellSpawnerController, public IWorn {
    DESCRIBED_CLASS(GearStoneController, GearSpellSpawnerController)

public:
    int NumMineRemaining() const { return _numMineRemaining; }
    bool HasEvolved() const { return _hasEvolved; }
    void MineThis();
    int Wear() const override;  // how often it was mined
    void SetWear(int wear) override;

protected:
    void PostInitialize() override;
    void DoSpawnAction() override;

private:
    void ShowStage(int stage);

    std::vector<Ref<SpriteRenderer>> _allBreakSprites;  // the first one is whole
    std::vector<Ref<SpriteRenderer>> _allBreakSpritesFill;
    Ref<SpriteRenderer> _rootDisplaySpriteFill;
    Ref<ombrik::Animator> _hitAnim;
    int _numMineRemaining = 0;
    bool _hasEvolved = false;
};

// Sends bees onto an enemy that has none yet.
class GearBeeGrenadeController : public GearSpellSpawnerController {
    DESCRIBED_CLASS(GearBeeGrenadeController, GearSpellSpawnerController)

public:
    bool IsTargetedSpell() const override { return true; }

protected:
    Ref<SceneObject> InstantiateSpawnObject() override;

private:
    static Ref<TroopController> SelectControlTarget();
};

// Throws something that turns into something else when it lands.
class GroundSpellGear : public GearSpellSpawnerController {
    DESCRIBED_CLASS(GroundSpellGear, GearSpellSpawnerController)

protected:
    Ref<SceneObject> InstantiateSpawnObject() override;

private:
    Ref<SceneObject> _groundPrefab;
};
class GearHaunchOfMeatController : public GroundSpellGear {
    DESCRIBED_CLASS(GearHaunchOfMeatController, GroundSpellGear)
};
class GearStarController : public GroundSpellGear {
    DESCRIBED_CLASS(GearStarController, GroundSpellGear)
};
class GearTNTController : public GroundSpellGear {
    DESCRIBED_CLASS(GearTNTController, GroundSpellGear)
};

}  // namespace ombrik
