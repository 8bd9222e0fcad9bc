/*
 * Checks the screens after a victory and a defeat: what they show as pending, how a video
 * multiplies it, and which single way to revive is offered. Open brings up a screen and counts in
 * one field how often it was left. Most tests set remote configuration, progress and pending
 * rewards first, because a screen reads them when it opens, and close it before opening another,
 * as the active popup is looked up by type. Videos aren't played; their answer is raised on the
 * button, with true for one seen to its end.
 */
#include "commerce/ads/RewardedADButtonController.h"
#include "common/config/EconomyVariants.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardView.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossMode.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "platform/input/Input.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/config/BossAndRevive.h"
#include "run/hud/BossReviveDiamondController.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/ReviveMechanicService.h"
#include "run/hud/WinGameCanvasController.h"
#include "run/rules/GameplayService.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class EndScreensTest : public GameTest {
protected:
    // The popup opens some frames after it was asked for, so this waits for it. EXPECT is used
    // because ASSERT can't stand in a method that returns a value; if the screen fails to open,
    // the caller gets an empty reference.
    template <class Screen>
    Ref<Screen> Open() {
        Popup::New<Screen>().OnOpen([this](Screen& screen) {
            screen.SetProgress(1.3f);
            screen.SetOnContinue([this] { ++left; });
        });
        EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<Screen>()); }));
        return Popup::TryGetActive<Screen>();
    }
    // How often a screen has told the game to go on; it must not rise twice for one screen.
    int left = 0;
};

TEST_F(EndScreensTest, VictoryShowsWhatIsPendingAndAVideoDoublesIt) {
    auto& rewards = GetItemService()->Reward();
    // Two entries of the same item are merged for display, so three entries give two views.
    rewards.AddPending(ItemNames::BlueCoins, 10, TransactionLocation::None);
    rewards.AddPending(ItemNames::Diamonds, 5, TransactionLocation::None);
    rewards.AddPending(ItemNames::BlueCoins, 20, TransactionLocation::None);
    GetData<GameParams>()->AnalyticsTracking = 3;
    GetData<GameVariables>()->Level = 1;  // the first level was won

    const auto screen = Open<WinGameCanvasController>();
    EXPECT_EQ(screen->Owner()->FindBelow("MissionText")->GetComponent<Text>()->GetText(),
              "<uppercase>Level 1</uppercase>");
    EXPECT_EQ(screen->Owner()->GetComponentsInChildren<RewardView>().size(), 2u);
    EXPECT_TRUE(screen->Owner()->FindBelow("RewardedADParent")->IsActive());
    // Answers as if the video had been seen. This doubles the rewards and also collects them,
    // which is why the later press must change nothing.
    screen->Owner()
        ->FindBelow("CollectX2Button")
        ->GetComponent<RewardedADButtonController>()
        ->OnRewardedADCompleted->Raise(true);

    const auto doubled = Merge(rewards.GetPendingRewards());
    ASSERT_EQ(doubled.size(), 2u);
    // 10 + 20 = 30 coins, doubled.
    EXPECT_EQ(doubled[0].Amount, 60);
    screen->OnCollectPressed();  // pressed again before the popup has closed
    EXPECT_EQ(left, 1);
}

