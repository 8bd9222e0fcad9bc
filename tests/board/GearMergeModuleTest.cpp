/*
 * Checks what merging and evolving do to a gear: its output and power, which pairs are allowed,
 * the energy it has gathered, its icons, its resale value, and the locks others have put on it.
 * Most tests reach the module through a gear on a drawn board and raise its tier directly, without
 * a player's move. The variants are switched in the remote configuration, which the tests change
 * in place. Handles to gears matter here, since evolving replaces the object while the peg stays.
 */
#include "board/modules/GearMergeModule.h"

#include <cmath>
#include <map>

#include "board/modules/GearLockModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/production/GearSpawnerController.h"
#include "common/config/BoardVariants.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/draw/SpriteRenderer.h"
#include "tests/Board.h"

namespace ombrik {

using GearMergeModuleTest = BoardTest;

TEST_F(GearMergeModuleTest, StrongSingleUnitsTakeThePlaceOfManyBeyondTheUsualTiers) {
    GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->EnableSuperUnits = true;
    Place("Caveman . ProductionOne");
    GearMergeModule& merging = GearAt(0, 0)->MergeModule();
    struct Row {
        SuperHyperTier Tier;
        int Output;
        float Power;
    };
    // The rows must stay in this order, because each round checks the gear and then raises it by
    // one tier. Two normal units come before a single one of power 8, and the next step doubles
    // that to 16.
    for (const Row& row : {Row{SuperHyperTier::None, 1, 1},
                           {SuperHyperTier::None, 2, 1},
                           {SuperHyperTier::Super, 1, 8},
                           {SuperHyperTier::Hyper, 1, 16}}) {
        EXPECT_EQ(merging.Tier(), row.Tier);
        EXPECT_EQ(merging.OutputCount(), row.Output);
        EXPECT_EQ(merging.PowerMultiplier(), row.Power);
        merging.IncrementMergeTier();
    }
    EXPECT_EQ(merging.MergeTier(), 4);
    EXPECT_EQ(GearAt(2, 0)->MergeModule().GetMaxMergeTier(), 1);
}

TEST_F(GearMergeModuleTest, TheLastProducersEvolveOnlyInAVariant) {
    Place(
        "ProductionFour . ProductionFour ProductionSix . ProductionSix\nMultiplierThree . MultiplierThree "
        "MultiplierFour . MultiplierFour");
    // Both numbers are columns of the upper row, in spite of their names. The lower row is written
    // out in full.
    const auto merges = [](int x, int y) { return GearAt(x, 0)->MergeModule().EvaluateMerge(GearAt(y, 0)); };
    EXPECT_FALSE(merges(0, 2));
    EXPECT_TRUE(GearAt(0, 1)->MergeModule().EvaluateMerge(GearAt(2, 1)));
    EXPECT_FALSE(GearAt(3, 1)->MergeModule().EvaluateMerge(GearAt(5, 1)));
    // The gears are already on the board, so EvaluateMerge has to follow the switch at once. It
    // opens the way for ProductionFour, while ProductionSix still has nothing to become.
    GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->EnableProducerExtension = true;
    EXPECT_TRUE(merges(0, 2));
    EXPECT_FALSE(merges(3, 5));
}

TEST_F(GearMergeModuleTest, TwoInOneReleaseAsManyAsBothDid) {
    Place("Spinner Caveman ProductionThree");
    Wait(0.3);
    const auto spawner = GearAt(1, 0).As<GearSpawnerController>();
    const float alone = spawner->RoundedDisplayValue();
    EXPECT_GT(alone, 0);
    spawner->MergeModule().IncrementMergeTier();
    Wait(0.3);
    // Doubling a rounded number doubles its rounding error as well, hence the tolerance.
    EXPECT_NEAR(spawner->RoundedDisplayValue(), 2 * alone, 0.011f);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(3);
    int fills = 0;
    // A merged gear shows one emblem for each unit. Both must be clipped at the current fill
    // value, or one would stand still while the other fills.
    for (const auto& picture : spawner->Owner()->GetComponentsInChildren<SpriteRenderer>()) {
        if (picture->Owner()->Name() != "Fill") continue;
        ++fills;
        EXPECT_NEAR(picture->Properties().GetFloat("_ClipUvDown"),
                    spawner->DisplayModule().CurrentFillValue(), 0.01f);
    }
    EXPECT_EQ(fills, 2) << "both emblems show the energy";
}

TEST_F(GearMergeModuleTest, ASpellThatWaitsForEnemiesIsNotLostInAMerge) {
    Place("Spinner ProductionFive Knife . Knife");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto waiting = GearAt(2, 0).As<GearSpawnerController>(),
               idle = GearAt(4, 0).As<GearSpawnerController>();
    ASSERT_TRUE(StepUntil([&] { return waiting->PendingLaunch(); }));
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.1);
    EXPECT_EQ(idle->Gathered01(), 0);
    // Read after the fight has ended, as the energy gathered towards the release after the one
    // that is waiting.
    const float next = waiting->Gathered01();
    // The waiting gear goes into the idle one, so idle is the one to look at afterwards. The held
    // release counts as 1 and the rest is added; with next at 0.2 that makes 1.2 old releases, or
    // 0.6 of a new one.
    waiting->MergeModule().Merge(*idle);
    EXPECT_FLOAT_EQ(idle->Gathered01(), (1 + next) / 2) << "a release is worth two now";
}

