/*
 * Runs single steps of the first level's lessons in a real shop and checks above all that none of
 * them leaves the player stuck. Begin wraps the steps into a lesson, launches it and keeps its
 * routine in run; Follow then does what the finger shows until that routine ends. ExpectFree
 * compares the board with the count of fixed cells that Begin took, so it is only of use after
 * Begin. Other tests work directly on the board lock, the wave gate, and the choice of variants
 * and their setup.
 */
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/views/UIService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/ui/controls/Button.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FtueLevelSetupSO.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/generation/ScriptableLevel.h"
#include "run/hud/InGamePausePopUp.h"
#include "run/shop/RerollButton.h"
#include "tests/Content.h"
#include "tests/run/Variant.h"
#include "tests/tutorial/Follower.h"
#include "tutorial/Tutorial.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"

namespace ombrik {
namespace {

// The first shop of a run, without lessons except for the steps of a test.
class FirstLevelStepsTest : public VariantTest {
protected:
    FirstLevelStepsTest() { Start(); }
    static GearGridController& Board() { return *GearGridController::Instance(); }
    static void Draw(std::string_view drawing) {
        BoardText::Place(Board(), drawing);
        Play(0.5);
    }
    static Ref<GearController> GearAt(int x, int y) { return Board().AllPegs[{x, y}]->GearDisplay(); }
    static PurchaseShopController& Shop() { return *PurchaseShopController::OpenShop(); }
    static GameWorldStatsManager& Purse() { return *GameWorldStatsManager::Instance(); }

    void Begin(const std::string& steps, const std::string& children = "[]") {
        // Counted before the lesson starts, so that cells which were fixed anyway aren't blamed on
        // it. With 4 such cells before, ExpectFree wants 4 again and not 0.
        fixed = CountFixed();
        // The children become objects below the lesson, where its steps can find them by the names
        // in their settings.
        const auto lesson =
            MakeObject(R"({"Tutorial": {"steps": )" + steps + R"(}, "children": )" + children + "}")
                ->GetComponent<Tutorial>();
        lesson->Initialize(TutorialSystem::Instance(), TutorialStatus::Unstarted, nullptr, nullptr, nullptr);
        run = TutorialSystem::Instance()->StartRoutine(lesson->Launch(0));
    }
    bool Follow() {
        return StepUntil([&] {
            // The routine is asked first, so no finger is followed once the lesson has ended. The
            // result is false if the lesson doesn't end in the time that StepUntil allows.
            if (run.IsRunning() && FollowFinger()) Play(0.7);
            return !run.IsRunning();
        });
    }
    // Checks that nothing is locked for the player.
    void ExpectFree() const {
        EXPECT_TRUE(Shop().ActiveFightButton()->Owner()->IsActiveInHierarchy());
        EXPECT_TRUE(Shop().ActiveFightButton()->IsInteractable());
        EXPECT_FALSE(TutorialSystem::Instance()->UI()->IsBlocking());
        EXPECT_EQ(CountFixed(), fixed);
    }
    // The number of cells of which the player can't use the peg or move the gear, such as those of gates.
    static int CountFixed() {
        return static_cast<int>(std::ranges::count_if(Board().GetAllPegs(), [](const auto& peg) {
            // A cell counts once, even if its peg is locked and its gear can't be moved either.
            const auto gear = peg->GearDisplay();
            return peg->Locked() || (gear && !gear->LockModule().Moveable());
        }));
    }

