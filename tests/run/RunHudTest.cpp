/*
 * Checks what the player sees during a run against the state behind it: the preview of the next
 * wave, counters, the progress bar, hearts, the pause and the cards of held gears. A typical test
 * writes into the current fight or the statistics, sends a notification or changes the game state,
 * and then reads texts, alphas or rectangles from the screen. The data has to be in place before
 * the notification, since that is what makes the views read it. Cards are opened as popups, and
 * their open callback hands out what is checked.
 */
#include <set>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearSpinnerController.h"
#include "board/grid/ScriptableGridData.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/ProgressGears.h"
#include "board/production/ProductionVariants.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "items/definitions/ClassSO.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/Gear.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/draw/Display.h"
#include "platform/motion/Animator.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/flow/StructureSpawnWaveHook.h"
#include "run/generation/FightDetail.h"
#include "run/generation/TroopSetSO.h"
#include "run/hud/ATimerView.h"
#include "run/hud/GearInfoPopup.h"
#include "run/hud/InGamePausePopUp.h"
#include "run/hud/NextWavePreviewPanelController.h"
#include "run/hud/ProgressIndicator.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "run/speed/DoubleSpeedService.h"
#include "tests/Game.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {
namespace {

// A new player is in the first run at once.
class RunHudTest : public GameTest {
protected:
    // Searches anew at each call, below the gameplay screen only. Objects of the shop or of popups
    // have to be found by other ways.
    Ref<SceneObject> Find(std::string_view name) const {
        return UIManager::Instance()->GetScreen<GameplayScreen>()->Owner()->FindBelow(name);
    }
    std::string TextOf(std::string_view name) const { return Find(name)->GetComponent<Text>()->GetText(); }

    // Initialized after the GameTest base has been constructed, so the game already runs when the
    // instance is fetched.
    Ref<GameProgressManager> progress = GameProgressManager::Instance();
};

TEST_F(RunHudTest, ThePreviewWarnsOfAPackOfWolves) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    const auto wolf = Assets::Load<ScriptableTroop>("battle/troops/WolfOne");
    const auto rat = Assets::Load<ScriptableTroop>("battle/troops/InfectedRat");
    // Replaces the enemies of the current fight and lets the preview read them. The text is taken
    // without an engine step, so the preview has to answer the notification at once.
    const auto headline = [&](std::vector<EnemyDetail> enemies) {
        progress->CurrentFight()->Enemies = std::move(enemies);
        GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
        return TextOf("EnemyTotalText");
    };
    // Two wolves are no pack, even if nobody else comes.
    EXPECT_EQ(headline({{wolf}, {wolf}}), "Next wave: 2\u00a0enemies");
    EXPECT_EQ(headline({{wolf}, {rat}, {wolf}, {wolf}}), "Wolves leap over your front");
    // Three wolves were enough among four enemies, but not among ten. Their share counts as well
    // as their number.
    EXPECT_EQ(headline({{wolf}, {wolf}, {wolf}, {rat}, {rat}, {rat}, {rat}, {rat}, {rat}, {rat}}),
              "Next wave: 10\u00a0enemies");
    progress->CurrentFight()->Structure = Assets::Load<ScriptableTroop>("battle/troops/DemonKing");
    // With this structure the three wolves aren't counted and only one enemy is named, whereas the
    // WolfBoss below is added to the list: one rat and the boss make 2, with an icon for each.
    EXPECT_EQ(headline({{wolf}, {wolf}, {wolf}}), "Next wave: 1\u00a0enemy");
    progress->CurrentFight()->Structure = Assets::Load<ScriptableTroop>("battle/troops/WolfBoss");
    EXPECT_EQ(headline({{rat}}), "Next wave: 2\u00a0enemies");
    EXPECT_EQ(Find("OpenRoot")->GetComponentsInChildren<PreviewIconView>().size(), 2u);
}

