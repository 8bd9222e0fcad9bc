/*
 * Measures in real fights which units gain from an ability, and compares that with what the
 * ability's definition says about their gears. The test first lets the unit of each gear fight
 * without an ability to learn its reach. Then it runs one ability at a time on a shared gear and
 * repeats the fights. FightOf announces its unit through that gear, which must therefore be set
 * before the first fight.
 */
#include <map>

#include "actions/perks/APerkSO.h"
#include "actions/perks/PlayerReference.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/projectiles/AProjectile.h"
#include "battlefield/units/TroopHealthController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class ShotAbilitiesTest : public BattlefieldTest {
protected:
    struct Fight {
        // Distance to the nearer enemy when the unit first had a target in range; 0 means that
        // this hasn't happened yet.
        double Reach = 0;
        bool HasShots = false;
        bool HasMoreShots = false;  // that came twice, or flew on
    };

    // A unit comes, and fights against two who don't fight back.
    Fight FightOf(const std::string& troop) {
        // The same seed for each fight, so that chance doesn't make the difference between two of
        // them.
        Random::Shared().Seed(1);
        for (const float x : {1.0f, 1.5f}) {
            const auto enemy = ReleaseDummy(false, {x, 0, 0});
            // Both enemies have to last, stay in place and stay enemies for the whole fight, or
            // the reach couldn't be compared.
            enemy->HealthController->Initialize(1e9);
            enemy->MovementController->CanKnockback = false;
            enemy->Data.PossessionImmune = true;
        }
        const auto unit = Release(true, {-3.5f, 0, 0}, troop);
        // The gear hasn't made this unit itself, so its event is raised by hand for an ability
        // that listens to it.
        gear->CharacterSpawned.Raise(*unit);
        Fight fight;
        unit->AIModule->OnProjectileLaunched.Add([&](AProjectile& shot, const ProjectileActionData&) {
            fight.HasShots = true;
            fight.HasMoreShots |= shot.Context->CloneBuffer > 0;
            // Bounces come after the launch, so they can be seen only at a hit.
            shot.OnHit.Add(
                [&](Ref<TroopController>) { fight.HasMoreShots |= shot.Context->BounceBuffer > 0; });
        });
        // Some shoot rarely.
        for (double passed = 0; passed < (fight.HasShots ? 90 : 15) && !fight.HasMoreShots; passed += Frame) {
            // The limit is read anew in each round: 15 s for a unit that hasn't shot yet, 90 s
            // once it has. A copy or a bounce ends the fight early.
            Engine::Step(Frame);
            if (fight.Reach == 0 && unit->IsTargetInRange()) fight.Reach = 1 - unit->Owner()->Position().X;
        }
        // Both sides go, so that the next fight finds an empty field.
        for (const bool side : {true, false}) TroopHelper::GetCharacterManager(side)->ClearNow(false);
        Wait(1);
        return fight;
    }

    Ref<GearTroopSpawnerController> gear;
};

// Cavemen neither shoot nor reach any further with them, but they took the slot of their gear.
TEST_F(ShotAbilitiesTest, AreOnlyForThoseWhomTheyHelp) {
    const auto object = SceneObject::Create("Gear", nullptr);
    object->SetActive(false);  // it doesn't stand on a board
    gear = object->AddComponent<GearTroopSpawnerController>();
    std::map<std::string, Ref<ScriptableGear>> kinds;
    std::map<std::string, double> reaches;
    for (const auto& kind : Assets::LoadAll<ScriptableGear>("items/Gears")) {
        const auto troop = kind->AssociatedCharacter();
        if (!troop) continue;
        kinds[troop->Asset::Name()] = kind;
        // No ability runs yet, so this is the reach to compare with.
        reaches[troop->Asset::Name()] = FightOf(troop->Asset::Name()).Reach;
    }
    PlayerReference player;
    for (const std::string ability : {"ExtendedReach", "TwinShot", "Ricochet"}) {
        const auto definition = Assets::Load<GearPerkSO>("items/Abilities/" + ability);
        const auto parameters = definition->CreateParameters();
        parameters->SetParameter(SkillSystemData().Gear, Ref<GearController>(gear));
        const auto power = std::make_shared<ActionSequenceRunner>(
            definition->GetActions(2), LiveContext{player.References(), parameters}, ability);
        ombrik::Run(power);
        // Gives the ability a frame to start before the first unit comes.
        Engine::Step(Frame);
        for (const auto& [troop, kind] : kinds) {
            const Fight fight = FightOf(troop);
            // Those who heal only stand further back then, and win no more.
            const bool heals = troop == "MechaFairy" || troop == "Firefly";
            // The margin of 0.05 keeps small differences in position from counting as a longer
            // reach.
            const bool helps = ability == "ExtendedReach" ? fight.Reach > reaches[troop] + 0.05 && !heals
                                                          : fight.HasMoreShots;
            // Fails both ways: for a gear that is offered a useless ability, and for one that is
            // denied a useful one.
            EXPECT_EQ(definition->IsFor(*kind), helps) << ability << " for " << troop;
        }
        // Without this the ability would still work during the fights for the next one.
        Cancel(power);
        power->Cleanup();
    }
}

}  // namespace
}  // namespace ombrik
