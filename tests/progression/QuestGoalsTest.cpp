/*
 * Checks which quest goals move, and by how much, when something is done through the game's own
 * classes. `ExpectQuestsMove` replaces the daily quests by ones built from `GOAL` rows, runs the
 * action and compares the progress; a row that expects 0 shows that the action doesn't count for a
 * similar goal. The fixtures provide a run with its fights, a board on which gears are dragged by
 * simulated input, and the game outside of a run. Steps within a test build on the state that the
 * earlier ones left, so they can't be reordered freely.
 */
#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "board/production/GearSpawnerController.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "run/blessings/BlessingsPopUp.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/rules/GameplayService.h"
#include "run/shop/RerollButton.h"
#include "sdk_bridge/GrindleHelper.h"
#include "tests/Board.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

// A quest's goal, and the progress that it is expected to make.
struct Goal {
    QuestGoalTypeTag Tag;
    // With an empty `Id` the quest is built with `UseID` off and isn't bound to a certain ID.
    std::string Type, Target, Id;
    int Moves;
};
// The goal's name is used twice, as the tag and as text, so the two can't differ. The other
// arguments fill `Target`, `Id` and `Moves` in this order.
#define GOAL(Type, ...) \
    Goal { QuestGoalType::Type, #Type, __VA_ARGS__ }

// Runs `play`, which uses the game's own classes, and checks the progress of the quests.
void ExpectQuestsMove(const char* what, const std::vector<Goal>& goals, const std::function<void()>& play) {
    SCOPED_TRACE(what);
    const auto service = GetActivityService();
    service->QuestsEnabled = true;
    // Owns the quests for the length of the call; the active group only gets plain pointers to
    // them. Its former quests are dropped and not put back.
    std::vector<std::unique_ptr<QuestSO>> quests;
    auto& active = service->GetTrack(QuestGroupType::Daily)->ActiveQuestGroup()->Quests;
    active.clear();
    for (const Goal& goal : goals) {
        auto& quest = *quests.emplace_back(std::make_unique<QuestSO>());
        quest.ID = goal.Type + goal.Target + goal.Id;
        quest.GoalType = goal.Type;
        quest.GoalTag = goal.Tag.id;
        quest.GoalTarget = goal.Target;
        quest.UseID = !goal.Id.empty();
        quest.GoalID = goal.Id;
        // Far out of reach, so that no action here completes a quest and its plain count can be
        // compared.
        quest.GoalAmount = 1'000'000;
        // The ID is made from the goal, so it repeats when a later call has the same row. The
        // reset keeps earlier progress out of the new count.
        quest.ResetProgression();
        active.push_back(&quest);
    }
    play();
    for (std::size_t i = 0; i < goals.size(); ++i)
        EXPECT_EQ(quests[i]->GetProgression(), goals[i].Moves) << quests[i]->ID;
    // The pointers must leave the group before `quests` ends with this function, otherwise the
    // next report would reach destroyed quests.
    active.clear();
}

class QuestGoalsInARunTest : public VariantTest {
protected:
    QuestGoalsInARunTest() { Start(); }
    // Makes a troop on the enemy's side and kills it through its own `HealthController`. The short
    // `Play` lets the fall be handled before the progress is compared.
    static void KillEnemy(const char* kind) {
        Assets::Load<ScriptableTroop>(std::string("battle/troops/") + kind)
            ->InstantiateAndInitializeTroop(false, 10, 1, 1, SuperHyperTier::None)
            ->HealthController->InstantKillThis();
        Play(0.1);
    }
    // Reports the end of a run without playing to it, so one test can win and lose several times.
    static void Finish(bool isWin) { GetSaveGameService()->TrackEndGame(isWin, true); }
};

TEST_F(QuestGoalsInARunTest, WhatAPlayerDoesInARunCounts) {
    ExpectQuestsMove("a reroll", {GOAL(RepeatAction, "ReRoll", "", 1), GOAL(ItemConsume, "GoldCoins", "", 5)},
                     [] {
                         GameWorldStatsManager::Instance()->SetCoins(100);
                         const auto button = PurchaseShopController::OpenShop()->RerollButton();
                         // Read before the press, since the price may change with it. The rest up
                         // to 5 is spent directly, so the expected 5 holds for a cheaper reroll
                         // too: at a price of 2, another 3 coins go.
                         const int cost = button->CurrentCost();
                         button->TryReroll();
                         if (cost < 5) GameWorldStatsManager::Instance()->TrySpendCoins(5 - cost);
                     });
    Fight();
    ASSERT_TRUE(
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Combat; }));
    ExpectQuestsMove("coins are found", {GOAL(ItemCollect, "GoldCoins", "", 4)},
                     [] { GameWorldStatsManager::Instance()->CollectCoins({}, 4, CoinSource::GENERIC); });
    // One fall counts for any enemy and for its own kind, but not for another kind.
    // `EntityDestroyBossLevel` stays at 0 here and moves at the end of the test, when the same
    // Caveman falls in boss mode.
    ExpectQuestsMove("a fighter falls",
                     {GOAL(EntityDestroy, "Any", "", 1), GOAL(EntityDestroy, "Grunt", "", 1),
                      GOAL(EntityDestroy, "Ranger", "", 0), GOAL(MiniBossDestroyed, "", "", 0),
                      GOAL(EntityDestroyBossLevel, "", "", 0)},
                     [] { KillEnemy("Caveman"); });
    ExpectQuestsMove("a mini-boss falls", {GOAL(MiniBossDestroyed, "", "", 1)},
                     [] { KillEnemy("DemonKing"); });
    ExpectQuestsMove("a fight is won", {GOAL(WaveFinished, "", "", 1)}, [] {
        // Repeated until the shop is back, because more enemies may still come after the first
        // have fallen. The loop runs over a copy of the list, which the kills may change.
        EXPECT_TRUE(StepUntil([] {
            for (const auto& enemy :
                 std::vector(CharacterManagerContainer::Instance()->EnemyManager->AllCharacters()))
                enemy->HealthController->InstantKillThis();
            return IsInShop();
        }));
    });
    ExpectQuestsMove(
        "a level is won",
        {GOAL(LevelsWon, "", "", 1), GOAL(LevelsWon, "", "bossLevel", 0), GOAL(LevelsWonInARow, "", "", 1)},
        [] { Finish(true); });
    ExpectQuestsMove("a lost run is taken up again", {GOAL(Revive, "", "", 1)}, [] {
        Run().CheatLoseFight();
        // The popup of the defeat needs some frames to appear, and the revive is done through it
        // as a player would do it.
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
        Popup::TryGetActive<FailGameCanvasController>()->OnRevive();
    });

    const auto boss = GetBossModeService()->GetBossMissions().front();
    // Handed over by pointer, so it is a local of the whole test and stays valid during the steps
    // in boss mode.
    const BossModeArgs args(boss);
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Boss, &args);
    ExpectQuestsMove("a boss is beaten", {GOAL(LevelsWon, "", "", 1), GOAL(LevelsWon, "", "bossLevel", 1)},
                     [] { Finish(true); });
    // Watches the reports themselves, as a quest at 0 would look the same after its streak had
    // been ended. The connection lasts until the test is over and so covers the last step, too.
    const ScopedConnection counted = QuestReports::Counted.Add([](QuestGoalTypeTag goal, int, int) {
        EXPECT_NE(goal.id, QuestGoalType::LevelsWonInARow.id) << "a boss who wins ends no streak";
    });
    Finish(false);
    ExpectQuestsMove("somebody falls before a boss", {GOAL(EntityDestroyBossLevel, "", "", 1)},
                     [] { KillEnemy("Caveman"); });
}

