/*
 * Plays the first level from shop to fight as a new player would, with the classic lessons and
 * with two redesigned levels, and checks that the player gets through and that no errors are
 * logged. PlayShop is the motor: it follows the finger where there is one, lets FillBoard act
 * where there is none, and ends when combat begins. WinFight then leads to the next shop, so the
 * two are called in turn. Further tests lose a run during a lesson or revive the player, and check
 * that the lessons or the shop come back.
 */
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearSellingController.h"
#include "board/production/GearSpawnerController.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/system/Preferences.h"
#include "platform/ui/RectTransform.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/shop/RerollButton.h"
#include "tests/Board.h"
#include "tests/run/Variant.h"
#include "tests/tutorial/Follower.h"
#include "tutorial/pointing/TutorialLetterboxView.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class FirstLevelTest : public VariantTest {
protected:
    // Follows the fingers in this shop until the fight begins.
    static bool PlayShop() {
        // Taken once, so that the loop acts only in the shop in which it began. If another fight's
        // shop appears without combat having been seen, it does nothing more and the call fails
        // when its time is up.
        const int fight = GameProgressManager::Instance()->FightIndex();
        return StepUntil([=] {
            if (GameStateManager::Instance()->CurrentGameState() == GameState::Combat) return true;
            if (!IsInShop() || GameProgressManager::Instance()->FightIndex() != fight) return false;
            // The open pegs and the kind of finger are read before FollowFinger, since the move
            // that it makes can change both.
            const auto open = std::ranges::count_if(GearGridController::Instance()->GetAllPegs(),
                                                    [](const auto& peg) { return !peg->Locked(); });
            const bool isMove = TutorialSystem::Instance()->UI()->WorldFinger()->IsShown();
            const bool isLesson = FollowFinger();
            // A finger on the board may leave two pegs open, the one from which a gear is taken
            // and the one where it goes. Any other finger leaves none.
            if (isLesson) EXPECT_LE(open, isMove ? 2 : 0) << "more than the lesson shows";
            if (isLesson)  // the caveman speaks; only places explain themselves
                EXPECT_THAT(SaidOnBoard(), testing::AnyOf("", testing::StartsWith("On a golden place")));
            // Time is played only after something was done; otherwise the next poll looks again.
            if (isLesson || FillBoard()) Play(1);
            return false;
        });
    }
    static bool IsGearMarked() {
        return std::ranges::any_of(Scenes::FindAll<SpriteRenderer>(), [](const auto& picture) {
            return picture->Owner()->Name() == "Partner" && picture->IsActiveAndEnabled();
        });
    }
    static bool HasPanel() {
        return std::ranges::any_of(Scenes::FindAll<RectTransform>(), [](const auto& each) {
            return each->Owner()->Parent() && each->Owner()->Parent()->Name() == "Panels";
        });
    }
    // Without a finger: places the first offer on a free peg, or starts the fight.
    static bool FillBoard() {
        const auto shop = PurchaseShopController::OpenShop();
        const auto fight = shop->ActiveFightButton();
        // False means that there was nothing to do: the fight button is hidden, no offer is left
        // or no peg is empty. A button that can be pressed goes first, so the board isn't filled
        // further than the fight demands.
        if (!fight->Owner()->IsActiveInHierarchy()) return false;
        if (fight->IsInteractable()) {
            Input::Tap(PlaceOnScreen(*fight->Owner()));
            return true;
        }
        EXPECT_FALSE(GearSellingController::Instance()->Locked());
        // The pegs and the offers are kept in locals because the iterators found below point into
        // them.
        const auto pegs = GearGridController::Instance()->GetAllPegs();
        const auto offers = shop->GetCurrentGearsInSlots();
        const auto offer = std::ranges::find_if(offers, [](const auto& gear) { return bool(gear); });
        const auto free = std::ranges::find_if(pegs, [](const auto& peg) { return !peg->GearDisplay(); });
        if (offer == offers.end() || free == pegs.end()) return false;
        Input::Drag(PlaceOnScreen(*(*offer)->Owner()), PlaceOnScreen(*(*free)->Owner()), 12);
        return true;
    }
    static void WinFight() {
        const int fight = GameProgressManager::Instance()->FightIndex();
        Run().CheatWinWave(1);
        // Being in a shop isn't enough, as the index has to have grown too; otherwise the shop of
        // the fight just won could pass for the next one.
        StepUntil([=] { return IsInShop() && GameProgressManager::Instance()->FightIndex() > fight; });
    }
    static double Production() {
        double sum = 0;
        GearGridController::Instance()->ForEachGear([&](GearController& gear) {
            // Gears of other kinds produce nothing by themselves and are left out of the sum.
            if (const auto* spawner = gear.As<GearSpawnerController>()) sum += spawner->RoundedDisplayValue();
        });
        return sum;
    }
};

