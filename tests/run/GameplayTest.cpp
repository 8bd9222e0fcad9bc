/*
 * Plays whole runs in the real scene, from the shop through fights to victory, defeat or revival,
 * and checks what the player sees and is paid. A test arranges saves and config, triggers
 * something through the run's cheats, a popup or a raised event, and then lets the game go on with
 * Play for a fixed time or StepUntil for a condition. Nearly everything is reached through shared
 * instances, so what a test changes has to be in place before the step that reads it. Much of it
 * concerns order: what has to be paid, closed or claimed before the next popup may come.
 */
#include "run/flow/Gameplay.h"

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/AllyManager.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearInputController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/SpecialPegs.h"
#include "commerce/ads/RvPlacementService.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "liveops/FeatureInstancesManager.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/motion/Particles.h"
#include "platform/sound/AudioSource.h"
#include "platform/system/Preferences.h"
#include "platform/ui/Text.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/MainBattlePassInstance.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/ChipDropSave.h"
#include "progression/chests/ChipDropService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/WorldSettingsManager.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/flow/SlowMotion.h"
#include "run/flow/WaveHooks.h"
#include "run/generation/FightDetail.h"
#include "run/hud/ChipDropFtuePopup.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/GearInfoPopup.h"
#include "run/hud/InGamePausePopUp.h"
#include "run/hud/MiniBossCanvasController.h"
#include "run/hud/WinGameCanvasController.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"
#include "tests/run/Variant.h"

namespace ombrik {

// Throws at whatever notification reaches it. Its class name matters, since the test that
// subscribes it looks for that name in the logged exception.
class Spoilsport : public Object {
    DESCRIBED_CLASS(Spoilsport, Object)
public:
    void Happened(const NotificationEvent&, NotificationEventData) { throw Error("no"); }
};
DESCRIBE(Spoilsport)

namespace {

class GameplayTest : public VariantTest {
protected:
    // The test framework builds a new fixture for each test, so each one begins with a run that
    // has already been started.
    GameplayTest() { Start(); }
    // Being static, it can be called from lambdas without captures, such as those given to
    // StepUntil.
    static RewardSystem& Rewards() { return GetItemService()->Reward(); }
};

TEST_F(GameplayTest, AWonRunPaysAndOpensTheNextLevel) {
    const auto facts = GetGameplayAnalyticsService()->Run();
    EXPECT_EQ(facts.Coins, 15);
    EXPECT_THAT(facts.Board, testing::Not(testing::IsEmpty()));
    EXPECT_FALSE(NakamaManager::Instance()->CanReload());
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->Enable = true;
    // The last checkpoint is the number of fights, so the progress can reach 100 only if the
    // winning fight itself is counted.
    chests->ChestCheckpointWaves = {1, 2, GameProgressManager::Instance()->FightCount()};
    // Called after the config is filled, so that the service works with the checkpoints set above.
    GetDailyChestService()->Refresh();

    // A reference and not a copy, so that the check after the victory sees what the run wrote
    // there; -1 then stands for no lost level.
    int& lostLevel = BaseGameContext::Get<RvPlacementService>()->CurrentLevel;
    lostLevel = 0;

    Run().CheatWinFight();  // closes the shop, too
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
    EXPECT_EQ(lostLevel, -1) << "nobody consoles him any more";
    EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking, 1);
    EXPECT_TRUE(Rewards().HasPendingRewards());
    EXPECT_EQ(GetDailyChestService()->ChestProgressPercent(), 100) << "the last fight counts, too";
    // This handle does not keep the run alive. It turns false once the run is destroyed, and the
    // wait below needs that as well as the mode manager being back.
    const Ref run = &Run();
    Popup::TryGetActive<WinGameCanvasController>()->OnCollectPressed();
    ASSERT_TRUE(StepUntil([&] { return !run && ModeManager::Instance(); }));
    // Without parentheses this asks whether a function is set at all, not what it would answer.
    // The run provides both functions while it lasts, and they have to be empty once it is gone,
    // or they would reach into a destroyed run.
    EXPECT_FALSE(NakamaManager::Instance()->CanReload);
    EXPECT_FALSE(GetGameplayAnalyticsService()->Run);
}

// The popup goes with its scene, without being closed.
TEST_F(GameplayTest, ARunThatIsLeftWhileAPopupStopsItDoesNotStopTheNextOne) {
    GetData<GameVariables>()->FirstTutorial = true;
    ChipDropFtuePopup::Show();
    // The run may be left only after the pause has taken hold; otherwise there would be no pause
    // for the next run to inherit.
    ASSERT_TRUE(StepUntil(&WorldSettingsManager::IsPaused));
    LeaveRun();
    ModeManager::ChangeTo<Gameplay>();
    EXPECT_TRUE(StepUntil(IsInShop));
    EXPECT_GT(Clock::TimeScale(), 0);
}

TEST_F(GameplayTest, WhoeverReadsOfHisFirstBossGemSeesTheVictoryAfterwards) {
    ChipDropFtuePopup::Show();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ChipDropFtuePopup>()); }));
    Run().CheatWinFight();
    // Five seconds are given on purpose while the explanation stays open: the victory has to wait
    // for it to be closed, not merely for some time to pass.
    Play(5);
    EXPECT_FALSE(Popup::TryGetActive<WinGameCanvasController>());
    Popup::TryGetActive<ChipDropFtuePopup>()->Close();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
}

