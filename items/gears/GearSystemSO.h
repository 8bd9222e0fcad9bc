#pragma once

#include <vector>

#include "items/config/Economy.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/UpgradeInfos.h"
#include "items/rewards/RewardSO.h"

namespace ombrik {

// What the designers give the system of gears.
class GearSystemSO : public Asset {
    DESCRIBED_CLASS(GearSystemSO, Asset)

public:
    const std::vector<Ref<ScriptableGear>>& CoreGears() const;
    // The table from which dummies of that rarity are drawn.
    static Ref<RewardSO> GetDummyDropByRarity(int order);
    static Ref<RewardSO> GetDummyDropByRarity(const Ref<RaritySO>& rarity) {
        return GetDummyDropByRarity(rarity ? rarity->Order : 0);
    }

    int EquipableAmount = 8;  // slots of a deck
    Ref<SceneObject> EmptyStar;
    Ref<SceneObject> Star;
    std::vector<Ref<ScriptableGear>> CoreGear;
    std::vector<Ref<ScriptableGear>> CoreGearOnlyProduction;
    std::vector<Ref<ScriptableGear>> RvCoreGear;
    std::vector<Ref<ScriptableGear>> CollectAllNormalProductionGear;
    std::vector<Ref<ScriptableGear>> CollectAllMultiplierProductionGear;
    std::vector<Ref<ScriptableGear>> CollectAllCoreGear;
    DeckbuildingInfos Infos;
    std::vector<DummiesExpValue> DummiesExpByRarity;  // read by nobody: the remote record holds
    std::vector<Ref<RewardSO>> GxpByRarity;

protected:
    void OnLoaded() override;
};

}  // namespace ombrik
