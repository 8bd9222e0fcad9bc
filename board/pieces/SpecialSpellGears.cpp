/*
 * Gives several gears their own action on a spawn, either by replacing DoSpawnAction or by
 * adapting the object from InstantiateSpawnObject. Coins, the speed burst and an evolved stone
 * make no object, but still call InvokeOnObjectSpawned with null to report the spawn. The stone
 * also keeps a wear count, which picks its picture and finally turns its spell into a payout.
 */
#include "board/pieces/SpecialSpellGears.h"

#include <algorithm>

#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/FallingEntityController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHealthController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/BoardReports.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/CoinPayout.h"
#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearCoinController)
DESCRIBE(GearSpeedBurstController)
DESCRIBE(GearStoneController, _allBreakSprites, _allBreakSpritesFill, _rootDisplaySpriteFill,
         (_hitAnim, Optional))
DESCRIBE(GearBeeGrenadeController)
DESCRIBE(GroundSpellGear, _groundPrefab)
DESCRIBE(GearHaunchOfMeatController)
DESCRIBE(GearStarController)
DESCRIBE(GearTNTController)

void GearCoinController::DoSpawnAction() {
    // Merging multiplies the payout: 5 coins with an output count of 2 pay 10.
    PayCoins(*this, CoinPayoutOf(gearName) * MergeModule().OutputCount(), ItemNames::GearCoin,
             CoinSource::EXTRA_INCOME);
    InvokeOnObjectSpawned(nullptr);
}

void GearSpeedBurstController::DoSpawnAction() { StartRoutine(BurstAfterOthers()); }

// Two of one chain are full in the same moment, and two bursts at once would be one.
Routine GearSpeedBurstController::BurstAfterOthers() {
    // True only in combat, with this gear on a peg, and while no spinner on the board runs at a
    // multiplier above 1.
    const auto canBegin = [this] {
        return IsInCombat() && CurrentPeg() &&
               std::ranges::none_of(GearGridController::Instance()->GetAllGearsOnBoard(),
                                    [](const Ref<GearController>& gear) {
                                        const auto* spinner = gear->As<GearSpinnerController>();
                                        return spinner && spinner->GetSpeedBurstMultiplier() > 1;
                                    });
    };
    // Only a burst that has to wait is marked as pending and starts a cooldown afterwards; one
    // that can begin at once skips both.
    if (!canBegin()) {
        SetPendingLaunch(true);
        co_await wait::Until(canBegin);
        SetPendingLaunch(false);
        StartCooldown();
    }
    const auto& burst = GetDataProvider()->Gears().Get<SpeedBurstComponent>(gearName);
    GearGridController::Instance()->ActivateSpeedBurst(burst.Duration, burst.Multiplier);
    InvokeOnObjectSpawned(nullptr);
}

// Stone

void GearStoneController::PostInitialize() {
    GearSpellSpawnerController::PostInitialize();
    // Each break sprite stands for one hit, so three sprites mean three hits until the stone
    // evolves.
    _numMineRemaining = static_cast<int>(_allBreakSprites.size());
    _rootDisplaySpriteFill->Owner()->SetActive(false);
    ShowStage(0);
}

void GearStoneController::ShowStage(int stage) {
    // Both lists are read with the same index, so the fill list must be at least as long as the
    // other. A stage equal to the number of sprites hides them all and leaves FillSprite as it
    // was; SetWear relies on this at the last hit.
    for (int i = 0; i < static_cast<int>(_allBreakSprites.size()); ++i) {
        const auto index = static_cast<std::size_t>(i);
        _allBreakSprites[index]->Owner()->SetActive(i == stage);
        _allBreakSpritesFill[index]->Owner()->SetActive(i == stage);
        if (i == stage) Parts()->FillSprite = _allBreakSpritesFill[index];
    }
}

