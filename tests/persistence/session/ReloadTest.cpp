#include "battlefield/stage/GameStateManager.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/ads/RvPlacementService.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/InfoPopup.h"
#include "framework/popups/WarningPopup.h"
#include "framework/views/UIService.h"
#include "items/currencies/CurrencyService.h"
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"
#include "lobby/settings/CloudSettingsUI.h"
#include "lobby/settings/UISettingsMenuController.h"
#include "modes/boss/BossModeService.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/QuestKeys.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/PlayerProfileSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/system/Device.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "progression/battlepass/BattlePassSave.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "run/WorldSettingsManager.h"
#include "run/flow/Gameplay.h"
#include "run/flow/RunRecorder.h"
#include "run/hud/InGamePausePopUp.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Storage.h"
#include "tests/modes/Tower.h"

namespace ombrik {
namespace {

class ReloadTest : public GameTest {};

TEST_F(ReloadTest, ALogoutBeginsTheWholeGameAnew) {
    const auto manager = NakamaManager::Instance();
    GetWallet()->Add(ItemNames::Diamonds, 900);
    Timer::New(3600, "gift");
    const std::string quest = std::string("Daily") + questKeys::ProgressKey;
    LocalValues::SetInt(quest, 3);
    const std::string user = manager->UserId();
    log.Clear();
    manager->LogOut().Forget();
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame() && Scenes::Find("MainScene"); }));
    EXPECT_EQ(LocalValues::GetInt(quest), 0);
    EXPECT_NE(manager->UserId(), user);
    EXPECT_NE(GetWallet()->GetAmount(ItemNames::Diamonds), 900);
    EXPECT_FALSE(Timer::TryGet("gift"));
    EXPECT_FALSE(GetData<SummonSave>()->IsFirstClaim(static_cast<int>(ItemNames::GearRock)));
    EXPECT_TRUE(GetData<PlayerProfileSave>()->hasCompletedInitialSync);
    EXPECT_GT(GetData<SharedData>()->MaxDeckPower, 0);
    EXPECT_TRUE(GetData<GameVariables>()->FirstBuild);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// He had paid on another device, and the store of this one knows of nothing.
TEST_F(ReloadTest, WhoeverPaidSeesNoAdsAndTheNextPlayerDoes) {
    const auto manager = NakamaManager::Instance();
    const auto ads = GetFullScreenInterstitialService();
    GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased = true;
    GetData<FullScreenInterstitialSaveData>()->Save();
    const auto logIn = [&] {
        manager->SetEmailCredentials("a@ombrik.example", "secret");
        return StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); });
    };
    const auto awaitReload = [] {
        const bool isBack =
            StepUntil([] { return !NakamaManager::ReloadingGame() && Scenes::Find("MainScene"); });
        for (int frame = 0; frame < 300; ++frame) Engine::Step(1.0 / 60);
        return isBack;
    };
    ASSERT_TRUE(logIn());
    manager->ReloadGame();
    ASSERT_TRUE(awaitReload());
    EXPECT_TRUE(ads->IsAdFree());
    manager->LogOut().Forget();
    ASSERT_TRUE(awaitReload());
    EXPECT_FALSE(ads->IsAdFree());
    ASSERT_TRUE(logIn());
    ASSERT_TRUE(awaitReload());
    EXPECT_TRUE(ads->IsAdFree());
}

