/*
 * Checks the short texts said over the board: why a gear does nothing, what the level asks, what
 * enemies or lost hearts mean, and when selling or a free place is the answer. A test brings the
 * run into a state, lets time pass with Play and compares what SaidOnBoard reads. A hint comes
 * after a delay, lasts for a while and can be replaced by another, so the waits between the steps
 * are part of what is tested.
 */
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearScoreModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/pieces/PassingHint.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/popups/Popup.h"
#include "framework/popups/PopupBuilder.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ScriptableLevel.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"
#include "run/shop/PurchaseShopController.h"
#include "tests/Board.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

class BoardHintsTest : public VariantTest {
protected:
    // Makes a gear without a parent, moves it into the board's scene and sets it on the peg. The
    // board is told last, when the gear is already in place, so that it judges the new
    // arrangement.
    static Ref<GearController> Place(ItemNames kind, const Ref<GearPeg>& peg) {
        auto& board = *GearGridController::Instance();
        const auto gear = GetItemService()->Get<ScriptableGear>(kind)->InstantiateGear(nullptr);
        gear->Owner()->MoveToScene(board.Owner()->GetScene());
        GearGridController::Place(*gear, peg);
        board.GearChanged(gear);
        return gear;
    }
    // Places a caveman, and returns the hint about him.
    static std::string HintAfter(Cell cell) {
        // Hides the hints that are still up, so that the text read below can only come from this
        // placement.
        for (const auto& hint : Scenes::FindAll<PassingHint>()) hint->Owner()->SetActive(false);
        const auto gear =
            Place(ItemNames::GearCaveman, GearGridController::Instance()->TryGetPegFromIndex(cell));
        Play(1);
        const std::string text = SaidOnBoard();
        // Takes the caveman off again and gives the board a second to settle, so that the next
        // call starts from the same arrangement.
        Destroy(gear->Owner());
        Play(1);
        return text;
    }
};

TEST_F(BoardHintsTest, AGearThatGetsNothingSaysWhyButNotForEver) {
    Start();
    GoToShopOf(2);  // no question is open any more
    GearGridController::Instance()->SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Default"));
    Play(3);
    // The first cell lets a gear work, the second turns it without strength, and the third is
    // reached by no spinner.
    const Cell besideNumber{3, 2}, onlyBesideSpinner{5, 2}, alone{0, 0};
    EXPECT_EQ(HintAfter(besideNumber), "");
    // The same advice is given three times and then withheld. The count belongs to the kind of
    // advice, as the hint about standing still comes right after it.
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(HintAfter(onlyBesideSpinner), "Too weak: add a flywheel to its chain.");
    EXPECT_EQ(HintAfter(onlyBesideSpinner), "");
    EXPECT_EQ(HintAfter(alone), "It stands still: no spinner turns its chain.");

    const auto gear =
        Place(ItemNames::GearCaveman, GearGridController::Instance()->TryGetPegFromIndex(alone));
    Play(1);
    EXPECT_EQ(SaidOnBoard(), "It stands still: no spinner turns its chain.");
    // Moves the gear while its hint is still up. A tenth of a second is too short to wait for the
    // hint to run out, so it must go because its reason has gone.
    GearGridController::Place(*gear, GearGridController::Instance()->TryGetPegFromIndex(besideNumber));
    GearGridController::Instance()->GearChanged(gear);
    Play(0.1);
    EXPECT_EQ(SaidOnBoard(), "") << "it has been moved to where it turns";
}

// Here the gear itself stays where it is and loses its strength because others are removed, so the
// hint can't depend on the caveman having just been placed.
TEST_F(BoardHintsTest, WhoeverTakesTheStrengthAwayReadsWhatStoodStillThen) {
    Start();
    GoToShopOf(2);
    auto& board = *GearGridController::Instance();
    board.SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Default"));
    Play(3);
    const auto caveman = Place(ItemNames::GearCaveman, board.TryGetPegFromIndex({3, 2}));
    Play(1);
    // Removes the other gears that have a score of their own and keeps those without one, so the
    // chain still turns but carries no strength.
    for (const auto& gear : board.GetAllGearsOnBoard()) {
        if (gear != caveman && gear->ScoreModule().ScoreValue() > 0) Destroy(gear->Owner());
    }
    Play(0.1);
    // Reports a change without naming a gear, as the gears that caused it are gone. The short wait
    // before it lets their removal take effect.
    board.GearChanged(nullptr);
    Play(1);
    EXPECT_EQ(SaidOnBoard(), "Too weak: add a flywheel to its chain.");
}

TEST_F(BoardHintsTest, TheQuestionOfTheLevelCanBeReadUntilTheSecondFight) {
    Start();
    const std::string question = Localization::GetTranslation(CurrentMode()->GetLevelOn()->hintKey);
    // Shops are counted by fights already done: 0 and 1 still bring the question back, 2 no longer
    // does.
    for (const int shop : {0, 1, 2}) {
        if (shop > 0) Run().CheatWinWave(1);
        ASSERT_TRUE(
            StepUntil([&] { return GameProgressManager::Instance()->FightIndex() == shop && IsInShop(); }));
        PassingHint::Say("Something else");
        EXPECT_EQ(SaidOnBoard(), "Something else");
        Play(3);
        // Said three seconds after the first text and read three seconds later. If the first
        // text's time still ran, it would take the second one down too early.
        PassingHint::Say("Something new");
        Play(3);
        EXPECT_EQ(SaidOnBoard(), "Something new") << "it has its own time";
        // Long enough for the passing text to run out, after which the question shows again if it
        // is still due.
        Play(20);
        EXPECT_EQ(SaidOnBoard() == question, shop < 2) << "shop " << shop << " says " << SaidOnBoard();
    }
}

