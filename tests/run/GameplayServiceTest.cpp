/*
 * Checks the rules that decide what a run gives and demands: which modules a mode offers, where
 * the campaign goes after a win, what bosses pay, how tables answer beyond their end and how
 * health changes. The tests write the starting place straight into saves or remote config, call
 * the rule, and read the result back from the same shared records. Those records are shared, so
 * order matters: config is re-read with OnRead after its text changes, and pending rewards are
 * emptied between two payments.
 */
#include "run/rules/GameplayService.h"

#include "actions/blessings/BlessingsService.h"
#include "common/config/Difficulty.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "items/skills/CurrencyService.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/difficulty/DefaultModeModeDifficultySettings.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/timers/Timer.h"
#include "run/bookkeeping/ChapterRewardsManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "run/generation/ScriptableLevel.h"
#include "run/rules/ABaseMode.h"
#include "tests/modes/Run.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

class GameplayServiceTest : public RunTest {
protected:
    // Replaces the mode that the fixture started with. The arguments lie on the stack and are
    // passed by address, so the pointer is good only while this call runs.
    void SetBoss(const std::string& name) {
        const auto mission = Assets::Load<BossMissionSO>("campaign/bosses/" + name);
        const BossModeArgs args(mission);
        service->SetModeAsync(GameplayMode::Boss, &args);
    }
    // Copies the rewards before it clears them, so a second call gives only what was added since
    // the first.
    std::vector<PendingReward> TakePending() {
        const auto rewards = GetItemService()->Reward().GetPendingRewards();
        GetItemService()->Reward().ClearPendingRewards();
        return rewards;
    }
};