    RoutineHandle run;
    int fixed = 0;  // cells, before the lesson
};

TEST_F(FirstLevelStepsTest, ALockLeavesTheMovesThatItAllows) {
    Draw("Caveman Caveman Caveman Spinner");
    // Two locks on one board show that they add up: a gear is free only when both have let go of
    // it.
    FTUE::TutorialBoardLock lock, other;
    lock.LockAll();
    // Both numbers are columns of row 0: canMerge(0, 1) asks the gear in column 0 whether it
    // merges with the one in column 1.
    const auto canMerge = [&](int x, int y) {
        return GearAt(x, 0)->MergeModule().EvaluateMerge(GearAt(y, 0));
    };
    lock.AllowDragOf(GearAt(0, 0));
    EXPECT_TRUE(GearAt(0, 0)->LockModule().Moveable());
    // Leave to drag a gear isn't leave to merge it; the peg on which it is dropped has to be
    // allowed as well.
    EXPECT_FALSE(canMerge(0, 1));
    lock.AllowMergeOf(Board().AllPegs[{1, 0}]);
    EXPECT_TRUE(canMerge(0, 1));
    // The target of a merge accepts a gear but stays where it is.
    EXPECT_FALSE(GearAt(1, 0)->LockModule().Moveable());
    // Takes back the exceptions made so far, while the lock itself stays.
    lock.Relock();
    EXPECT_FALSE(GearAt(0, 0)->LockModule().Moveable());
    other.LockAll();
    lock.ReleaseAll();
    // The first lock is gone, but the second still holds this gear.
    EXPECT_FALSE(GearAt(2, 0)->LockModule().Moveable());
    other.ReleaseAll();
    EXPECT_TRUE(GearAt(2, 0)->LockModule().Moveable());
    // The spinner can't be moved even with both locks released, so a release must not simply make
    // each gear moveable.
    EXPECT_FALSE(GearAt(3, 0)->LockModule().Moveable());
    EXPECT_EQ(Board().GetFreeSpaceCount(), 0);
}

// Whoever opened both gates of the first level in its fourth lesson couldn't pay what that shows, and was stuck.
TEST_F(FirstLevelStepsTest, NoGateTakesCoinsInALesson) {
    const auto gate = Scenes::FindFirst<CoinBlockerController>();
    // Exactly the price of the gate: a purchase would leave 0 coins, so the amount alone shows
    // whether the gate was bought.
    Purse().SetCoins(gate->Cost());
    FTUE::TutorialBoardLock lock;
    lock.LockAll();
    gate->TryBuy();
    EXPECT_GT(Purse().Coins(), 0);
    lock.ReleaseAll();
    gate->TryBuy();
    EXPECT_EQ(Purse().Coins(), 0);
}

TEST_F(FirstLevelStepsTest, ALessonWhoseCellsDoNotFitLetsThePlayerPlayOn) {
    // The panel supplies the objects that the step names, so the two rounds differ only in the
    // cell.
    const std::string panel =
        R"([{"name": "Panel", "active": false, "Animator": "tutorial/firstlevel/animations/Joins",
        "children": [{"name": "Left"}, {"name": "Right", "Image": {}}]}])";
    for (const char* cell : {"[1, 1]", "[9, 9]"}) {  // a spinner's cell, and one outside of the board
        SCOPED_TRACE(cell);
        Begin(
            R"([{"CoreFirstStep": {"rootTuto": "Panel", "animator": "Panel", "root": "Panel", "targetPegIndex": )" +
                std::string(cell) + "}}]",
            panel);
        EXPECT_TRUE(StepUntil([&] { return !run.IsRunning(); }));
        ExpectFree();
    }
}

TEST_F(FirstLevelStepsTest, GuidedOffersCanBePaidAndTheBoardIsFreeOnceTheFightBegins) {
    Purse().SetCoins(1);
    // Only the placements at [3, 2] and [3, 3] are to leave a gear. The others name offer 0 a
    // second time, offer 9 where there are two, and column 9; they must not keep the lesson from
    // ending.
    Begin(R"([{"GuidedShopPlacementStep": {"forcedOffers": ["items/Gears/Caveman", "items/Gears/Tribe"],
        "placements": [{"offerIndex": 0, "to": [3, 2]}, {"offerIndex": 0, "to": [0, 0]}, {"offerIndex": 1, "to": [3, 3]},
                       {"offerIndex": 9, "to": [0, 0]}, {"offerIndex": 1, "to": [9, 0]}]}}])");
    Play(0.2);
    int price = 0;
    for (const auto& gear : Shop().GetCurrentGearsInSlots()) {
        // A slot may be empty, and an empty one costs nothing.
        if (gear) price += gear->PurchaseModule().CurrentCost();
    }
    EXPECT_GT(price, 0);
    // The purse began with 1 coin, so the lesson has to set it to the price of its offers. After
    // both purchases exactly 0 is left.
    EXPECT_EQ(Purse().Coins(), price);
    EXPECT_TRUE(Shop().RerollButton()->Locked()) << "these offers have to stay";
    ASSERT_TRUE(Follow());
    EXPECT_EQ(GearAt(3, 2)->gearName, ItemNames::GearCaveman);
    EXPECT_EQ(GearAt(3, 3)->gearName, ItemNames::GearTribe);
    EXPECT_EQ(Purse().Coins(), 0);
    // No cell is free although the lesson is over: its lock stays until the fight begins, and the
    // check after the loop finds free cells again.
    EXPECT_EQ(Board().GetFreeSpaceCount(), 0);
    ASSERT_TRUE(StepUntil([] {
        if (FollowFinger()) Play(0.5);
        return GameStateManager::Instance()->CurrentGameState() == GameState::Combat;
    }));
    EXPECT_GT(Board().GetFreeSpaceCount(), 0);
    EXPECT_FALSE(TutorialSystem::Instance()->UI()->IsBlocking());
}