// His quests stay on the device, and the account in between has them locked.
TEST_F(ReloadTest, WhoeverLogsOutCanNeitherSpendNorClaimAnythingTwice) {
    const auto manager = NakamaManager::Instance();
    const auto gems = [] { return GetWallet()->GetAmount(ItemNames::Diamonds); };
    const auto play = [] {
        for (int frame = 0; frame < 300; ++frame) Engine::Step(1.0 / 60);
    };
    const auto awaitReload = [&] {
        const bool isBack =
            StepUntil([] { return !NakamaManager::ReloadingGame() && Scenes::Find("MainScene"); });
        play();
        return isBack;
    };
    const auto logIn = [&](void (CloudSaveAccountResolutionPopup::*choose)()) {
        manager->SetEmailCredentials("a@ombrik.example", "secret");
        const Task<bool> login = manager->LogIn(ELoginType::Email);
        const bool isDone = StepUntil([&] {
            if (const auto question = Popup::TryGetActive<CloudSaveAccountResolutionPopup>())
                ((*question).*choose)();
            return login.IsDone();
        });
        return isDone && login.Result() && awaitReload();
    };
    const auto logOut = [&] {
        manager->LogOut().Forget();
        return awaitReload();
    };
    GetFeatureUnlockerService()->StoreUnlock(ActivityService::MissionsUnlockId);
    GetActivityService()->TryToActivateQuestsSystem();
    const auto day = [] { return GetActivityService()->GetTrack(QuestGroupType::Daily); };
    day()->AddXP(day()->GetMaxXP());
    EXPECT_TRUE(day()->TryClaimMilestone(0));
    Grindle::Purchase(Bundle("com.ombrik.gems.500"));
    ASSERT_TRUE(StepUntil([&] { return gems() >= 500; }));
    GetWallet()->Get(ItemNames::Diamonds)->Consume(gems());
    ASSERT_TRUE(logIn(nullptr));

    ASSERT_TRUE(logOut());
    GetActivityService()->TryToActivateQuestsSystem();
    EXPECT_EQ(day()->CurrentXP(), 0);
    ASSERT_TRUE(logIn(nullptr));  // a newcomer has no choice
    EXPECT_EQ(gems(), 0);
    EXPECT_THAT(day()->GetUnclaimedMilestones(), testing::ElementsAre(1, 2, 3, 4));

    ASSERT_TRUE(logOut());
    const double ofNewcomer = gems();
    GetData<GameParams>()->AnalyticsTracking = 1;
    ASSERT_TRUE(logIn(&CloudSaveAccountResolutionPopup::OnKeepCurrentClicked));
    play();
    EXPECT_EQ(gems(), ofNewcomer);
    EXPECT_EQ(day()->CurrentXP(), 0);
}

// What the server already has of them doesn't hold him back.
TEST_F(ReloadTest, NobodyLogsOutWhileAPurchaseIsOnItsWay) {
    const auto manager = NakamaManager::Instance();
    const std::string user = manager->UserId();
    const auto buy = [](const char* product) {
        Grindle::Purchase(Bundle(product));
        return StepUntil([] { return Grindle::Backend().UnfinishedPurchases().empty(); });
    };
    ASSERT_TRUE(buy("com.ombrik.gems.500"));
    ASSERT_TRUE(StepUntil([sending = manager->Data()->SendPendingData()] { return sending.IsDone(); }));
    Device::SetInternetReachable(false);
    GetWallet()->Add(ItemNames::Diamonds, 1);
    manager->LogOut().Forget();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    ASSERT_TRUE(buy("com.ombrik.gems.500"));  // the store answers late
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    for (const bool isRepeated : {false, true}) {
        if (isRepeated) manager->LogOut().Forget();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WarningPopup>()); }));
        Popup::TryGetActive<WarningPopup>()->Close();
        EXPECT_FALSE(NakamaManager::ReloadingGame());
    }
    Device::SetInternetReachable(true);
    manager->LogOut().Forget();
    EXPECT_TRUE(StepUntil([&] { return !NakamaManager::ReloadingGame() && manager->UserId() != user; }));
}