TEST_F(GameplayServiceTest, AModeHasItsModulesUntilTheNextOneIsSet) {
    EXPECT_EQ(service->GetMode(GameplayMode::Default), service->GetCurrentMode());
    EXPECT_EQ(service->GetMode(GameplayMode::NotDefined), nullptr);
    // Two kinds of absence: NotDefined is a known value without a mode and gives null, while a
    // number outside the known ones throws.
    EXPECT_THROW(service->GetMode(static_cast<GameplayMode>(3)), OutOfRangeError);
    const auto fights = Mode().TryGetModuleOfType<IFightModeModule>();
    EXPECT_TRUE(fights);
    EXPECT_FALSE(Mode().TryGetModuleOfType<IReviveModeModule>());
    service->SetModeAsync(GameplayMode::Default);
    // The handle was taken from the mode that has just been replaced. It turns false by itself
    // when its module goes, so code that keeps one has to test it again.
    EXPECT_FALSE(fights);
    EXPECT_TRUE(Mode().TryGetModuleOfType<IFightModeModule>());
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(GameplayServiceTest, ARunSaysHowFarItIsAndPaysWhenItIsLost) {
    // The index counts from zero, so 5 is the sixth of six fights. The two shares are the progress
    // before this fight, 5/6, and after it, 6/6.
    Progress().SetFightIndex(5);
    EXPECT_EQ(Get<IProgressIndicatorModeModule>().GetProgressText(), "Wave 6/6");
    EXPECT_THAT(Get<IProgressIndicatorModeModule>().GetProgressPercent(), Pair(5 / 6.0f, 1.0f));
    Get<IRewardModeModule>().GivePendingRewards(0.5f);
    EXPECT_EQ(TakePending().at(0).Location, static_cast<int>(TransactionLocation::LevelLosingRewards));
}

TEST_F(GameplayServiceTest, AWonRunOpensTheNextLevelAndAfterTheLastOneTheCampaignBeginsAnew) {
    // Puts the save at a given place, wins there and returns the new place. The fails are set to 2
    // before each win, so that the check for zero further down proves a reset.
    const auto win = [this](int scene, int level) {
        params->SceneOn = scene;
        variables->Level = level;
        params->NumFails = 2;
        service->GetCurrentMode()->OnWinFight();
        return std::pair(params->SceneOn, variables->Level);
    };
    EXPECT_THAT(win(0, 0), Pair(0, 1));
    const auto& chapters = CurrentChaptersProgression()->Chapters;
    EXPECT_THAT(win(0, static_cast<int>(chapters[0]->Levels.size()) - 1), Pair(1, 0));
    EXPECT_EQ(GetData<SharedData>()->Chapter, 2);
    // The campaign has three chapters here. Winning the last level of the third goes back to scene
    // 0 and adds 3 to OverScene, 3 + 3 = 6; the chapter number goes on from there: 6 + 0 + 1 = 7.
    params->OverScene = 3;
    const auto levels = chapters.back()->Levels;
    EXPECT_THAT(win(2, static_cast<int>(levels.size()) - 1), Pair(0, 0));
    EXPECT_EQ(params->OverScene, 6);
    EXPECT_EQ(GetData<SharedData>()->Chapter, 7);
    // Three wins were counted, and two of them ended a chapter, which leaves two chapter rewards
    // pending.
    EXPECT_EQ(params->AnalyticsTracking, 3);
    EXPECT_EQ(params->NumFails, 0);
    EXPECT_EQ(GetData<ChapterSave>()->ChapterRewardsPending, 2);

    params->SceneOn = 7;  // saved when the campaign was longer
    variables->Level = 99;
    EXPECT_EQ(Mode().GetLevelOn(), levels.back());
}

TEST_F(GameplayServiceTest, DefeatsAskForStrongerGearsOnlyIfTheLobbyShowedTooFew) {
    // The using declaration makes the inherited function callable from the test; no object of this
    // type is ever made.
    struct Hints : ABaseMode {
        using ABaseMode::HintAfterDefeat;
    };
    // The first call asks for a hair more than the player has, which is not enough to blame his
    // gears. The second asks for more than double, and the added 1000 keeps the gap wide even if
    // he has no power at all.
    const double own = GetGearService()->GetTotalPower();
    EXPECT_EQ(Hints::HintAfterDefeat(own + 0.001, nullptr), Localization::GetTranslation("l_FailHint_Board"));
    EXPECT_EQ(Hints::HintAfterDefeat(2 * own + 1000, nullptr),
              Localization::GetTranslation("l_FailHint_GearNotPowerfulEnough"));
}

TEST_F(GameplayServiceTest, ABossPaysWhoeverBeatsHimAndThenRests) {
    SetBoss("Wolf");
    const auto& boss = Mode();
    EXPECT_EQ(boss.GetChapterSettings()->ID, "BossWolf");
    EXPECT_THAT(Progress().AllStructureIndices(), ElementsAre(4));
    // The text is compared as a whole, so the order of the keys counts. Its current_level starts
    // at one, while GetChapterLevel below gives 0 for the same state.
    EXPECT_EQ(Get<IAnalyticsModeModule>().CollectExtraEventData().At("boss").AsString(),
              R"({"id":"Wolf","current_level":1,"max_level":10,"revive_count":0,"ng_level":0})");
    params->NumFails = 2;

    // A boss who is not beaten pays nothing and keeps his level, unlike a lost campaign run, which
    // pays for the part that was done.
    Get<IRewardModeModule>().GivePendingRewards(0.3f);
    EXPECT_THAT(TakePending(), IsEmpty());
    EXPECT_EQ(boss.GetChapterLevel(), 0);
    service->GetCurrentMode()->OnWinFight();
    Get<IRewardModeModule>().GivePendingRewards(1);
    EXPECT_THAT(
        TakePending(),
        ElementsAre(
            PendingReward{ItemNames::BlueCoins, 3000, static_cast<int>(TransactionLocation::BossRewards)},
            PendingReward{ItemNames::GreenCoins, 15, static_cast<int>(TransactionLocation::BossRewards)}));
    EXPECT_EQ(boss.GetChapterLevel(), 1);
    EXPECT_EQ(params->NumFails, 0);
    EXPECT_TRUE(Timer::TryGet("BossWolf"));
}

TEST_F(GameplayServiceTest, ABossPaysWhatHisPagePromises) {
    SetBoss("Wolf");
    const auto wolf = Assets::Load<BossMissionSO>("campaign/bosses/Wolf");
    using Amounts = std::vector<std::pair<ItemNames, double>>;
    for (int level = 0; level < 12; ++level) {
        Amounts promised, paid;
        // The promise is read before the payment, because paying can move the boss on and change
        // what he offers next.
        for (const auto& reward : GetBossModeService()->ProgressionSubService().GetNextRewards(*wolf))
            promised.emplace_back(reward.Item, reward.Amount);
        Get<IRewardModeModule>().GivePendingRewards(1);
        for (const auto& reward : TakePending()) paid.emplace_back(reward.Id, reward.Amount);
        EXPECT_EQ(paid, promised) << level;
    }
}

TEST_F(GameplayServiceTest, ABossGoesOnInTiersAndOpensTheNextOne) {
    auto& progression = GetBossModeService()->ProgressionSubService();
    const auto wolf = Assets::Load<BossMissionSO>("campaign/bosses/Wolf");
    const auto robot = Assets::Load<BossMissionSO>("campaign/bosses/Robot");
    // The wins add up over the calls: 4, 5, 10, 39, 40 and 41 in the end.
    const auto beat = [&](int times) {
        while (times-- > 0) progression.IncrementBossLevel(*wolf);
    };
    beat(4);
    EXPECT_TRUE(progression.IsLock(*robot));
    beat(1);
    EXPECT_FALSE(progression.IsLock(*robot));
    EXPECT_EQ(progression.GetLevelEquivalent(*robot), 10);
    beat(5);
    EXPECT_EQ(progression.GetHardModeLevel(*wolf), 1);
    EXPECT_EQ(progression.GetCurrentLevel(*wolf), 0);
    EXPECT_EQ(progression.GetLevelEquivalent(*wolf), 10) << "he is as strong as the next boss";
    beat(29);
    EXPECT_TRUE(progression.GetHardModeRecentlyUnlocked(*wolf));
    beat(1);
    EXPECT_TRUE(progression.GetHardModeRecentlyUnlocked(*wolf))
        << "the last of all tiers ends like the others";
    // Four tiers of ten levels make 40 wins. The 41st opens no fifth tier: the tier stays at 3,
    // its count goes on to 11 (30 + 11 = 41), and the current level stops at 9, the last one
    // counted from zero.
    EXPECT_EQ(progression.GetFinishedTiers(*wolf), 4);
    beat(1);
    EXPECT_FALSE(progression.GetHardModeRecentlyUnlocked(*wolf));
    EXPECT_EQ(progression.GetHardModeLevel(*wolf), 3);
    EXPECT_EQ(GetData<BossSave>()->BossProgress.at("Wolf"), 11);
    EXPECT_EQ(progression.GetCurrentLevel(*wolf), 9);
}

// Such as one in the account of an older game, to which a login leads.
TEST_F(GameplayServiceTest, ABossWhoWasBeatenBeforeThereWereTiersHasANextOneRightAfterALogin) {
    // Ten wins without any tier are written straight into the save; raising the player change then
    // has to turn them into the first hard tier.
    GetData<BossSave>()->BossProgress["Wolf"] = 10;
    NakamaManager::OnPlayerChanged().Raise();
    EXPECT_EQ(GetData<BossSave>()->GetHardModeLevel("Wolf"), 1);
}

TEST_F(GameplayServiceTest, TheCampaignsTablesGoOnRising) {
    const auto record = GetRemoteConfiguration<ABDifficultyByLevel>();
    const DefaultModeModeDifficultySettings difficulty;
    const int last = static_cast<int>(record->RequiredPlayerPower.size()) - 1;
    // Beyond its end the table rises by a fixed step from its last entry: 23 levels further at 30
    // each make 690. The gear table below rises by 2 for the first level past its end.
    EXPECT_EQ(difficulty.GetRequiredPlayerPower(last + 23), record->RequiredPlayerPower[last] + 690);
    EXPECT_EQ(difficulty.GetMinimumGearPower(static_cast<int>(record->MinimumGearPower.size())),
              record->MinimumGearPower.back() + 2);
    record->EnemySpawnModifierJson = R"([{"StartLevel": 10, "StartWave": 3, "ModifiersByWave": [5]},
                                         {"StartLevel": 0, "StartWave": 0, "ModifiersByWave": [1, 2]}])";
    record->OnRead();
    // Level 12 belongs to the row that starts at 10, and wave 1 lies before its StartWave, so the
    // answer is 0 and not a value from the row of level 0. Waves past the end of a row keep its
    // last value, here 5 and 2.
    EXPECT_EQ(difficulty.GetEnemySpawnModifier(12, 1), 0);
    EXPECT_EQ(difficulty.GetEnemySpawnModifier(12, 7), 5);
    EXPECT_EQ(difficulty.GetEnemySpawnModifier(5, 9), 2);
}