TEST_F(RunHudTest, ThePreviewGroupsTheEnemiesOfTheNextFight) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    const auto bat = Assets::Load<ScriptableTroop>("battle/troops/CaveBat");
    const auto rat = Assets::Load<ScriptableTroop>("battle/troops/InfectedRat");
    const auto brute = Assets::Load<ScriptableTroop>("battle/troops/ZombieBrute");
    // The groups expected below hold only if bat and rat share a class, so a change of these
    // assets should fail here and not in the comparison.
    ASSERT_EQ(bat->EffectiveClass(), rat->EffectiveClass());
    progress->CurrentFight()->Enemies = {{bat}, {brute}, {rat}, {bat}, {bat}};

    // Notified twice because the preview must replace its groups. If it only added to them, the
    // list below would have ten entries and not five.
    for (int shop = 0; shop < 2; ++shop) GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
    EXPECT_EQ(TextOf("EnemyTotalText"), "Next wave: 5\u00a0enemies");
    std::vector<std::string> shown;
    for (const auto& group : Find("OpenRoot")->GetComponentsInChildren<SubCategoryView>()) {
        shown.push_back(group->Owner()->FindBelow("TitleText")->GetComponent<Text>()->GetText());
        for (const auto& icon : group->Owner()->GetComponentsInChildren<PreviewIconView>())
            shown.push_back(icon->Owner()->FindBelow("AmountText")->GetComponent<Text>()->GetText());
    }
    // The brute's class comes first although a bat leads the list, so the groups don't follow the
    // order of the enemies. Within the shared class the three bats and the rat keep separate
    // icons.
    EXPECT_EQ(shown, (std::vector<std::string>{brute->EffectiveClass()->Name(), "x1",
                                               bat->EffectiveClass()->Name(), "x3", "x1"}));
}

TEST_F(RunHudTest, ThePreviewOfAnEndlessFightNamesAllWhoMayCome) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    const auto set = Assets::Load<TroopSetSO>("campaign/troops/Night");
    FightDetail& fight = *progress->CurrentFight();
    fight.IsEndless = true;
    // Only one kind is listed in the fight itself, and the rest are known through the spawn rule
    // alone.
    fight.Enemies = {{set->EnemySpawns.front().Enemy}};
    fight.AddExtraFightRule(std::make_shared<EnemiesWaveSpawnComponent>(set, 5, 2, std::vector<int>{}));
    GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
    EXPECT_EQ(TextOf("EnemyTotalText"), "They come until the keep falls");
    std::set<const ScriptableTroop*> kinds;
    // A set, because a troop may stand in several spawns but gets one icon. The kind that is also
    // in the list of enemies mustn't be shown twice either.
    for (const auto& spawn : set->EnemySpawns) kinds.insert(spawn.Enemy.Get());
    const auto icons = Find("OpenRoot")->GetComponentsInChildren<PreviewIconView>();
    EXPECT_EQ(icons.size(), kinds.size());
    // There is no amount to name, as the fight has no fixed number of enemies.
    EXPECT_EQ(icons.at(0)->Owner()->FindBelow("AmountText")->GetComponent<Text>()->GetText(), "");
}

TEST_F(RunHudTest, AnEndlessFightCountsWhoIsThere) {
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto rat = Assets::Load<ScriptableTroop>("battle/troops/InfectedRat");
    const auto timer = Instantiate(Assets::Load<SceneObject>("campaign/tower/WaveTimer"),
                                   UIManager::Instance()->GetScreen<GameplayScreen>()->Owner());
    // The view needs a step before its text is current. A text that isn't a number makes stoi
    // throw, which fails the test too.
    const auto count = [&] {
        Engine::Step(0.02);
        return std::stoi(timer->FindBelow("CounterText")->GetComponent<Text>()->GetText());
    };
    // Measured as a difference, so the check doesn't depend on who is on the field already.
    const int before = count();
    const auto first = rat->InstantiateAndInitializeTroop(false, 100, 1, 1, SuperHyperTier::None, Vec3());
    rat->InstantiateAndInitializeTroop(false, 100, 1, 1, SuperHyperTier::None, Vec3{1, 0, 0});
    EXPECT_EQ(count(), before + 2);
    first->HealthController->InstantKillThis();
    EXPECT_EQ(count(), before + 1);
    // Less than a second left mustn't read as 0s, so the fraction isn't simply cut off.
    timer->GetComponent<ATimerView>()->UpdateTimer(0.9f, 0.2f);
    EXPECT_EQ(timer->FindBelow("TimerText")->GetComponent<Text>()->GetText(), "1s") << "they aren't here yet";
}