void GearStoneController::MineThis() {
    // A stone that is mined out neither reports nor animates further hits.
    if (_numMineRemaining < 1) return;
    BoardReports::StoneMined.Raise();
    if (_hitAnim) _hitAnim->SetTrigger("Mine");
    SetWear(Wear() + 1);
}

int GearStoneController::Wear() const {
    return static_cast<int>(_allBreakSprites.size()) - _numMineRemaining;
}

void GearStoneController::SetWear(int wear) {
    // Wear beyond the number of sprites is capped: 5 on a stone with three leaves 0 hits, and Wear
    // then returns 3.
    _numMineRemaining = std::max(0, static_cast<int>(_allBreakSprites.size()) - wear);
    ShowStage(Wear());
    if (_numMineRemaining > 0) return;
    _hasEvolved = true;
    _rootDisplaySpriteFill->Owner()->SetActive(true);
    // ShowStage has hidden the old fill sprite without replacing it, so the fill must now point to
    // the root sprite.
    Parts()->FillSprite = _rootDisplaySpriteFill;
}

void GearStoneController::DoSpawnAction() {
    // Until it has evolved, the stone casts like a plain spell gear; afterwards it pays coins,
    // without regard to the merge count.
    if (!_hasEvolved) {
        GearSpellSpawnerController::DoSpawnAction();
        return;
    }
    PayCoins(*this, CoinPayoutOf(gearName), ItemNames::GearStone, CoinSource::EXTRA_INCOME);
    InvokeOnObjectSpawned(nullptr);
}

// Bees

Ref<TroopController> GearBeeGrenadeController::SelectControlTarget() {
    const int bees = SimpleDOTController::IdOf("BeeGrenade");
    std::vector<Ref<TroopController>> enemies, free;
    for (const auto& enemy : TroopHelper::GetAllyTroops(false)) {
        if (!enemy) continue;
        enemies.push_back(enemy);
        if (!enemy->HealthController->ContainsManagedDOT(bees)) free.push_back(enemy);
    }
    // Enemies without bees come first. If two of three already carry them, the third is chosen; if
    // all three do, any of them may be. The result is null only when there is no enemy.
    const auto& choice = free.empty() ? enemies : free;
    if (choice.empty()) return nullptr;
    return MiscUtility::GetRandom(choice);
}

Ref<SceneObject> GearBeeGrenadeController::InstantiateSpawnObject() {
    const auto targeting = GetTargetingService();
    // The gear's own choice applies only while spell targeting is inactive. The target is settled
    // before the swarm is set up, because the damage depends on whether it is a structure.
    const auto target =
        targeting->IsSpellTargetingActive() ? targeting->SelectSpellTarget(*Caster()) : SelectControlTarget();
    const auto object = GearSpellSpawnerController::InstantiateSpawnObject();
    if (!target) {
        Destroy(object);
        return object;
    }
    const auto& gears = GetDataProvider()->Gears();
    const auto swarm = object->GetComponent<BeeSwarmController>();
    swarm->Initialize(gears.Get<DOTComponent>(ItemNames::GearBeeGrenade),
                      gears.GetTotalDamage(ItemNames::GearBeeGrenade, Power(), target->IsStructureKind()),
                      "BeeGrenade", false);
    // A swarm that could not attach is returned as it is, without a parent or a movement.
    if (!swarm->Attach(*target)) return object;
    object->SetParent(target->Owner());
    // The goal is the origin of the new parent, so the swarm also reaches a target that moves
    // during the flight.
    Tween::LocalMove(object, {}, 0.5f).SetDelay(0.01f);
    return object;
}

// Things thrown onto the ground

Ref<SceneObject> GroundSpellGear::InstantiateSpawnObject() {
    const auto object = GearSpellSpawnerController::InstantiateSpawnObject();
    const auto falling = object->GetComponent<FallingEntityController>();
    // The thrown object gets its ground prefab and this gear's power before it is returned, so the
    // caller receives it fully set up.
    falling->SetSpawnObject(_groundPrefab);
    falling->SetPower(Power());
    return object;
}

}  // namespace ombrik
