/*
 * Plays boss missions, the tower and a campaign run from the shop to the win or defeat, and checks
 * what is left behind in saves, wallet, popups and lobby. The helpers choose a mode, enter
 * gameplay and bring the run to a certain shop; the tests then fight, cheat or leave. Nothing
 * moves on without Play, Step or StepUntil, so each result that takes time is awaited by stepping
 * the engine. Saves and configuration that shape a run are changed before it is entered.
 */
#include "actions/perks/PerkService.h"
#include "actions/perks/PerkView.h"
#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "liveops/SaveHandler.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/tower/FactionPanel.h"
#include "modes/tower/TowerEnvironment.h"
#include "modes/tower/TowerMode.h"
#include "modes/tower/TowerModeService.h"
#include "modes/tower/TowerModules.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/players/LeaderboardManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/ui/Text.h"
#include "progression/battlepass/BattlePassSave.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/MainBattlePassInstance.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/ScriptableLevel.h"
#include "run/hud/CheckpointPopup.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/MiniBossCanvasController.h"
#include "run/hud/MiniBossCollectableHead.h"
#include "run/hud/PerkSelectionPopup.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/Grindle.h"
#include "tests/Board.h"
#include "tests/modes/Tower.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

// Whole runs by other rules than the campaign's.
class ModeRunTest : EventDay, public VariantTest {
protected:
    // EventDay is the first base and so is constructed before VariantTest and this body. The short
    // run at the start is left again, so that each test begins outside of one.
    ModeRunTest() {
        Start();
        GetData<GameVariables>()->FirstTutorial = true;
        LeaveRun();
    }
    // The mode has to be set before the change to gameplay. It doesn't wait for the shop, because
    // a tower that is already climbed shows the win popup instead; callers wait for what they
    // expect.
    static void EnterTower() {
        OpenTower();
        GetTowerModeService()->Save().IsFirstOpening = true;  // he has read its introduction
        Service().SetModeAsync(std::make_shared<TowerMode>());
        ModeManager::ChangeTo<Gameplay>();
    }
    static void EnterBossMission() {
        const auto mission = Assets::Load<BossMissionSO>("campaign/bosses/Wolf");
        // Handed over by address, so it has to live until the call below has returned.
        const BossModeArgs args(mission);
        Service().SetModeAsync(GameplayMode::Boss, &args);
        ModeManager::ChangeTo<Gameplay>();
        StepUntil(IsInShop);
    }
    static void GoToBoss() {
        EnterBossMission();
        // Fights count from zero, so the boss stands in the one before FightCount.
        GoToShopOf(GameProgressManager::Instance()->FightCount() - 1);
    }
    // Progress and structure are both changed before the mission is entered, since the run is
    // built from them. Index 3 is the fourth fight.
    static void GoToMiniBoss() {
        GetData<BossSave>()->BossProgress["Wolf"] = 4;  // one comes in the fourth fight
        GetData<BossSave>()->Save();
        Assets::Load<ScriptableLevel>("campaign/bosses/levels/Wolf/Feast")->allStructures[0] =
            Assets::Load<ScriptableTroop>("battle/troops/DemonKing");
        EnterBossMission();
        GoToShopOf(3);
    }
    static void LetStructureReachTheCastle() {
        Fight();
        Play(0.5);
        // Puts it one unit beyond the left edge of the view instead of waiting for it to walk
        // there.
        Structure()->Owner()->SetPosition({CameraManager2D::Instance()->GetLeftBound() - 1, 0, 0});
    }
    static Ref<EnemyStructureController> Structure() { return Scenes::FindFirst<EnemyStructureController>(); }
    static void BeatStructure() {
        Fight();
        Play(0.5);
        // A perk may be offered before the fight goes on, and the selection has to be answered
        // first. Without an offer this goes straight to the blow.
        if (Popup::TryGetActive<PerkSelectionPopup>()) TakeAPerk();
        Structure()->HealthController()->KillThis();
        Play(0.5);
    }

    // Waits until the shop has closed and the player has got a perk.
    static void TakeAPerk() {
        StepUntil([] { return !Scenes::FindAll<PerkSelectionView>().empty(); });
        Scenes::FindAll<PerkSelectionView>().at(0)->Click();
    }

    // Looks the module up in the current mode at each call, so it needs a running mode that has
    // perks. The tests here use it in the tower.
    static PerkService& Perks() {
        return Service().GetCurrentMode()->TryGetModuleOfType<IPerkModeModule>()->PerkService();
    }