TEST_F(GameplayServiceTest, WeakPlayersMeetStrongerEnemies) {
    const auto record = GetRemoteConfiguration<ABDifficultyByLevel>();
    record->MinimumGearPower = {100};
    record->MaximumGearPower = {200};
    record->PowerThreshold = 100;
    record->LevelSpecificWavePowerMultiplerJson = R"([{"Level": 0, "Values": [1, 2]}])";
    record->OnRead();
    // Cutting the fraction keeps the requirement from lying above the player's real power, so the
    // first case has no shortfall.
    const int power = static_cast<int>(GetGearService()->GetTotalPower());
    const auto powerOf = [&](int required, int fight) {
        record->RequiredPlayerPower = {required};
        Progress().RecalculateFightPower(Mode());
        return Progress().AllFights()[fight]->FightGearPower;
    };
    // Without a shortfall the enemies have the minimum of 100. A shortfall of 50, half the
    // threshold, gives 150, halfway to the maximum, and one of 500 stops at 200.
    EXPECT_EQ(powerOf(power, 0), 100);
    EXPECT_EQ(powerOf(power + 50, 0), 150);
    EXPECT_EQ(powerOf(power + 500, 0), 200);
    EXPECT_EQ(powerOf(power, 5), 200);  // the row has fewer entries than the run has fights
}