TEST_F(QuestGoalsInARunTest, TheButtonOfAQuestLeadsToWhereItIsPlayed) {
    GetData<GameVariables>()->FirstTutorial = true;
    LeaveRun();
    const auto menu = GetMainMenuScreen();
    for (const auto& [destination, tab] : {std::pair(CTAType::Deck, TabId::Deck),
                                           {CTAType::Skill, TabId::Skill},
                                           {CTAType::Summon, TabId::Gacha},
                                           {CTAType::Boss, TabId::Boss},
                                           {CTAType::Shop, TabId::IAPShop},
                                           {CTAType::Menu, TabId::Root}}) {
        // Unlocked beforehand, so that only the destination of the button is tested and not the
        // lock of its tab.
        menu->TabsController()->UnlockTab(tab);
        GetActivityService()->ExecuteCTA(destination);
        EXPECT_EQ(menu->CurrentTab(), tab);
    }
    // This destination opens a popup instead of a tab, and it takes some frames to do so.
    GetActivityService()->ExecuteCTA(CTAType::Blessings);
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<BlessingsPopUp>()); }));
}

class QuestGoalsOnTheBoardTest : public BoardTest {
protected:
    // Moves a gear from its place to `to` by press, move and release, both points translated from
    // the world to pixels. The first move is short and followed by a pause, so that the gear is in
    // hand before it is led away. The last wait lets the board settle before the quests are
    // compared.
    static void Drag(const GearController& gear, Vec3 to) {
        const auto pixels = [](Vec3 place) {
            const Vec3 point = Camera::Main()->WorldToScreen(place);
            return Vec2{point.X, point.Y};
        };
        Input::Press(pixels(gear.Position()));
        Input::Move(pixels(gear.Position()) + Vec2{0, 30});
        Wait(0.1);
        // A gear in hand hovers above the pointer by `HeightInHand`. The pointer therefore aims
        // lower by that much, so that the gear itself arrives at `to`.
        Input::Move(pixels(to - Vec3{0, GearPlacementModule::HeightInHand(), 0}));
        Wait(0.2);
        Input::Release();
        Wait(1);
    }
};