    static GameplayService& Service() { return *BaseGameContext::Get<GameplayService>(); }
};

TEST_F(ModeRunTest, ABossMissionEndsWithItsBoss) {
    GoToBoss();
    EXPECT_EQ(Structure()->Owner()->GetComponent<TroopController>()->Troop->ID, "WolfBoss");
    EXPECT_TRUE(CameraManager2D::Instance()->IsInBounds(Structure()->Owner()->Position()));
    BeatStructure();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
    Play(1);
    const auto leaderboard = NakamaManager::Instance()->LeaderboardManager()->GetLeaderboardAroundUser(
        "boss_killed_leaderboard", 1);
    // The answer arrives only while the engine steps, so the request has to be pumped until it is
    // done.
    StepUntil([&] { return leaderboard.IsDone(); });
    ASSERT_EQ(leaderboard.Result().Records.size(), 1u);
    // One beaten boss is one point.
    EXPECT_EQ(leaderboard.Result().Records[0].PlayerData->Points, 1);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ModeRunTest, TheLobbyOpensWhereTheRunHasBegunButNotForAnotherPlayer) {
    EnterBossMission();
    LeaveRun();
    EXPECT_EQ(GetMainMenuScreen()->CurrentTab(), TabId::Boss);
    EnterBossMission();
    // Once the recorded run has ended, the reload has nothing to bring the player back to, and the
    // lobby opens on its root tab.
    RunRecorder::Current()->End();
    // Becomes false when the run is destroyed, which is how the wait below notices that the old
    // game is gone.
    const Ref run = &Run();
    NakamaManager::Instance()->ReloadGame();
    ASSERT_TRUE(StepUntil([&] { return !run && GetMainMenuScreen() && !NakamaManager::ReloadingGame(); }));
    EXPECT_EQ(GetMainMenuScreen()->CurrentTab(), TabId::Root);
}

TEST_F(ModeRunTest, ABossWhoReachesTheCastleHasWonHoweverManyHeartsItHas) {
    GoToBoss();
    // Shows that the defeat doesn't depend on the number of hearts: even unlimited ones drop to
    // zero.
    GameWorldStatsManager::Instance()->UnlimitedHealth();
    LetStructureReachTheCastle();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    EXPECT_EQ(GameWorldStatsManager::Instance()->CurrentHealth(), 0);
    const Ref run = &Run();
    Popup::TryGetActive<FailGameCanvasController>()->OnCollectPressed();
    EXPECT_TRUE(StepUntil([&] { return !run; }));
    // The fail is looked up after the old run is gone, so it has to be in data that outlives the
    // run.
    EXPECT_EQ(GetData<GameParams>()->NumFails, 1) << "whoever keeps losing to him pays less in his shops";
}

TEST_F(ModeRunTest, ATrophyIsOwedFromTheMomentItsMiniBossFalls) {
    GoToMiniBoss();
    BeatStructure();
    EXPECT_FALSE(Scenes::FindFirst<MiniBossCollectableHead>());
    // A reference, so the later checks see what the save holds by then and not a copy from this
    // moment.
    const ResumeRunSave& kept = GetSaveGameService()->ResumeRunSave;
    // The save already points behind the fight with index 3 and owes one chest, before any popup
    // has appeared. A player who quits here keeps the trophy.
    EXPECT_EQ(kept.FightIndex, 4);
    EXPECT_EQ(kept.Chests, 1);
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<MiniBossCanvasController>()); }));
    Popup::TryGetActive<MiniBossCanvasController>()->OnClaimPressed();
    ASSERT_TRUE(StepUntil(IsInShop));
    Play(0.5);
    // Claiming settles the debt; otherwise the trophy could be given again on resuming.
    EXPECT_EQ(kept.Chests, 0);
    EXPECT_TRUE(kept.HasPaid) << "its tickets can't come back";
}

TEST_F(ModeRunTest, AMiniBossWhoReachesTheCastleCostsHeartsAndLeavesNoTrophy) {
    GoToMiniBoss();
    const int hearts = GameWorldStatsManager::Instance()->CurrentHealth();
    LetStructureReachTheCastle();
    const double start = Clock::Time();
    bool hasTrophy = false;
    EXPECT_TRUE(StepUntil([&] {
        // Looked for at every step and remembered, since a head that appeared and vanished on the
        // way would be missed by a single look at the end.
        hasTrophy |= bool(Scenes::FindFirst<MiniBossCollectableHead>());
        return IsInShop();
    }));
    EXPECT_FALSE(hasTrophy);
    Play(0.5);
    EXPECT_EQ(GetSaveGameService()->ResumeRunSave.Chests, 0) << "nor is one owed";
    EXPECT_LT(Clock::Time() - start, 6) << "nobody waits for one";
    // A mini-boss takes three hearts, where the boss of the mission takes them all.
    EXPECT_EQ(GameWorldStatsManager::Instance()->CurrentHealth(), hearts - 3);
}