TEST_F(RunHudTest, ThePreviewHasRoomForEachKindOfEnemy) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    // One second lets the preview settle. It may shrink to make room but not grow beyond its
    // normal size, and an icon fits only if two opposite corners lie within the room.
    const auto expectRoom = [&](std::string_view where) {
        for (int i = 0; i < 10; ++i) Engine::Step(0.1);
        const Rect room = RectTransform::Of(*Find("OpenRoot")->Parent()->Parent())->WorldRect();
        EXPECT_LE(Find("OpenRoot")->LocalScale().X, 1) << where;
        for (const auto& icon : Find("OpenRoot")->GetComponentsInChildren<PreviewIconView>()) {
            const Rect place = RectTransform::Of(*icon->Owner())->WorldRect();
            EXPECT_TRUE(room.Contains(place.Min()) && room.Contains(place.Max())) << where;
        }
    };
    // A reference into the fight, so each round adds one kind to those before. The preview is
    // checked with 1 to 11 kinds, and the message names the kind at which it became too narrow.
    auto& enemies = progress->CurrentFight()->Enemies;
    enemies.clear();
    for (const char* kind : {"Caveman", "InfectedRat", "CaveBat", "MohawkBat", "BoneArcher", "FireDropper",
                             "ZombieBrute", "Mummy", "IceGolem", "Anubis", "BeamBot"}) {
        enemies.push_back({Assets::Load<ScriptableTroop>(std::string("battle/troops/") + kind)});
        GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
        expectRoom(kind);
    }
    const auto isBelowNews = [&](const char* name) {
        const auto placeOf = [&](const char* part) { return RectTransform::Of(*Find(part))->WorldRect(); };
        return placeOf("QuestsOnTheirWay").Overlaps(placeOf(name));
    };
    EXPECT_FALSE(isBelowNews("Blessings"));
    // No notification follows here, so the preview has to adapt to the new shape by itself, with
    // all eleven kinds in it.
    Display::SetSize(1280, 720);
    expectRoom("in a window that became wide");
    EXPECT_FALSE(isBelowNews("Header"));
}

TEST_F(RunHudTest, TheBarMarksStructuresAndTheEnd) {
    Engine::Step(0.1);
    const auto bar = Find("Progress Display");
    // One mark for each structure and one for the end of the run: two structures would give three
    // marks.
    EXPECT_EQ(bar->GetComponentsInChildren<ProgressIndicatorCheckpoint>().size(),
              progress->AllStructureIndices().size() + 1);
    const int last = progress->FightCount() - 1;
    progress->SetFightIndex(last);
    GetNotificationService()->Notify(NotificationGameplay::TransitionStarted);
    // The bar gets two seconds to fill. In the last fight it must reach its end, although the
    // index is one less than the number of fights.
    for (int i = 0; i < 20; ++i) Engine::Step(0.1);
    EXPECT_FLOAT_EQ(Find("FillImage")->GetComponent<Image>()->FillAmount(), 1);
    EXPECT_TRUE(Find("CurrentIndicator")->IsActive());
}

TEST_F(RunHudTest, EachWaveIsAnnouncedAndTheLastVictoryIsATriumph) {
    Engine::Step(0.1);
    const auto call = Find("WaveFeast")->FindBelow("Begin")->GetComponent<AudioSource>();
    for (int wave = 0; wave < 2; ++wave) {
        GetNotificationService()->Notify(NotificationGameplay::WaveStarted);
        Engine::Step(0.02);
        EXPECT_TRUE(call->IsPlaying()) << wave;
        // Stopped by hand, or the call of the first wave might still be playing and hide that the
        // second one is silent.
        call->Stop();
    }
    // The first fight shows only the smaller feast and the last only the triumph. As the last
    // comes second, the feast of the first must also have disappeared by then.
    for (const int fight : {0, progress->FightCount() - 1}) {
        progress->SetFightIndex(fight);
        GetNotificationService()->Notify(
            NotificationGameplay::WaveFinished,
            NotificationEventData().SetValue("status", CompletionStatus::SUCCESS));
        Engine::Step(0.1);
        EXPECT_EQ(Find("Feast")->IsActive(), fight == 0);
        EXPECT_EQ(Find("Triumph")->IsActive(), fight > 0);
    }
}

// What is seen of an object and of all below it.
std::string LookOf(const SceneObject& object) {
    if (!object.IsActive()) return "";
    const auto text = object.GetComponent<Text>();
    std::string look = object.Name() + (text ? " " + text->GetText() : "") + "\n";
    for (const auto& child : object.Children()) look += LookOf(*child);
    return look;
}