TEST_F(FirstLevelStepsTest, TheFightIsLockedUntilTheBoardIsFullEnoughOrNothingMoreCanBeDone) {
    // Remembered because the lesson offers free rerolls while it holds the fight; the number has
    // to be back at this value at its end.
    const int rerolls = Shop().FreeRerolls();
    Purse().SetCoins(100);
    // Two empty cells are too many for the fight to open. Further down the same step meets a board
    // with one empty cell and ends at once.
    Draw("Caveman Tribe Caveman Tribe Caveman Tribe . .");
    Begin(R"([{"LockFightUntilBoardFilledStep": {"fightLockedSprite": "ui/ButtonDisabled"}}])");
    Play(2);
    EXPECT_FALSE(Shop().ActiveFightButton()->IsInteractable());
    EXPECT_GT(Shop().FreeRerolls(), 0);
    const Vec2 place = PlaceOnScreen(*GearAt(0, 0)->Owner());
    // The gear is lifted and held, without a release, so that the coins run out in the middle of a
    // drag.
    Input::Press(place);
    Input::Move({place.X, place.Y + 80});
    Play(0.1);
    Purse().SetCoins(0);  // the player can't buy anything now
    Play(0.5);
    EXPECT_TRUE(run.IsRunning()) << "a gear is in his hand";
    Input::Release();
    // With no coins and nothing in hand there is no move left to wait for, so the lesson ends
    // although the board isn't full.
    EXPECT_TRUE(StepUntil([&] { return !run.IsRunning(); }));
    ExpectFree();
    EXPECT_EQ(Shop().FreeRerolls(), rerolls);

    Draw("Caveman Tribe Caveman Tribe Caveman Tribe Caveman .");
    Purse().SetCoins(100);
    Begin(R"(["LockFightUntilBoardFilledStep"])");
    Play(0.1);
    EXPECT_FALSE(run.IsRunning());
}

TEST_F(FirstLevelStepsTest, WhoPausesInALessonCanGoOn) {
    Begin(R"(["GuidedRearrangeStep"])");
    const auto isBlocked = [] { return TutorialSystem::Instance()->UI()->IsBlocking(); };
    ASSERT_TRUE(StepUntil(isBlocked));
    GetUIService()->ShowPopUp<InGamePausePopUp>().Forget();
    // The lesson must give way while the pause popup is open, or its block would keep the player
    // from closing it. After OK the block has to return.
    EXPECT_TRUE(StepUntil([&] { return !isBlocked(); }));
    GetUIService()->LastShown().As<InGamePausePopUp>()->OnOkClicked();
    EXPECT_TRUE(StepUntil(isBlocked));
}

TEST_F(FirstLevelStepsTest, NoCinematicHoldsTheRunForGood) {
    // A reference, since both lessons below claim and release this same gate.
    auto& gate = BaseGameContext::Get<FtueLevelSetupService>()->WaveGate;
    Begin(R"(["GearLossCinematicStep"])");  // the step lacks its settings
    Play(0.1);
    EXPECT_TRUE(gate.IsClaimed());
    // Stands in for a wave that arrives while the gate is claimed. It must get through even though
    // the step can't show anything.
    const auto wave = gate.WaitIfClaimedAsync({});
    EXPECT_TRUE(StepUntil([&] { return wave.IsDone() && !run.IsRunning(); }));
    EXPECT_FALSE(gate.IsClaimed());

    Begin(R"(["GearLossCinematicStep"])");
    Play(0.1);
    run.Stop();  // before a wave has come
    // Stopping the routine has to give the gate back too, or the next wave would wait for a lesson
    // that no longer exists.
    EXPECT_FALSE(gate.IsClaimed());
}

TEST_F(FirstLevelStepsTest, AnUnknownVariantLeavesTheUsualFirstLevel) {
    const auto service = BaseGameContext::Get<FtueLevelSetupService>();
    const auto config = GetRemoteConfiguration<ABTestingFTUELevel1Redesign>();
    // The known name is written in lower case on purpose, as case doesn't matter. A misspelt and
    // an empty name must each leave the variant inactive and log an error.
    for (const auto& [variant, isKnown] : {std::pair("redesign", true), {"Redesing", false}, {"", false}}) {
        LogCapture log;
        config->Enable = true;
        config->Variant = variant;
        service->InitializeAsync().Forget();
        EXPECT_EQ(service->IsVariantActive(), isKnown) << variant;
        EXPECT_EQ(log.Messages(LogLevel::Error).empty(), isKnown) << variant;
    }
}

TEST_F(FirstLevelStepsTest, NewPlayersHaveTheirOwnBoardInTheFirstLevel) {
    const auto config = GetRemoteConfiguration<ABTestingFTUELevel1Redesign>();
    config->Enable = true;
    config->Variant = "Redesign";
    const ScriptableLevel level;
    // The variant replaces the board at index 0 only; index 1 keeps the usual one.
    EXPECT_TRUE(level.GetGridDataOverride(0));
    EXPECT_FALSE(level.GetGridDataOverride(1));
}

TEST(FtueLevelSetupTest, AnEmptyOfferDoesNotCountAndVariantsHaveNoCase) {
    FtueLevelSetupSO setup;
    const auto caveman = Assets::Load<ScriptableGear>("items/Gears/Caveman");
    // Two entries for the same key: the first has no gears and must be passed over in favour of
    // the second. Key 3 has no entry and yields an empty list.
    setup.ShopOverrides = {{2, {}}, {2, {caveman}}};
    EXPECT_THAT(setup.TryGetShopOverride(2), testing::ElementsAre(caveman));
    EXPECT_THAT(setup.TryGetShopOverride(3), testing::IsEmpty());
    EXPECT_TRUE(FtueLevelSetupService::IsSameVariant("Simplified", "simplified"));
    EXPECT_FALSE(FtueLevelSetupService::IsSameVariant("Simplified", ""));
}

}  // namespace
}  // namespace ombrik
