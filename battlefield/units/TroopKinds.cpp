/*
 * Defines the concrete unit kinds, each naming the balancing entry it stands for through ItemID().
 * The ITEM_KIND lines add nothing beyond that id; the classes after them also override a hook of
 * their base, such as InitializeComponents, OnKilled, Update or OnCreated. The stats module reads
 * ItemID() while it is being built, so the id has to be right by then. The two kinds that keep
 * their id in a field depend on content for it, while the others return a constant.
 */
#include "battlefield/units/TroopKinds.h"

#include <algorithm>
#include <typeinfo>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopHelper.h"
#include "common/components/AudioSourceVariable.h"
#include "items/balancing/EntityDataProvider.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Sleep.h"

namespace ombrik {

// Both sources are optional, so whoever asks a unit for its hit sounds must expect null.
DESCRIBE(SoundingTroop, (_basicHitAttackSource, Optional), (_criticalHitAttackSource, Optional))

// Kinds that only differ in their balancing values and skills.
ITEM_KIND(TroopAnubisController, SoundingTroop, GearAnubis)
ITEM_KIND(TroopBeamBotController, SoundingTroop, GearBeamBot)
ITEM_KIND(TroopBoneArcherController, SoundingTroop, GearBoneArcher)
ITEM_KIND(TroopCaveBatController, SoundingTroop, GearCaveBat)
ITEM_KIND(TroopCavemanController, SoundingTroop, GearCaveman)
ITEM_KIND(TroopCthulhuController, TroopController, GearCthulhu)
ITEM_KIND(TroopDeathKnightController, SoundingTroop, GearDeathKnight)
ITEM_KIND(TroopDraculaBatController, TroopController, GearDraculaBat)
ITEM_KIND(TroopDraculaBossController, TroopController, GearDraculaBoss)
ITEM_KIND(TroopEmberController, SoundingTroop, GearEmber)
ITEM_KIND(TroopFireDropperController, SoundingTroop, GearFireDropper)
ITEM_KIND(TroopFireflyController, TroopController, GearFirefly)
ITEM_KIND(TroopFlyingDemonController, SoundingTroop, GearFlyingDemon)
ITEM_KIND(TroopForestGolemController, SoundingTroop, GearForestGolem)
ITEM_KIND(TroopFrankenstein, TroopController, FrankensteinBoss)
ITEM_KIND(TroopFrostQueenController, SoundingTroop, GearFrostQueen)
ITEM_KIND(TroopIceGolemController, SoundingTroop, GearIceGolem)
ITEM_KIND(TroopInfectedRatController, SoundingTroop, GearInfectedRat)
ITEM_KIND(TroopJetpackMercenary, SoundingTroop, GearJetpackMercenary)
ITEM_KIND(TroopKingRatController, TroopController, GearRatKing)
ITEM_KIND(TroopMinotaurController, SoundingTroop, GearMinotaur)
ITEM_KIND(TroopMohawkBatController, SoundingTroop, GearMohawkBat)
ITEM_KIND(TroopMossQueenController, TroopController, GearMossQueen)
ITEM_KIND(TroopMrDController, SoundingTroop, GearMrD)
ITEM_KIND(TroopMummyController, SoundingTroop, GearMummy)
ITEM_KIND(TroopNecroController, TroopController, GearNecro)
ITEM_KIND(TroopNecromancerSpawnController, SoundingTroop, GearNecromancerSpawn)
ITEM_KIND(TroopPossessedRatController, SoundingTroop, GearPossessedRat)
ITEM_KIND(TroopRexController, SoundingTroop, GearRex)
ITEM_KIND(TroopRobotBossThreeController, SoundingTroop, GearRobotBossThree)
ITEM_KIND(TroopRobotBossTwoController, SoundingTroop, GearRobotBossTwo)
ITEM_KIND(TroopRobotMeleeController, SoundingTroop, GearRobotBossMelee)
ITEM_KIND(TroopRobotRangedController, SoundingTroop, GearRobotBossRanged)
ITEM_KIND(TroopSamuraiController, SoundingTroop, GearSamurai)
ITEM_KIND(TroopShadeController, SoundingTroop, GearShade)
ITEM_KIND(TroopSharkbiteController, SoundingTroop, GearSharkbite)
ITEM_KIND(TroopSkeletonTankController, SoundingTroop, GearSkeletonTankSpawn)
ITEM_KIND(TroopSnowBunnyController, SoundingTroop, GearSnowBunny)
ITEM_KIND(TroopTowerOfSkullsController, TroopController, GearTowerOfSkulls)
ITEM_KIND(TroopTowerOfSkullsSpawnController, SoundingTroop, GearSkeletonSpawn)
ITEM_KIND(TroopTribeController, SoundingTroop, GearTribe)
ITEM_KIND(TroopTutorialCavemanController, SoundingTroop, GearTutorialCaveman)
ITEM_KIND(TroopValkyrieController, SoundingTroop, GearValkyrie)
ITEM_KIND(TroopVikingController, SoundingTroop, GearViking)
ITEM_KIND(TroopVulcanController, SoundingTroop, GearVulcan)
ITEM_KIND(TroopWolfBossController, SoundingTroop, GearWolfBoss)
ITEM_KIND(TroopWolfOneController, SoundingTroop, GearWolfOne)
ITEM_KIND(TroopWormController, SoundingTroop, GearWorm)
ITEM_KIND(TroopZombieBruteController, SoundingTroop, GearZombieBrute)

// Kinds with rules of their own.

// Content sets its balancing values: for units that are summoned by others.
class TroopSimpleMeleeController : public SoundingTroop {
    DESCRIBED_CLASS(TroopSimpleMeleeController, SoundingTroop)

public:
    // The stats module looks up damage, healing and health by this id in its constructor, so
    // content has to fill the field before the stats are built.
    ItemNames ItemID() const override { return itemID; }

private:
    // Stays UNDEFINED until content gives a value, as no code in this class sets it.
    ItemNames itemID = ItemNames::UNDEFINED;
};
DESCRIBE(TroopSimpleMeleeController, itemID)

// A target for tests and shows.
class TroopDummyTargetController : public TroopController {
    DESCRIBED_CLASS(TroopDummyTargetController, TroopController)

public:
    // The id comes from content here too, so one class can stand in for the values of different
    // units.
    ItemNames ItemID() const override { return itemID; }

private:
    ItemNames itemID = ItemNames::UNDEFINED;
};
DESCRIBE(TroopDummyTargetController, itemID)

class TroopMechaFairy : public TroopController {
    DESCRIBED_CLASS(TroopMechaFairy, TroopController)

public:
    ItemNames ItemID() const override { return ItemNames::GearMechaFairy; }

protected:
    // Uses Provider and HealthController without a check, so both must be set before this hook
    // runs.
    void InitializeComponents() override {
        // The record is looked up by the unit's own id, so the balancing entry of that id needs a
        // MechaFairyComponent.
        const auto& skin = Provider->Get<MechaFairyComponent>(ItemID());
        HealthController->AddDamageReflection(skin.MechaSkinDamageReflectionPercent, this);
    }
};
DESCRIBE(TroopMechaFairy)

class TroopIceWallController : public TroopController {
    DESCRIBED_CLASS(TroopIceWallController, TroopController)

public:
    ItemNames ItemID() const override { return ItemNames::GearIceWall; }

protected:
    void OnKilled(TroopHealthController& health) override {
        // The position is read before the base class handles the death, so nothing done there can
        // change where the explosion appears. Without an explosion in the content only the base
        // handling runs.
        if (_iceExplosion) Instantiate(_iceExplosion, Owner()->Position());
        TroopController::OnKilled(health);
    }

private:
    Ref<SceneObject> _iceExplosion;
};
DESCRIBE(TroopIceWallController, (_iceExplosion, Optional))

// Hurts its attackers.
class TroopChompyController : public SoundingTroop {
    DESCRIBED_CLASS(TroopChompyController, SoundingTroop)

public:
    ItemNames ItemID() const override { return ItemNames::GearChompy; }

protected:
    void InitializeComponents() override {
        // The amount comes from the entry's ChompyComponent and the unit passes itself along with
        // it. As with the fairy, the health controller must exist already.
        HealthController->AddDamageReflection(Provider->Get<ChompyComponent>(ItemID()).DamageReflectAmount,
                                              this);
    }
};
DESCRIBE(TroopChompyController)

class TroopCactusController : public SoundingTroop {
    DESCRIBED_CLASS(TroopCactusController, SoundingTroop)

public:
    ItemNames ItemID() const override { return ItemNames::GearCactus; }

protected:
    void InitializeComponents() override {
        // Same steps as for Chompy, but the amount is in a component type of its own, so a change
        // to one record leaves the other alone.
        HealthController->AddDamageReflection(Provider->Get<CactusComponent>(ItemID()).DamageReflectAmount,
                                              this);
    }
};
DESCRIBE(TroopCactusController)

// Has one face for each side.
class TroopFlubberController : public SoundingTroop {
    DESCRIBED_CLASS(TroopFlubberController, SoundingTroop)

public:
    ItemNames ItemID() const override { return ItemNames::GearFlubber; }

protected:
    void InitializeTroopGraphics(const Ref<ScriptableTroop>& troop, bool isAlly) override {
        // The base class sets up the graphics first, so the choice of face below has the last
        // word.
        SoundingTroop::InitializeTroopGraphics(troop, isAlly);
        // Both lists are written for either side, so the state saved in the template does not
        // matter. An object in both lists ends up as the second loop leaves it: for an ally it is
        // switched on here and off again below. Entries are used without a null check.
        for (const auto& object : _alliedObjects) object->SetActive(isAlly);
        for (const auto& object : _enemyObjects) object->SetActive(!isAlly);
    }

private:
    std::vector<Ref<SceneObject>> _alliedObjects, _enemyObjects;
};
DESCRIBE(TroopFlubberController, _alliedObjects, _enemyObjects)

// Can't be targeted while its side has units of other kinds.
class TroopHatredController : public SoundingTroop {
    DESCRIBED_CLASS(TroopHatredController, SoundingTroop)

public:
    ItemNames ItemID() const override { return ItemNames::GearHatred; }

