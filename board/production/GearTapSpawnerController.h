#pragma once

#include "board/grid/IWorn.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

DESCRIBED_ENUM(ObjectInstantiationType, CenterCameraOnlyAdjustX)

// A gear that releases when the player taps it. Once it is full it waits, also through the shop.
class GearTapSpawnerController : public GearSpawnerController, public IWorn {
    DESCRIBED_CLASS(GearTapSpawnerController, GearSpawnerController)

public:
    ombrik::GearType GearType() const override { return GearType::Spell; }
    int Wear() const override;  // 1 when it is full; else below 0, in thousandths of what fills it
    void SetWear(int wear) override;

    void OnFirstFrame() override;
    void Update() override;

protected:
    void RestartProduction(GameState state) override;
    void ObjectSpawned(const Ref<SceneObject>&) override {}
    void DoSpawn(int spawnNumber) override;

private:
    bool IsReady() const;
    bool IsTapped() const;
    void TryLaunch();

    ObjectInstantiationType _instantiationType{};
    Ref<SceneObject> _tapToActivateObject;  // the prompt
};

}  // namespace ombrik
