// Compares the production that the board displays in the shop with what it releases in a fight.

#include <deque>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearStatModule.h"
#include "board/production/BoardForecast.h"
#include "board/production/ProductionVariants.h"
#include "common/names/ItemNames.h"
#include "debug/scenes/ReleaseCount.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/records/BlessingData.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "platform/draw/WorldText.h"
#include "tests/Board.h"
#include "tests/IdleSpawner.h"

namespace ombrik {

// Runs each test once under each of two production models and holds the shown numbers against
// releases, forecasts, merges and blessings. A test lays out a board, drawn as text or at random,
// lets the engine step so that the values settle, and then reads the spawners that stand on the
// board. What the spawners display is the common measure: it is taken before and after a change,
// or set against the releases counted during a fight. Fights start and end with the global game
// state, so it goes to combat only once the gears stand.
class ProductionTest : public BoardTest, public testing::WithParamInterface<bool> {
protected:
    ProductionTest() {
        // The model has to be chosen before a board exists, because the tests place gears and read
        // their values right after this constructor.
        GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula = GetParam();
        for (const char* gear : {"GearCaveman", "GearViking", "GearMinotaur"})
            templates.push_back(IdleSpawner::Template(gear));
    }

    // The result refers into the list, so a caller that passes a temporary one must copy it within
    // the same statement. The list must not be empty. A braced list needs the type spelled out,
    // since it can't be deduced from the braces.
    template <class T>
    const T& Pick(const std::vector<T>& choices) {
        return choices[static_cast<std::size_t>(random.Below(static_cast<int>(choices.size())))];
    }

    // Fills 6 by 4 cells, then freezes, blocks and retunes some of the gears. Of 20 kinds, 3 give
    // a spinner, 5 a production or multiplier gear, 7 a spawner template and 2 a heavy gear or a
    // brain; the rest leave the peg empty. Repeated calls go on with the same random numbers, so
    // the boards of one test differ.
    void PlaceRandomBoard() {
        const auto data = Assets::Create<ScriptableGridData>();
        data->AllPegGears = Grid<PegGears>(6, 4);
        const auto peg = Assets::Load<SceneObject>("board/Peg");
        const auto golden = Assets::Load<SceneObject>("board/PowerPeg");
        for (int i = 0; i < 24; ++i) {
            // Cells fill row by row: i = 13 is column 1 of row 2.
            PegGears& cell = data->AllPegGears[{i % 6, i / 6}];
            cell.PegObject = peg;
            if (random.Below(8) == 0) {
                cell.PegObject = golden;
                cell.PegInformation = "0";
            }
            // One draw decides the whole cell, so the limits below are cumulative and their order
            // matters.
            const int kind = random.Below(20);
            if (kind < 3) {
                cell.Gear = ItemNames::GearDefaultSpinner;
            } else if (kind < 8) {
                cell.Gear = Pick<ItemNames>({ItemNames::GearProductionOne, ItemNames::GearProductionTwo,
                                             ItemNames::GearProductionThree, ItemNames::GearMultiplierOne});
            } else if (kind < 15) {
                // The cell gets a bare pointer; the fixture goes on owning the template.
                cell.GearObject = Pick(templates).get();
                cell.MergeTier = 1 + random.Below(3);
            } else if (kind < 17 && !GetParam()) {  // the other model doesn't know them
                // The model is asked before this draw, so a run with the other model uses fewer
                // random numbers here and its later cells come out differently.
                cell.Gear = Pick<ItemNames>({ItemNames::GearHeavy, ItemNames::GearBrain});
            }
        }
        Board().SpawnGrid(*data);
        Assets::Destroy(data);
        Wait(0.1);
        for (const auto& gear : Board().GetAllGearsOnBoard()) {
            // Spinners are left alone, so what drives the board is neither frozen nor blocked
            // here.
            if (gear->gearName == ItemNames::GearDefaultSpinner) continue;
            if (random.Below(10) == 0) gear->LockModule().AddFreezeEnforcer(&Board());
            // Only one of the two models supports these.
            if (!GetParam() && random.Below(6) == 0)
                gear->LockModule().AddMovementBlocker(Pick<MotionBlockDirection>(
                    {MotionBlockDirection::Left, MotionBlockDirection::Up, MotionBlockDirection::Right}));
            if (gear->As<GearSpawnerController>() && random.Below(2) == 0)
                gear->StatsModule().Stats().SetBaseStat(StatNames::PRODUCTION_COOLDOWN,
                                                        random.Float(0.5f, 4));
        }
        // Locks and stats were changed on the gears directly, so the board is told once at the
        // end, and the wait lets the values follow before a test reads them.
        Board().GearChanged(nullptr);
        Wait(0.1);
    }

