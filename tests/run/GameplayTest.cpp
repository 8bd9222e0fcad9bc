#include "run/flow/Gameplay.h"

#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FightDetail.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/WinGameCanvasController.h"
#include "sdk_bridge/analytics/GameplayAnalyticsService.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

class GameplayTest : public VariantTest {
protected:
    GameplayTest() { Start(); }
    static RewardSystem& Rewards() { return GetItemService()->Reward(); }
};

TEST_F(GameplayTest, AWonRunPaysAndOpensTheNextLevel) {
    const auto facts = GetGameplayAnalyticsService()->Run();
    EXPECT_EQ(facts.Coins, 15);
    EXPECT_THAT(facts.Board, testing::Not(testing::IsEmpty()));
    EXPECT_FALSE(NakamaManager::Instance()->CanReload());

    Run().CheatWinFight();  // in the shop, which it closes
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
    EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking, 1);
    EXPECT_TRUE(Rewards().HasPendingRewards());
    const Ref run = &Run();
    Popup::TryGetActive<WinGameCanvasController>()->OnCollectPressed();
    ASSERT_TRUE(StepUntil([&] { return !run && ModeManager::Instance(); }));
    EXPECT_FALSE(NakamaManager::Instance()->CanReload);
    EXPECT_FALSE(GetGameplayAnalyticsService()->Run);
}

TEST_F(GameplayTest, ARevivedRunGoesOnInItsFightWithWhatItHadEarned) {
    Run().CheatWinWave(2);
    ASSERT_TRUE(StepUntil([] { return GameProgressManager::Instance()->FightIndex() == 2; }));
    Rewards().AddPending(ItemNames::Diamonds, 5, TransactionLocation::EliteEnemiesRewards);
    ASSERT_TRUE(StepUntil(IsInShop));
    const int coins = GameWorldStatsManager::Instance()->Coins();
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    EXPECT_GT(Rewards().GetPendingRewards().size(), 1u);

    Run().Revive(false);
    EXPECT_THAT(Rewards().GetPendingRewards(), testing::SizeIs(1));
    EXPECT_EQ(GameWorldStatsManager::Instance()->Coins(),
              coins + GameProgressManager::Instance()->CurrentFight()->ValueOfFight);
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 2);
}

}  // namespace
}  // namespace ombrik