TEST_F(FirstLevelTest, EachClassicLessonLeavesABetterBoard) {
    Start({}, true);
    Preferences::SetInt("Cheat_AllowFunnelTracking", 1);
    double before = Production();
    // The factor by which the production has to grow in each shop, measured against the shop
    // before. From 10, the first must lead to more than 12; if it gives 13, the second must give
    // more than 26.
    constexpr double least[] = {1.2, 2, 1.03};
    for (int fight = 0; fight < 3; ++fight) {
        SCOPED_TRACE(fight);
        // The mark and the panel are awaited before the first move, because following the finger
        // would take the lesson past them.
        EXPECT_TRUE(StepUntil(IsGearMarked));
        EXPECT_TRUE(HasPanel());
        ASSERT_TRUE(PlayShop());
        EXPECT_GT(Production(), before * least[fight]);
        before = Production();
        Play(1);
        EXPECT_FALSE(HasPanel()) << "a panel lies over the fight";
        WinFight();
    }
    EXPECT_TRUE(StepUntil(HasPanel));
    // The last lesson ends in the shop, without a fight, so the loop waits for the completed
    // tutorial and not for combat.
    ASSERT_TRUE(StepUntil([] {
        if (FollowFinger()) Play(1);
        return TutorialSystem::Instance()->IsTutorialCompleted(TutorialId::Core);
    }));
    EXPECT_GT(Production(), before);
    EXPECT_THAT(
        GetData<GameVariables>()->CompletedTutorialFunnelSteps,
        ElementsAre("caveman_placed", "fight_pressed_c1m1w1", "wave_completed_c1m1w1", "gear1_placed_c1m1w1",
                    "gears_swapped", "fight_pressed_c1m1w2", "wave_completed_c1m1w2", "gear1_placed_c1m1w3",
                    "caveman_moved", "fight_pressed_c1m1w3", "wave_completed_c1m1w3", "gear2_combined",
                    "reroll_pressed"));
    // The lessons are over: who comes next is told where their words were, and nothing is locked.
    const auto screen = UIManager::Instance()->GetScreen<GameplayScreen>();
    EXPECT_TRUE(screen->Owner()->FindBelow("EnemyTotalText")->IsActiveInHierarchy());
    Fight();
    WinFight();
    const auto shop = PurchaseShopController::OpenShop();
    EXPECT_TRUE(shop->RerollButton()->IsInteractable());
    EXPECT_TRUE(shop->ActiveFightButton()->IsInteractable());
    EXPECT_FALSE(GearSellingController::Instance()->Locked());
    // With no lesson left there must be no finger to follow either.
    EXPECT_FALSE(FollowFinger());
    EXPECT_EQ(GearGridController::Instance()->GetFreeSpaceCount(), 3);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(FirstLevelTest, WhoLosesTheFirstRunBeginsAnewWithItsLessons) {
    Start({}, true);
    ASSERT_TRUE(PlayShop());
    WinFight();
    ASSERT_TRUE(StepUntil(FollowFinger));  // the run is left during the second lesson
    // The handle turns false when the run is destroyed. Waiting for that as well as for a shop
    // keeps the old run's shop from being taken for the new one.
    const Ref run = &Run();
    run->CheatLoseFight();
    Play(1);
    run->LoseExitToMainMenu();
    ASSERT_TRUE(StepUntil([&] { return !run && IsInShop(); }));
    ASSERT_TRUE(PlayShop());
    // The fight just begun is the first one again, although the lost run had already reached the
    // second.
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 0);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(FirstLevelTest, TheRedesignedLevelsLeadToTheirEnd) {
    for (const auto& [file, lesson, rows] :
         {std::tuple("FirstLevelRedesign", TutorialId::FtueLevel1Redesign, 3),
          {"FirstLevelSimplified", TutorialId::FtueLevel1Simplified, 4}}) {
        SCOPED_TRACE(file);
        Start(file, true);
        const auto isDone = [=] { return TutorialSystem::Instance()->IsTutorialCompleted(lesson); };
        // The number of fights that a lesson takes is left open; five is the limit, so a lesson
        // that doesn't end fails the check below and can't loop on.
        for (int fight = 0; fight < 5 && !isDone(); ++fight) {
            SCOPED_TRACE(fight);
            ASSERT_TRUE(PlayShop());
            WinFight();
        }
        EXPECT_TRUE(isDone());
        // The lessons must hand the fight button back at its normal size.
        EXPECT_EQ(PurchaseShopController::OpenShop()->ActiveFightButton()->Owner()->LocalScale(),
                  Vec3(1, 1, 1));
        // Six columns in each row: 18 pegs for the level with 3 rows, 24 for the one with 4.
        EXPECT_EQ(GearGridController::Instance()->GetAllPegs().size(), static_cast<std::size_t>(6 * rows));
        EXPECT_FALSE(TutorialSystem::Instance()->UI()->IsBlocking());
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    }
}

// The shop stayed hidden, with its fight button.
TEST_F(FirstLevelTest, WhoeverIsRevivedInTheOpeningWaveFightsAgain) {
    Start("FirstLevelRedesign", true);
    ASSERT_TRUE(PlayShop());
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    Popup::TryGetActive<FailGameCanvasController>()->OnRevive();
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_FALSE(TutorialSystem::Instance()->UI()->Letterbox()->IsVisible());
    // Passes only if the fight button can be seen and pressed again, since PlayShop has no other
    // way into combat.
    EXPECT_TRUE(PlayShop());
}

}  // namespace
}  // namespace ombrik
