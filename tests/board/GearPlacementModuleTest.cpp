/*
 * Drives the board through simulated touches and checks what the player would see and own
 * afterwards. A test draws a board as text with Place, moves gears with the finger helpers of
 * HandTest, and then compares the board written back as text, the coins, the hints or the looks of
 * scene objects. Waits between the steps let flights, marks and hints settle in game time. Two
 * parameterized suites build on the same fixture, one for drops within a row and one for drags
 * that are torn off midway. Longer tests with random moves check that gears are neither lost nor
 * doubled and that play leaves no visible traces.
 */
#include "board/input/GearPlacementModule.h"

#include "actions/perks/gear/GearPerkService.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/Skill.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearBoostPlacementController.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearInputController.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearStatModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/production/GearSpawnerController.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/config/BoardVariants.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "debug/scenes/Workshop.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/InfoPopup.h"
#include "framework/sequences/SequenceService.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "platform/content/AssetPaths.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/JsonReader.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/input/Input.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioOutput.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/PurchaseShopController.h"
#include "tests/Board.h"
#include "tests/LookInWorld.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

// Plays with one finger, and drops gears where they are seen: a little above the finger.
class HandTest : public BoardTest {
protected:
    // Gives the screen position of the finger that brings a held gear to a place in the world. The
    // height is subtracted before the projection because it is measured in world units; taken off
    // afterwards it would count as pixels.
    static Vec2 FingerFor(Vec3 place) {
        const Vec3 finger =
            Camera::Main()->WorldToScreen(place - Vec3{0, GearPlacementModule::HeightInHand(), 0});
        return {finger.X, finger.Y};
    }
    // Columns and rows count from 0, and row 0 is the first line of a drawing. This is where a
    // gear lies at rest, so it serves as a target for the hand and as the expected position after
    // a landing.
    static Vec3 PegAt(int x, int y) { return Board().AllPegs[{x, y}]->RestingPosition(); }
    // The finger goes down on the gear itself and then moves by 30 pixels, twice the distance at
    // which a drag begins, so this can't be taken for a tap. The finger stays down afterwards: the
    // caller has to end the touch.
    static void PickUp(const GearController& gear) {
        const Vec3 place = Camera::Main()->WorldToScreen(gear.Position());
        Input::Press({place.X, place.Y});
        Input::Move({place.X, place.Y + 30});
        Wait(0.1);
    }
    // Brings the gear, not the fingertip, over the place and leaves the finger down. The wait lets
    // marks, forecasts and effects follow before a test reads them.
    static void Hold(Vec3 over) {
        Input::Move(FingerFor(over));
        Wait(0.2);
    }
    // A whole move from the pick-up to the end of the flight. The last second is long enough for a
    // gear that lands as well as for one that is sent back, so callers may compare positions and
    // the board right away.
    static void Drag(const GearController& gear, Vec3 to) {
        PickUp(gear);
        Hold(to);
        Input::Release();
        Wait(1);
    }
    static GearStoreSlot& Slot(int index) {
        return *PurchaseShopController::OpenShop()->Slots()[static_cast<std::size_t>(index)];
    }
    // Puts a gear of that kind into the first slot of the shop.
    static GearController& Offer(ItemNames kind) {
        // The old gear leaves its holder before it is destroyed, so that the slot is empty when
        // the new one comes.
        if (const auto old = Slot(0).GearDisplay()) {
            old->SetCurrentGearHolder(nullptr);
            Destroy(old->Owner());
        }
        const auto gear = GetItemService()->Get<ScriptableGear>(kind)->InstantiateGear(nullptr);
        gear->SetCurrentGearHolder(&Slot(0));
        Wait(0.1);
        // The reference is good as long as the gear lives. The next Offer destroys a gear that
        // still lies in the slot, so don't use an earlier reference after that.
        return *gear;
    }
    static int Coins() { return GameWorldStatsManager::Instance()->Coins(); }
    // Without a line break find returns npos, and substr then gives the whole text, so a board of
    // a single row works too.
    static std::string FirstRow() {
        const std::string board = BoardText::Write(Board());
        return board.substr(0, board.find('\n'));
    }
};

// Checks both marks of a peg while a gear is held over it: DropMark for a free peg, SwapMark for
// one whose gear would change places. After the release neither may stay.
TEST_F(HandTest, MarksThePegThatWouldTakeTheGear) {
    Place("Viking . Caveman MultiplierFour MultiplierFour .");
    // The pair is DropMark first, SwapMark second.
    const auto marks = [](int x) {
        const auto plate = Board().AllPegs[{x, 0}]->Owner();
        return std::pair(plate->FindBelow("DropMark")->IsActive(), plate->FindBelow("SwapMark")->IsActive());
    };
    const auto order = [](int x) {
        return GearAt(x, 0)->baseReferenceContainer->AssociatedGroup->SortingOrder();
    };
    PickUp(*GearAt(0, 0));
    EXPECT_GT(order(0), order(2)) << "it slips below the others";
    Hold(PegAt(1, 0));
    EXPECT_EQ(marks(1), std::pair(true, false));
    // Going on to column 2 must also clear the mark on column 1, which the gear has just left.
    Hold(PegAt(2, 0));
    EXPECT_EQ(marks(1), std::pair(false, false));
    EXPECT_EQ(marks(2), std::pair(false, true));
    Input::Release();
    Wait(0.5);
    EXPECT_EQ(marks(2), std::pair(false, false));

    // Two of the largest gears of a kind can't merge, and a hint says so.
    PickUp(*GearAt(3, 0));
    Hold(PegAt(4, 0));
    Input::Release();
    Wait(0.1);
    // The extra parentheses are needed: the preprocessor would otherwise split the argument at the
    // comma inside the braces.
    EXPECT_TRUE((Board().AllPegs[{4, 0}]->Owner()->FindBelow("LargestHint")));
}

// What the scene shows has to depend on where the gear is held now and not on the way there. The
// look at a goal is therefore taken twice, first on coming straight from the previous goal and
// then after a tour over all pegs.
TEST_F(HandTest, WhatAHeldGearHasPassedLooksAsIfItHadTakenTheShortestWay) {
    Place("Caveman Caveman Viking . ProductionOne\nCaveman! . MultiplierOne Caveman Spinner");
    const auto pegs = Board().GetAllPegs();
    const auto look = [&](const GearPeg& goal) {
        Hold(goal.RestingPosition());
        // Looks are compared as text, so what still moves has to come to rest first.
        Wait(1);
        std::vector<Ref<SceneObject>> seen;
        for (const auto& peg : pegs) seen.push_back(peg->Owner());
        for (const auto& gear : Board().GetAllGearsOnBoard()) seen.push_back(gear->Owner());
        return LookInWorld(seen);
    };
    PickUp(*GearAt(0, 0));
    for (const auto& goal : pegs) {
        const std::string direct = look(*goal);
        // The tour passes free pegs, equal gears and other kinds, so marks and previews are
        // switched on and off many times before the second look.
        for (const auto& peg : pegs) Hold(peg->RestingPosition());
        EXPECT_EQ(look(*goal), direct) << goal->Cell.X << ", " << goal->Cell.Y;
    }
}

// The gear from (2, 2) has to land on (0, 1) for several heights of the finger. With a negative
// offset the finger is below the peg, nearer to where the gear floats above it; with 0 the finger
// itself points at the peg.
TEST_F(HandTest, AGearLandsWhereThePlayerAimsWithItOrWithTheFinger) {
    for (const char* drawing : {"Caveman . .\n. . .\n. . Caveman",  // all gears of the second one are smaller
                                "Caveman . . . . . . . .\n. . . . . . . . .\n. . Caveman . . . . . ."}) {
        for (const float finger :
             {-0.8f, -0.6f, 0.0f, 0.2f}) {  // above the peg, which lies below an equal gear
            // Two drawings with four heights make eight passes through the same checks. The trace
            // tells in a failure which height it was.
            SCOPED_TRACE(finger);
            // Drawn anew in each pass, because the drop before has moved the gear away from (2,
            // 2).
            Place(drawing);
            PickUp(*GearAt(2, 2));
            // Projected directly and not through FingerFor, since here the offset is that of the
            // finger and not of the gear. It is multiplied by the scale of the board, so that it
            // means the same share of a peg on the smaller second board.
            const Vec3 place =
                Camera::Main()->WorldToScreen(PegAt(0, 1) + Vec3{0, finger * Board().Scale(), 0});
            Input::Move({place.X, place.Y});
            Wait(0.2);
            Input::Release();
            Wait(0.5);
            // An assertion that ends the test, because the next check dereferences the gear.
            ASSERT_TRUE(GearAt(0, 1));
            EXPECT_EQ(GearAt(0, 1)->RotationModule().CurrentRotation(), 18)
                << "its teeth fit between the others";
        }
    }
}