TEST_F(RunHudTest, WhatHappensShowsAtOnceAndNotOnlyWhenAScreenOpensAgain) {
    StepUntil([] { return PurchaseShopController::IsStoreFullyOpen(); });
    GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula = true;
    GetData<GameParams>()->AnalyticsTracking = 10;
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // One copy of the screen is open while everything changes and another is opened afterwards. If
    // both look alike, the first has followed each change that a fresh one reads at its start.
    for (const char* name : {"run/GameplayScreen", "run/Shop"}) {
        const auto open = [&] {
            const auto screen = Instantiate(Assets::Load<SceneObject>(name), UIManager::Instance()->Owner());
            screen->SetActive(true);
            for (int i = 0; i < 20; ++i) Engine::Step(0.1);
            return screen;
        };
        // The round before has ended with the lessons switched off, so they are switched on again
        // before the first copy opens.
        CheatSettings::PlayWithoutLessons(false);
        const auto screen = open();
        const auto before = LookOf(*screen);
        GameWorldStatsManager::Instance()->TakeDamage(2);
        GameWorldStatsManager::Instance()->SetCoins(77);
        GetBlessingsService()->ActivateAllBlessings();
        IAPPurchaseHandler::OnPurchaseConcluded().Raise({.ProductId = DoubleSpeedService::PRODUCT}, true);
        CheatSettings::PlayWithoutLessons();  // as if all were over
        TutorialSystem::Instance()->TutorialCompleted.Raise(TutorialId::PowerLoss);
        const auto another = open();
        EXPECT_EQ(LookOf(*screen), LookOf(*another));
        // Without this the comparison above would also hold if none of the changes were visible at
        // all.
        EXPECT_NE(LookOf(*screen), before);
    }
}

TEST_F(RunHudTest, AfterTheWindowHadOtherShapesAllStandsWhereItStood) {
    StepUntil([] { return PurchaseShopController::IsStoreFullyOpen(); });
    const auto screen = UIManager::Instance()->GetScreen<GameplayScreen>()->Owner();
    Instantiate(Assets::Load<SceneObject>("campaign/tower/FactionPanel"), screen);
    // Gives the layout two seconds, then lists place and width of each part. Rounding to whole
    // units keeps tiny differences of floating-point sums from counting.
    const auto places = [&](int width, int height) {
        Display::SetSize(width, height);
        for (int i = 0; i < 20; ++i) Engine::Step(0.1);
        std::vector<std::string> told;
        for (const auto& root : {screen, PurchaseShopController::OpenShop()->Owner()})
            for (const auto& part : root->GetComponentsInChildren<RectTransform>()) {
                const Rect place = part->WorldRect();
                told.push_back(
                    Format("{0} {1:F0} {2:F0} {3:F0}", part->Owner()->Name(), place.X, place.Y, place.Width));
            }
        return told;
    };
    const auto upright = places(720, 1280), wide = places(1280, 720);
    // Shows first that the shape matters at all. After that, going back to a former size must give
    // the former numbers, so nothing may add up from one change to the next.
    EXPECT_NE(places(1900, 720), wide);
    EXPECT_EQ(places(1280, 720), wide);
    EXPECT_EQ(places(720, 1280), upright);
}

TEST_F(RunHudTest, HealthIsThereFromTheFirstShopOn) {
    Engine::Step(0.1);
    EXPECT_EQ(TextOf("HealthText"), "10");
    // Both hits belong to the same turn: 10 - 1 - 2 leaves 7, and the damage of the turn adds up
    // to 3.
    for (const int hit : {1, 2}) GameWorldStatsManager::Instance()->TakeDamage(hit);
    EXPECT_EQ(TextOf("HealthText"), "7");
    EXPECT_EQ(GameWorldStatsManager::Instance()->DamageLastTurn(), 3);
    // A fight in which nothing is lost, from its beginning to the next shop, must clear the 3 from
    // before.
    for (const GameState state : {GameState::Combat, GameState::Store})
        GameStateManager::Instance()->SetGameState(state);
    EXPECT_EQ(GameWorldStatsManager::Instance()->DamageLastTurn(), 0) << "the last fight cost none";
}