    // Asks the board anew on each call, so gears that were merged, moved or removed since the last
    // call don't linger in the list.
    static std::vector<Ref<GearSpawnerController>> Spawners() {
        std::vector<Ref<GearSpawnerController>> spawners;
        for (const auto& gear : Board().GetAllGearsOnBoard()) {
            if (auto* spawner = gear->As<GearSpawnerController>()) spawners.emplace_back(spawner);
        }
        return spawners;
    }
    // Adds the unrounded values without asking whether a spawner is frozen. The forecast test
    // counts frozen ones as 0, so it also relies on a frozen spawner having a last value of 0.
    static float Production() {
        float sum = 0;
        for (const auto& spawner : Spawners()) sum += spawner->LastDisplayValue();
        return sum;
    }

    // Uses rounded values, unlike Production(), because the merge test compares the difference of
    // two such sums with a number read from a label.
    static float Sum() {
        float sum = 0;
        for (const auto& spawner : Spawners())
            sum += spawner->IsActiveProducer() ? spawner->RoundedDisplayValue() : 0;
        return sum;
    }

    // A hidden number becomes an empty text instead of being left out, so entries keep their
    // places and two lists can be compared one by one. The gear passed in is skipped entirely,
    // which the merge test needs for the gear that is about to vanish.
    static std::vector<std::string> ShownNumbers(const Ref<GearController>& without = nullptr) {
        std::vector<std::string> numbers;
        for (const auto& spawner : Spawners()) {
            if (spawner == without) continue;
            const auto& parts = *spawner->Owner()->GetComponent<GearSpawnerReferenceContainer>();
            numbers.push_back(parts.ValueDisplayRoot->IsActive() ? parts.ValueDisplayText->GetText() : "");
        }
        return numbers;
    }