TEST_F(HandTest, MarksTheCellsOnWhichAGearWouldHaveAnEffect) {
    Place("Viking . . Caveman . Spinner . .");  // smaller than usual
    const auto gear = GearAt(0, 0);
    const auto effect = gear->Owner()->AddComponent<GearBoostPlacementController>();
    JsonReader({.RefuseUnknown = true, .Authored = true, .References = &AssetPaths::Resolver()})
        .Read(*effect, Json::Parse(R"({"boostPrefab": "board/BoostMarker"})"));
    // The offset {1, 0} is given twice on purpose. It must yield a single marker, which is why
    // look() below has two characters and not three.
    effect->AddPositions({{-1, 0}, {1, 0}, {1, 0}});
    Wait(0.1);
    // One character for each marker: '-' is hidden, '.' is shown, '*' is shown and activated. The
    // argument true includes inactive objects; without it hidden markers would be left out and the
    // text would be empty instead of "--".
    const auto look = [&] {
        std::string text;
        for (const auto& marker : gear->Owner()->GetComponentsInChildren<PegBoostFeedback>(true))
            text += !marker->Owner()->IsActive()                          ? '-'
                    : marker->Owner()->FindBelow("Activated")->IsActive() ? '*'
                                                                          : '.';
        return text;
    };
    EXPECT_EQ(look(), "--");
    PickUp(*gear);
    Hold(PegAt(2, 0));
    EXPECT_EQ(look(), ".*") << "nobody on the left, the caveman on the right";
    // Held over column 2, the marker for {1, 0} belongs on column 3. It has index 1 because it
    // comes after the one for {-1, 0}.
    EXPECT_LT(Distance(gear->Owner()->GetComponentsInChildren<PegBoostFeedback>()[1]->Owner()->Position(),
                       PegAt(3, 0)),
              0.01f);
    // Now the caveman on column 3 is the left neighbour and the spinner on column 5 the right one,
    // so the activated marker changes sides.
    Hold(PegAt(4, 0));
    EXPECT_EQ(look(), "*.") << "spinners don't count";
    Input::Release();
    Wait(1);
    EXPECT_EQ(look(), "--");
}

// An effect that gives luck to the neighbours of a gear.
TEST_F(HandTest, HelpsThoseBesideAGearWhereverItLies) {
    Place("Caveman . Spinner Viking . Tribe\n. . . . . .");
    // At the start the helper on column 3 has the spinner on its left and a free peg on its right.
    // Both gears watched here are out of its reach until something moves.
    const auto helper = GearAt(3, 0), left = GearAt(0, 0), right = GearAt(5, 0);
    const auto parameters = std::make_shared<ParametersContainer>();
    // The name has to be the one that gearInput uses in the list below, since that is how the
    // action finds the helper.
    parameters->SetParameter(GearControllerParameter("gear"), helper);
    SkillData list;
    // The offsets in toTarget are the cells left and right of the helper. Both inner lists use the
    // name "charm": the modifier stored when a neighbour is helped is the one taken away when it
    // is no longer beside the helper.
    JsonReader({.RefuseUnknown = true, .Authored = true})
        .Read(list, Json::Parse(R"({"actions": [{"GearPlacement": {
        "toTarget": [[-1, 0], [1, 0]], "gearInput": "gear", "gearOutput": "neighbour",
        "applyActions": [{"SetGearStatModifier": {"stat": "LUCK", "statAmountInput": 5, "statModifierOutput": "charm", "targetInput": "neighbour"}}],
        "deapplyActions": [{"RemoveGearStatModifier": {"stat": "LUCK", "statModifierInput": "charm", "targetInput": "neighbour"}}]}}]})"));
    const auto effect = std::make_shared<ActionSequenceRunner>(
        list.Actions, LiveContext{{helper, helper, &helper->StatsModule()}, parameters}, "test");
    // Qualified because inside a test body plain Run would find the member of testing::Test.
    ombrik::Run(effect);
    // Joins the names of those with luck. The helper is included so that a result with "itself"
    // would show it counting as its own neighbour.
    const auto lucky = [&] {
        return std::string(left->Luck() > 0 ? "left" : "") + (right->Luck() > 0 ? "right" : "") +
               (helper->Luck() > 0 ? "itself" : "");
    };
    Wait(0.1);
    EXPECT_EQ(lucky(), "");
    EXPECT_EQ(GearAt(2, 0)->Luck(), 5);  // the helper may lie there from the start, as in a run that goes on
    PickUp(*helper);
    // The effect has to follow while the gear is still in the hand. Over column 1 the helper is
    // beside the left gear on column 0, over column 4 beside the right one on column 5.
    Hold(PegAt(1, 0));
    EXPECT_EQ(lucky(), "left");
    Hold(PegAt(4, 0));
    EXPECT_EQ(lucky(), "right");
    Input::Release();
    Wait(1);
    EXPECT_EQ(lucky(), "right");
    // From here on the neighbours move and the helper lies still on column 4. Cell (5, 1) is
    // diagonal to it and therefore out of reach.
    PickUp(*right);
    Hold(PegAt(5, 1));
    EXPECT_EQ(lucky(), "") << "it would lose it there";
    Input::Release();
    Wait(1);
    EXPECT_EQ(lucky(), "");
    PickUp(*left);
    Hold(PegAt(3, 0));
    EXPECT_EQ(lucky(), "left") << "it would help it there";
    Input::Release();
    Wait(1);
    EXPECT_EQ(lucky(), "left");
    // The right gear comes from (5, 1) to column 3 beside the helper, and the left one takes its
    // place at (5, 1), out of reach.
    Drag(*right, PegAt(3, 0));  // both change places
    EXPECT_EQ(lucky(), "right");
    // Exactly 5 and not 10: the preview in the hand and the landing after it must not both add the
    // modifier.
    EXPECT_EQ(right->Luck(), 5);
    // The left gear comes from (5, 1), so the swap sends the helper there, away from the right
    // gear on column 3. The next drag swaps the two again and restores the help.
    Drag(*left, PegAt(4, 0));  // moves the helper away
    EXPECT_EQ(lucky(), "");
    Drag(*left, PegAt(5, 1));  // and back
    EXPECT_EQ(lucky(), "right");

    Drag(*helper, PegAt(2, 0));  // the peg is occupied: the gear flies back
    EXPECT_EQ(helper->CurrentPeg()->Cell, Cell(4, 0));
    EXPECT_EQ(lucky(), "right");
    // The neighbour disappears while it holds a modifier. The drag after that shows that the
    // effect still works for another gear and gives it the amount once.
    Destroy(right->Owner());  // sold
    Wait(0.1);
    Drag(*left, PegAt(5, 0));
    EXPECT_EQ(left->Luck(), 5);
    // Ending the effect has to take back what it has given, even though the helper and its
    // neighbour still lie side by side.
    effect->Cleanup();
    Wait(0.1);
    EXPECT_EQ(left->Luck(), 0);
}