TEST_F(RunHudTest, TheCounterOfEnemiesNamesThoseStillToComeAlsoWhenABossHasLostManyWhomHeCalled) {
    Engine::Step(0.1);
    const auto fight = progress->CurrentFight();
    fight->Enemies = {{Assets::Load<ScriptableTroop>("battle/troops/InfectedRat")},
                      {Assets::Load<ScriptableTroop>("battle/troops/CaveBat")}};
    CharacterManagerContainer::Instance()->EnemyManager->StartFight(fight, nullptr);
    // More are killed than the list holds, since those whom a boss calls count as killed too.
    // Plain subtraction would give 2 - 5 = -3, but the two who were listed are still to come.
    fight->SetNumberKilled(5);
    EXPECT_EQ(TextOf("EnemiesText"), "2");
    EXPECT_TRUE(Find("Enemies")->IsActiveInHierarchy());
}

TEST_F(RunHudTest, TheCounterOfEnemiesGoesWithTheLastOneThoughABuildingStands) {
    Engine::Step(0.1);
    const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
    const auto fight = progress->CurrentFight();
    fight->Enemies = {{Assets::Load<ScriptableTroop>("battle/troops/InfectedRat")}};
    fight->Structure = Assets::Load<ScriptableTroop>("campaign/Structures/MeadowGate");
    StructureSpawnWaveHook hook(fight, UIManager::Instance()->Owner());
    // The structure is set up by a task that goes on while the engine is stepped, so nobody waits
    // for it here.
    hook.Execute({}, false).Forget();
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    enemies->StartFight(fight, nullptr);
    // The rat alone is counted, although the gate belongs to the fight as well.
    EXPECT_EQ(TextOf("EnemiesText"), "1");
    // Waits for the gate and the rat to stand on the field, or the loop below might kill nobody.
    ASSERT_TRUE(StepUntil([&] { return enemies->AllCharacters().size() > 1; }));
    // Goes through a copy, because a death may change the list of the living during the loop.
    for (const auto& enemy : std::vector(enemies->AllCharacters()))
        if (!enemy->Owner()->GetComponent<EnemyStructureController>()) enemy->HealthController->KillThis();
    fight->SetNumberKilled(1);
    EXPECT_TRUE(hook.SpawnedStructure()->HealthController()->IsAlive());
    EXPECT_EQ(TextOf("EnemiesText"), "0");
}

TEST_F(RunHudTest, AFightAgainstABossBeginsWithTheNumberThatTheShopBeforeNamed) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    Engine::Step(0.1);
    const auto fight = progress->CurrentFight();
    const auto rat = Assets::Load<ScriptableTroop>("battle/troops/InfectedRat");
    fight->Enemies = {{rat}, {rat}};
    fight->Structure = Assets::Load<ScriptableTroop>("battle/troops/WolfBoss");
    GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
    EXPECT_EQ(TextOf("EnemyTotalText"), "Next wave: 3\u00a0enemies");
    // The shop and the fight count separately, and both must add the boss to the two rats.
    CharacterManagerContainer::Instance()->EnemyManager->StartFight(fight, nullptr);
    EXPECT_EQ(TextOf("EnemiesText"), "3");
}

TEST_F(RunHudTest, ALostHeartIsAlarmingAlsoWhereThereAreMoreThanAtTheStart) {
    Engine::Step(0.1);
    const auto stats = GameWorldStatsManager::Instance();
    stats->UnlimitedHealth();
    // A second passes so that the animation for the gained health is over and the state seen below
    // comes from the damage.
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    stats->TakeDamage(1);
    Engine::Step(0.1);
    EXPECT_EQ(Find("Health")->GetComponent<Animator>()->CurrentState(), AnimatorId("Hurts"));
}

TEST_F(RunHudTest, ARevivedPlayerSeesHeartsGainedAndNoAlarm) {
    Engine::Step(0.1);
    const auto stats = GameWorldStatsManager::Instance();
    GetData<GameParams>()->AnalyticsTracking = 10;
    GetBlessingsService()->ActivateAllBlessings();
    // The blessings raise the limit, and the hearts gained are filled at once, so both numbers are
    // 13.
    EXPECT_EQ(stats->MaxHealth(), 13);
    EXPECT_EQ(stats->CurrentHealth(), 13);
    // Takes everything, so the revival starts from 0. Half of 13 is 6.5, which is rounded up to 7.
    stats->TakeDamage(stats->MaxHealth());
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    CurrentMode()->TryGetModuleOfType<IPlayerHealthModeModule>()->Revive();
    EXPECT_EQ(stats->CurrentHealth(), 7) << "half of them, and rather more";
    // The second before the revival lets the alarm of the damage pass, and a single step must then
    // be enough for the healing to show.
    Engine::Step(0.1);
    EXPECT_EQ(Find("Health")->GetComponent<Animator>()->CurrentState(), AnimatorId("Heals"));
}