TEST_F(QuestGoalsOnTheBoardTest, WhatAPlayerDoesWithGearsCounts) {
    // The dot leaves peg 1 empty. The first drag goes from 0 to that peg, the second from there
    // onto the equal gear at 2.
    Place("Caveman . Caveman");
    ExpectQuestsMove("a gear is put down",
                     {GOAL(RepeatAction, "PlaceGears", "", 1), GOAL(RepeatAction, "MergeGears", "", 0)}, [] {
                         Drag(*GearAt(0, 0), Board().AllPegs[{1, 0}]->RestingPosition());
                     });
    // Dropping a gear onto its like is a merge alone; it must not count as putting one down as
    // well.
    ExpectQuestsMove("two become one",
                     {GOAL(RepeatAction, "MergeGears", "", 1), GOAL(RepeatAction, "PlaceGears", "", 0)},
                     [] { Drag(*GearAt(1, 0), GearAt(2, 0)->Position()); });

    // Two pairs with an empty peg between them: Caveman at 0 next to a Spinner, and Fire at 4 next
    // to the other.
    Place("Caveman Spinner . Spinner Fire");
    // Keeps an enemy on the field through both releases.
    Assets::Load<ScriptableTroop>("battle/troops/DummyTarget")
        ->InstantiateAndInitializeTroop(false, 1e6f, 1, 1, SuperHyperTier::None);  // neither side can kill it
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // Feeds energy by hand until the gear has released once, so that exactly one release counts;
    // the limit of 500 ticks keeps a gear that never releases from hanging the test. The gear must
    // not have released anything before, or no tick is given.
    const auto release = [](int x) {
        const auto spawner = GearAt(x, 0)->As<GearSpawnerController>();
        for (int tick = 0; tick < 500 && spawner->NumberOfReleases() == 0; ++tick) {
            spawner->TakeEnergyTick();
            Wait(0.1);
        }
    };
    ExpectQuestsMove("a gear releases a fighter",
                     {GOAL(EntitySpawn, "Grunt", "", 1), GOAL(EntitySpawn, "Gear", "", 0)},
                     [&] { release(0); });
    // The target tells the two kinds of release apart: the Caveman's fighter counts as `Grunt` and
    // the spell as `Gear`, neither as both.
    ExpectQuestsMove("a gear casts a spell",
                     {GOAL(EntitySpawn, "Grunt", "", 0), GOAL(EntitySpawn, "Gear", "", 1)},
                     [&] { release(4); });
}

class QuestGoalsAtHomeTest : public GameTest {
protected:
    static std::vector<RewardData> Give(ItemNames item, double amount) {
        return GetItemService()->Reward().Claim(item, amount, TransactionLocation::Packs);
    }
    // Returns the very gear that was claimed, so a test can go on using it. An empty claim throws
    // at `at(0)`, and an item that is no `Gear` gives null.
    static std::shared_ptr<Gear> GiveGear(ItemNames gear) {
        return std::dynamic_pointer_cast<Gear>(Give(gear, 1).at(0).Item);
    }
};