// The sum above the hand. An ability of the tribe helps the gears above and below it.
TEST_F(HandTest, ForecastsWhatHelpersDoWhoeverMoves) {
    const auto tribe = GetItemService()->Get<ScriptableGear>(ItemNames::GearTribe);
    // The ability is claimed before it is equipped, and the tribe gears below are made from this
    // owned gear, so that they bring the ability along.
    const auto owned = tribe->AsGear(1, 1);
    GetGearService()->Add(owned);
    constexpr auto ability = ItemNames::AbilityProductionRequirementTopBottom;
    GetItemService()->Reward().Claim(ability, 1, TransactionLocation::Packs);
    GetGearPerkService()->EquipPerkOnGear(owned, 0, ability);
    Place(
        "Spinner ProductionSix . . ProductionSix Spinner\n. ProductionSix Caveman . Viking .\n"
        ". . . Caveman . .\n. . . . . .");
    // These cells are free in the drawing. The first two lie directly above and below the caveman
    // at (2, 1), so there is help on the board from the start.
    for (const Cell cell : {Cell(2, 0), Cell(2, 2), Cell(0, 3)})
        GearGridController::Place(*tribe->InstantiateGear(owned, nullptr), Board().AllPegs[cell]);
    Wait(0.1);
    // Adds up the rounded values that active producers display, to be compared with a forecast
    // that is shown as text.
    const auto sum = [] {
        float all = 0;
        for (const auto& spawner : Scenes::FindAll<GearSpawnerController>())
            if (spawner->IsActiveProducer()) all += spawner->RoundedDisplayValue();
        return all;
    };
    // A fixed seed, so that a failure comes back with the same moves.
    Random random(1);
    // Returns a copy, so it may be called with a temporary list. The list must not be empty.
    const auto pick = [&](const auto& all) {
        return all[static_cast<std::size_t>(random.Below(std::ssize(all)))];
    };
    int drops = 0;
    for (int i = 0; i < 100; ++i) {
        const auto gear = pick(Scenes::FindAll<GearSpawnerController>());
        const auto home = gear->CurrentPeg(), peg = pick(Board().GetAllPegs());
        // Skips gears that lie on no peg, and drops on the peg where the gear already is.
        if (!home || peg == home) continue;
        const std::string drawing = BoardText::Write(Board());
        const float before = sum();
        PickUp(*gear);
        // A random stop on the way: the forecast for the last peg must not keep anything from the
        // one before.
        Hold(pick(Board().GetAllPegs())->RestingPosition());
        Hold(peg->RestingPosition());
        // Tells what a release at this moment would do. After an Error the gear goes back, so the
        // expected change is 0 and the label isn't read at all.
        const bool changes = gear->PlacementModule().LastResult() != PlacementResult::Error;
        const auto label = gear->Owner()->FindBelow("ForecastText");
        const double told = changes ? ParseDouble(label->GetComponent<WorldText>()->GetText()).value() : 0;
        const auto isGreen = [](const WorldText& text) { return text.Color().G > text.Color().R; };
        if (told != 0) EXPECT_EQ(isGreen(*label->GetComponent<WorldText>()), told > 0);
        for (const auto& each : Scenes::FindAll<GearSpawnerController>()) {
            const auto& number = *each->Owner()->FindBelow("ProductionText")->GetComponent<WorldText>();
            // atof reads the number at the start of the text and ignores what follows. Differences
            // up to 0.015 are left out, since rounding alone may cause them and they say nothing
            // about the colour.
            const double change = std::atof(number.GetText().c_str()) - each->RoundedDisplayValue();
            if (changes && each->CurrentPeg() && std::abs(change) > 0.015)
                EXPECT_EQ(isGreen(number), change > 0);
        }
        Input::Release();
        Wait(1);
        // The forecast made before the drop has to equal the real change of the sum. The tolerance
        // lies just above 0.01, so two figures that differ by one hundredth still agree.
        EXPECT_NEAR(told, sum() - before, 0.011)
            << home->Cell.X << ", " << home->Cell.Y << " to " << peg->Cell.X << ", " << peg->Cell.Y << " on\n"
            << drawing;
        drops += changes;
    }
    // Refused drops pass with a change of 0. More than 20 of the up to 100 moves must have been
    // real ones, or the loop would have proved little.
    EXPECT_GT(drops, 20);

    // A sold one takes its help along, which another that is put aside leaves behind.
    Place("Spinner ProductionSix Caveman Brain");
    const float before = sum();
    // The last gear is held over the sale. The forecast must already count the loss of its help,
    // and it has to be negative, since a 0 that matches no change would show nothing.
    PickUp(*GearAt(3, 0));
    Hold(GearSellingController::Instance()->Owner()->Position());
    const auto label = GearAt(3, 0)->Owner()->FindBelow("ForecastText")->GetComponent<WorldText>();
    const double told = ParseDouble(label->GetText()).value();
    Input::Release();
    Wait(1);
    EXPECT_LT(told, 0);
    EXPECT_NEAR(told, sum() - before, 0.011);
}

// One drag within the first row. From and To are columns, Before and After are boards as text;
// equal texts mean that the drop changes nothing. Name becomes part of the test name, so it has to
// consist of letters and digits. The cases are filled in by position, so the order of the fields
// matters.
struct DropCase {
    const char* Name;
    const char* Before;
    int From, To;
    const char* After;
};
class DropTest : public HandTest, public testing::WithParamInterface<DropCase> {};

TEST_P(DropTest, DoesWhatTheBoardAllows) {
    const DropCase& drop = GetParam();
    Place(drop.Before);
    const auto gear = GearAt(drop.From, 0);
    Drag(*gear, PegAt(drop.To, 0));
    EXPECT_EQ(FirstRow(), drop.After);
    // Whatever the outcome, gears that took part and those that didn't have to lie exactly on
    // their pegs, and no forecast may outlast the drag.
    for (const auto& each : Board().GetAllGearsOnBoard()) {
        EXPECT_LT(Distance(each->Position(), each->CurrentPeg()->RestingPosition()), 0.01f);
        if (const auto spawner = each.As<GearSpawnerController>())
            EXPECT_FALSE(spawner->DisplayModule().ShowsForecast()) << "the hand is empty";
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// In the texts *2 and *3 are tiers and # is a lock. Equal gears of equal tier merge on the target
// and leave their old peg free, so "Caveman . Caveman" becomes ". . Caveman*2"; the same kind with
// another tier changes places instead. Where two equal gears can't merge, a swap reads the same as
// no move, so those cases show that no merge happens.
INSTANTIATE_TEST_SUITE_P(
    Drops, DropTest,
    testing::Values(
        DropCase{"OnAFreePeg", "Caveman . . . . .", 0, 3, ". . . Caveman . ."},
        DropCase{"OnAnotherKind", "Caveman . ProductionOne . . .", 0, 2, "ProductionOne . Caveman . . ."},
        DropCase{"OnItsLike", "Caveman . Caveman . . .", 0, 2, ". . Caveman*2 . . ."},
        DropCase{"OnAnotherTier", "Caveman . Caveman*2 . . .", 0, 2, "Caveman*2 . Caveman . . ."},
        DropCase{"AtTheHighestTier", "Caveman*3 . Caveman*3 . . .", 0, 2, "Caveman*3 . Caveman*3 . . ."},
        DropCase{"OnOneThatEvolves", "ProductionOne . ProductionOne . . .", 0, 2, ". . ProductionTwo . . ."},
        DropCase{"BeforeItsEvolutionIsOpen", "ProductionFour . ProductionFour . . .", 0, 2,
                 "ProductionFour . ProductionFour . . ."},
        DropCase{"OnASpinner", "Caveman . . . . Spinner", 0, 5, "Caveman . . . . Spinner"},
        DropCase{"OfALockedOne", "Caveman# . . . . .", 0, 3, "Caveman# . . . . ."},
        DropCase{"OnALockedOne", "Caveman . Caveman# . . .", 0, 2, "Caveman . Caveman# . . ."}),
    [](const auto& info) { return info.param.Name; });

// The distance counts from where the finger went down. The second move adds a mere 0.2 pixels to
// the first, but takes the total from 14.9 to 15.1 and so past the limit.
TEST_F(HandTest, ADragBeginsBeyondFifteenPixels) {
    Place("Caveman . . . . .");
    const auto gear = GearAt(0, 0);
    const Vec3 place = Camera::Main()->WorldToScreen(gear->Position());
    Input::Press({place.X, place.Y});
    Input::Move({place.X + 14.9f, place.Y});
    Wait(0.1);
    EXPECT_FALSE(gear->PlacementModule().Selected());
    Input::Move({place.X + 15.1f, place.Y});
    Wait(0.1);
    EXPECT_TRUE(gear->PlacementModule().Selected());
}

TEST_F(HandTest, NothingIsPutDownWhileInputIsBlocked) {
    Place("Caveman . . . . .");
    PickUp(*GearAt(0, 0));
    Hold(PegAt(2, 0));
    // The block begins with a gear in the hand, over a free peg where a release would normally put
    // it down.
    BlockInput("advertisement");
    Input::Release();
    Wait(1);
    EXPECT_EQ(FirstRow(), "Caveman . . . . .");
    // A drag that takes place entirely during the block must do nothing either. The same drag
    // succeeds after the block has ended, so it was the block that stopped it.
    Drag(*GearAt(0, 0), PegAt(2, 0));
    EXPECT_EQ(FirstRow(), "Caveman . . . . .");
    UnblockInput("advertisement");
    Drag(*GearAt(0, 0), PegAt(2, 0));
    EXPECT_EQ(FirstRow(), ". . Caveman . . .");
}

// An advertisement covers the screen, so the release of the finger is never reported.
TEST_F(HandTest, NothingIsMovedDuringAFight) {
    Place("Caveman . . . . .");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(2);
    // The same press and move that select a gear in the shop phase must not select it in combat.
    PickUp(*GearAt(0, 0));
    EXPECT_FALSE(GearAt(0, 0)->PlacementModule().Selected());
    Input::Release();
}

TEST_F(HandTest, AGearThatWasHeldWhenInputWasBlockedStaysWhereItWas) {
    Place("Caveman . . . . .");
    const auto sellZone = GearSellingController::Instance();
    // The block may come when the gear is merely pressed or when it is already dragged to the
    // sale. In both cases the finger is over the sale when the block ends, so a gear still taken
    // for held would be in danger of being sold.
    for (const bool isDragged : {false, true}) {
        const Vec3 place = Camera::Main()->WorldToScreen(GearAt(0, 0)->Position());
        Input::Press({place.X, place.Y});
        Wait(0.1);
        if (isDragged) Hold(sellZone->Owner()->Position());
        BlockInput("advertisement");
        Input::Release();
        Wait(0.1);
        Input::Move(FingerFor(sellZone->Owner()->Position()));
        UnblockInput("advertisement");
        Wait(1);
        EXPECT_EQ(FirstRow(), "Caveman . . . . .");
        EXPECT_FALSE(GearAt(0, 0)->PlacementModule().Selected());
    }
}

TEST_F(HandTest, WhatAPlaceGivesStaysWithItWhenGearsChangePlaces) {
    Place(". Viking . . . .");
    // Set on the peg before the caveman comes, so that its factor can come from nowhere but the
    // place.
    Board().AllPegs[{0, 0}]->AdditionalProductionMultiplier = 4;
    Offer(ItemNames::GearCaveman).SetCurrentGearHolder(Board().AllPegs[{0, 0}]);
    const auto caveman = GearAt(0, 0), viking = GearAt(1, 0);
    const auto factors = [&] {
        return std::pair(caveman.As<GearSpawnerController>()->ExternalProductionMultiplier(),
                         viking.As<GearSpawnerController>()->ExternalProductionMultiplier());
    };
    // The 4 of the peg is added to the usual 1, which makes 5. After the swap the numbers change
    // sides: the gear that now lies on column 0 has the 5.
    EXPECT_EQ(factors(), std::pair(5.0f, 1.0f));
    Drag(*caveman, PegAt(1, 0));
    EXPECT_EQ(FirstRow(), "Viking Caveman . . . .");
    EXPECT_EQ(factors(), std::pair(1.0f, 5.0f));
}

TEST_F(HandTest, NothingIsReachedThroughAPopup) {
    Place("Caveman . . . . .");
    Popup::New<InfoPopup>();
    Wait(1);
    Drag(*GearAt(0, 0), PegAt(2, 0));
    EXPECT_EQ(FirstRow(), "Caveman . . . . .");
    // A free peg with such a multiplier answers a tap with a text, so the silence below shows that
    // the tap didn't get through the popup.
    Board().AllPegs[{3, 0}]->AdditionalProductionMultiplier = 4;
    Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(PegAt(3, 0))));
    Wait(0.3);
    EXPECT_EQ(SaidOnBoard(), "");
}