TEST_F(ReloadTest, WhoeverLogsOutIsToldTheAddressWithWhichHeComesBackAndWhatIsLost) {
    const auto manager = NakamaManager::Instance();
    manager->SetEmailCredentials("mistyped@ombrik.example", "secret");
    ASSERT_TRUE(StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); }));
    const auto menu = Popup::New<UISettingsMenuController>()
                          .OnOpen([](UISettingsMenuController& opened) { opened.Activate(false); })
                          .Build();
    EXPECT_THAT(menu->Owner()->FindBelow("IdText")->GetComponent<Text>()->GetText(),
                testing::EndsWith(manager->UserId()));
    const auto settings = menu->Owner()->GetComponentInChildren<CloudSettingsUI>();
    for (const bool isInRun : {false, true}) {
        GetSaveGameService()->ResumeRunSave.HasPendingMatch = isInRun;
        settings->LogOut();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
        const auto popup = Popup::TryGetActive<ConfirmationPopup>();
        const std::string question = popup->Owner()->FindBelow("Message")->GetComponent<Text>()->GetText();
        EXPECT_THAT(question, testing::HasSubstr("mistyped@ombrik.example"));
        EXPECT_EQ(question.find("run") != question.npos, isInRun) << question;
        popup->Close();
        StepUntil([] { return !Popup::TryGetActive<ConfirmationPopup>(); });
    }

    const double tickets = GetWallet()->GetAmount(ItemNames::BossModeTicket);
    RunRecorder::Announce(GameplayMode::Boss, "Wolf", 1, 10, 5);
    settings->LogOut();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    const auto popup = Popup::TryGetActive<ConfirmationPopup>()->Owner();
    EXPECT_THAT(popup->FindBelow("Message")->GetComponent<Text>()->GetText(),
                testing::HasSubstr("Tickets back: 5"));
    EventSystem::Click(popup->FindBelow("ConfirmButton"));
    const std::string user = manager->UserId();
    ASSERT_TRUE(StepUntil([&] { return !NakamaManager::ReloadingGame() && manager->UserId() != user; }));
    manager->SetEmailCredentials("mistyped@ombrik.example", "secret");
    ASSERT_TRUE(StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); }));
    ASSERT_TRUE(StepUntil([&] { return !NakamaManager::ReloadingGame() && manager->UserId() == user; }));
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossModeTicket), tickets + 5);
}

// He hears that something isn't saved yet, and thinks better of it.
TEST_F(ReloadTest, WhoeverStaysAfterAllHasPaidForHisRunAsBefore) {
    const auto manager = NakamaManager::Instance();
    manager->SetEmailCredentials("a@ombrik.example", "secret");
    ASSERT_TRUE(StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); }));
    RunRecorder::Announce(GameplayMode::Boss, "Wolf", 1, 10, 5);
    const double tickets = GetWallet()->GetAmount(ItemNames::BossModeTicket);
    Device::SetInternetReachable(false);
    GetWallet()->Add(ItemNames::Diamonds, 1);
    const auto question = [] { return Popup::TryGetActive<ConfirmationPopup>(); };
    for (const bool hasOpenedAChest : {false, true}) {
        SCOPED_TRACE(hasOpenedAChest);
        GetSaveGameService()->ResumeRunSave.HasPaid = hasOpenedAChest;
        GetSaveGameService()->SaveLocalData();
        Instantiate(Assets::Load<CloudSettingsUI>("lobby/CloudSettings"))->LogOut();
        ASSERT_TRUE(StepUntil([&] { return bool(question()); }));
        EventSystem::Click(question()->Owner()->FindBelow("ConfirmButton"));
        ASSERT_TRUE(StepUntil([&] { return !question(); }));
        ASSERT_TRUE(StepUntil([&] { return bool(question()); }));
        // Or else he could have the chest again and again.
        EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossModeTicket), tickets + (hasOpenedAChest ? 0 : 5));
        question()->Close();
        EXPECT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame(); }));
        EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossModeTicket), tickets);
        EXPECT_EQ(GetSaveGameService()->ResumeRunSave.Tickets, 5);
    }
}

// The network's time comes while he is asked.
TEST_F(ReloadTest, WhoeverStaysAfterAllGetsNewTicketsAsBefore) {
    Engine::Reset();
    Device::SetInternetReachable(false);
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::Find("MainScene")); }));
    ASSERT_FALSE(Realtime::IsKnown());
    auto& tickets = GetBossModeService()->TicketSubService();
    ASSERT_FALSE(tickets.TicketRestoreTimer());
    GetWallet()->Add(ItemNames::Diamonds, 1);
    NakamaManager::Instance()->LogOut().Forget();
    const auto question = [] { return Popup::TryGetActive<ConfirmationPopup>(); };
    ASSERT_TRUE(StepUntil([&] { return Realtime::IsKnown() && question(); }));
    question()->Close();
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame(); }));
    EXPECT_TRUE(tickets.TicketRestoreTimer());
}