// Not from where the other camera, that of the board, would see him.
TEST_F(GameplayTest, ABossGemFliesFromTheEnemyWhoHadIt) {
    GetData<GameParams>()->AnalyticsTracking = 8;
    // Set so that the explanation of the first gem does not come up instead of the flight.
    GetData<ChipDropSave>()->ChipFtueDone = true;
    GetRemoteConfiguration<ChipDropConfig>()->ChipDropBaseRate = 1;
    BaseGameContext::Get<ChipDropService>()->OnGameplayStart([] { return 1; });
    const auto enemy = Assets::Load<ScriptableTroop>("battle/troops/Caveman")
                           ->InstantiateAndInitializeTroop(false, 1000, 1, 1, SuperHyperTier::None);
    // The death is only announced and the enemy is not hurt, so he still stands at the place from
    // which the gem has to start.
    TroopHelper::GetCharacterManager(false)->OnCharacterKilled.Raise(*enemy);
    // Short enough that the gem is still on its way when its place is read.
    Play(0.3);
    const auto gem = GetItemService()->Get(ItemNames::BossGem)->OfferIcon();
    const auto icons = FlyingCurrencyService::Instance()->Owner()->GetComponentsInChildren<ParticleSystem>();
    // The flying icons carry no item name, so the gem is recognised by the sprite it shares with
    // its offer icon.
    const auto flying = std::ranges::find(icons, gem, [](const auto& icon) { return icon->Sprite; });
    ASSERT_NE(flying, icons.end());
    const Vec2 place = Vec2::Of((*flying)->Owner()->Position());
    // The place is compared in pixels of the display. A start computed with the wrong camera would
    // lie outside this rectangle.
    EXPECT_TRUE((Rect{0, 0, Display::Size().X, Display::Size().Y}).Contains(place))
        << place.X << ", " << place.Y;
}

TEST_F(GameplayTest, APauseAtTheLastBlowEndsWithItsPopup) {
    WorldSettingsManager::Instance()->SetPause(true, "somebody");
    // The slow motion begins while the clock is already stopped. If it took that standstill for
    // the normal speed, time would still not run after the pause has ended.
    PlaySlowMotion(&Run());
    Play(0.1);
    // The pause is lifted under the same name that asked for it.
    WorldSettingsManager::Instance()->SetPause(false, "somebody");
    Play(0.1);
    EXPECT_GT(Clock::TimeScale(), 0);
}

TEST_F(GameplayTest, TheReportsOfAWonRunNameItsLevelAndItsLastFight) {
    // Lets the funnel reports through, which the last check needs.
    Preferences::SetInt("Cheat_AllowFunnelTracking", 1);
    const int fights = GameProgressManager::Instance()->FightCount();
    GoToShopOf(fights - 1);
    Run().CheatWinFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
    // Later reports overwrite earlier ones of the same kind, so the map ends up with what was said
    // last.
    std::map<std::string, Json> latest;  // the last report of each kind
    for (const auto& record : static_cast<LocalGrindleBackend&>(Grindle::Backend()).Records())
        latest[record.Kind] = record.Properties;
    // The run was in the shop of index fights - 1, but the report counts waves from one, so the
    // last wave has the number of fights itself.
    EXPECT_EQ(latest["game_finished"].At("wave"), Json(fights));
    EXPECT_EQ(latest["funnel"].At("step"), Json("mission_finished_c1m1"));
}