TEST_F(RunHudTest, ThePauseOpensAgainAndAgain) {
    const auto button = Scenes::FindFirst<PauseButton>();
    for (int times = 0; times < 2; ++times) {
        button->Pause();
        ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<InGamePausePopUp>()); }));
        for (int i = 0; i < 10; ++i) Engine::Step(0.1);
        Scenes::FindFirst<InGamePausePopUp>()->OnOkClicked();
        // The second round begins only when the popup is gone. It shows that closing leaves the
        // button ready for use.
        ASSERT_TRUE(StepUntil([] { return !Scenes::FindFirst<InGamePausePopUp>(); }));
    }
}

TEST_F(RunHudTest, DiamondsAndTicketsStandBelowEachOtherWhileSomethingCostsThem) {
    Find("SkipTickets")->SetActive(true);  // hidden from a new player, who has never had one
    const auto screen = UIManager::Instance()->GetScreen<GameplayScreen>();
    // The screen serves as the one who asks for both displays. Each stays visible as long as
    // somebody asks for it.
    screen->AddDiamondDisplayEnforcer(screen);
    screen->AddSkipTicketDisplayEnforcer(screen);
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    const auto diamonds = Find("Diamonds"), tickets = Find("SkipTickets");
    // The sum is 2 when both are fully visible, so neither has replaced the other.
    EXPECT_EQ(diamonds->GetComponent<CanvasGroup>()->Alpha() + tickets->GetComponent<CanvasGroup>()->Alpha(),
              2);
    // Y grows upwards here, so the upper edge of the tickets has to lie under the lower edge of
    // the diamonds.
    EXPECT_LT(RectTransform::Of(*tickets)->WorldRect().Max().Y,
              RectTransform::Of(*diamonds)->WorldRect().Min().Y);
    // The new claim is added before the old one is withdrawn, so there is always one left and the
    // display mustn't fade.
    screen->AddDiamondDisplayEnforcer(diamonds);
    screen->RemoveDiamondDisplayEnforcer(screen);
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_EQ(diamonds->GetComponent<CanvasGroup>()->Alpha(), 1) << "something else still costs them";
}

TEST_F(RunHudTest, WhatAHeldGearDoesIsShownWholeAgainAfterAShortTouch) {
    const auto gear = Assets::Load<ScriptableGear>("items/Gears/Caveman")->AsGear(7, 2);
    Ref<GearInfoPopup> shown;
    // Opens the card, lets it stand for the given time and returns how visible its content is. The
    // card is reusable, so what one showing leaves behind can reach the next.
    const auto hold = [&](double seconds) {
        Popup::New<GearInfoPopup>("Held")
            .OnOpen([&](GearInfoPopup& popup) {
                popup.Initialize(gear);
                shown = &popup;
            })
            .SetReusable();
        for (double passed = 0; passed < seconds; passed += 0.02) Engine::Step(0.02);
        return shown->Owner()->FindBelow("Content")->GetComponent<CanvasGroup>()->Alpha();
    };
    std::optional<float> place;
    // The long touch lets the card appear fully, while the short one of about three steps closes
    // it as it is still appearing.
    for (const double seconds : {0.5, 0.06}) {
        hold(seconds);
        // Only the first round sets the place, since value_or keeps what is there already. Later
        // showings are compared with that one.
        place = place.value_or(shown->Area().Y);
        shown->FadeAndClose(0.25f);
        // 0.4 seconds, longer than the fade of 0.25, so the card must be closed by then.
        for (int i = 0; i < 20; ++i) Engine::Step(0.02);
        EXPECT_FALSE(shown->IsOpen());
    }
    // The whole content must be visible again, although the touch before was cut short.
    EXPECT_EQ(hold(0.5), 1);
    EXPECT_EQ(shown->Area().Y, place) << "in the same place";
    EXPECT_EQ(shown->Owner()->FindBelow("Title")->GetComponent<Text>()->GetText(), "Caveman");
}