TEST_F(ReloadTest, WhoeverStaysSinceHisAccountWasDeletedElsewhereSeesThatHeCanLogIn) {
    const auto manager = NakamaManager::Instance();
    manager->SetEmailCredentials("a@ombrik.example", "secret");
    GetWallet()->Add(ItemNames::Diamonds, 900);
    const double gems = GetWallet()->GetAmount(ItemNames::Diamonds);
    ASSERT_TRUE(StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); }));
    ASSERT_TRUE(StepUntil([sending = manager->Data()->SendPendingData()] { return sending.IsDone(); }));
    const auto settings = Instantiate(Assets::Load<CloudSettingsUI>("lobby/CloudSettings"));
    settings->Init();
    NakamaHttpClient tablet = manager->GetClient();
    const auto deletion = tablet.DeleteAccountAsync(DeleteAccountRequest());
    ASSERT_TRUE(StepUntil([&] { return deletion.IsDone(); }));
    ASSERT_TRUE(manager->IsLoggedIn());  // he hasn't heard of it
    EventSystem::Click(settings->Owner()->FindBelow("LogOut"));
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    EXPECT_TRUE(StepUntil([&] { return settings->Owner()->FindBelow("LoginRoot")->IsActive(); }));
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), gems);
}

TEST_F(ReloadTest, WhoeverCannotDeleteHisAccountIsTold) {
    const auto manager = NakamaManager::Instance();
    manager->SetEmailCredentials("a@ombrik.example", "secret");
    ASSERT_TRUE(StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); }));
    const auto settings = Instantiate(Assets::Load<CloudSettingsUI>("lobby/CloudSettings"));
    settings->Init();
    NakamaHttpClient tablet = manager->GetClient();
    const auto deletion = tablet.DeleteAccountAsync(DeleteAccountRequest());
    ASSERT_TRUE(StepUntil([&] { return deletion.IsDone(); }));
    settings->DeleteAccount();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WarningPopup>()); }));
}

TEST_F(ReloadTest, WhoeverCannotLogInIsTold) {
    NakamaManager::Instance()->SetEmailCredentials("", "");
    NakamaManager::Instance()->LogIn(ELoginType::Email).Forget();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<InfoPopup>()); }));
}

TEST_F(ReloadTest, AVideoThatEndsMeanwhileIsPaidIntoTheNewRecords) {
    GrindleHelper::OnRewardedVideoCompleted().Add([] {
        NakamaManager::Instance()->Data()->ClearData();
        NakamaManager::Instance()->ReloadGame();
    });
    bool isPaid = false;
    GrindleHelper::ShowRewardedVideo(
        [&](bool isEarned) {
            if (isEarned) GetWallet()->Add(ItemNames::Diamonds, 30);
            isPaid = isEarned;
        },
        "test");
    ASSERT_TRUE(StepUntil([&] { return isPaid; }));
    EXPECT_TRUE(Scenes::Find("MainScene"));
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), 30);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ReloadTest, WhatTheStoreSellsMeanwhileIsGivenAfterwards) {
    const auto manager = NakamaManager::Instance();
    Grindle::Purchase(Bundle("com.ombrik.chained_offer.2"));
    manager->Data()->ClearData();
    manager->ReloadGame();
    EXPECT_TRUE(StepUntil([] {
        return !NakamaManager::ReloadingGame() && GetWallet()->GetAmount(ItemNames::Diamonds) == 450;
    }));
    EXPECT_THAT(Grindle::Backend().UnfinishedPurchases(), testing::IsEmpty());
}

// What the server tells of it waits for the event's settings.
TEST_F(ReloadTest, AnEventThatBeginsMeanwhileIsOpenAfterwards) {
    const EventDay today;
    const auto manager = NakamaManager::Instance();
    const auto features = manager->FeatureInstancesManager();
    ASSERT_TRUE(StepUntil([&] { return !features->GetLiveFeaturesDefinitions().empty(); }));
    features->Get<TowerModeInstance>().SetInactive();
    features->FetchActiveLiveFeaturesAsync();
    bool isReloading = false;
    LocalGameServer::GameTime = [&, time = LocalGameServer::GameTime] {
        if (!std::exchange(isReloading, true)) {
            manager->Data()->ClearData();
            manager->ReloadGame();
        }
        return time();
    };
    EXPECT_TRUE(StepUntil([] { return GetTowerModeService()->IsActive(); }));
}