TEST_F(GameplayTest, AWonRunIsPaidBeforeItsTroopsCheerAndOnlyThenShowsItsVictory) {
    Fight();
    ASSERT_TRUE(
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Combat; }));
    // Puts one of the player's own troops on the field, so that somebody is there to cheer; the
    // first argument chooses the side.
    Assets::Load<ScriptableTroop>("battle/troops/Caveman")
        ->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None);
    Play(0.5);
    Run().CheatWinFight();
    // One second lies between payment and victory: the rewards are already pending while the popup
    // is still held back.
    Play(1);
    EXPECT_TRUE(Rewards().HasPendingRewards());
    EXPECT_FALSE(Popup::TryGetActive<WinGameCanvasController>());
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
}

TEST_F(GameplayTest, ARunEarnsExperienceForASeasonOfWhichNobodyKnowsYet) {
    GetFeatureUnlockerService()->StoreUnlock(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID);
    // The season is unlocked but its data has not arrived. The experience has to be put among the
    // rewards all the same, or it would be lost to the player.
    NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>().SetUnknown();
    Run().CheatWinFight();
    ASSERT_TRUE(StepUntil([] { return Rewards().HasPendingRewards(); }));
    EXPECT_THAT(Rewards().GetPendingRewards(),
                testing::Contains(testing::Field(&PendingReward::Id, ItemNames::BattlePassXP)));
}

TEST_F(GameplayTest, EnemiesAreSeenBeforeTheyComeInWhateverTheShapeOfTheScreen) {
    Fight();
    const Vec2 before = Display::Size();
    const auto field = CameraManager2D::Instance();
    // Taken by value before the size changes, so that each shape is compared with the same
    // original field.
    const Rect fought = field->Field();
    for (const auto& [width, height] :
         {std::pair(720, 1280), {1080, 2340}, {1536, 2048}, {1280, 720}, {2400, 1080}}) {
        Display::SetSize(width, height);
        Play(1);
        // Otherwise a seed would have other battles there, and guns on the board would hit others.
        EXPECT_EQ(field->Field(), fought) << width << "x" << height;
        // The board's world is drawn by another camera, and the horizontal place must come through
        // the conversion unchanged whatever the shape.
        EXPECT_EQ(field->ConvertFrom3DWorldspace({3, -40, 0}).X, 3) << width << "x" << height;
        const Rect picture = field->Cam()->Bounds();
        // The picture has to reach more than 1.4 beyond the right bound, where enemies appear, so
        // that they are seen before they step onto the field. On the left it is enough to reach
        // past the bound.
        EXPECT_GT(picture.Max().X, field->GetRightBound() + 1.4f) << width << "x" << height;
        EXPECT_LT(picture.X, field->GetLeftBound()) << width << "x" << height;
    }
    // The display is shared by all tests, so its size is put back. The checks in the loop don't
    // end the test when they fail, which lets this line be reached.
    Display::SetSize(static_cast<int>(before.X), static_cast<int>(before.Y));
}