TEST_F(GameplayServiceTest, WoundsStayFromFightToFight) {
    const auto stats = GameWorldStatsManager::Instance();
    const auto state = GameStateManager::Instance();
    stats->Init();
    EXPECT_EQ(stats->Coins(), 15);
    EXPECT_FALSE(stats->TrySpendCoins(16));
    EXPECT_TRUE(stats->TrySpendCoins(15));
    state->SetGameState(GameState::Store);
    state->SetGameState(GameState::Combat);
    // The sign does not matter: -3 costs three lives just as 7 costs seven below.
    stats->TakeDamage(-3);
    EXPECT_EQ(Get<IPlayerHealthModeModule>().GetLivesLostLastFight(), 3);
    state->SetGameState(GameState::Transition);
    state->SetGameState(GameState::Store);
    EXPECT_EQ(stats->CurrentHealth(), 7);
    stats->TakeDamage(7);
    // From 0 the revival gives back 5, half of the full 10.
    Get<IPlayerHealthModeModule>().Revive();
    EXPECT_EQ(stats->CurrentHealth(), 5);
    // A failed game ends the wounds: the next shop starts with full health, which now includes the
    // skill, 10 + 2 = 12.
    state->SetGameState(GameState::FailGame);
    GetCurrencyService()->SkillIDDictionary.at(SkillID::PlayerHealth)->SetValue(2);
    state->SetGameState(GameState::Store);
    EXPECT_EQ(stats->CurrentHealth(), 12);
}

TEST_F(GameplayServiceTest, ABlessingOfHealthHelpsInTheMiddleOfARun) {
    const auto stats = GameWorldStatsManager::Instance();
    GameStateManager::Instance()->SetGameState(GameState::Store);
    stats->TakeDamage(8);
    BlessingData& health = *GetData<BlessingsData>()->Blessings[static_cast<int>(BlessingType::Health)];
    BaseGameContext::Get<BlessingsService>()->ActivateBlessing(health);
    // The blessing adds 3 to the maximum and to the current health, 2 + 3 = 5. When it ends, the
    // maximum falls back to 10, but the 5 stay because they fit below it.
    EXPECT_EQ(stats->MaxHealth(), 13);
    EXPECT_EQ(stats->CurrentHealth(), 5);
    health.Timer->Complete();
    EXPECT_EQ(stats->MaxHealth(), 10);
    EXPECT_EQ(stats->CurrentHealth(), 5);
}

}  // namespace
}  // namespace ombrik