TEST_F(HandTest, APriceIsPressedLikeItsGear) {
    Ref<GearController> pressed;
    Board().Owner()->GetComponent<GearInputController>()->OnGearPressed.Add(
        &Board(), [&](GearController& gear) { pressed = &gear; });
    // The tap goes to the label with the cost and not to the gear. The listener must still be
    // given the gear of that slot.
    const auto slot = Scenes::FindAll<GearStoreSlot>().front();
    const Vec3 place = Camera::Main()->WorldToScreen(slot->Owner()->FindBelow("DisplayCostText")->Position());
    Input::Tap({place.X, place.Y});
    Wait(0.5);
    ASSERT_TRUE(pressed);
    EXPECT_EQ(pressed, slot->GearDisplay());
}

TEST_F(HandTest, ATappedGearTellsWhatItDoesForAWhile) {
    Place("Caveman");
    std::string told;
    const auto input = Board().Owner()->GetComponent<GearInputController>();
    // The text holds a name from the held event until the released event, so an empty text means
    // that nothing is being told.
    input->OnGearHeld.Add(&Board(), [&](GearController& gear) { told = NameOf(gear.gearName); });
    input->OnGearReleased.Add(&Board(), [&] { told.clear(); });
    const Vec3 place = Camera::Main()->WorldToScreen(GearAt(0, 0)->Position());
    Input::Tap({place.X, place.Y});
    Wait(2);
    EXPECT_EQ(told, "GearCaveman");
    // The block has to end the telling at once. It is checked without a wait and well before the
    // telling would end by itself, as the next tap shows: still there after 2 seconds, gone after
    // 5.
    BlockInput("advertisement");
    EXPECT_EQ(told, "") << "lies over it";
    UnblockInput("advertisement");
    Input::Tap({place.X, place.Y});
    Wait(2);
    EXPECT_EQ(told, "GearCaveman");
    Wait(3);
    EXPECT_EQ(told, "");
    Input::Tap({place.X, place.Y});
    // The new press comes late in the time of the tap before it. One second later, 4.8 seconds
    // after that tap, the gear must still be told about, so the end of the tap's time must not cut
    // off the press.
    Wait(3.8);
    Input::Press({place.X, place.Y});
    Wait(1);
    EXPECT_EQ(told, "GearCaveman") << "it is held now";
    Input::Release();
    Wait(0.1);
    Input::Tap({place.X, place.Y});
    Wait(0.5);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(0.1);
    EXPECT_EQ(told, "") << "lies over the fight";
}

TEST_F(HandTest, AnOfferIsPaidWhenItIsPutDown) {
    Place(". . . . . .");
    GearController& gear = Offer(ItemNames::GearCaveman);
    // Both numbers are read before the drag, because buying changes the coins and sets the current
    // cost to 0.
    const int coins = Coins(), cost = gear.PurchaseModule().Cost();
    Drag(gear, PegAt(1, 0));
    EXPECT_EQ(FirstRow(), ". Caveman . . . .");
    EXPECT_EQ(Coins(), coins - cost);
    // Once bought, the gear costs nothing more, so putting it elsewhere is not charged again.
    EXPECT_EQ(gear.PurchaseModule().CurrentCost(), 0);
}

TEST_F(HandTest, OnlyALegendaryGearLandsWithAShowAndOnlyWhenItIsBought) {
    // The show is recognized by the lock: while it runs, the gear can't be moved. It is looked for
    // shortly after the release, and the second after that lets it end, so that the next drag can
    // take the gear.
    const auto landsWithShow = [](const GearController& gear, const Vec3& to) {
        PickUp(gear);
        Hold(to);
        Input::Release();
        Wait(0.1);
        const bool isShown = !gear.LockModule().Moveable();
        Wait(1);
        return isShown;
    };
    Place(". . . . . .");
    GearController& legend = Offer(ItemNames::GearValkyrie);
    EXPECT_TRUE(landsWithShow(legend, PegAt(1, 0)));
    // The same gear once more, but now it belongs to the player, so there must be no show.
    EXPECT_FALSE(landsWithShow(legend, PegAt(2, 0)));
    EXPECT_EQ(FirstRow(), ". . Valkyrie . . .");
    EXPECT_FALSE(landsWithShow(Offer(ItemNames::GearCaveman), PegAt(1, 0)));
}

TEST_F(HandTest, WhatTheHandDoesIsHeard) {
    using testing::ElementsAre;
    // A set is sorted and keeps equal names once. The expected names must therefore be in
    // alphabetical order, and how often a sound was played isn't checked.
    std::set<std::string> heard;
    AudioOutput::TakeOver([&](const AudioClip& clip) { heard.insert(clip.Name()); });
    const auto sounds = [&](const GearController& gear, const Vec3& to) {
        heard.clear();
        Drag(gear, to);
        return heard;
    };
    Place("Caveman . Caveman . . .");
    EXPECT_THAT(sounds(*GearAt(0, 0), PegAt(1, 0)), ElementsAre("GearPickUp", "GearPutDown"));
    // A merge has a sound of its own, which replaces that of putting down.
    EXPECT_THAT(sounds(*GearAt(1, 0), PegAt(2, 0)), ElementsAre("GearMerge", "GearPickUp"));
    EXPECT_THAT(sounds(Offer(ItemNames::GearCaveman), PegAt(0, 0)),
                ElementsAre("Bought", "GearPickUp", "GearPutDown"));
    const Vec3 sale = GearSellingController::Instance()->Owner()->Position();
    EXPECT_THAT(sounds(*GearAt(0, 0), sale), ElementsAre("Coin", "GearPickUp"));
    // Without coins the offer can't be paid, so neither the sound of buying nor that of putting
    // down may be heard.
    GameWorldStatsManager::Instance()->SetCoins(0);
    EXPECT_THAT(sounds(Offer(ItemNames::GearCaveman), PegAt(0, 0)), ElementsAre("GearPickUp", "Refused"));
    // The listener refers to a local variable, so it has to be removed before the test returns.
    AudioOutput::TakeOver(nullptr);
}

TEST_F(HandTest, AnOfferThatIsTooExpensiveGoesHome) {
    Place(". . . . . .");
    GearController& gear = Offer(ItemNames::GearCaveman);
    // Spends all coins, so the cost of the gear can't be met.
    GameWorldStatsManager::Instance()->TrySpendCoins(Coins());
    const Vec3 home = gear.Position();
    // The card of another slot fades while an offer is held and has to be fully visible again
    // after the refusal.
    const auto others = Slot(1).Owner()->Find("Card")->GetComponent<SpriteRenderer>();
    PickUp(gear);
    Hold(PegAt(1, 0));
    EXPECT_LT(others->Alpha(), 1);
    Input::Release();
    Wait(1);
    EXPECT_EQ(others->Alpha(), 1);
    EXPECT_EQ(FirstRow(), ". . . . . .");
    EXPECT_EQ(gear.CurrentGearHolder(), Ref<IGearHolder>(&Slot(0)));
    EXPECT_LT(Distance(gear.Position(), home), 0.01f);
}