TEST_F(GameplayTest, NoListenerThatFailsHoldsUpARun) {
    // Adds a listener that throws to each event it is given. The listener takes any arguments, so
    // one lambda fits events of different signatures.
    const auto spoil = [](auto&... events) { (events.Add([](auto&&...) { throw Error("no"); }), ...); };
    const auto sides = CharacterManagerContainer::Instance();
    const auto purse = GameWorldStatsManager::Instance();
    const auto progress = GameProgressManager::Instance();
    // Kept from before the fight, because CurrentFight moves on to the next one once this is won,
    // while the checks at the end are about this one.
    const auto fight = progress->CurrentFight();
    EnemyManager& enemies = *sides->EnemyManager;
    spoil(GameStateManager::Instance()->OnStateChanged, purse->OnCoinsChanged, purse->OnCoinsCollected,
          enemies.OnCharacterSpawned, enemies.OnCharacterKilled, enemies.OnEnemyThrown,
          enemies.OnFightStarted, enemies.OnFightEnded, sides->AllyManager->OnCharacterSpawned,
          fight->OnNumberKilledChanged, progress->FightIndexChanged);
    Spoilsport spoilsport;
    GetNotificationService()->SubscribeGlobal(&spoilsport, &Spoilsport::Happened);

    const int coins = purse->Coins(), number = static_cast<int>(fight->Enemies.size());
    Fight();
    ASSERT_TRUE(StepUntil([&] {
        // Killing takes enemies out of the manager's list, so the loop goes over a copy. Enemies
        // come in bit by bit, which is why this is repeated at each step until the shop is open
        // again.
        for (const auto& enemy : std::vector(enemies.AllCharacters())) {
            spoil(enemy->OnCharacterKilled, enemy->HealthController->OnKilled);
            enemy->HealthController->InstantKillThis();
        }
        return progress->FightIndex() == 1 && IsInShop();
    }));
    // Each death counts once and the purse grows by exactly the value of the fight, although
    // listeners threw at each stage.
    EXPECT_EQ(fight->NumberKilled(), number);
    EXPECT_EQ(purse->Coins(), coins + fight->ValueOfFight);
    // The failure must not vanish either: it is logged together with the class of the listener.
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::Contains("no (in Spoilsport)"));
}

TEST_F(GameplayTest, ABlessingOf30PercentMakesThirteenOfTenCoins) {
    GetData<GameParams>()->AnalyticsTracking = 50;
    GetBlessingsService()->ActivateCoinBlessing();
    GameProgressManager::Instance()->CurrentFight()->ValueOfFight = 10;
    int coins = 0;
    EnemyManager& enemies = *CharacterManagerContainer::Instance()->EnemyManager;
    // Read at the start of the fight, when no enemy has yet taken his share along, so that the sum
    // is that of the whole fight: 10 and 30 percent of it make 13.
    enemies.OnFightStarted.Add([&](const FightDetail&) { coins = enemies.GetUnspawnedCoinValue(); });
    Fight();
    ASSERT_TRUE(StepUntil([&] { return coins > 0; }));
    EXPECT_EQ(coins, 13);
}

// The run can be left at once, with everything that still lies on the field.
TEST_F(GameplayTest, TheChestOfTheLastKeepComesBeforeTheVictory) {
    GetData<ChipDropSave>()->ChipFtueDone = true;  // or else it is explained first
    GetData<GameVariables>()->FirstTutorial = true;
    LeaveRun();
    // Seven wins lead on to a level whose last fight has a keep. The fights are then generated
    // anew, before the scene is opened, so that they belong to that level.
    for (int level = 1; level <= 7; ++level) CurrentMode()->OnWinFight();
    GameProgressManager::Instance()->GenerateFight(*CurrentMode());
    ModeManager::ChangeTo<Gameplay>();
    ASSERT_TRUE(StepUntil(IsInShop));
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->Enable = true;
    chests->UnlockChapter = chests->UnlockLevel = 1;
    // Asks whether the chest popup shows its text for a fight that is not yet won. It may be
    // called only while that popup is active, since it uses it without a check.
    const auto saysIfWon = [] {
        return Popup::TryGetActive<MiniBossCanvasController>()->Owner()->FindBelow("IfWonText")->IsActive();
    };
    const auto progress = GameProgressManager::Instance();
    const int last = progress->FightCount() - 1;
    Run().CheatWinWave(last);
    ASSERT_TRUE(StepUntil([&] {
        return progress->FightIndex() == last &&
               GameStateManager::Instance()->CurrentGameState() == GameState::Transition;
    }));
    // Built by hand in the middle of the transition. The last fight is still ahead, so the text
    // has to be shown here, and hidden when the keep's own chest comes later.
    Popup::New<MiniBossCanvasController>().Build();  // the rewards of the fight before
    Play(0.1);
    EXPECT_TRUE(saysIfWon());
    Popup::TryGetActive<MiniBossCanvasController>()->Close();
    ASSERT_TRUE(StepUntil(IsInShop));
    Play(0.5);
    Fight();
    Play(0.5);
    const auto keep = Scenes::FindFirst<EnemyStructureController>();
    ASSERT_TRUE(keep && keep->DropChest);
    EXPECT_FALSE(progress->IsWon());
    keep->HealthController()->KillThis();
    ASSERT_TRUE(StepUntil([&] { return progress->IsWon(); }));
    // The run is won, but its chest and victory have not been shown. Ending the run from the pause
    // popup at this moment must neither count as giving up nor leave the game paused.
    GetUIService()->ShowPopUp<InGamePausePopUp>().Forget();
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<InGamePausePopUp>()); }));
    Scenes::FindFirst<InGamePausePopUp>()->OnEndRunClicked();
    EXPECT_FALSE(WorldSettingsManager::IsPaused()) << "nobody gives up what he has won";
    Play(0.5);
    // The save has to know of the victory before the popups are through, so that a game that is
    // closed now resumes as won.
    EXPECT_TRUE(GetSaveGameService()->ResumeRunSave.IsWon()) << "nor after a kill";
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<MiniBossCanvasController>()); }));
    EXPECT_FALSE(Popup::TryGetActive<WinGameCanvasController>());
    EXPECT_FALSE(saysIfWon());
    // Claiming the chest is what releases the victory; until then only the chest may be open.
    Popup::TryGetActive<MiniBossCanvasController>()->OnClaimPressed();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WinGameCanvasController>()); }));
}