TEST_F(QuestGoalsAtHomeTest, WhatAPlayerDoesAtHomeCounts) {
    auto& upgrades = GetGearService()->UpgradeSystem();
    // The summon manager may appear some frames after the start, and its banner is needed further
    // down.
    ASSERT_TRUE(StepUntil([] { return bool(SummonManager::Instance()); }));
    ExpectQuestsMove("gems come and go",
                     {GOAL(ItemCollect, "Diamonds", "", 30), GOAL(ItemConsume, "Diamonds", "", 10),
                      GOAL(ItemCollect, "BlueCoins", "", 0)},
                     [] {
                         Give(ItemNames::Diamonds, 30);
                         GetWallet()->Consume(ItemNames::Diamonds, 10, TransactionLocation::Summon);
                     });
    // Given outside of the checked steps, and used by the next two: it first grows and then eats.
    const auto eater = GiveGear(ItemNames::GearViking);
    // Levels are counted one by one, so a single call for two of them moves the goal by 2.
    ExpectQuestsMove("a gear grows", {GOAL(GearLevelUp, "", "", 2), GOAL(GearRankUp, "", "", 1)}, [&] {
        upgrades.LevelUpGear(*eater, 2);
        upgrades.RankUpGear(*eater);
    });
    // All three gears count as sacrificed; the dummy among them also moves the goal of its own.
    ExpectQuestsMove("gears are fed", {GOAL(GearSacrifice, "", "", 3), GOAL(DummySacrifice, "", "", 1)}, [&] {
        upgrades.FeedGear(eater, {GiveGear(ItemNames::GearCaveman), GiveGear(ItemNames::GearCaveman),
                                  GiveGear(ItemNames::GearDummyUncommon)});
    });
    ExpectQuestsMove("a skill is learnt", {GOAL(SkillTreeUpgrade, "", "", 1)}, [] {
        const auto tree = SkillTreeManager::Instance();
        // The row must exist, as its index is dereferenced without a check.
        tree->PurchaseLastSkillInColumn(0, tree->TypeOfRow(*tree->TryGetRowIndex(0, 0)));
    });
    auto& banner = *SummonManager::Instance()->GetBannerByID("basic_summon");
    ExpectQuestsMove("ten gears are summoned",
                     {GOAL(GearSummoned, "", "", 10), GOAL(GearSummoned, "", "basic_summon", 10),
                      GOAL(GearSummoned, "", "epic_summon", 0), GOAL(x10Used, "", "", 1),
                      GOAL(CommonGearSummoned, "", "", 1), GOAL(UncommonGearSummoned, "", "", 1),
                      GOAL(RareGearSummoned, "", "", 1), GOAL(EpicGearSummoned, "", "", 1),
                      GOAL(LegendaryGearSummoned, "", "", 0)},
                     [&] {
                         // The rewards are chosen here instead of drawn, one for each of the four
                         // lower rarities, so the result doesn't hang on luck. The number of
                         // summoned gears comes from the 10 that is passed, not from the four
                         // rewards.
                         std::vector<RewardData> rewards;
                         for (const ItemNames gear : {ItemNames::GearMissile, ItemNames::GearUZI,
                                                      ItemNames::GearTNT, ItemNames::GearZapper})
                             rewards.push_back({GiveGear(gear), 1, {}});
                         SummonManager::Instance()->Summon(banner, 10, rewards);
                     });
    ExpectQuestsMove(
        "a chest is opened",
        {GOAL(ChestOpen, "ChestWood", "", 1), GOAL(ChestOpen, "UNDEFINED", "", 1),
         GOAL(ChestOpen, "ChestGold", "", 0)},
        [] { GetDailyChestService()->ClaimChest(ItemNames::ChestWood, TransactionLocation::Freebies); });
    ExpectQuestsMove("a blessing begins", {GOAL(ActivateBlessing, "", "", 1)}, [] {
        BaseGameContext::Get<BlessingsService>()->ActivateBlessing(*GetData<BlessingsData>()->Blessings[0]);
    });
    ExpectQuestsMove("a video is watched", {GOAL(WatchRV, "", "", 1)}, [] {
        // The callback writes to this local, so the step has to wait for it before the variable
        // goes out of scope.
        bool isOver = false;
        GrindleHelper::WatchVideo("anything", [&](bool) { isOver = true; });
        EXPECT_TRUE(StepUntil([&] { return isOver; }));
    });
}

TEST_F(QuestGoalsAtHomeTest, ADayCountsWhenTheGameStartsNotWhileItStaysOpen) {
    // Lets the network's time arrive first, since the dates below are taken from it. The result
    // isn't checked.
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    // Unlocked before the quests are swapped, so that whatever this sets off isn't part of the
    // count.
    GetFeatureUnlockerService()->StoreUnlock(ActivityService::MissionsUnlockId);
    GetActivityService()->UnlockQuests();
    ExpectQuestsMove("the lobby is visited on two days", {GOAL(RepeatAction, "PlayDayInARow", "", 1)}, [] {
        for (int visit = 0; visit < 2; ++visit) {
            // Before each visit the last launch is set to yesterday, so by its date the second
            // visit would count as well. Only 1 is expected, because the game hasn't been started
            // again in between.
            LocalValues::SetDate("Quests_lastTime_launched", Realtime::UtcNow() - TimeSpan::FromDays(1));
            GetActivityService()->TryToActivateQuestsSystem();
            if (visit > 0) continue;
            EXPECT_EQ(LocalValues::GetDate("Quests_lastTime_launched", {}).Date(), Realtime::UtcNow().Date())
                << "further starts of the day don't count";
        }
    });
}

}  // namespace
}  // namespace ombrik