TEST_F(EndScreensTest, RewardsAreDoubledSoOftenADayInModesWithALimit) {
    const auto variant = GetRemoteConfiguration<ABTestingMultiplyRewardRVDaily>();
    variant->Enable = true;
    variant->MaxMultiplyRewardCount = 1;
    GetData<GameParams>()->OverScene = 1;
    // Opens a victory screen and makes the button visible by hand, together with its parent, so
    // that the button itself works out its limit whether or not the screen would offer it.
    const auto button = [this] {
        const auto screen = Open<WinGameCanvasController>();
        screen->Owner()->FindBelow("RewardedADParent")->SetActive(true);
        const auto found = screen->Owner()->FindBelow("CollectX2Button");
        found->SetActive(true);                               // these modes usually hide it
        for (int i = 0; i < 60; ++i) Engine::Step(1.0 / 60);  // until its answer comes
        return found;
    };
    const auto campaign = button();
    // The limit is switched on, but the campaign isn't one of the modes it applies to.
    EXPECT_FALSE(campaign->Find("DailyLimit")->IsActive());
    Popup::TryGetActive<WinGameCanvasController>()->Close();
    // Waits until the screen has gone; otherwise the next Open would find the old one still
    // active.
    StepUntil([] { return !Popup::TryGetActive<WinGameCanvasController>(); });

    const BossModeArgs args(Assets::Load<BossMissionSO>("campaign/bosses/Wolf"));
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Boss, &args);
    // One multiplication a day is allowed. The first pass finds it, and the second finds it used
    // up and a button that can't be pressed until the time shown.
    for (const char* reminder : {"1 left today", "Again in "}) {
        const auto boss = button();
        EXPECT_THAT(boss->FindBelow("Reminder")->GetComponent<Text>()->GetText(),
                    testing::StartsWith(reminder));
        EXPECT_EQ(CanvasGroup::IsInteractable(*boss), *reminder == '1');
        // Any answer to the video uses up the day's chance here, even one that reports it as not
        // completed.
        boss->GetComponent<RewardedADButtonController>()->OnRewardedADCompleted->Raise(false);
        // The screen may have closed itself on the answer, so it is closed only if it is still
        // there.
        if (const auto screen = Popup::TryGetActive<WinGameCanvasController>()) screen->Close();
        StepUntil([] { return !Popup::TryGetActive<WinGameCanvasController>(); });
    }
}

TEST_F(EndScreensTest, WhatOnlyALaterVersionKnowsHasToWait) {
    auto& rewards = GetItemService()->Reward();
    // An item number without a definition. It must neither break the screen nor be dropped from
    // what is pending.
    rewards.AddPending(static_cast<ItemNames>(987654), 1, TransactionLocation::None);
    rewards.AddPending(ItemNames::BattlePassXP, 5, TransactionLocation::None);  // there is no season
    rewards.AddPending(ItemNames::BlueCoins, 10, TransactionLocation::None);
    const auto screen = Open<WinGameCanvasController>();
    ASSERT_TRUE(screen);
    // Only the coins can be shown, yet all three entries remain, so that the other two can be paid
    // out later.
    EXPECT_EQ(screen->Owner()->GetComponentsInChildren<RewardView>().size(), 1u);
    EXPECT_EQ(rewards.GetPendingRewards().size(), 3u);
}

TEST_F(EndScreensTest, VictoryShowsTheSlotThatItsLevelOpens) {
    // The second slot opens at level 3, so the screen at level 2 has nothing to show and the one
    // at level 3 has a single view, without a pending reward.
    GetRemoteConfiguration<SlotsUnlockConfig>()->SlotsUnlockLevels = {0, 3};
    GetData<GameVariables>()->Level = 1;
    for (const int level : {2, 3}) {
        GetData<GameParams>()->AnalyticsTracking = level;
        const auto screen = Open<WinGameCanvasController>();
        EXPECT_EQ(screen->Owner()->GetComponentsInChildren<RewardView>().size(), level == 3 ? 1u : 0u);
        EXPECT_FALSE(screen->Owner()->FindBelow("NotRewardedADParent")->IsActive()) << "nothing is claimed";
        // The key is sent again in each step until the screen has gone, as it may not yet take
        // input when it has just opened.
        EXPECT_TRUE(StepUntil([] {
            Input::RunScript("key Escape");
            return !Popup::TryGetActive<WinGameCanvasController>();
        })) << "there is one button";
    }
}

TEST_F(EndScreensTest, ABossRunGoesOnAsOftenAsThereArePrices) {
    const auto config = GetRemoteConfiguration<BossModeReviveConfig>();
    config->HasLimitedRevive = config->IsRevivingGiveGearsOrGold = true;
    // Each entry gives the price and the number of revives left, this one included: 25, 50 and 75
    // gems for the first three failures. The empty one stands for the fourth, which has no price,
    // so the offer hides.
    for (const char* expected : {"25 3", "50 2", "75 1", ""}) {
        // The failure is counted before the offer is made, because the price is picked by that
        // count.
        GameProgressManager::Instance()->IncrementFailCount();
        const auto offer = Instantiate(Assets::Load<BossReviveDiamondController>("run/BossRevive"));
        offer->Initialize([] {});
        const auto text = [&](const char* name) {
            return offer->Owner()->FindBelow(name)->GetComponent<Text>()->GetText();
        };
        EXPECT_EQ(offer->Owner()->IsActive(), *expected != 0);
        if (!*expected) continue;
        // Cuts the first six characters, the words before the number, so that only the number is
        // compared.
        EXPECT_EQ(text("Cost") + " " + text("RemainingText").substr(6), expected);
        EXPECT_TRUE(offer->Owner()->FindBelow("Extras")->IsActive());
    }
}