TEST_F(HandTest, WhateverRefusesAGearSaysWhy) {
    Place(
        "Caveman*2 Barrier IceCaveman Spinner Caveman# Viking\n. . . . . CagedViking\nCoin ProductionTwo . . "
        ". "
        "BlockedOne");
    // Plenty of coins, so that no refusal below is about money until they are spent on purpose.
    GameWorldStatsManager::Instance()->IncrementCoins(100);
    // Column, row and the key of the expected hint for a caveman from the shop. The one at (0, 0)
    // is of the same kind but of another tier. The Viking at (5, 0) would change places with a
    // gear of the board, but an offer comes from the shop and is told that the peg is taken.
    const std::tuple<int, int, const char*> cases[] = {
        {0, 0, "l_hint_sizes"},       {1, 0, "l_closedGateHint"},  {2, 0, "l_frozenGearHint"},
        {3, 0, "l_spinnerStaysHint"}, {4, 0, "l_hint_chained"},    {5, 0, "l_hint_taken"},
        {5, 1, "l_cagedGearHint"},    {5, 2, "l_shieldedGearHint"}};
    for (const auto& [x, y, key] : cases) {
        GearController& offer = Offer(ItemNames::GearCaveman);
        Drag(offer, PegAt(x, y));
        EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation(key));
        EXPECT_EQ(offer.CurrentGearHolder(), Ref<IGearHolder>(&Slot(0)));
    }
    GearController& coin = Offer(ItemNames::GearCoin);
    Drag(coin, PegAt(0, 2));  // never merges
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_hint_taken"));
    Drag(coin, PegAt(3, 1));
    EXPECT_EQ(SaidOnBoard(), "") << "it lies well now";
    Drag(Offer(ItemNames::GearProductionOne), PegAt(1, 2));
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_hint_numbers"));
    const auto shelf = Scenes::FindFirst<GearDeadzone>()->Owner();
    // Taken before the shelf moves. If the second beckoning took the size in the middle of the
    // first as its normal one, the shelf would stay larger.
    const Vec3 size = shelf->LocalScale();
    for (int drags = 0; drags < 2; ++drags) {  // the second ends while the shelf still beckons
        PickUp(*GearAt(0, 0));
        // Six units above the first row, away from the pegs.
        Hold(PegAt(0, 0) + Vec3{0, 6, 0});
        Input::Release();
        Wait(0.4);
        EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_hint_aside")) << "dragged off the board";
    }
    Wait(1);
    EXPECT_EQ(shelf->LocalScale(), size);
    // The same for whoever tries to take one away.
    for (const auto& [x, y, key] :
         {cases[2], std::tuple<int, int, const char*>{4, 0, "l_chainedGearHint"}, cases[7]}) {
        PickUp(*GearAt(x, y));
        EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation(key));
        // One side is made a std::string, since comparing two character pointers would compare
        // addresses and not texts.
        if (key == std::string("l_frozenGearHint"))
            EXPECT_EQ(GearAt(x, y)->baseReferenceContainer->Anim->CurrentState(), AnimatorId("Shaking"));
        Input::Release();
        Wait(0.1);
    }
    Board().AllPegs[{1, 1}]->AdditionalProductionMultiplier = 4;
    for (const bool isTaken : {false, true}) {  // the gear hides the mark
        if (isTaken) Offer(ItemNames::GearCaveman).SetCurrentGearHolder(Board().AllPegs[{1, 1}]);
        // The hint before has to disappear first, or it could be mistaken for the answer to this
        // tap.
        Wait(5);
        EXPECT_EQ(SaidOnBoard(), "");
        Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(PegAt(1, 1))));
        Wait(0.3);
        // The text names the total factor: the 4 of the peg plus the usual 1.
        EXPECT_EQ(SaidOnBoard(), "Troops and spells come up to 5 times as often here.");
    }
    const Vec3 aside = Camera::Main()->WorldToScreen(Scenes::FindFirst<GearDeadzone>()->Owner()->Position());
    Input::Tap({aside.X, aside.Y});
    Wait(0.3);
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_hint_aside"));
    // With no coins left, the missing amount in the hint is the whole cost of the gear.
    GameWorldStatsManager::Instance()->TrySpendCoins(Coins());
    GearController& dear = Offer(ItemNames::GearCaveman);
    Drag(dear, PegAt(0, 1));
    EXPECT_EQ(SaidOnBoard(), Format("You need {0} <sprite=1> more", dear.PurchaseModule().CurrentCost()));
}

TEST_F(HandTest, AQuickDragIsNoQuestionAboutThePlaceWhereItBegan) {
    Place("Caveman . . . . .");
    const auto gear = GearAt(0, 0);
    const auto shelf = Scenes::FindFirst<GearDeadzone>()->Owner();
    // The second drag begins on the shelf, at Place1. It must move the gear within the shelf and
    // not count as a tap there, which would bring up a hint.
    for (const char* name : {"Place1", "Place2"}) {
        const Vec3 place = shelf->FindBelow(name)->Position();
        Drag(*gear, place);
        EXPECT_LT(Distance(gear->Position(), place), 0.01f) << name;
    }
    const auto label = shelf->FindBelow("Label");
    EXPECT_FALSE(label->IsActive());
    Drag(*gear, PegAt(1, 0));
    EXPECT_EQ(FirstRow(), ". Caveman . . . .");
    // The drag has left the shelf, and the shelf must not have answered the touch that began on
    // it.
    EXPECT_EQ(SaidOnBoard(), "");
    EXPECT_TRUE(label->IsActive()) << "there is room again";
}

TEST_F(HandTest, WhatIsPutAsideMovesWithTheShelfAndMergesThere) {
    Place("ProductionOne ProductionOne Viking . . .");
    Wait(1);
    const auto shelf = Scenes::FindFirst<GearDeadzone>();
    const auto held = GearAt(0, 0), partner = GearAt(1, 0), third = GearAt(2, 0);
    const auto ring = held->baseReferenceContainer->GearSpriteRenderer;
    EXPECT_EQ(ring->Properties().GetFloat("_GreyscaleBlend"), 1) << "no spinner turns it";
    // Two gears that could merge are put on the shelf without a drag. They must lie apart and stay
    // two, since a merge is for the hand to make.
    for (const auto& gear : {held, partner}) gear->SetCurrentGearHolder(shelf);
    Wait(1);
    EXPECT_EQ(ring->Properties().GetFloat("_GreyscaleBlend"), 0);
    EXPECT_GT(Distance(held->Position(), partner->Position()), 1) << "they came together";
    const Vec3 place = partner->Position(), step{-0.5f, 0, 0};
    // A third gear makes the shelf crowded, so the demanded distance is smaller than for two.
    third->SetCurrentGearHolder(shelf);
    Wait(1);
    for (const auto& other : {held, partner})
        EXPECT_GT(Distance(third->Position(), other->Position()), 0.6f) << "it covers as little as possible";
    // The third gear goes back to the board, so that after the merge below exactly one gear is
    // left on the shelf.
    third->SetCurrentGearHolder(Board().AllPegs[{5, 0}]);
    shelf->Owner()->SetPosition(shelf->Owner()->Position() + step);
    Wait(0.5);
    EXPECT_LT(Distance(partner->Position(), place + step), 0.01f);
    // Dropped on its equal where that lies after the shelf has moved. The merged gear takes the
    // place of the partner.
    Drag(*held, partner->Position());
    ASSERT_THAT(shelf->Gears(), testing::SizeIs(1));
    EXPECT_EQ(shelf->Gears()[0]->gearName, ItemNames::GearProductionTwo);
    EXPECT_LT(Distance(shelf->Gears()[0]->Position(), place + step), 0.01f);
}

// A tap that asked what the gate is took its coins.
TEST_F(HandTest, OnlyATapOnItsPriceOpensAGate) {
    Place(". Barrier . . . .");
    GameWorldStatsManager::Instance()->IncrementCoins(100);
    const auto gate = Scenes::FindFirst<CoinBlockerController>();
    const auto tap = [](const Vec3& place) {
        Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(place)));
        Wait(0.3);
    };
    // 1 means that the affordable button shows, 2 the other one; 0 would be neither and 3 both, so
    // one number also shows that they exclude each other.
    const auto buttons = [&] {
        return gate->Owner()->FindBelow("YesAffordParent")->IsActive() +
               2 * gate->Owner()->FindBelow("NoAffordParent")->IsActive();
    };
    // The gate costs 10, so 9 is the largest amount that isn't enough. None of the taps that
    // follow can open it.
    GameWorldStatsManager::Instance()->SetCoins(9);
    EXPECT_EQ(buttons(), 2);
    const auto cost = gate->Owner()->FindBelow("Cost"), price = gate->Owner()->FindBelow("Price");
    for (const Vec3& place : {gate->PricePosition(), gate->Owner()->Position()}) {
        // The taps are 0.07 seconds apart, so jumps overlap. In the end the scale must be exactly
        // 1, so a jump must not start from the size at which the last one was interrupted.
        for (int taps = 0; taps < 4; ++taps) {  // each while the price still jumps
            Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(place)));
            Wait(0.07);
        }
        Wait(1.2);
        for (const auto& part : {cost, price}) EXPECT_EQ(part->LocalScale(), Vec3(1, 1, 1)) << part->Name();
    }
    GameWorldStatsManager::Instance()->SetCoins(10);
    EXPECT_EQ(buttons(), 1) << "just enough";
    const int coins = Coins();
    // With enough coins, a tap on the gate beside its price may still do no more than explain it.
    tap(gate->Owner()->Position());
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_closedGateHint"));
    EXPECT_EQ(Coins(), coins);
    // The cancelled press comes first, since the released one opens the gate for good. Both last
    // 0.8 seconds, so a slow press on the price still counts as a tap.
    for (const bool isCall : {true, false}) {  // a call takes the touch away
        Input::Press(Vec2::Of(Camera::Main()->WorldToScreen(gate->PricePosition())));
        Wait(0.8);  // many people press slowly
        isCall ? Input::Cancel() : Input::Release();
        Wait(0.3);
        EXPECT_EQ(Coins(), isCall ? coins : coins - 10);
    }
    EXPECT_FALSE((Board().AllPegs[{1, 0}]->Locked()));
    EXPECT_EQ(SaidOnBoard(), "") << "it is open";
}