// Somebody comes in just behind the last blow. Without any heart the next fight couldn't be lost.
TEST_F(ModeRunTest, WhoeverHasWonAFightKeepsAHeart) {
    GetData<BossSave>()->BossProgress["Wolf"] = 4;  // a keep or a mini-boss stands in the fourth fight
    GetData<BossSave>()->Save();
    EnterBossMission();
    const auto stats = GameWorldStatsManager::Instance();
    // Leaves exactly one heart.
    stats->TakeDamage(stats->CurrentHealth() - 1);
    Fight();
    const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
    // Kills everybody but the last few and tells whether there were just that many before. Of
    // three enemies with one spared, two die and the answer is false; the next step finds one and
    // answers true. Adding spared to the index, instead of subtracting it from the size, keeps the
    // unsigned numbers from wrapping when fewer are there.
    const auto killAllBut = [&](std::size_t spared) {
        // A copy, so that deaths can't change the list while it is being walked.
        const auto there = std::vector(enemies->AllCharacters());
        for (std::size_t i = 0; i + spared < there.size(); ++i) there[i]->HealthController->InstantKillThis();
        return there.size() == spared;
    };
    // One enemy alone isn't enough, as more could still be on their way in.
    ASSERT_TRUE(StepUntil([&] { return killAllBut(1) && enemies->NumSpawnsRemaining() < 1; }));
    Play(0.1);
    EXPECT_EQ(GameStateManager::Instance()->CurrentGameState(), GameState::Combat) << "somebody is left";
    // The first call kills the last enemy and still answers false; the next ones find nobody and
    // wait for the shop.
    EXPECT_TRUE(StepUntil([&] { return killAllBut(0) && IsInShop(); }));
    EXPECT_EQ(stats->CurrentHealth(), 1) << "but gets no second one";
    // Goes from the second fight, index 1, to the fourth, index 3, where the structure stands.
    Run().CheatWinWave(2);
    ASSERT_TRUE(StepUntil([] { return GameProgressManager::Instance()->FightIndex() == 3 && IsInShop(); }));
    Fight();
    Play(0.5);
    Structure()->HealthController()->InstantKillThis();
    // A single frame lies between the killing blow and the loss of all hearts, so the damage lands
    // after the win but before the shop opens. The run has to go on with one heart, not end.
    Engine::Step(1.0 / 60);
    stats->TakeDamage(stats->CurrentHealth());
    EXPECT_TRUE(StepUntil([] {
        if (const auto chest = Popup::TryGetActive<MiniBossCanvasController>()) chest->OnClaimPressed();
        return IsInShop();
    }));
    EXPECT_EQ(stats->CurrentHealth(), 1);
}