TEST_F(GameplayTest, ARevivedRunGoesOnInItsFightWithWhatItHadEarned) {
    Run().CheatWinWave(2);
    ASSERT_TRUE(StepUntil([] { return GameProgressManager::Instance()->FightIndex() == 2; }));
    // Stands for something earned during the run, apart from what the defeat pays. After the
    // defeat there is more than this one entry, and after the revival this one alone remains.
    Rewards().AddPending(ItemNames::Diamonds, 5, TransactionLocation::EliteEnemiesRewards);
    ASSERT_TRUE(StepUntil(IsInShop));
    Fight();
    const auto allies = CharacterManagerContainer::Instance()->AllyManager;
    ASSERT_TRUE(StepUntil([&] { return !allies->AllCharacters().empty(); }));
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    // Read after the defeat and before the revival, so the difference below is what the revival
    // alone gives: the value of the fight and 30 more.
    const int coins = GameWorldStatsManager::Instance()->Coins();
    EXPECT_THAT(allies->AllCharacters(), testing::IsEmpty()) << "they don't fight on after a revive";
    EXPECT_GT(Rewards().GetPendingRewards().size(), 1u);
    const auto isAnySilent = [] {
        return std::ranges::any_of(Scenes::FindAll<AudioSource>(), &AudioSource::IsMuted);
    };
    EXPECT_TRUE(isAnySilent()) << "gears turn on behind the defeat";

    const auto gears = GearGridController::Instance()->GetAllGearsOnBoard().size();
    // This kind of revival also puts a gear on the board, which is why one more is expected than
    // was counted just before.
    Run().Revive(true);
    EXPECT_FALSE(isAnySilent());
    EXPECT_THAT(GearGridController::Instance()->GetAllGearsOnBoard(), testing::SizeIs(gears + 1));
    EXPECT_THAT(Rewards().GetPendingRewards(), testing::SizeIs(1));
    EXPECT_EQ(GameWorldStatsManager::Instance()->Coins(),
              coins + GameProgressManager::Instance()->CurrentFight()->ValueOfFight + 30);
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 2);
}

// Who goes on at once from the shop has the chest of the fight before over the next one.
TEST_F(GameplayTest, AChestThatIsStillOpenAtADefeatIsClaimedBeforeIt) {
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->Enable = true;
    chests->UnlockChapter = chests->UnlockLevel = 1;
    Popup::New<MiniBossCanvasController>().Build();
    Play(0.1);
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    // The revival takes back what the defeat paid. The gem from the chest survives only because
    // the chest was claimed as earnings of the run, and so it is the single reward left.
    Run().Revive(false);
    ASSERT_THAT(Rewards().GetPendingRewards(), testing::SizeIs(1));
    EXPECT_EQ(Rewards().GetPendingRewards()[0].Id, ItemNames::BossGem);
}