TEST_F(EndScreensTest, HowFarALostRunWentFillsTheNextChestToo) {
    GetRemoteConfiguration<DailyChestConfig>()->Enable = true;
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    GetDailyChestService()->Refresh();
    GetItemService()->Reward().AddPending(ItemNames::BlueCoins, 10, TransactionLocation::None);
    // The chest starts at 25 percent. No waves leave it there, four waves bring it to 50 and a
    // hundred fill it, with the surplus not shown beyond 100.
    GetData<DailyChestSave>()->ChestProgressPercent = 25;
    for (const int waves : {0, 4, 100}) {
        // Progress is earned before the screen opens, as the screen only shows what the service
        // has noted.
        GetDailyChestService()->EarnChestProgress(waves, false);
        const auto screen = Open<FailGameCanvasController>();
        EXPECT_EQ(screen->Owner()->FindBelow("WaveChestProgressBarRoot")->IsActive(), waves > 0);
        EXPECT_FALSE(screen->Owner()->FindBelow("IsMultiplayable")->IsActive()) << "no video doubles them";
        const auto fill = screen->Owner()->FindBelow("WaveChestProgressBarFill")->GetComponent<Image>();
        EXPECT_TRUE(StepUntil([&] { return fill->FillAmount() == 1; }));
        const auto openChest = screen->Owner()->FindBelow("ChestUnlockedElement");
        const auto percent = openChest->Parent()->FindBelow("ProgressText")->GetComponent<Text>();
        const std::string reached = waves == 4 ? "50%" : "100%";
        // Without waves the chest's bar is hidden and its text isn't waited for.
        EXPECT_TRUE(StepUntil([&] { return waves == 0 || percent->GetText() == reached; }));
        // Gives the chest a moment after the text has reached its end, since it opens as a result
        // of that.
        Engine::Step(0.1);
        EXPECT_EQ(openChest->IsActive(), waves == 100);
        screen->Close();
        StepUntil([] { return !Popup::TryGetActive<FailGameCanvasController>(); });
    }
}

TEST_F(EndScreensTest, DefeatOffersOneWayToGoOn) {
    // Opens a defeat screen and returns the names of the ways that are visible, joined together.
    // Two ways at once would give a text that matches no expected name, so each comparison also
    // proves that there is at most one.
    const auto offer = [&] {
        const auto screen = Open<FailGameCanvasController>();
        std::string shown;
        for (const char* way :
             {"RevivePremiumGemHelper", "ReviveRVObject", "ReviveDiamondButton", "ReviveBossDiamondButton"}) {
            if (screen->Owner()->FindBelow(way)->IsActive()) shown += way;
        }
        // The player's gems are shown where a way costs gems, so neither for the video nor where
        // nothing is offered.
        EXPECT_EQ(screen->Owner()->FindBelow("Gems")->IsActive(),
                  !shown.empty() && shown != "ReviveRVObject");
        EXPECT_EQ(screen->Owner()->FindBelow("Continue")->GetComponentInChildren<Text>()->GetText(),
                  shown.empty() ? "Continue" : "End run");
        // Replaces what a revive does, so the run itself stays as it is and only the kind of
        // revive is checked.
        screen->SetOnRevive([&](bool isPremium) {
            EXPECT_EQ(isPremium, shown == "RevivePremiumGemHelper") << "only that brings a gear, too";
        });
        screen->OnRevive();
        StepUntil([] { return !Popup::TryGetActive<FailGameCanvasController>(); });
        return shown;
    };
    const auto improvements = GetRemoteConfiguration<ReviveImprovementsConfig>();
    // The two gates are tried one at a time: first the shop's display closes the offer, then the
    // first level does, and with both ignored it appears.
    improvements->AlwaysShowRevive = improvements->IgnoreChapterLevelGate = true;
    improvements->IgnoreIAPShopDisplayGate = false;
    EXPECT_EQ(offer(), "");
    improvements->IgnoreIAPShopDisplayGate = true;
    improvements->IgnoreChapterLevelGate = false;
    EXPECT_EQ(offer(), "") << "it is the first level";
    improvements->IgnoreChapterLevelGate = true;
    EXPECT_EQ(offer(), "RevivePremiumGemHelper");
    GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>()->Enable = true;
    const auto progress = GameProgressManager::Instance();
    // The alternative takes the place of the premium offer once it is enabled, and its price
    // depends on the number of failures, which is raised before each screen.
    for (int death = 1; death <= 4; ++death) {
        progress->IncrementFailCount();
        EXPECT_EQ(offer(), death == 4 ? "" : "ReviveDiamondButton") << death;  // there are only three prices
    }

    const BossModeArgs args(Assets::Load<BossMissionSO>("campaign/bosses/Wolf"));
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Boss, &args);
    EXPECT_EQ(RewardedADButtonController::ModeSuffix(), "Boss");
    progress->IncrementFailCount();
    const auto boss = GetRemoteConfiguration<BossModeReviveConfig>();
    // Without the limit the configured option decides alone, so the three options can be tried
    // after the same failure.
    boss->HasLimitedRevive = false;
    boss->ReviveOption = ReviveOption::NO_REVIVE;
    EXPECT_EQ(offer(), "");
    boss->ReviveOption = ReviveOption::REVIVE_RV;
    EXPECT_EQ(offer(), "ReviveRVObject");
    boss->ReviveOption = ReviveOption::REVIVE_GEMS;
    EXPECT_EQ(offer(), "ReviveBossDiamondButton");
    // This goes before the option set above: the first failure in this mode offers the video, and
    // the next one offers gems as the option says.
    boss->FirstReviveIsRVThenGems = true;
    EXPECT_EQ(offer(), "ReviveRVObject");
    progress->IncrementFailCount();
    EXPECT_EQ(offer(), "ReviveBossDiamondButton");
}