TEST_F(BoardHintsTest, AQuestionGoesOnceThePlayerHasDecided) {
    Start();
    const std::string question = Localization::GetTranslation(CurrentMode()->GetLevelOn()->hintKey);
    ASSERT_TRUE(StepUntil([&] { return SaidOnBoard() == question; }));
    // Shows that the question doesn't simply run out after a few seconds, so its absence below is
    // due to the decision.
    Play(6);
    EXPECT_EQ(SaidOnBoard(), question);
    Destroy(Scenes::FindFirst<CoinBlockerController>()->Owner());  // as one who pays for the gate
    Play(1);
    EXPECT_NE(SaidOnBoard(), question);
}

TEST_F(BoardHintsTest, TheShopBeforeRagingEnemiesSaysWhatTheyDo) {
    Start();
    GameProgressManager::Instance()->CurrentFight()->Enemies.at(0).IsBeast = true;
    const std::string warning = Localization::GetTranslation("l_hint_beasts");
    EXPECT_TRUE(StepUntil([&] { return SaidOnBoard() == warning; }));
}

TEST_F(BoardHintsTest, TheShopAfterALossSaysWhatHeartsAreLostToOnceNoPopupHidesIt) {
    Start();
    GameWorldStatsManager::Instance()->TakeDamage(1);
    const std::string reason = Localization::GetTranslation("l_hint_hearts");
    // While this popup is open the reason must be held back, not said and lost behind it: ten
    // seconds pass without it, and it still comes once the popup has closed.
    const auto popup = Popup::New<EmptyPopup>().Build();
    for (int i = 0; i < 10; ++i) {
        Play(1);
        ASSERT_NE(SaidOnBoard(), reason);
    }
    popup->Close();
    EXPECT_TRUE(StepUntil([&] { return SaidOnBoard() == reason; }));
}

TEST_F(BoardHintsTest, SellingIsProposedWhereCoinsAreMissing) {
    Start();
    GetData<GameParams>()->AnalyticsTracking = 1;  // the first level was won
    GoToShopOf(2);
    const std::string proposal = Localization::GetTranslation("l_hint_sell");
    const auto& stats = GameWorldStatsManager::Instance();
    // Spends exactly what is there, so the purse is empty and no offer with a price in coins can
    // be paid.
    stats->TrySpendCoins(stats->Coins());
    const auto offers = PurchaseShopController::OpenShop()->GetCurrentGearsInSlots();
    // With a gem price on each offer, selling gears for coins wouldn't help, so the proposal has
    // to stay away.
    for (const auto& offer : offers) offer->PurchaseModule().GemCost = 1;
    for (int i = 0; i < 20; ++i) {
        Play(1);
        ASSERT_NE(SaidOnBoard(), proposal) << "coins buy nothing there";
    }
    // One offer that costs coins again is enough to bring the proposal.
    offers.at(0)->PurchaseModule().GemCost = 0;
    EXPECT_TRUE(StepUntil([&] { return SaidOnBoard() == proposal; }));
}

TEST_F(BoardHintsTest, AFullBoardSaysWhyItTakesNoOffer) {
    Start();
    const auto offer = PurchaseShopController::OpenShop()->GetCurrentGearsInSlots().at(0);
    // The board is filled with a kind that differs from the offer's, because an equal gear would
    // be a place to merge into and the offer could be taken.
    const auto other =
        offer->gearName == ItemNames::GearCaveman ? ItemNames::GearTribe : ItemNames::GearCaveman;
    Ref<GearController> last;
    for (const auto& peg : GearGridController::Instance()->AllPegs) {
        if (peg && !peg->GearDisplay() && !peg->Locked()) last = Place(other, peg);
    }
    Play(3);
    // Input works in screen coordinates while gears stand in the world, so positions go through
    // the main camera.
    const auto placeOf = [](const GearController& gear) {
        const Vec3 place = Camera::Main()->WorldToScreen(gear.Owner()->Position());
        return Vec2{place.X, place.Y};
    };
    const std::string hint = "No free place: merge equal gears, sell one, or put it aside.";
    const Vec2 home = placeOf(*offer);
    // A press and release on the spot, without a move, counts as reading about the offer and not
    // as trying to place it.
    Input::Press(home);
    Play(0.1);
    Input::Release();
    Play(0.1);
    EXPECT_NE(SaidOnBoard(), hint) << "who only reads wants no place";
    Input::Press(home);
    Play(0.1);
    // Drags the offer onto a peg that is known to be taken, which makes it a real attempt to place
    // it.
    Input::Move(placeOf(*last));
    Play(0.3);
    Input::Release();
    Play(0.1);
    EXPECT_EQ(SaidOnBoard(), hint);
}

}  // namespace
}  // namespace ombrik