// A phone that has slept finds another device's progress in the frame in which the day begins.
TEST_F(ReloadTest, QuestsOfADayThatBeginsMeanwhileComeAfterwards) {
    GetFeatureUnlockerService()->StoreUnlock(ActivityService::MissionsUnlockId);
    GetActivityService()->TryToActivateQuestsSystem();
    const auto day = [] { return GetActivityService()->GetTrack(QuestGroupType::Daily); };
    ASSERT_TRUE(StepUntil([] { return Realtime::IsKnown(); }));
    const DateTime before = day()->StartDate();
    log.Clear();
    NakamaManager::Instance()->Data()->Dispose();
    NakamaManager::Instance()->ReloadGame();
    Engine::Step(25 * 3600, 0.1);
    EXPECT_EQ(day()->StartDate(), before);
    EXPECT_TRUE(StepUntil([&] { return !NakamaManager::ReloadingGame() && day()->StartDate() > before; }));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// The phone has begun a run against a boss, with a connection or without, and has played on without. Meanwhile the tablet has
// won more levels.
TEST_F(ReloadTest, TicketsOfARunThatAnotherDevicesProgressEndsAreNeitherLostNorDoubled) {
    const auto manager = NakamaManager::Instance();
    const auto awaitLobby = [] {
        return StepUntil([] {
            return !NakamaManager::ReloadingGame() && GameStateManager::Instance() &&
                   GameStateManager::IsLobby(GameStateManager::Instance()->CurrentGameState());
        });
    };
    const auto send = [&] {
        return StepUntil([sending = manager->Data()->SendPendingData()] { return sending.IsDone(); });
    };
    const auto play = [&] {
        manager->Data()->Touch();
        GetWallet()->Add(ItemNames::BlueCoins, 1);
        manager->SavePendingDataNow();
    };
    GetData<GameParams>()->AnalyticsTracking = 5;  // or else the next run begins at once
    GetData<GameParams>()->Save();
    RunRecorder::Forget();
    Gameplay::ExitToMainMenu();
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    ASSERT_TRUE(awaitLobby());
    GetWallet()->Add(ItemNames::BossModeTicket, 30);
    int level = 5;
    for (const bool hasHeardOfIt : {true, false}) {
        play();
        ASSERT_TRUE(send());
        const double tickets = GetWallet()->GetAmount(ItemNames::BossModeTicket);
        if (!hasHeardOfIt) Device::SetInternetReachable(false);
        GetWallet()->Get(ItemNames::BossModeTicket)->Consume(5);
        RunRecorder::Announce(GameplayMode::Boss, "Wolf", 1, 10, 5);
        play();
        if (hasHeardOfIt) ASSERT_TRUE(send());
        Device::SetInternetReachable(false);
        play();

        // Only the tablet has a connection.
        const auto await = [](const auto& request) {
            Device::SetInternetReachable(true);
            const auto answer = request();
            Device::SetInternetReachable(false);
            if (!StepUntil([&] { return answer.IsDone(); })) throw Error("The server doesn't answer.");
            return answer.Result();
        };
        NakamaHttpClient tablet = manager->GetClient();
        ReadStorageObjectsRequest request;
        for (const char* key : {"GameParams", "CurrencySave"})
            request.ObjectIds.push_back({"PlayerData", key, manager->UserId()});
        const auto there = await([&] { return tablet.ReadStorageObjectsAsync(request); });
        std::vector<WriteStorageObject> batch;
        for (const StorageObject& seen : there->Objects) {
            GameParams progress;
            std::string text = *seen.Value;
            if (seen.Key == "GameParams") {
                ReadRecord(progress, text);
                progress.AnalyticsTracking = ++level;
                text = WriteRecord(progress);
            }
            batch.push_back({seen.Collection, seen.Key, text, seen.Version});
        }
        await([&] { return tablet.WriteStorageObjectsAsync(WriteStorageObjectsRequest{batch}); });
        Engine::SetPaused(true);
        Device::SetInternetReachable(true);
        Engine::SetPaused(false);
        const double back = Clock::UnscaledTime();
        ASSERT_TRUE(StepUntil([] { return NakamaManager::ReloadingGame(); }));
        EXPECT_LT(Clock::UnscaledTime() - back, 5) << "he plays on with what doesn't count";
        ASSERT_TRUE(awaitLobby());
        EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking, level);
        EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossModeTicket), tickets) << hasHeardOfIt;
        EXPECT_FALSE(GetSaveGameService()->ResumeRunSave.HasPendingMatch);
    }
}