TEST_F(HandTest, AGearBehindAGateIsOutOfReachUntilItIsOpen) {
    Place(". Barrier+Caveman . . . .");
    GameWorldStatsManager::Instance()->IncrementCoins(100);
    Drag(*GearAt(1, 0), PegAt(3, 0));
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_closedGateHint"));
    const int coins = Coins();
    // The same slow press that opens an empty gate must not buy here, because with a gear behind
    // the gate a long press is a question about that gear.
    Input::Press(
        Vec2::Of(Camera::Main()->WorldToScreen(Scenes::FindFirst<CoinBlockerController>()->PricePosition())));
    Wait(0.8);  // asks what the gear does
    Input::Release();
    Wait(0.1);
    EXPECT_EQ(Coins(), coins);
    Drag(Offer(ItemNames::GearCaveman), PegAt(1, 0));  // it would merge
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_closedGateHint"));
    EXPECT_EQ(FirstRow(), ". Barrier+Caveman . . . .");
    // Opens the gate directly, without a touch. Then the drag that was refused at the beginning
    // succeeds.
    Scenes::FindFirst<CoinBlockerController>()->TryBuy();
    Drag(*GearAt(1, 0), PegAt(3, 0));
    EXPECT_EQ(FirstRow(), ". . . Caveman . .");
}

TEST_F(HandTest, WhateverALessonClosesNamesItsHand) {
    Place(". Barrier Caveman . . .");
    GameWorldStatsManager::Instance()->IncrementCoins(100);
    FTUE::TutorialBoardLock lesson;
    lesson.LockAll();
    const std::string hand = Localization::GetTranslation("l_lesson_first");
    // A free peg, a gate and an equal gear: without the lesson these would take the offer, name
    // the gate and merge. With it, the same hint has to come from all three.
    for (const int x : {0, 1, 2}) {
        Drag(Offer(ItemNames::GearCaveman), PegAt(x, 0));
        EXPECT_EQ(SaidOnBoard(), hand) << x;
        Wait(5);
        EXPECT_EQ(SaidOnBoard(), "");
    }
    const int coins = Coins();
    Input::Tap(
        Vec2::Of(Camera::Main()->WorldToScreen(Scenes::FindFirst<CoinBlockerController>()->PricePosition())));
    Wait(0.3);
    EXPECT_EQ(SaidOnBoard(), hand);
    EXPECT_EQ(Coins(), coins) << "a gate that nobody should open yet";
    const auto shelf = Scenes::FindFirst<GearDeadzone>();
    Drag(Offer(ItemNames::GearCaveman), shelf->Owner()->Position());
    EXPECT_THAT(shelf->Gears(), testing::IsEmpty());
    // The peg is open for drops, yet its caveman may not be taken from it. The offer is locked by
    // itself, so it can't leave the shop either.
    lesson.AllowDropOn(Board().AllPegs[{2, 0}]);  // another gear may come there, but this one has to stay
    GearController& offer = Offer(ItemNames::GearCaveman);
    lesson.LockGears({&offer});
    for (GearController* gear : {&*GearAt(2, 0), &offer}) {
        Drag(*gear, PegAt(4, 0));
        EXPECT_EQ(SaidOnBoard(), hand);
        Wait(5);
    }
    lesson.ReleaseAll();
}

TEST_F(HandTest, AGearOfTheBoardIsSoldWhereTheOffersWere) {
    Place("Caveman*2 Viking . . . .");
    int coins = Coins();
    const auto aside = GearAt(1, 0);
    // The Viking is put aside first, so the first row is empty once the caveman is sold.
    aside->SetCurrentGearHolder(Scenes::FindFirst<GearDeadzone>());
    PickUp(*GearAt(0, 0));
    const auto zone = GearSellingController::Instance();
    EXPECT_TRUE(zone->Owner()->Find("Content")->IsActive());
    // Read before the sale, because the gear doesn't outlast it.
    const int value = GearAt(0, 0)->PurchaseModule().SellValue();
    EXPECT_THAT(zone->Owner()->FindBelow("DisplayCostText")->GetComponent<WorldText>()->GetText(),
                testing::StartsWith(std::to_string(value) + "<"));
    Hold(zone->Owner()->Position());
    EXPECT_TRUE(zone->Owner()->GetComponent<Animator>()->GetBool("Hovering"));
    Wait(1);
    EXPECT_GT(GearAt(0, 0)->baseReferenceContainer->ScalerRoot->LocalScale().X, 1.1f)
        << "as long as it is held";
    Input::Release();
    Wait(0.1);
    // A gear from the shelf is picked up, for which the zone must not stay open. It has to finish
    // closing although a gear is in the hand again.
    PickUp(*aside);  // while the zone still closes
    Wait(0.5);
    EXPECT_FALSE(zone->Owner()->Find("Content")->IsActive());
    Input::Release();
    Wait(0.5);
    EXPECT_EQ(FirstRow(), ". . . . . .");
    EXPECT_EQ(Coins(), coins + value);

    Place("Caveman Viking . . . .");
    PickUp(*GearAt(0, 0));
    Hold(zone->Owner()->Position());
    Input::Release();
    Wait(0.1);
    // The opposite case: this gear comes from the board, so the zone has to be open for it. The
    // closing that the sale before has started must not hide it.
    PickUp(*GearAt(1, 0));  // another one at once
    Wait(1);
    EXPECT_TRUE(zone->Owner()->Find("Content")->IsActive());
    Input::Release();
    Wait(0.5);
    coins = Coins();

    // An offer that costs nothing must not bring coins at the sale. It goes back to its slot and
    // the coins stay as they were.
    GearController& free = Offer(ItemNames::GearCaveman);
    Slot(0).SetFree();
    Drag(free, zone->Owner()->Position());
    EXPECT_EQ(free.CurrentGearHolder(), Ref<IGearHolder>(&Slot(0))) << "it was put back";
    EXPECT_EQ(Coins(), coins);
}