TEST_F(GameplayTest, WhatDevelopersEndRightAfterAVictoryIsTheNextFight) {
    const auto progress = GameProgressManager::Instance();
    // Fights the fight with this index and returns as soon as the index has moved on, which is
    // before the shop opens. That gap is what the cheats below are used in.
    const auto win = [&](int fight) {
        Fight();
        return StepUntil([&] {
            for (const auto& enemy :
                 std::vector(CharacterManagerContainer::Instance()->EnemyManager->AllCharacters()))
                enemy->HealthController->InstantKillThis();
            return progress->FightIndex() > fight;
        });
    };
    ASSERT_TRUE(win(0));
    // The index is 1 already, so the cheat has to end fight 1, not the one just won, and the shop
    // that opens is that of fight 2.
    Run().CheatWinWave(1);
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(progress->FightIndex(), 2);
    ASSERT_TRUE(win(2));
    // Again there is no wait for the shop: the defeat must not get lost between two fights.
    Run().CheatLoseFight();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
}

// Pegs fall in the moment in which the shop opens again.
TEST_F(GameplayTest, TheGearOfARevivalNeverComesToAPegThatFalls) {
    auto& board = *GearGridController::Instance();
    for (const bool isPremium : {true, false}) {
        // The peg at 3 is about to fall and the one at 5 is free, so a gear that is placed at
        // random has to end up at 5. The board is laid anew in both rounds.
        BoardText::Place(board, "Spinner ProductionThree Caveman Falling - .");
        Play(0.1);
        board.AllPegs[{3, 0}]->As<SpecialPegController>()->SetWear(1);  // the next one to fall
        Run().CheatLoseFight();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
        // What comes with the revival of a boss run is there before it.
        if (!isPremium) {
            const auto gear = GetItemService()->Get<ScriptableGear>(ItemNames::GearMultiplierFour);
            board.TryPlaceGearRandomly(gear->InstantiateGear(nullptr), true);
        }
        Run().Revive(isPremium);
        Play(0.1);
        EXPECT_TRUE((board.AllPegs[{5, 0}]->GearDisplay())) << isPremium;
        // The run was revived directly and not through the popup, so the popup is closed by hand;
        // otherwise the next round would find the old one and not wait for its own defeat.
        Popup::TryGetActive<FailGameCanvasController>()->Close();
        ASSERT_TRUE(StepUntil(IsInShop));
    }
}

// The battlefield moves on after each fight, and the place of the troops has to follow.
TEST_F(GameplayTest, GearsReleaseTheirTroopsIntoViewInLaterFightsToo) {
    GoToShopOf(2);
    Fight();
    Play(5);  // the first troop takes some time
    // A reference to the manager's list, so that the wait sees troops that are added later.
    const auto& allies = CharacterManagerContainer::Instance()->AllyManager->AllCharacters();
    ASSERT_TRUE(StepUntil([&] { return !allies.empty(); }));
    EXPECT_TRUE(CameraManager2D::Instance()->IsInBounds(allies[0]->Owner()->Position()));
}

TEST_F(GameplayTest, GearsThatArePutAsideComeAlongToTheNextFight) {
    const auto gear = GearGridController::Instance()->GetAllGearsOnBoard().front();
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    gear->SetCurrentGearHolder(aside);
    Play(1);
    // Measured from the holder and not from the world, since the holder moves with the
    // battlefield. The same offset after the next fight means that the gear came along.
    const Vec3 place = gear->Position() - aside->Owner()->Position();
    GoToShopOf(1);
    Play(1);
    EXPECT_LT((gear->Position() - aside->Owner()->Position() - place).Length(), 0.01f);
}