TEST_F(RunHudTest, ThePreviewGoesAsTheCardOfAHeldGearComes) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
    Ref<GearInfoPopup> card;
    Popup::New<GearInfoPopup>("Held").OnOpen([&](GearInfoPopup& popup) {
        popup.Initialize(Assets::Load<ScriptableGear>("items/Gears/Caveman")->AsGear(7, 2));
        card = &popup;
    });
    const auto enemies = Find("OpenRoot")->GetComponent<CanvasGroup>();
    // In each frame the two must add up to 1: a card at 0.25 leaves the preview at 0.75. Two
    // separate fades that only ended alike would fail in between.
    for (int i = 0; i < 10; ++i) {
        Engine::Step(0.02);
        EXPECT_FLOAT_EQ(enemies->Alpha(), 1 - card->Opacity()) << "frame " << i;
    }
    EXPECT_EQ(enemies->Alpha(), 0);
}

TEST_F(RunHudTest, AFrozenGearOfTheBoardHasNoLevelAndSaysHowItThaws) {
    const auto gear = Assets::Load<ScriptableGear>("items/Gears/BeamBot")->InstantiateGear(nullptr);
    gear->SetPower(777);
    // The gear itself stands for the cause of the freeze, and the same object has to be named to
    // remove it again.
    gear->LockModule().AddFreezeEnforcer(gear);
    Ref<SceneObject> card;
    Popup::New<GearInfoPopup>("Held").OnOpen([&](GearInfoPopup& popup) {
        popup.Initialize(*gear);
        card = popup.Owner();
    });
    for (int i = 0; i < 3; ++i) Engine::Step(0.02);
    const auto hint = [&] { return card->FindBelow("Lore")->GetComponent<Text>()->GetText(); };
    EXPECT_FALSE(card->FindBelow("Level")->IsActive());
    EXPECT_THAT(hint(), testing::StartsWith("Frozen"));
    EXPECT_FALSE(card->FindBelow("SkillsContainer")->IsActive()) << "there is no room for both";
    gear->LockModule().RemoveFreezeEnforcer(gear);  // as a tap on the price of its cage does
    // No step lies between the thaw and these checks, so the open card must follow the change at
    // once and not wait for the next frame.
    EXPECT_THAT(hint(), testing::Not(testing::StartsWith("Frozen")));
    EXPECT_TRUE(card->FindBelow("SkillsContainer")->IsActive());
}

TEST_F(RunHudTest, TheCardOfAGearThatWearsSaysSoUntilItIsFrozenOrBreaks) {
    const auto board = GearGridController::Instance();
    board->SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Worn"));
    Engine::Step(0.02);
    const auto worn = Scenes::FindFirst<GearBreakableController>();
    // All that stands on the card in words.
    const auto card = [&] {
        std::string shown;
        Popup::New<GearInfoPopup>("Held").OnOpen([&](GearInfoPopup& popup) {
            popup.Initialize(*worn);
            for (const char* part : {"Purpose", "Lore", "Cost"}) {
                const auto text = popup.Owner()->FindBelow(part);
                if (text->IsActiveInHierarchy()) shown += text->GetComponent<Text>()->GetText();
            }
            popup.Close();
        });
        // The callback writes into a local variable, so it has to run before the return. The
        // remaining steps let this card go before the next one opens.
        for (int i = 0; i < 30; ++i) Engine::Step(0.02);
        return shown;
    };
    const auto wears = testing::StartsWith("Strengthens its chain, but wears out");
    EXPECT_THAT(card(), wears);
    // Counts 44 rotations, one less than the gear bears. The 45th follows below, after the checks
    // that it still stands on its peg.
    for (int turn = 1; turn < 45; ++turn) worn->CountRotation();
    EXPECT_THAT(card(), wears);
    worn->LockModule().AddFreezeEnforcer(worn);
    EXPECT_THAT(card(), testing::StartsWith("Frozen"));
    worn->LockModule().RemoveFreezeEnforcer(worn);
    EXPECT_THAT(card(), wears);
    EXPECT_TRUE(worn->CurrentPeg());
    worn->CountRotation();
    // A broken gear has lost its peg but still exists, so its card can be opened once more.
    EXPECT_FALSE(worn->CurrentPeg());
    EXPECT_THAT(card(), wears);  // whoever holds it while it breaks reads on
}