// A screen can be left in one of two ways and once. The first choice counts, and whatever is
// pressed before it has closed is ignored, in the first half after a revive and in the second
// after going on.
TEST_F(EndScreensTest, DefeatIsLeftOrRevivedOnce) {
    int revived = 0;
    auto screen = Open<FailGameCanvasController>();
    EXPECT_THAT(screen->Owner()->FindBelow("WaveText")->GetComponent<Text>()->GetText(),
                testing::StartsWith("Wave 1/"));  // the same text as above the battlefield
    screen->SetOnRevive([&](bool) { ++revived; });
    const auto video =
        screen->Owner()->FindBelow("ReviveRVObject")->GetComponent<RewardedADButtonController>();
    // A video broken off doesn't use up the choice, as the next answer still revives.
    video->OnRewardedADCompleted->Raise(false);
    EXPECT_EQ(revived, 0) << "he hasn't seen it to its end";
    video->OnRewardedADCompleted->Raise(true);
    screen->OnRevive();
    screen->OnCollectPressed();
    EXPECT_EQ(revived, 1);
    EXPECT_EQ(left, 0);

    ASSERT_TRUE(StepUntil([] { return !Popup::TryGetActive<FailGameCanvasController>(); }));
    screen = Open<FailGameCanvasController>();
    screen->SetOnRevive([&](bool) { ++revived; });
    // The second press and the revive come without a step in between, so the screen is still there
    // to receive them and has to refuse by itself.
    screen->OnCollectPressed();
    screen->OnCollectPressed();
    screen->OnRevive();
    EXPECT_EQ(revived, 1);
    EXPECT_EQ(left, 1);
}

TEST_F(EndScreensTest, ARunMayGoOnByChanceAndNotInTheFirstLevels) {
    const auto service = BaseGameContext::Get<ReviveMechanicService>();
    const auto config = GetRemoteConfiguration<ReviveImprovementsConfig>();
    struct {
        int Level;
        double Draw;
        bool IsAlwaysShown, IsOffered;
    } const cases[] = {
        {1, 0.1, true, false}, {2, 0.4, false, true}, {2, 0.6, false, false}, {2, 0.6, true, true}};
    for (const auto& each : cases) {
        GetData<GameVariables>()->Level = each.Level;
        config->AlwaysShowRevive = each.IsAlwaysShown;
        // Fixes the random number, so the outcome follows from the table and not from luck.
        Random::Shared().Script({each.Draw});
        EXPECT_EQ(service->ReviveIsAvailable(), each.IsOffered) << each.Level << " " << each.Draw;
    }
}

}  // namespace
}  // namespace ombrik