TEST_F(GameplayTest, GearsThatArePutAsideLieBesideEachOther) {
    const auto gears = GearGridController::Instance()->GetAllGearsOnBoard();
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    ASSERT_GE(gears.size(), 3u);
    // All three are sent to the very same point, so whatever distance they have afterwards was
    // made by the holder.
    for (int i = 0; i < 3; ++i) {
        gears[i]->PlacementModule().SetTargetPosition(Vec2::Of(aside->Owner()->Position()));
        gears[i]->SetCurrentGearHolder(aside);
    }
    Play(1);
    const auto distance = [&](int a, int b) {
        return (gears[a]->Position() - gears[b]->Position()).Length();
    };
    EXPECT_GT(distance(0, 1), 1.2f);
    EXPECT_GT(std::min(distance(0, 2), distance(1, 2)), 0.3f);  // there is only room for two
    const float fromMiddle = std::abs(gears[2]->Position().X - aside->Owner()->Position().X);
    EXPECT_LT(fromMiddle, 0.5f) << "it hangs over the shop beside it";
}

TEST_F(GameplayTest, AGearThatEvolvesAsideTakesThePlaceOfTheOldOne) {
    const auto gears = GearGridController::Instance()->GetAllGearsOnBoard();
    const auto producer = std::ranges::find_if(
        gears, [](const auto& gear) { return gear->baseReferenceContainer->EvolveGear != nullptr; });
    ASSERT_NE(producer, gears.end());
    const auto other = producer == gears.begin() ? gears.back() : gears.front();
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    // The producer is put aside second, so its place is not simply the one that a lone gear would
    // get. The evolved gear has to take over exactly this place.
    for (const auto& gear : {other, *producer}) {
        gear->PlacementModule().SetTargetPosition(Vec2::Of(aside->Owner()->Position()));
        gear->SetCurrentGearHolder(aside);
    }
    // Read before evolving, because the old gear is replaced by it. Resting positions are
    // compared, so no time has to pass for a gear to move there.
    const Vec2 place = (*producer)->PlacementModule().RestingPosition();
    const auto evolved = (*producer)->MergeModule().Evolve();
    EXPECT_LT((evolved->PlacementModule().RestingPosition() - place).Length(), 0.01f);
}

TEST_F(GameplayTest, APopupThatHasComeAndGoneIsNotWaitedFor) {
    const CancellationSource run;
    WaitPopupCloseWaveHook<EmptyPopup> hook;
    // From here on the hook watches for the popup. It opens and closes before Execute is called,
    // so Execute has nothing left to wait for and is done at once.
    hook.WaveBegins(run.Token());
    Popup::New<EmptyPopup>().Build();
    Play(0.1);
    Popup::TryGetActive<EmptyPopup>()->Close();
    Play(0.1);
    EXPECT_TRUE(hook.Execute(run.Token(), false).IsDone());

    // A new wave forgets the popup of the last one. None comes this time, so the wait stays open
    // until the run is cancelled.
    hook.WaveBegins(run.Token());  // a new popup for the next wave
    const auto wait = hook.Execute(run.Token(), false);
    Play(1);
    EXPECT_FALSE(wait.IsDone());
    // The source is const, so a copy is cancelled; copies share their state, and the token handed
    // out before is cancelled with it. The wait then ends with an error instead of hanging on.
    CancellationSource(run).Cancel();
    Play(0.1);
    EXPECT_THROW(wait.Result(), CancelledError);
}

TEST_F(GameplayTest, WhoeverTouchesOneGearAfterTheOtherReadsOfBoth) {
    BoardText::Place(*GearGridController::Instance(), "Caveman  Viking");
    const auto hand = Scenes::FindFirst<GearInputController>();
    for (const int x : {0, 1}) {
        const auto gear = GearGridController::Instance()->AllPegs[{x, 0}]->GearDisplay();
        hand->OnGearHeld.Raise(*gear);
        // Long enough for the card to come up while the gear is held.
        Play(0.4);
        const auto card = Popup::TryGetActive<GearInfoPopup>();
        ASSERT_TRUE(card) << "as long as he holds it";
        EXPECT_EQ(card->Owner()->FindBelow("Title")->GetComponent<Text>()->GetText(),
                  gear->ScriptableGear->Name());
        hand->OnGearReleased.Raise();
        // Too short for the card to be gone, so the second gear is touched while the first card
        // still fades. The title check then shows that the card found is that of the new gear.
        Play(0.05);  // the card still fades
    }
}

}  // namespace
}  // namespace ombrik