// Wear can't be undone or turned into coins by any move of the hand, and in the end the peg is free.
TEST_F(HandTest, AWornGearStaysWornWhereverItIsPutAndIsWorthNothing) {
    GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->EnableProducerExtension = true;  // flywheels merge
    Board().SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Worn"));
    Wait(0.1);
    const auto worn = GearAt(5, 0);
    const auto wear = [&] {
        Wait(1);  // the bar follows
        return worn->Owner()->FindBelow("Percent")->GetComponent<WorldText>()->GetText();
    };
    // Runs a fight until the condition holds and tells whether it was reached. The phase goes back
    // to the shop either way, so the drags that follow are allowed.
    const auto fight = [](const auto& until) {
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        const bool isReached = StepUntil(until, 0.05);
        GameStateManager::Instance()->SetGameState(GameState::Store);
        return isReached;
    };
    Drag(*worn, PegAt(2, 0));
    Wait(5);  // spinners turn in the shop, too
    EXPECT_EQ(wear(), "0%");
    const double start = Clock::Time();
    // Measured on the game clock from before the fight. Eight seconds are enough to show some wear
    // without using the gear up.
    fight([&] { return Clock::Time() > start + 8; });
    const std::string afterAFight = wear();
    EXPECT_NE(afterAFight, "0%");

    Drag(*worn, PegAt(1, 1));  // changes places with the caveman
    EXPECT_EQ(worn, GearAt(1, 1));
    // An unworn gear of the same kind, and merging is enabled for it above. The drop must still
    // leave both in existence, since a merge would be a way to get rid of the wear.
    const auto fresh = GetItemService()->Get<ScriptableGear>(worn->gearName)->InstantiateGear(nullptr);
    fresh->SetCurrentGearHolder(Board().AllPegs[{4, 0}]);
    Wait(0.5);
    Drag(*worn, PegAt(4, 0));
    EXPECT_TRUE(worn && worn->IsEnabled() && fresh);
    EXPECT_EQ(wear(), afterAFight);
    const int coins = Coins();
    EXPECT_EQ(worn->PurchaseModule().SellValue(), 0);
    EXPECT_GT(fresh->PurchaseModule().SellValue(), 0);

    // Back to the peg where it wore before. This fight goes on until the peg is free, and a gear
    // that is used up must not pay any coins.
    Drag(*worn, PegAt(2, 0));
    EXPECT_TRUE(fight([&] { return !GearAt(2, 0); }));
    EXPECT_EQ(Coins(), coins);
    // The peg is free before the object itself is gone, so its end is awaited separately.
    StepUntil([&] { return !worn; });
    EXPECT_FALSE(worn);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// The gear costs a video and is dropped on an equal one, but they may only merge after the video.
TEST_F(HandTest, AVideoThatFailsGivesNoMerge) {
    // The failed video comes first and the one that is earned second, each on a newly drawn board,
    // so that the difference lies in the reported result alone.
    for (const bool isEarned : {false, true}) {
        Place(". Caveman . . . .");
        GearController& gear = Offer(ItemNames::GearCaveman);
        const auto button = Slot(0).Owner()->AddComponent<RewardedADButtonController>();
        gear.PurchaseModule().RewardedADButtonForPurchase = button;
        Wait(1);  // until a video is loaded
        Drag(gear, PegAt(1, 0));
        // The drop has been made, but the result isn't known yet, so nothing may have merged.
        EXPECT_EQ(FirstRow(), ". Caveman . . . .");
        button->OnRewardedADCompleted->Raise(isEarned);
        Wait(0.5);
        EXPECT_EQ(FirstRow(), isEarned ? ". Caveman*2 . . . ." : ". Caveman . . . .");
        // A failed video leaves the gear in the shop; an earned one uses it up in the merge.
        EXPECT_EQ(Slot(0).GearDisplay() != nullptr, !isEarned);
        Wait(15);  // until the video has ended
    }
}

TEST_F(HandTest, ATapOnItsVideoBuysAGearWhichWaitsIfThereIsNoRoom) {
    const auto tap = [](const Vec3& place) {
        Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(place)));
        Wait(0.3);
    };
    for (const bool hasRoom : {true, false}) {
        // The first board has exactly one free peg, the second none.
        Place(hasRoom ? "Spinner ProductionThree ." : "Spinner ProductionThree");
        GearController& gear = Offer(ItemNames::GearCaveman);
        Slot(0).SetPaymentMode(PaymentMode::RewardedVideo, 0);
        const auto button = gear.PurchaseModule().RewardedADButtonForPurchase;
        Wait(1);  // until a video is loaded
        tap(gear.Position());
        // Reports a success although the tap on the gear was a mere question. It must not pay for
        // anything.
        button->OnRewardedADCompleted->Raise(true);
        EXPECT_EQ(Slot(0).Payment(), PaymentMode::RewardedVideo) << "a tap beside it only asks";
        tap(button->Owner()->Position());
        // A failure must leave the button in place, so that the same offer can be paid for with
        // another video.
        button->OnRewardedADCompleted->Raise(false);
        EXPECT_TRUE(gear.PurchaseModule().RewardedADButtonForPurchase) << "he may try again";
        Wait(15);  // until the video has ended
        tap(button->Owner()->Position());
        EXPECT_TRUE(Slot(0).GearDisplay()) << "it isn't paid yet";
        button->OnRewardedADCompleted->Raise(true);
        // Holds in both cases: the bought gear has taken the one free peg, or there was none to
        // begin with.
        EXPECT_EQ(GearGridController::Instance()->GetFreeSpaceCount(), 0);
        EXPECT_EQ(Slot(0).GearDisplay() != nullptr, !hasRoom);
        if (!hasRoom) {
            // The video has been paid, so the waiting gear costs nothing more and must not ask for
            // a second one.
            EXPECT_EQ(Slot(0).Payment(), PaymentMode::Free);
            Place("Caveman");
            EXPECT_FALSE(GearAt(0, 0)->MergeModule().EvaluateMerge(&gear)) << "it would go with the shop";
        }
        if (!hasRoom) EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_hint_full"));
        Wait(15);  // until the video has ended
        EXPECT_LE(gear.baseReferenceContainer->AssociatedGroup->SortingOrder(), 0) << "it flies no more";
    }
}

// A gear in the shop or on the board, and how its purchase or sale changes the player's coins.
struct Traded {
    // Made before the move, because afterwards the gear may be destroyed and the cost of a bought
    // one is 0. The price is the change of the coins: minus the cost for an offer, plus the sale
    // value for any other gear.
    explicit Traded(const Ref<GearController>& gear)
        : Gear(gear),
          IsOffer(gear->CurrentGearHolder().As<GearStoreSlot>()),
          Price(IsOffer ? -gear->PurchaseModule().CurrentCost() : gear->PurchaseModule().SellValue()) {}
    // A gear counts as gone if it is destroyed, if it is disabled, or if it was an offer and has
    // left its slot. The reference is tested first, since the other questions need a living gear.
    bool IsGone() const {
        return !Gear || !Gear->IsEnabled() || (IsOffer && !Gear->CurrentGearHolder().As<GearStoreSlot>());
    }

    Ref<GearController> Gear;
    // Must stay declared before Price: members are initialized in the order of declaration, and
    // the initializer of Price reads this one.
    bool IsOffer;
    int Price;
};