TEST_F(ModeRunTest, TheTowerIsClimbedFloorByFloorToItsCheckpoint) {
    EnterTower();
    // Set on the first floor, whose portal is compared with itself; later floors have to put
    // theirs at the same height.
    std::optional<float> firstPortal;
    Ref<SceneObject> fallen;
    for (int floor = 0; floor < 5; ++floor) {
        SCOPED_TRACE(floor);
        if (floor > 0) {
            // On the way up the old and the new floor exist side by side, and in the shop below
            // only one is left.
            EXPECT_TRUE(StepUntil([] { return Scenes::FindAll<FloorEnvironment>().size() == 2; }));
            // The remains were created without a parent on the floor before, so having one now
            // shows that they were attached to the floor they lie on.
            EXPECT_TRUE(fallen->Parent()) << "it stays behind on its floor";
        }
        // The fifth floor is the checkpoint. The chest of the fight before is still open, and the
        // checkpoint popup has to wait until it is claimed.
        if (floor == 4) {
            Play(4);  // longer than the way up takes
            EXPECT_FALSE(Popup::TryGetActive<CheckpointPopup>()) << "it lies over a chest";
            EXPECT_TRUE(StepUntil([] {
                if (const auto chest = Popup::TryGetActive<MiniBossCanvasController>())
                    chest->OnClaimPressed();
                return bool(Popup::TryGetActive<CheckpointPopup>());
            }));
        }
        ASSERT_TRUE(StepUntil(IsInShop));
        EXPECT_TRUE(CameraManager2D::Instance()->IsInBounds(Structure()->Owner()->Position()));
        const auto panel = Scenes::FindFirst<FactionPanel>()->Owner();
        EXPECT_LT(panel->SiblingIndex(), panel->Parent()->Find("QuestsOnTheirWay")->SiblingIndex());
        const auto floors = Scenes::FindAll<FloorEnvironment>();
        ASSERT_EQ(floors.size(), 1u);
        // Only the checkpoint carries the banner.
        EXPECT_EQ(bool(floors[0]->Owner()->Find("LeftBanner")), floor == 4);
        // Each floor has to come to rest at height zero, so that offsets can't add up during the
        // climb.
        EXPECT_NEAR(floors[0]->Owner()->Position().Y, 0, 0.01f);
        EXPECT_NEAR(Structure()->Owner()->Position().Y,
                    firstPortal.value_or(Structure()->Owner()->Position().Y), 0.01f);
        firstPortal = Structure()->Owner()->Position().Y;
        fallen = SceneObject::Create("Fallen");
        fallen->AddComponent<Remains>();
        BeatStructure();
    }
    EXPECT_TRUE(StepUntil([] {
        if (const auto chest = Popup::TryGetActive<MiniBossCanvasController>()) chest->OnClaimPressed();
        return bool(Popup::TryGetActive<TowerWinPopup>());
    }));
    // Floors count from zero, so 4 means that the fifth is won.
    EXPECT_EQ(GetTowerModeService()->Save().CurrentFloor, 4);
    EXPECT_FALSE(Perks().Perks().empty());
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ModeRunTest, TheQuestionAboutAGearThatCanNotBeMovedGoesOnceThatHelpsSomebody) {
    EnterTower();
    ASSERT_TRUE(StepUntil(IsInShop));
    const std::string question = Localization::GetTranslation(CurrentMode()->GetLevelOn()->hintKey);
    // Makes sure that the question is really on the board first, or its absence at the end would
    // prove nothing.
    ASSERT_TRUE(StepUntil([&] { return SaidOnBoard() == question; }));
    auto& board = *GearGridController::Instance();
    const auto gear = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman)->InstantiateGear(nullptr);
    // It was created without a parent and has to be in the board's scene before it is placed
    // there.
    gear->Owner()->MoveToScene(board.Owner()->GetScene());
    const Cell besideThe65{1, 2};
    GearGridController::Place(*gear, board.TryGetPegFromIndex(besideThe65));
    // Placing is done directly on the peg, so the board is told of the change separately, and that
    // is what makes it reconsider the question.
    board.GearChanged(gear);
    Play(1);
    EXPECT_NE(SaidOnBoard(), question);
}

// Adds up what is owed but not yet paid out. Several entries can exist, as one test puts in
// another run's before its own.
double PendingExperience() {
    double experience = 0;
    for (const auto& reward : GetItemService()->Reward().GetPendingRewards())
        if (reward.Id == ItemNames::BattlePassXP) experience += reward.Amount;
    return experience;
}

TEST_F(ModeRunTest, ADefeatInTheTowerBringsTheSeasonOnlyTheFightsThatWereWon) {
    GetFeatureUnlockerService()->StoreUnlock(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID);
    EnterTower();
    FeatureInstance season;
    season.ContainerId = "spring";
    season.TimingData = {0, -86400};
    auto& handle = NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>();
    // The present season is taken away first and replaced by a known one, so the result doesn't
    // depend on the one the game came with.
    handle.SetInactive();
    handle.SetActive(std::make_shared<MainBattlePassInstance>(
        season, nullptr, R"({"Tiers": [0], "GracePeriodSeconds": 0, "Tracks": [{"ID": "free"}]})"));
    // Two fights are won on the way to the third shop and the third is lost, so 2 points are owed
    // at the end.
    GoToShopOf(2);
    Perks().Clear();  // without any perk left, the fight begins at once
    Fight();
    ASSERT_TRUE(
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Combat; }));
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<TowerLosePopup>()); }));
    EXPECT_EQ(PendingExperience(), 2);
}