TEST_F(GearMergeModuleTest, ShowsATiersIconsInRows) {
    Place("Caveman*2");
    const auto gear = GearAt(0, 0);
    auto& tier = gear->ScriptableGear->MergeTiers.front();
    // The tier belongs to the gear's definition and not to this one gear, so it is set back to 2
    // as soon as the icons have been built.
    tier.OutputMultiplier = 7;
    gear->MergeModule().RefreshMergeTierVisuals();
    tier.OutputMultiplier = 2;
    Wait(0.1);

    const auto icon = gear->baseReferenceContainer->DisplayIcon->Owner();
    // The original icon is only the pattern: it is switched off, and its active siblings of the
    // same name are what is seen.
    EXPECT_FALSE(icon->IsActive());
    std::map<int, std::vector<float>> rows;  // from below
    for (const auto& child : icon->Parent()->Children()) {
        const Vec3 place = child->LocalPosition();
        // Heights are rounded to hundredths to serve as keys, so tiny float differences don't
        // split a row. The map sorts them, which puts the lowest row first: of seven icons one
        // stands centered there, and three in the row above.
        if (child->Name() == icon->Name() && child->IsActive())
            rows[static_cast<int>(std::lround(100 * place.Y))].push_back(place.X);
    }
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_THAT(rows.begin()->second, testing::ElementsAre(testing::FloatNear(0, 1e-5f)));
    EXPECT_EQ(std::next(rows.begin())->second.size(), 3u);
}

TEST_F(GearMergeModuleTest, AnEvolvedGearKeepsWhatOthersHaveDoneToIt) {
    Place("ProductionOne");
    const auto old = GearAt(0, 0);
    // The board serves as the owner of all three locks because it outlives the old gear. They must
    // pass to the new one, or whoever set them would later release a gear that was never held.
    old->LockModule().AddFreezeEnforcer(&Board());
    old->LockModule().AddRotationBlocker(&Board());
    old->LockModule().AddLock(&Board(), LockType::PermanentLocked, false, true);
    const auto evolved = old->MergeModule().Evolve();
    Wait(0.1);
    // The handle turns false once its object is destroyed, which shows that the old gear is really
    // gone and not just hidden.
    EXPECT_FALSE(old);
    EXPECT_EQ(GearAt(0, 0), evolved);
    EXPECT_EQ(evolved->gearName, ItemNames::GearProductionTwo);
    const GearLockModule& locks = evolved->LockModule();
    EXPECT_TRUE(locks.IsFrozen() && !locks.CanRotate() && !locks.Moveable() && !locks.Mergeable());
}

TEST_F(GearMergeModuleTest, ARareGearCanBeMovedAgainHoweverItsLandingEnds) {
    Place("ProductionOne");
    const auto gear = GearAt(0, 0);
    gear->VisualModule().DoLegendaryScaleEffect();
    EXPECT_FALSE(gear->LockModule().Moveable());
    Wait(0.7);
    EXPECT_TRUE(gear->LockModule().Moveable());
    EXPECT_EQ(gear->baseReferenceContainer->AssociatedGroup->SortingOrder(), 0) << "in its row again";
    // The effect holds the gear while it plays. The first time it ran to its end; now another
    // animation cuts it short, and below the gear evolves in the middle of it. A hold left behind
    // in one of these cases would pin the gear for good.
    gear->VisualModule().DoLegendaryScaleEffect();
    gear->VisualModule().PlayConnectPop(1.2f, 0.1f, 0.1f);
    EXPECT_TRUE(gear->LockModule().Moveable());
    gear->VisualModule().DoLegendaryScaleEffect();
    EXPECT_TRUE(gear->MergeModule().Evolve()->LockModule().Moveable());
}

TEST_F(GearMergeModuleTest, AGearSellsForHalfItsCostForEachOneInIt) {
    Place("Caveman");
    const auto gear = GearAt(0, 0);
    struct Row {
        int Cost, Tier, Value;
    };
    // Half the cost is rounded first, with ties going to the even number: 2.5 becomes 2 and 3.5
    // becomes 4. Then it is multiplied by the gears inside, 1, 2 or 4 for tiers 1 to 3. Rounding
    // last would give 5 instead of 4 for cost 5 at tier 2.
    for (const Row& row : {Row{5, 1, 2}, {5, 2, 4}, {7, 1, 4}, {7, 2, 8}, {7, 3, 16}}) {
        gear->GearData.Cost = row.Cost;
        gear->MergeModule().InitializeMergeTier(row.Tier);
        EXPECT_EQ(gear->PurchaseModule().SellValue(), row.Value) << row.Cost << " at tier " << row.Tier;
    }
}

TEST_F(GearMergeModuleTest, AGearIsFrozenUntilTheLastOneLetsGo) {
    Place("Caveman");
    GearLockModule& locks = GearAt(0, 0)->LockModule();
    std::vector<bool> changes;
    locks.OnFrozenStatusChanged.Add([&](bool isFrozen) { changes.push_back(isFrozen); });
    const auto one = SceneObject::Create("Ice"), other = SceneObject::Create("Cage");
    // The same enforcer twice counts once, so a single removal is enough for it. The cage still
    // holds the gear after that, and listeners hear only the real changes: one true and one false.
    locks.AddFreezeEnforcer(one);
    locks.AddFreezeEnforcer(one);
    locks.AddFreezeEnforcer(other);
    locks.RemoveFreezeEnforcer(one);
    EXPECT_TRUE(locks.IsFrozen());
    locks.RemoveFreezeEnforcer(other);
    EXPECT_THAT(changes, testing::ElementsAre(true, false));
}

}  // namespace ombrik