    void Update() override {
        SoundingTroop::Update();
        Wake(*this);  // for the check below
        // The check runs only in frames whose number divides by 60, such as 120 and 180, so a
        // change on the field can take up to 60 frames to show. All units of this kind check in
        // the same frame and so switch together.
        if (Clock::FrameCount() % 60 != 0) return;
        const auto& side = TroopHelper::GetCharacterManager(IsAlly())->AllCharacters();
        // A list with fewer than two entries makes the unit targetable at once. Otherwise a single
        // unit of another kind is enough to hide it: with two Hatreds and one caveman the result
        // is false, and it turns true at the next check after the caveman has left the list. Null
        // entries don't count as another kind. typeid compares the exact class, so a class derived
        // from this one would count as another kind.
        SetTargetable(side.size() < 2 || std::ranges::all_of(side, [](const auto& troop) {
                          return !troop || typeid(*troop) == typeid(TroopHatredController);
                      }));
    }
};
DESCRIBE(TroopHatredController)

// Can't be targeted.
class TroopWhisperController : public TroopController {
    DESCRIBED_CLASS(TroopWhisperController, TroopController)

public:
    ItemNames ItemID() const override { return ItemNames::GearWhisper; }
    void OnCreated() override {
        // The base class goes first, so its setup can't undo the two switches below, and
        // HealthController has to be there once it returns.
        TroopController::OnCreated();
        // Unlike Hatred, this kind sets the switch once and has no later check that turns it back
        // on.
        SetTargetable(false);
        // A switch apart from targeting, so that the unit is also covered against damage that does
        // not need it as a target.
        HealthController->Damageable = false;
    }
};
DESCRIBE(TroopWhisperController)

}  // namespace ombrik
