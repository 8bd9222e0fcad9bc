#include "board/grid/GearGridController.h"
#include "board/production/GearSpawnerController.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/system/Preferences.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "tests/run/Variant.h"
#include "tests/tutorial/Follower.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class FirstLevelTest : public VariantTest {
protected:
    // Follows the fingers in this shop, until its fight begins.
    static bool PlayShop() {
        const int fight = GameProgressManager::Instance()->FightIndex();
        return StepUntil([=] {
            if (GameStateManager::Instance()->CurrentGameState() == GameState::Combat) return true;
            if (IsInShop() && GameProgressManager::Instance()->FightIndex() == fight && FollowFinger())
                Play(1);
            return false;
        });
    }
    static void WinFight() {
        const int fight = GameProgressManager::Instance()->FightIndex();
        Run().CheatWinWave(1);
        StepUntil([=] { return IsInShop() && GameProgressManager::Instance()->FightIndex() > fight; });
    }
    static double Production() {
        double sum = 0;
        GearGridController::Instance()->ForEachGear([&](GearController& gear) {
            if (const auto* spawner = gear.As<GearSpawnerController>()) sum += spawner->LastDisplayValue();
        });
        return sum;
    }
};

TEST_F(FirstLevelTest, EachClassicLessonLeavesABetterBoard) {
    Start({}, true);
    Preferences::SetInt("Cheat_AllowFunnelTracking", 1);
    double before = Production();
    for (int fight = 0; fight < 3; ++fight) {
        SCOPED_TRACE(fight);
        ASSERT_TRUE(PlayShop());
        EXPECT_GT(Production(), before * 1.2);
        before = Production();
        WinFight();
    }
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
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