TEST_F(ModeRunTest, WhatARunEarnsForTheSeasonWaitsUntilTheServerHasToldOfIt) {
    GetFeatureUnlockerService()->StoreUnlock(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID);
    EnterTower();
    GoToShopOf(1);
    // As after a start without a network.
    NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>().SetUnknown();
    // The state is unknown rather than inactive, so the points have to be kept as pending and not
    // dropped.
    Run().CheatWinFight();
    EXPECT_TRUE(StepUntil([] { return PendingExperience() > 0; }));
}

TEST_F(ModeRunTest, TheSeasonPaysALostRunOnceThoughTheServerTellsOfItBeforeTheRevival) {
    GetFeatureUnlockerService()->StoreUnlock(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID);
    auto& season = NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>();
    const auto passes = GetBattlePassService();
    ModeManager::ChangeTo<Gameplay>();
    ASSERT_TRUE(StepUntil(IsInShop));
    GoToShopOf(2);
    ASSERT_TRUE(StepUntil([&] { return bool(passes->Get(BattlePassService::MAIN_BP_ID)); }));
    // Kept before the season is made unknown, since the same instance has to come back later.
    const auto instance = season.Instance();
    season.SetUnknown();
    passes->Unregister(BattlePassService::MAIN_BP_ID);
    GetItemService()->Reward().AddPending(ItemNames::BattlePassXP, 13,
                                          TransactionLocation::MainBattlePassXPGrant);  // of another run
    const auto lose = [] {
        Run().CheatLoseFight();
        return StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); });
    };
    ASSERT_TRUE(lose());
    // Holds the 13 of the other run and what this one has earned. If that were 2, it would be 15.
    const double earned = PendingExperience();
    ASSERT_GT(earned, 13);
    // The season becomes known between defeat and revival, so the points already owed can move to
    // the pass before the run is lost a second time.
    season.SetActive(instance);
    Run().Revive(false);
    Popup::TryGetActive<FailGameCanvasController>()->Close();
    ASSERT_TRUE(StepUntil(IsInShop));
    ASSERT_TRUE(lose());
    // Progress and pending are added because points may have moved from one to the other. No fight
    // was won after the revival, so the sum has to be the same; a second payment would raise it.
    EXPECT_EQ(passes->Get(BattlePassService::MAIN_BP_ID)->GetProgress() + PendingExperience(), earned);
}

