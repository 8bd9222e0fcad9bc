/*
 * Plays whole situations on a live board: locks and chains, ice shards, the boosts of a Brain,
 * barriers, the frame, and how a spinner drives its neighbors. A test draws or loads a board,
 * changes the game state or moves a gear, lets time pass and then asks the gears and pegs what
 * became of them. The wait matters, because much of this takes effect only on later steps.
 * Coordinates are column and row, counted from 0 at the top left of the drawing.
 */
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/GearSpinnerController.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearDeadzone.h"
#include "board/modules/GearBuffModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/StatNames.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/draw/SpriteRenderer.h"
#include "tests/Board.h"

namespace ombrik {

using GearGridControllerTest = BoardTest;

TEST_F(GearGridControllerTest, KeepsTheBoardThatADrawingDescribes) {
    // The gear marked "!" has only empty places around it. Next to a working chain it would be
    // freed and come back without its mark.
    const std::string drawing =
        ". ProductionOne Caveman . . .\n"
        ". Spinner ProductionOne . . .\n"
        ". . . . . Caveman#\n"
        ". . . Caveman! . .\n";
    Place(drawing);
    EXPECT_EQ(BoardText::Write(Board()), drawing);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(GearGridControllerTest, ChainsAreAsLargeAsTheirGearsOnABoardOfAnySize) {
    // Ten columns force the board to shrink below 0.9, so chains that kept their full size would
    // miss the scale by far more than the tolerance.
    Place("Caveman# . . . . . . . . .");
    Wait(2);
    const auto chain = GearAt(0, 0)->CurrentPeg()->Owner()->FindBelow("Padlock");
    EXPECT_LT(Board().Scale(), 0.9f);
    EXPECT_NEAR(chain->Scale().X, Board().Scale(), 0.01f);
}

TEST_F(GearGridControllerTest, FreesAGearWhoseChainWorks) {
    Place(". Spinner ProductionOne Caveman! . .");
    EXPECT_EQ(BoardText::Write(Board()), ". Spinner ProductionOne Caveman . .\n");
    EXPECT_FALSE(GearAt(3, 0)->CurrentPeg()->Owner()->FindBelow("Padlock")) << "its chains fall";
}

TEST_F(GearGridControllerTest, AShardOfIceFreezesNothingOnceTheFightIsOver) {
    Place("Caveman Viking Caveman Viking Caveman Viking");
    // Returns how many gears are frozen on the whole board, not just by this shard, so the numbers
    // add up from throw to throw. The end state is set while the shard is still flying, between
    // 0.3 and 0.8 seconds after the throw.
    const auto throwIce = [](GameState end) {
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        Instantiate(Assets::Load<SceneObject>("battle/effects/FrostGolemAttack"));
        Wait(0.3);  // it is on its way
        GameStateManager::Instance()->SetGameState(end);
        Wait(0.5);
        return std::ranges::count_if(Board().GetAllGearsOnBoard(),
                                     [](const auto& gear) { return gear->LockModule().IsFrozen(); });
    };
    EXPECT_EQ(throwIce(GameState::Transition), 0);
    // Six gears and six shards: the count reaches 6 only if no shard picks a gear that is frozen
    // already.
    for (int frozen = 1; frozen <= 6; ++frozen)
        EXPECT_EQ(throwIce(GameState::Combat), frozen) << "each finds another gear";
    GetNotificationService()->Notify(NotificationGameplay::WaveFinished, {});
    Wait(0.1);
    for (const auto& gear : Board().GetAllGearsOnBoard()) EXPECT_FALSE(gear->LockModule().IsFrozen());
}

TEST_F(GearGridControllerTest, AShardThatMeltsWithItsGolemLeavesTheGearToTheNext) {
    Place("Caveman . . . . .");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto shard = Assets::Load<SceneObject>("battle/effects/FrostGolemAttack");
    const auto first = Instantiate(shard);
    Wait(0.3);
    // The first shard dies in flight. There is only one gear to aim at, so if that shard's claim
    // on it outlived the shard, the second would find no target and the gear would stay warm.
    Destroy(first);
    Wait(0.1);
    Instantiate(shard);
    Wait(0.8);
    EXPECT_TRUE(GearAt(0, 0)->LockModule().IsFrozen());
}

TEST_F(GearGridControllerTest, ABrainHelpsOnlyThoseWhoReleaseTroops) {
    Place("Caveman Brain Volcano . . .");
    EXPECT_THAT(GearAt(0, 0)->BuffModule().ActiveBuffs(), testing::SizeIs(1));
    EXPECT_THAT(GearAt(2, 0)->BuffModule().ActiveBuffs(), testing::IsEmpty());

    // One of five comes out cleverer.
    const auto troop = Assets::Load<ScriptableTroop>("battle/troops/Caveman")
                           ->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None, {});
    // Reads the stat anew at each call, so the loop below notices the moment it changes.
    const auto damage = [&] { return troop->StatsModule->GetStatValue(StatNames::DAMAGE); };
    const double before = damage();
    // Raising the event stands in for releasing the troop. With a chance of one in five, 100 tries
    // in vain are next to impossible (0.8 to the power of 100). The loop stops at the first
    // change, so the ratio shows exactly one boost and not several on top of each other.
    for (int i = 0; i < 100 && damage() == before; ++i)
        GearAt(0, 0).As<GearTroopSpawnerController>()->CharacterSpawned.Raise(*troop);
    EXPECT_NEAR(damage() / before, 1.5, 0.001);
}

TEST_F(GearGridControllerTest, ABrainThatIsPutAsideLeavesItsBoostUntilItComesBack) {
    Place("Brain Caveman . . . .");
    const auto brain = GearAt(0, 0);
    // Held by reference, because the same list is looked at again after each move of the brain.
    const auto& boosts = GearAt(1, 0)->BuffModule().ActiveBuffs();
    brain->SetCurrentGearHolder(Scenes::FindFirst<GearDeadzone>());
    Wait(0.1);
    EXPECT_THAT(boosts, testing::SizeIs(1));
    // Column 5 is on the board but out of reach of the Caveman in column 1. Only this second move
    // takes the boost away; the deadzone before it did not.
    brain->SetCurrentGearHolder(Board().AllPegs[{5, 0}]);
    Wait(0.1);
    EXPECT_THAT(boosts, testing::IsEmpty());
}

TEST_F(GearGridControllerTest, ABrainThatLeavesHelpsNobodyAndAnotherOneTakesOver) {
    // Moving to the far corner and being sold must have the same effect on those left behind. The
    // corner is at (5, 3), which is why the boards below have four rows.
    const std::function<void(GearController&)> waysToLeave[] = {
        [](auto& brain) {
            brain.SetCurrentGearHolder(Board().AllPegs[{5, 3}]);
        },
        [](auto& brain) { brain.PurchaseModule().SellThis(); }};
    for (const auto& leave : waysToLeave) {
        Place("Brain Caveman . . . .\n. . . . . .\n. . . . . .\n. . . . . .");
        leave(*GearAt(0, 0));
        Wait(0.1);
        EXPECT_THAT(GearAt(1, 0)->BuffModule().ActiveBuffs(), testing::IsEmpty());
        // The Caveman stands between two brains and has one boost, whichever of them leaves. A
        // boost that went with its giver would leave none, and one counted per brain would show up
        // elsewhere as two.
        for (const int x : {0, 2}) {
            Place("Brain Caveman Brain . . .\n. . . . . .\n. . . . . .\n. . . . . .");
            leave(*GearAt(x, 0));
            Wait(0.1);
            EXPECT_THAT(GearAt(1, 0)->BuffModule().ActiveBuffs(), testing::SizeIs(1)) << x;
        }
    }
}

// Five of six places looked closed for seconds after they had been paid for.
TEST_F(GearGridControllerTest, OnePaymentClearsAllPlacesOfABarrier) {
    Board().SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Frost"));
    Wait(0.1);  // until the board before has gone
    const auto barriers = Scenes::FindAll<CoinBlockerController>();
    ASSERT_THAT(barriers, testing::SizeIs(2));
    // A peg must be locked exactly when a picture of some barrier lies over its resting place, so
    // what the player sees and what the board allows can't drift apart.
    for (const auto& peg : Board().GetAllPegs()) {
        const auto covers = [&](const auto& barrier) {
            // The barrier's type depends on the lambda's auto parameter, so the compiler needs the
            // word template to read the bracket as a type argument.
            const auto boards = barrier->Owner()->template GetComponentsInChildren<SpriteRenderer>();
            return std::ranges::any_of(boards, [&](const auto& each) {
                return each->Bounds().Contains(Vec2::Of(peg->RestingPosition()));
            });
        };
        EXPECT_EQ(std::ranges::any_of(barriers, covers), peg->Locked());
    }
    for (const auto& barrier : barriers) {
        // Each barrier is paid for once, and after 0.6 seconds not one of its pictures may still
        // be visible. The pegs are checked after both have been opened.
        barrier->Unlock();
        Wait(0.6);
        for (const auto& boards : barrier->Owner()->GetComponentsInChildren<SpriteRenderer>())
            EXPECT_EQ(boards->Color().A, 0);
    }
    for (const auto& peg : Board().GetAllPegs()) EXPECT_FALSE(peg->Locked());
}

TEST_F(GearGridControllerTest, WhatCostsDiamondsNeverFallsWithItsPegNorLiesBehindAGate) {
    // Apart from the Caveman's own, the only place is the falling one, and on the next board the
    // one behind the barrier. So finding no index shows that this kind of place is refused.
    Place("Caveman - Falling");
    EXPECT_FALSE(GearGridControllerHelpers::TryPegIndexForDiamondGear(Board().AllPegs));
    Place("Caveman - Barrier");
    EXPECT_FALSE(GearGridControllerHelpers::TryPegIndexForDiamondGear(Board().AllPegs))
        << "it would be paid twice";
}

TEST_F(GearGridControllerTest, AllPlacesAreInsideTheFrame) {
    // Most of them are in its lower rows.
    Board().SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Narrow"));
    Wait(0.1);
    const Rect frame = Board().Owner()->FindBelow("Back")->GetComponent<SpriteRenderer>()->Bounds();
    for (const auto& peg : Board().AllPegs) {
        constexpr float half = 0.85f;  // with the contour of the frame
        // The grid can have holes, and AllPegs holds an empty entry for them.
        if (!peg) continue;
        const Vec3 place = peg->Owner()->Position();
        EXPECT_LT(place.Y + half, frame.Max().Y);
        EXPECT_GT(place.Y - half, frame.Y);
    }
}

TEST_F(GearGridControllerTest, ASpinnerTurnsNeighborsInOppositeDirections) {
    Place(
        ". . . . . .\n"
        ". Spinner ProductionOne ProductionOne Heavy .\n");
    // The gears may start at different angles, so only the change counts: the spinner's neighbor
    // goes 36 back and the next one 36 forward, as meshing gears do. Heavy may stray by no more
    // than 11.
    const float first = GearAt(2, 1)->RotationModule().TargetRotation();
    const float second = GearAt(3, 1)->RotationModule().TargetRotation();
    const float heavy = GearAt(4, 1)->RotationModule().TargetRotation();
    Wait(4.2);  // a full turn
    EXPECT_NEAR(GearAt(2, 1)->RotationModule().TargetRotation(), first - 36, 0.01);
    EXPECT_NEAR(GearAt(3, 1)->RotationModule().TargetRotation(), second + 36, 0.01);
    EXPECT_NEAR(GearAt(4, 1)->RotationModule().TargetRotation(), heavy, 11) << "it only shakes";
}

// They are full in the same moment, but one burst doesn't take the place of another.
TEST_F(GearGridControllerTest, TwoAcceleratorsHurryTheSpinnersTwiceAsLong) {
    // Counts the steps in one minute, at 30 a second, in which the upper spinner runs faster than
    // normal. The upper row is the same in both runs; only the gears beside the lower spinner
    // differ, so the burst has to reach a spinner that they don't touch.
    const auto hurriedFrames = [](const char* gears) {
        Place(std::string("Spinner ProductionFour ProductionFour\nSpinner ") + gears);
        const auto spinner = GearAt(0, 0).As<GearSpinnerController>();
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        int frames = 0;
        for (int frame = 0; frame < 30 * 60; ++frame) {
            Engine::Step(1.0 / 30);
            frames += spinner->GetSpeedBurstMultiplier() > 1;
        }
        // Leaves the fight and lets six seconds pass, so that no burst runs on into the next
        // count.
        GameStateManager::Instance()->SetGameState(GameState::Store);
        Wait(6);
        return frames;
    };
    const int one = hurriedFrames("Speedup .");
    // If one accelerator did nothing, the comparison below would pass with the slightest burst
    // from two.
    EXPECT_GT(one, 0);
    // If the second burst replaced the first, both counts would be about equal. Asking for 1.8
    // times instead of 2 leaves room for bursts that overlap the ends of the minute.
    EXPECT_GT(hurriedFrames("Speedup Speedup"), 1.8 * one);
}

}  // namespace ombrik