    std::vector<std::unique_ptr<SceneObject>> templates;
    // Each test gets a new fixture and so starts again from this same value: a failing board comes
    // back on the next run.
    Random random{5};
};

TEST_P(ProductionTest, SpawnersReleaseWhatTheyPromise) {
    int producing = 0;
    for (int board = 0; board < 8; ++board) {
        PlaceRandomBoard();
        // Drawn before the fight, so that a failure shows the board the counts began with.
        const std::string drawing = BoardText::Write(Board());
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        // A deque grows without moving its elements, so each count stays at its address while
        // others are added.
        std::deque<ReleaseCount> counts;
        for (const auto& spawner : Spawners()) {
            producing += spawner->LastDisplayValue() > 0;
            counts.emplace_back(*spawner);
        }
        // About 1800 steps of a thirtieth of a second. Every count watches after every step, so
        // that none of them misses a change between two steps.
        for (float passed = 0; passed < 60; passed += 1.0f / 30) {
            Engine::Step(1.0 / 30);
            for (ReleaseCount& count : counts) count.Watch();
        }
        for (const ReleaseCount& count : counts) {
            // The count is checked against a range, not one number, and both ends are allowed.
            const auto [least, most] = count.Possible();
            const Cell cell = count.Spawner()->CurrentPeg()->Cell;
            EXPECT_TRUE(least <= count.Counted() && count.Counted() <= most)
                << count.Counted() << " releases, not " << count.Promised() << ", between " << least
                << " and " << most << ", at " << cell.X << ", " << cell.Y << " with a cooldown of "
                << count.Spawner()->Cooldown() << " on\n"
                << drawing;
        }
        GameStateManager::Instance()->SetGameState(GameState::Store);
        Place(".");  // removes all gears
    }
    // Without this, eight boards on which nothing turns would pass, as zero promised and zero
    // released agree.
    EXPECT_GT(producing, 20);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// Pushes of several spinners come together, and a cooldown may end before the next ones.
TEST_P(ProductionTest, StrongBoardsPromiseNeitherMoreNorLessThanComes) {
    // A mill turns nearly three times as fast as other spinners.
    const auto mills = Assets::Load<ScriptableGridData>("board/grids/Mills");
    for (const char* board :
         {"Spinner ProductionSix Viking Spinner", "Mill ProductionFour Samurai Mill\n. Spinner Spinner .",
          "Spinner ProductionFour Viking Spinner\nSpinner ProductionFive Samurai Spinner",
          "Spinner ProductionSeven Viking Spinner\nSpinner ProductionSeven Caveman Spinner\n"
          "Spinner ProductionSeven Samurai Spinner"}) {
        // The second drawing uses the word Mill, so the words of the loaded grid are passed along.
        BoardText::Place(Board(), board, "the drawing", mills->OwnWords());
        Wait(0.1);
        // Column 2 of the top row holds the spawner in all four drawings.
        const auto gear = GearAt(2, 0).As<GearSpawnerController>();
        const ReleaseCount count(*gear);
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        Wait(60);
        // Allows a fifth either way: 50 promised passes with 45 released (1.11) but not with 40
        // (1.25). With no release at all the quotient isn't finite and the check fails.
        EXPECT_NEAR(count.Promised() / static_cast<float>(count.Counted()), 1, 0.2f) << board;
        GameStateManager::Instance()->SetGameState(GameState::Store);
    }
}

TEST_P(ProductionTest, EveryFrameRateReleasesAsMuch) {
    const auto target = Assets::Load<ScriptableTroop>("battle/troops/Cactus");
    for (const char* drawing : {
             // One spinner pushes a second after the other, just when the cooldown ends.
             ". Spinner .\nSpinner Caveman ProductionSix",
             // It looks for enemies first, which takes a frame.
             "Spinner ProductionFive BeeGrenade Spinner\n. Spinner Spinner .",
         }) {
        std::vector<int> releases;
        // Two of the steps are slightly longer than a sixtieth and a thirtieth. Sixty steps of
        // 0.0167 take 1.002 seconds, so events a full second apart no longer fall exactly on a
        // step.
        for (const double frame : {1.0 / 60, 0.0167, 1.0 / 30, 0.0334, 1.0 / 90}) {
            // The board is laid out anew for each frame rate, so every count of releases starts
            // with a new gear.
            Place(drawing);
            GameStateManager::Instance()->SetGameState(GameState::Combat);
            for (double passed = 0; passed < 60; passed += frame) {
                // Puts up a new target whenever none is left, so that a gear that looks for
                // enemies finds one throughout the minute.
                if (TroopHelper::GetAllyTroops(false).empty())
                    target->InstantiateAndInitializeTroop(false, 1e7, 1, 1, SuperHyperTier::None,
                                                          Vec3{2, 0, 0});
                Engine::Step(frame);
            }
            releases.push_back(Spawners().front()->NumberOfReleases());
            GameStateManager::Instance()->SetGameState(GameState::Store);
        }
        const auto [least, most] = std::ranges::minmax(releases);
        // One release may fall just before or just after the end of the minute: 30 and 31 pass, 30
        // and 32 don't.
        EXPECT_LE(most - least, 1) << drawing << "\n" << testing::PrintToString(releases);
    }
}

// Predicts the production after a random move, checks that predicting and showing it left the
// board alone, then makes the move and compares. Six moves in a row act on the same board, each
// starting from where the last one ended.
TEST_P(ProductionTest, AForecastIsWhatTheBoardThenPromises) {
    int changes = 0;
    for (int i = 0; i < 60; ++i) {
        if (i % 6 == 0) PlaceRandomBoard();
        auto gears = Board().GetAllGearsOnBoard();
        const auto shelf = Scenes::FindFirst<GearDeadzone>();
        if (const auto brain = std::ranges::find(gears, ItemNames::GearBrain, &GearController::gearName);
            brain != gears.end() && random.Below(2) == 0) {
            (*brain)->SetCurrentGearHolder(shelf);
            // The shelf's gears are appended below, so the brain would be in the list twice if it
            // stayed.
            gears.erase(brain);
            Wait(0.1);
        }
        gears.insert(gears.end(), shelf->Gears().begin(), shelf->Gears().end());
        const auto gear = Pick(gears);
        // This may be the peg the gear already stands on, or an empty one; both count as moves.
        const auto peg = Pick(Board().GetAllPegs());
        const float before = Production();
        float forecast = 0;
        for (const auto& each : ForecastSpawners(Board(), *gear, *peg))
            forecast += each.Spawner.LockModule().IsFrozen() ? 0 : each.Production;
        // Compared exactly, since a forecast must not touch the live values at all.
        EXPECT_EQ(Production(), before);
        const auto shown = ShownNumbers();
        ShowForecast(Board(), *gear, PlacementResult::Swap, peg);
        // An error without a peg takes the forecast back, and the texts have to return to what
        // they were.
        ShowForecast(Board(), *gear, PlacementResult::Error, nullptr);
        EXPECT_EQ(ShownNumbers(), shown);
        // Holder and partner are read before the gear is lifted, as afterwards the gear no longer
        // has a holder to swap into.
        const auto home = gear->CurrentGearHolder();
        const std::string from =
            home == shelf ? "the shelf"
                          : Format("{0}, {1}", gear->CurrentPeg()->Cell.X, gear->CurrentPeg()->Cell.Y);
        const auto partner = peg->GearDisplay();
        const std::string drawing = BoardText::Write(Board());
        // The order matters: lifting the gear frees its place for the partner, whose move then
        // frees the peg. A gear dropped on its own peg is its own partner and must not be sent
        // home first.
        gear->SetCurrentGearHolder(nullptr);
        if (partner && partner != gear) partner->SetCurrentGearHolder(home);
        gear->SetCurrentGearHolder(peg);
        Wait(0.1);
        // The fixed part covers a forecast of 0, the other grows with the value: at 2 the limit is
        // 0.0003.
        EXPECT_NEAR(Production(), forecast, 1e-4f + 1e-4f * forecast)
            << "after " << from << " to " << peg->Cell.X << ", " << peg->Cell.Y << " on\n"
            << drawing;
        changes += std::abs(forecast - before) > 1e-3f;
    }
    EXPECT_GT(changes, 20);
    Place(".");
}

TEST_P(ProductionTest, WhatTheHandShowsBeforeAMergeIsWhatComes) {
    int merges = 0, changes = 0;
    for (int i = 0; i < 400 && merges < 40; ++i) {
        if (i % 10 == 0) PlaceRandomBoard();
        const auto gears = Board().GetAllGearsOnBoard();
        const auto held = Pick(gears);
        // Takes the first gear that the held one can merge with. A try without such a partner is
        // skipped but still counts towards the 400.
        const auto partner = std::ranges::find_if(gears, [&](const auto& other) {
            return other != held && held->MergeModule().EvaluateMerge(other);
        });
        if (partner == gears.end()) continue;
        const auto target = *partner;
        ++merges;
        const std::string drawing = BoardText::Write(Board());
        const auto before = ShownNumbers();
        const auto peg = target->CurrentPeg();
        ShowForecast(Board(), *held, PlacementResult::Merge, peg);
        const std::string label =
            held->Owner()->FindBelow("ForecastText")->GetComponent<WorldText>()->GetText();
        // Read while the forecast is showing, yet used below as the sum before the merge, so the
        // forecast may change the texts but not the rounded values behind them.
        const float sum = Sum();
        // The held gear is gone after the merge, so it is left out here to make both lists equally
        // long.
        auto shown = ShownNumbers(held);
        EXPECT_EQ(BoardText::Write(Board()), drawing);
        ShowForecast(Board(), *held, PlacementResult::Error, nullptr);
        EXPECT_EQ(ShownNumbers(), before);
        held->MergeModule().Merge(*target);
        Wait(0.1);
        EXPECT_EQ(ShownNumbers(), shown) << drawing;
        // Leaves room for one hundredth: a label of 0.25 fits a gain of 0.26, but not one of 0.27.
        EXPECT_NEAR(ParseDouble(label).value(), Sum() - sum, 0.011f) << drawing;
        changes += shown != before;
    }
    EXPECT_EQ(merges, 40);
    EXPECT_GT(changes, 20);
    Place(".");
}

TEST_P(ProductionTest, ABlessedBoardMakesThatMuchMoreFromTheMomentOnHoweverStrongItIs) {
    for (const char* board : {"Spinner Caveman", "Spinner Caveman ProductionFour ProductionFour"}) {
        Place(board);
        // The store comes first, which also ends the fight that the previous board was left in.
        for (const GameState state : {GameState::Store, GameState::Combat}) {
            GameStateManager::Instance()->SetGameState(state);
            Wait(0.1);
            const float before = Production();
            GetBlessingsService()->ActivateSpeedBlessing();
            Wait(0.1);
            const auto& blessing = GetBlessingsService()->GetBlessingData(BlessingType::Speed);
            // A percentage becomes a share: 50 would mean 1.5 times the production.
            const float promised = GetBlessingsService()->GetBlessingIncreasePercentage(blessing) / 100;
            EXPECT_NEAR(Production() / before, 1 + promised, 0.01f) << board;
            // Ends the blessing at once, so the next round measures its starting value without it.
            blessing.Timer->Complete();
            Wait(0.1);
            EXPECT_FLOAT_EQ(Production(), before) << board;
        }
    }
}

// Each of the two heavy gears turns only with the power behind the other one.
TEST_P(ProductionTest, AGearThatIsPutBackLeavesTheBoardAsItWas) {
    Place("Spinner ProductionThree Heavy Caveman Heavy ProductionThree Spinner\n. . . . . . .");
    const float before = Production();
    EXPECT_GT(before, 0);
    const auto peg = Board().AllPegs[{1, 0}];
    const auto gear = peg->GearDisplay();
    gear->SetCurrentGearHolder(nullptr);
    Wait(0.1);
    EXPECT_LT(Production(), before);
    // Back on the same peg, the gear must bring back exactly the old value, although both heavy
    // gears depend on each other to start turning.
    gear->SetCurrentGearHolder(peg);
    Wait(0.1);
    EXPECT_EQ(Production(), before);
    ForecastSpawners(Board(), *gear, *Board().AllPegs[{0, 1}]);  // the heavy ones would stop there
    // Looks at the locks themselves, because a forecast that leaked into the live board would show
    // there.
    for (const int x : {2, 4}) EXPECT_TRUE(GearAt(x, 0)->LockModule().CanRotate());
}

// Whoever buys a weak gear waits for several fights, and something changes in each of them.
TEST_P(ProductionTest, NeitherAChangeOfTheBoardNorTheEndOfAFightCostsEnergy) {
    Place("Spinner ProductionFour Minotaur . Caveman Spinner");
    const auto gear = GearAt(2, 0).As<GearSpawnerController>();
    const auto other = GearAt(4, 0);
    const int before = gear->NumberOfReleases();
    constexpr int fights = 20, seconds = 12;
    for (int fight = 0; fight < fights; ++fight) {
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        Wait(seconds / 2.0);
        other->LockModule().AddFreezeEnforcer(&Board());
        gear->StatsModule().Stats().SetBaseStat(StatNames::PRODUCTION_COOLDOWN, 1);
        Wait(seconds / 2.0);
        GameStateManager::Instance()->SetGameState(GameState::Store);
        other->LockModule().RemoveFreezeEnforcer(&Board());
        gear->StatsModule().Stats().SetBaseStat(StatNames::PRODUCTION_COOLDOWN, 2);
        Wait(0.1);
    }
    const float promised = gear->LastDisplayValue() * fights * seconds;
    // 20 fights of 12 seconds make 240 seconds, so the gear must promise less than 22 releases. A
    // stronger one would hide lost progress, which is why the test stops here.
    ASSERT_LT(promised, 1.1f * fights) << "hardly one in each fight";
    EXPECT_GT(static_cast<float>(gear->NumberOfReleases() - before), 0.8f * promised);
}

TEST_P(ProductionTest, AFrozenGearHelpsNobody) {
    for (const char* kind : {"ProductionFive", "MultiplierFour"}) {
        Place(Format("Spinner ProductionFour Caveman {0}", kind));
        const auto spawner = GearAt(2, 0).As<GearSpawnerController>();
        const float before = spawner->LastDisplayValue();
        GearAt(3, 0)->LockModule().AddFreezeEnforcer(&Board());
        // The freeze was set on the lock directly, so the board is told which gear changed.
        Board().GearChanged(GearAt(3, 0));
        Wait(0.1);
        // The neighbour has to matter by more than a tenth: 2.0 must fall below 1.8.
        EXPECT_LT(spawner->LastDisplayValue(), 0.9f * before) << kind;
    }
}

TEST_P(ProductionTest, NoMergeCostsProduction) {
    const auto output = [] {  // not rounded: on a weak board a loss would be less than what is shown
        float sum = 0;
        // Multiplies by the output count, so a merge that trades a lower value for more units per
        // release isn't taken for a loss.
        for (const auto& spawner : Spawners())
            sum += spawner->LastDisplayValue() * static_cast<float>(spawner->MergeModule().OutputCount());
        return sum;
    };
    for (const char* rest : {"Spinner Caveman .", "Spinner Caveman ProductionTwo",
                             "Spinner Caveman ProductionFour\nProductionFour ProductionFour Viking"}) {
        for (const char* kind : {"MultiplierOne", "MultiplierTwo", "MultiplierThree", "ProductionOne",
                                 "ProductionTwo", "ProductionThree", "Caveman", "Caveman*2", "UZI"}) {
            // The pair stands in columns 1 and 2 of the top row, above the rest of the board. The
            // merge goes into column 1, so the result stays over the spawner below.
            Place(Format(". {0} {0}\n{1}", kind, rest));
            const float before = output();
            GearAt(2, 0)->MergeModule().Merge(*GearAt(1, 0));
            Wait(0.1);
            // Half a percent may go missing: 2.0 may become 1.99. A board that makes nothing
            // before the merge passes with 0.
            EXPECT_GE(output(), 0.995f * before) << rest << " with " << kind;
        }
    }
}

// The suffix shows which model a failing test ran with: false is the usual one, true the one with
// the power loss formula.
INSTANTIATE_TEST_SUITE_P(BothModels, ProductionTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "PowerLoss" : "Usual"; });

}  // namespace ombrik