TEST_F(ModeRunTest, TheTowerIsClimbedWithHeartsEvenWhereSiegeTowersFight) {
    // Has to be enabled before the tower is entered, to show that the mode itself does without the
    // siege tower.
    GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable = true;
    EnterTower();
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_FALSE(GetSiegeTowerService()->PlayerTower());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(ModeRunTest, ATowerThatIsClimbedHasNoMoreFights) {
    OpenTower();
    const int floors = static_cast<int>(GetTowerModeService()->GetCurrentChapterData().Floors.size());
    // The last floor counts as won, so there is no next one. The value has to survive the second
    // opening of the tower in EnterTower.
    GetTowerModeService()->Save().CurrentFloor = floors - 1;
    EnterTower();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<TowerWinPopup>()); }));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(ModeRunTest, WhoLeavesTheTowerBetweenTwoFloorsStaysInTheLobby) {
    EnterTower();
    ASSERT_TRUE(StepUntil(IsInShop));
    Run().CheatWinWave(1);
    Play(0.5);
    // Makes sure that the run is left in the middle of the way up, while that is still going on.
    EXPECT_EQ(GameStateManager::Instance()->CurrentGameState(), GameState::Transition);
    LeaveRun();
    const Ref lobby = ModeManager::Instance();
    Play(8);  // longer than the way to the next floor takes
    // Were the abandoned climb to go on and load its next floor, it would replace the lobby, and
    // this reference would be empty.
    EXPECT_TRUE(lobby);
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(ModeRunTest, AClimbGoesOnWhenTheTowersEventEndsButCountsForNothingAndCostsNothing) {
    const auto lose = [] {
        Run().CheatLoseFight();
        StepUntil([] { return bool(Popup::TryGetActive<TowerLosePopup>()); });
        Popup::TryGetActive<TowerLosePopup>()->OnCollectPressed();
    };
    const auto leave = [] {
        GetNotificationService()->Notify(NotificationGameplay::GameQuit);
        Gameplay::ExitToMainMenu();
    };
    // Win, defeat and quitting each get a run of their own, as each ends it by a different path.
    for (const std::function<void()>& end :
         std::vector<std::function<void()>>{[] { Run().CheatWinFight(); }, lose, leave}) {
        OpenTower();
        const double tickets = GetWallet()->GetAmount(ItemNames::TowerModeTicket);
        // Announces a run that has cost five tickets without taking them from the wallet, so the
        // return shows as five more than before.
        RunRecorder::Announce(GameplayMode::Tower, "tower", -1, 5, 5);
        EnterTower();
        ASSERT_TRUE(StepUntil(IsInShop));
        // The event ends while the run is in its first shop, and the next fight is still won after
        // that.
        GetTowerModeService()->Deactivate();
        GoToShopOf(1);
        const Ref run = &Run();
        end();
        ASSERT_TRUE(StepUntil([&] { return !run && GetOpenMainMenu(); }));
        EXPECT_EQ(GetWallet()->GetAmount(ItemNames::TowerModeTicket), tickets + 5);
        // No floor is counted, though one was won: -1 stands before the first floor, which is 0.
        EXPECT_EQ(GetTowerModeService()->Save().CurrentFloor, -1);
    }
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(ModeRunTest, WhatComesByItselfDuringAFightIsGivenAtOnceAndShownInTheLobby) {
    EnterTower();
    GoToShopOf(1);
    const LiveFeatureDefinition event("spring", Realtime::UtcNow() - TimeSpan::FromDays(1));
    // The reward is stored before the event is terminated, which is the first of the causes below.
    SaveHandler::GetOrCreateOfferSave<TowerBattlePassSave>(event)->PendingRewards = {
        {ItemNames::Diamonds, 200, 0}};
    const std::vector<std::function<void()>> causes{
        [&] { SaveHandler::TerminateLiveFeature(event); },
        [] { Grindle::DeliverAgain("a", "com.ombrik.chained_offer.2"); },  // the store answers late
        [] { Grindle::DeliverAgain("b", "com.ombrik.bundle.firststeps"); }};
    for (const auto& happen : causes) {
        const double before = GetWallet()->GetAmount(ItemNames::Diamonds);
        happen();
        // Read right after the call without a step, so the diamonds can't depend on a popup being
        // closed.
        EXPECT_GT(GetWallet()->GetAmount(ItemNames::Diamonds), before);
        Play(1);
        EXPECT_FALSE(Popup::TryGetActive<RewardPopup>()) << "it hides the fight";
    }
    LeaveRun();
    // Each cause has its own popup, and they come one after another as the last is closed.
    for (std::size_t shown = 0; shown < causes.size(); ++shown) {
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<RewardPopup>()); })) << shown;
        Popup::TryGetActive<RewardPopup>()->Close();
    }
}

TEST_F(ModeRunTest, AFallFromTheTowerIsShownInFloors) {
    // Unlocked on purpose, so that the hidden skills button below is due to the tower and not to
    // the lock.
    GetFeatureUnlockerService()->StoreUnlock("SkillsDisplay");
    OpenTower();
    // The fifth floor is won, so the climb goes on at index 5, which players see as floor 6 of 10.
    GetTowerModeService()->Save().CurrentFloor = 4;
    EnterTower();
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(Scenes::FindAll<FactionViewWithStats>().size(), 2u);
    // The timer belongs to the fight and has to stay away while the shop is open.
    EXPECT_THAT(Scenes::FindAll<ATimerView>(), testing::IsEmpty());
    Perks().Clear();  // without any perk left, the fight begins at once
    Fight();
    ASSERT_TRUE(
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Combat; }));
    EXPECT_EQ(Scenes::FindAll<ATimerView>().size(), 1u);
    EXPECT_EQ(CurrentMode()->TryGetModuleOfType<IProgressIndicatorModeModule>()->GetProgressText(),
              "Floor 6/10");
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<TowerLosePopup>()); }));
    const auto popup = Popup::TryGetActive<TowerLosePopup>()->Owner();
    EXPECT_EQ(popup->FindBelow("WaveText")->GetComponent<Text>()->GetText(), "Floor 6/10");
    EXPECT_FALSE(popup->FindBelow("Skills")->IsActive())
        << "sends players to skills, which rest in the tower";

    const auto revival = popup->FindBelow("ReviveDiamondButton");
    EXPECT_TRUE(revival->IsActive());
    // The popup is already open, so it has to notice the end of the event by itself and take the
    // offer back.
    GetTowerModeService()->Deactivate();
    Play(0.1);
    EXPECT_FALSE(revival->IsActive());  // it would count for nothing
}

}  // namespace
}  // namespace ombrik