TEST_F(RunHudTest, TheCardOfAFastSpinnerSaysSo) {
    GearGridController::Instance()->SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Mills"));
    Engine::Step(0.02);
    int fast = 0;
    for (const auto& spinner : Scenes::FindAll<GearSpinnerController>()) {
        std::string purpose;
        Popup::New<GearInfoPopup>("Held").OnOpen([&](GearInfoPopup& popup) {
            popup.Initialize(*spinner);
            purpose = popup.Owner()->FindBelow("Purpose")->GetComponent<Text>()->GetText();
            popup.Close();
        });
        for (int i = 0; i < 30; ++i) Engine::Step(0.02);
        // Adds 1 for each card with these words. Exactly one of the spinners on this board may say
        // so, which also shows that the ordinary ones don't.
        fast += purpose.find("faster than other spinners") != std::string::npos;
    }
    EXPECT_EQ(fast, 1);
}

TEST_F(RunHudTest, TheCardOfAMergedGearSaysHowManyItIs) {
    const auto gear = Assets::Load<ScriptableGear>("items/Gears/Caveman")->InstantiateGear(nullptr);
    // Merged before the card opens, since the card takes name and cost from the gear it is given.
    // The tier appears as x2 behind the name.
    gear->MergeModule().InitializeMergeTier(2);
    std::string name, cost;
    Popup::New<GearInfoPopup>("Held").OnOpen([&](GearInfoPopup& popup) {
        popup.Initialize(*gear);
        name = popup.Owner()->FindBelow("Title")->GetComponent<Text>()->GetText();
        cost = popup.Owner()->FindBelow("Cost")->GetComponent<Text>()->GetText();
    });
    for (int i = 0; i < 3; ++i) Engine::Step(0.02);
    EXPECT_EQ(name, "Caveman x2");
    EXPECT_EQ(cost, "8");
}

TEST_F(RunHudTest, FrozenGearsAreAsStrongAsTheOthersOfTheirBoard) {
    const auto board = GearGridController::Instance();
    board->SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Ice"));
    std::map<bool, double> power;
    for (const auto& gear : board->GetAllGearsOnBoard()) {
        if (gear->gearName == ItemNames::GearViking || gear->gearName == ItemNames::GearTribe)
            power[gear->LockModule().IsFrozen()] = gear->Power();
    }
    // Both states must have been found, because reading a missing key below would quietly add a
    // power of 0.
    ASSERT_EQ(power.size(), 2u);
    EXPECT_EQ(power[true], power[false]);
    // Equal powers alone would also be met by two gears without any, hence the lower bound.
    EXPECT_GT(power[true], 1000);
}

TEST_F(RunHudTest, TheCardsOfTheBoardsGearsSayInNumbersWhatTheyDo) {
    // Each case names a gear, the number on its card, which is empty where there is none to show,
    // and a part of its purpose. The gears are made at level 1, and the numbers in the texts hold
    // for that.
    const std::vector<std::tuple<const char*, const char*, const char*>> cases{
        {"ProductionTwo", "5", "Adds 5 to its chain"},
        {"MultiplierOne", "", "10% more strength"},
        {"Coin", "", "up to 3 coins per fight: 1 every 8 seconds"},
        {"SpecialIncomeControlller", "", "Pays 3 coins at every visit to the shop"},
        {"Speedup", "", "all spinners 50% faster"}};
    for (const auto& [gear, number, purpose] : cases) {
        const auto shown =
            Assets::Load<ScriptableGear>(std::string("items/BoardGears/") + gear)->AsGear(1, 1);
        std::string texts[2];
        Popup::New<GearInfoPopup>("Held").OnOpen([&](GearInfoPopup& popup) {
            popup.Initialize(shown);
            texts[0] = popup.Owner()->FindBelow("Number")->GetComponent<Text>()->GetText();
            texts[1] = popup.Owner()->FindBelow("Purpose")->GetComponent<Text>()->GetText();
            popup.Close();
        });
        // The card closes itself in its callback, and these steps let it disappear before the next
        // gear opens one under the same name.
        for (int i = 0; i < 30; ++i) Engine::Step(0.02);
        EXPECT_EQ(texts[0], number);
        EXPECT_THAT(texts[1], testing::HasSubstr(purpose));
    }
}

}  // namespace
}  // namespace ombrik