// A lobby locks its controls while it presents what is new, and has to get to the end of that.
TEST_F(ReloadTest, WhoeverStaysThoughHisRunHasEndedMeanwhileCanPlayOn) {
    GetData<GameParams>()->AnalyticsTracking = 5;  // or else the next run begins at once
    GetData<GameParams>()->Save();
    RunRecorder::Forget();
    Device::SetInternetReachable(false);  // so he is asked, which takes a while
    enum class RunEnds { BeforeTheLogout, BeforeTheQuestion, DuringTheQuestion };
    for (const auto moment :
         {RunEnds::BeforeTheLogout, RunEnds::BeforeTheQuestion, RunEnds::DuringTheQuestion}) {
        SCOPED_TRACE(static_cast<int>(moment));
        const auto endRun = [before = GameStateManager::Instance()] {
            Gameplay::ExitToMainMenu();
            return StepUntil([&] { return !before && GameStateManager::Instance(); });
        };
        GetWallet()->Add(ItemNames::Diamonds, 1);
        if (moment == RunEnds::BeforeTheLogout) ASSERT_TRUE(endRun());
        NakamaManager::Instance()->LogOut().Forget();
        if (moment == RunEnds::DuringTheQuestion)
            ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
        if (moment != RunEnds::BeforeTheLogout) ASSERT_TRUE(endRun());
        EXPECT_TRUE(StepUntil([] {
            const auto popups = PopupSystem::Current()->ActivePopups();
            if (!popups.empty()) popups.back()->Close();
            return !NakamaManager::ReloadingGame() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
        }));
    }
}

// The server tells of a deleted account while the records of the one before are loaded.
TEST_F(ReloadTest, AnAccountThatIsLeftDuringAReloadLeadsToNoSceneWithoutRecords) {
    const auto manager = NakamaManager::Instance();
    const auto before = manager->Data();
    log.Clear();
    manager->ReloadGame();
    ASSERT_TRUE(StepUntil([&] { return manager->Data() != before; }));
    manager->Data()->ClearData();
    manager->ReloadGame();
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::Find("MainScene")); }));
    EXPECT_TRUE(GetData<GameParams>());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(ReloadTest, ThePauseOfARunGoesWithIt) {
    GetData<GameParams>()->AnalyticsTracking = 5;  // or else the next run begins at once
    GetData<GameParams>()->Save();
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto pause = GetUIService()->ShowPopUp<InGamePausePopUp>();
    ASSERT_TRUE(StepUntil([&] { return pause.IsDone(); }));
    NakamaManager::Instance()->ReloadGame();
    EXPECT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && GetUIService()->IsEmpty(); }));
    EXPECT_FALSE(WorldSettingsManager::IsPaused());
    EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(ReloadTest, TheNextPlayerIsNotConsoledForALossOfThisOne) {
    GetRvPlacementService()->CurrentLevel = 9;
    NakamaManager::Instance()->ReloadGame();
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame(); }));
    EXPECT_EQ(GetRvPlacementService()->CurrentLevel, -1);
}

// The device has looked for ended events already, but for those of another account.
TEST_F(ReloadTest, WhatEventsOweToTheNextAccountIsPaid) {
    const double before = GetWallet()->GetAmount(ItemNames::Diamonds);
    const auto isPaid = [&](int times) {
        return StepUntil([&] {
            return !NakamaManager::ReloadingGame() &&
                   GetWallet()->GetAmount(ItemNames::Diamonds) == before + 7 * times;
        });
    };
    const auto owe = [](const char* event) {
        const auto save = std::make_shared<TowerBattlePassSave>();
        save->PendingRewards = {{ItemNames::Diamonds, 7, 0}};
        const LiveFeatureDefinition feature(event, Realtime::UtcNow() - TimeSpan::FromDays(1));
        GetData<LiveOpsSave>()->LiveFeatureSaves[feature.DictionaryID].Known = save;
        GetData<LiveOpsSave>()->Save();
    };
    owe("first");
    ASSERT_TRUE(isPaid(1));
    owe("second");
    NakamaManager::Instance()->ReloadGame();
    EXPECT_TRUE(isPaid(2));
}

}  // namespace
}  // namespace ombrik