// Random input: presses and drags anywhere, rerolls, changes of the phase, and lost touches.
TEST_F(HandTest, NothingThatAPlayerDoesLosesOrDoublesAGear) {
    Place(
        "Caveman . ProductionOne Caveman . ProductionOne\n. Spinner . . Spinner .\nCaveman! . . . . "
        "Caveman#\n");
    static int round = 7;  // so that --gtest_repeat plays differently each time
    // The first round in a process starts from the same seed, so a failure there can be played
    // again.
    Random random(static_cast<std::uint64_t>(round++));
    const Vec2 screen = Display::Size();
    const auto anywhere = [&] { return Vec2{random.Float(0, screen.X), random.Float(0, screen.Y)}; };
    for (int i = 0; i < 1000; ++i) {
        // Done before the gears and coins are recorded, so that what a reroll replaces isn't
        // mistaken for a sale or a purchase.
        if (i % 20 == 0) Scenes::FindAll<Workshop>().front()->Reroll();
        // Some income, so that offers can be bought again. It comes before the coins are read
        // below and so isn't part of the price.
        GameWorldStatsManager::Instance()->IncrementCoins(1);
        const auto gears = Scenes::FindAll<GearController>();
        const auto& gear = gears[static_cast<std::size_t>(random.Below(static_cast<int>(gears.size())))];
        const Vec3 place = Camera::Main()->WorldToScreen(gear->Position());
        std::vector<Traded> goods;
        for (const auto& each : gears) goods.emplace_back(each);
        const int coins = Coins();
        Input::Press({place.X, place.Y});
        Input::Move(anywhere());
        Wait(random.Float(0, 0.2f));
        Input::Move(anywhere());
        // Read before the phase may change. Moves at which it is set anew are left out too, as
        // they are partly played in the other phase.
        const bool isShopping =
            GameStateManager::Instance()->CurrentGameState() == GameState::Store && i % 9 != 0;
        // Multiples of 9 are even and odd in turn: 0 starts a fight, 9 goes back to the shop, 18
        // starts the next fight.
        if (i % 9 == 0)
            GameStateManager::Instance()->SetGameState(i % 2 ? GameState::Store : GameState::Combat);
        // One touch in seven is lost instead of released, which must leave the board just as
        // consistent.
        if (i % 7 == 0)
            Input::Cancel();
        else
            Input::Release();
        Wait(random.Float(0.05f, 0.3f));

        // The coins have changed by the price of exactly one gear. In a fight they may change anyway.
        const auto isPaid = [&](const Traded& each) {
            return each.IsGone() && Coins() == coins + each.Price;
        };
        if (isShopping) ASSERT_TRUE(Coins() == coins || std::ranges::any_of(goods, isPaid)) << "after " << i;
        // Pegs and gears refer to each other, so both directions are checked. This one finds a peg
        // that still names a gear which has left; the loop below finds a gear whose peg or slot
        // names another.
        for (const auto& peg : Board().GetAllPegs()) {
            if (peg->GearDisplay()) ASSERT_EQ(peg->GearDisplay()->CurrentPeg(), peg) << "after " << i;
        }
        for (const auto& each : Scenes::FindAll<GearController>()) {
            if (!each->IsEnabled()) continue;  // a gear that is being removed
            const auto holder = each->CurrentGearHolder();
            ASSERT_TRUE(holder) << each->Name() << " hangs in the air after " << i;
            if (const auto peg = each->CurrentPeg()) ASSERT_EQ(peg->GearDisplay(), each);
            const auto spawner = each.As<GearSpawnerController>();
            ASSERT_FALSE(spawner && spawner->DisplayModule().ShowsForecast()) << "the hand is empty";
            if (const auto slot = holder.As<GearStoreSlot>()) ASSERT_EQ(slot->GearDisplay(), each);
        }
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// Whatever was moved, merged, sold, bought, chained or in a fight shows nothing of that.
TEST_F(HandTest, ABoardThatWasPlayedWithLooksLikeTheSameOneDrawnAnew) {
    // Besides the gears it looks at the sale zone and the links of the board, where traces of a
    // move could remain.
    const auto look = [] {
        Wait(2);  // the longest burst
        std::vector seen{GearSellingController::Instance()->Owner(), Board().Owner()->FindBelow("Links")};
        for (const auto& gear : Board().GetAllGearsOnBoard()) seen.push_back(gear->Owner());
        return LookInWorld(seen);
    };
    Place(
        "Spinner ProductionTwo Caveman Brain Viking Caveman!\n"
        "ProductionOne . Missile Heavy Power Spinner\n"
        ". Caveman Power+Missile . ProductionOne Caveman!");
    Random random(1);
    const auto pick = [&](const auto& all) {
        return all[static_cast<std::size_t>(random.Below(std::ssize(all)))];
    };
    for (int i = 1; i <= 60; ++i) {
        // Both halves have 30 moves and five comparisons, one after every sixth move.
        if (i == 31) {  // the rest is played in the variant that shows chains
            GetRemoteConfiguration<ABTestingChainVisualsConfig>()->ChainVisualsEnabled = true;
            Place(
                "Spinner ProductionTwo Caveman Brain Viking Caveman!\n"
                "ProductionOne . Missile . . Spinner\n"
                ". Caveman Missile . ProductionOne Caveman!");
        }
        Ref<GearController> gear = pick(Board().GetAllGearsOnBoard());
        // Every third move starts with an offer, so buying and merging from the shop are mixed
        // with moves on the board.
        if (i % 3 == 0)
            gear = &Offer(pick(
                std::vector{ItemNames::GearCaveman, ItemNames::GearProductionOne, ItemNames::GearMissile}));
        GameWorldStatsManager::Instance()->IncrementCoins(5);
        PickUp(*gear);
        Hold(pick(Board().GetAllPegs())->RestingPosition());
        Hold(i % 9 == 0 ? GearSellingController::Instance()->Owner()->Position()
                        : pick(Board().GetAllPegs())->RestingPosition());
        Input::Release();
        // Often shorter than a flight or a burst, so the next pick-up may come while the last move
        // still shows.
        Wait(random.Float(0.05f, 0.5f));
        if (i % 12 == 0) {
            GameStateManager::Instance()->SetGameState(GameState::Combat);
            Wait(5);
            GameStateManager::Instance()->SetGameState(GameState::Store);
        }
        if (i % 6 != 0) continue;
        // The board is written as text, drawn again from that text and looked at once more. Play
        // then goes on with the newly drawn board.
        const std::string drawing = BoardText::Write(Board()), played = look();
        Place(drawing);
        ASSERT_EQ(played, look()) << "after " << i << "\n" << drawing;
    }
}

// In this variant bursts show a joined chain. (The variant with chains has its own bursts.)
TEST_F(HandTest, ABurstRunsThroughTheChainThatAProducerJoins) {
    GetRemoteConfiguration<ABTestingProductionGearsVisualsConfig>()->ProductionGearsVisualsEnabled = true;
    Place("Spinner Caveman . . . ProductionOne\n. . ProductionOne . . .");
    // Counts the particle systems that exist under the links, which includes those of earlier
    // moves.
    const auto bursts = [] {
        return Board().Owner()->Find("Links")->GetComponentsInChildren<ParticleSystem>().size();
    };
    Drag(*GearAt(5, 0), PegAt(5, 0));
    EXPECT_EQ(bursts(), 0U) << "it is where it was";
    // The producer joins the caveman with the other producer below it, at (2, 1). These three are
    // the gears of the chain besides the spinner.
    Drag(*GearAt(5, 0), PegAt(2, 0));
    EXPECT_EQ(bursts(), 3U) << "one at each gear but the spinner";
    Drag(*GearAt(2, 1), PegAt(2, 0));
    EXPECT_EQ(FirstRow(), "Spinner Caveman ProductionTwo . . .");
    // After the merge the chain has two gears besides the spinner, and they add two bursts to the
    // three from before.
    EXPECT_EQ(bursts(), 3U + 2);
}

TEST_F(HandTest, ADragGoesOnInAWindowOfAnotherSize) {
    Place("Caveman . . . . .");
    PickUp(*GearAt(0, 0));
    Hold(PegAt(2, 0));
    Display::SetSize(1280, 720);
    Wait(0.2);
    // FingerFor asks the camera again, so the finger goes to where the peg is in the new window.
    Hold(PegAt(3, 0));
    EXPECT_TRUE(GearAt(0, 0)->PlacementModule().Selected());
    Input::Release();
    Wait(1);
    EXPECT_EQ(FirstRow(), ". . . Caveman . .");
}

TEST_F(HandTest, ADragMayEndWithItsScene) {
    Place("Caveman . Caveman . . .");
    PickUp(*GearAt(0, 0));
    Hold(PegAt(2, 0));
    // The scene goes while a gear is held over its equal, with the merge already announced. Don't
    // use Board() after this.
    Scenes::Unload(Board().Owner()->GetScene());
    Wait(0.5);
    EXPECT_FALSE(GearGridController::Instance());
    // The finger is lifted when there is nothing left to drop on. That has to pass without an
    // error or an exception in the log.
    Input::Release();
    Wait(0.5);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// One way in which a drag may end without a normal drop. TearOff is a plain function pointer, so
// the lambdas can't capture anything and are given the gear as an argument.
struct TornOffCase {
    const char* Name;
    void (*TearOff)(GearController& gear);
};
class TornOffTest : public HandTest, public testing::WithParamInterface<TornOffCase> {};

TEST_P(TornOffTest, LeavesNothingBehind) {
    Place("Caveman . Caveman . . .");
    const auto gear = GearAt(0, 0), partner = GearAt(2, 0);
    const auto card = Slot(0).Owner()->Find("Card")->GetComponent<SpriteRenderer>();
    PickUp(*gear);
    Hold(PegAt(2, 0));
    // Makes sure that the merge was really announced. Without it the checks below, that nothing is
    // left of it, would hold even if it had never begun.
    ASSERT_TRUE(partner->baseReferenceContainer->MergeActiveTargetVFX->IsActive());
    GetParam().TearOff(*gear);
    Wait(1.5);
    // The late release of a finger whose drag is already over must not drop, merge or sell
    // anything.
    Input::Release();
    Wait(0.5);

    EXPECT_FALSE(gear && gear->PlacementModule().Selected());
    EXPECT_FALSE(partner->baseReferenceContainer->MergeActiveTargetVFX->IsActive());
    EXPECT_FALSE(partner->baseReferenceContainer->MergeHighlightVFX->IsActive());
    EXPECT_NEAR(partner->baseReferenceContainer->ScalerRoot->LocalScale().X, 1, 0.01f);
    EXPECT_FALSE(GearSellingController::Instance()->Owner()->Find("Content")->IsActive());
    EXPECT_EQ(card->Alpha(), 1);
    // A gear that still exists has to be back on its first peg; in the case that destroys it there
    // is no position to check.
    if (gear) EXPECT_LT(Distance(gear->Position(), PegAt(0, 0)), 0.01f);
    EXPECT_EQ(partner->MergeModule().MergeTier(), 1);
}

INSTANTIATE_TEST_SUITE_P(
    Ends, TornOffTest,
    testing::Values(TornOffCase{"TouchIsCancelled", [](GearController&) { Input::Cancel(); }},
                    TornOffCase{"GearIsLocked",
                                [](GearController& gear) {
                                    gear.LockModule().AddLock(&gear, LockType::CompleteFreeze, false, false);
                                }},
                    TornOffCase{"GearFreezes",
                                [](GearController& gear) {
                                    gear.LockModule().AddFreezeEnforcer(&gear);
                                    // Released without a wait after the freeze, so the gear has no
                                    // time to fly home before the finger lifts over its partner.
                                    Input::Release();
                                }},
                    TornOffCase{"GearIsDestroyed", [](GearController& gear) { Destroy(gear.Owner()); }}),
    [](const auto& info) { return info.param.Name; });

TEST_F(HandTest, TheBlockerOfALessonLetsGearsBeDragged) {
    const auto lessons =
        Instantiate(Assets::Load<SceneObject>("tutorial/Overlay"))->GetComponent<TutorialUISystem>();
    // The blocker is switched on before the drag and stays on, so the gear has to be moved with
    // the overlay in place.
    lessons->ToggleInteractionBlocker(true);
    Place("Caveman . .");
    Drag(*GearAt(0, 0), PegAt(2, 0));
    EXPECT_TRUE(GearAt(2, 0));
    EXPECT_FALSE(GearAt(0, 0));
}

}  // namespace ombrik
