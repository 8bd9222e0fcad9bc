/*
 * Drives the lobby's profile and leaderboard popups frame by frame and compares what they show
 * with the player's profile, his save and what the server has stored. A test starts a request or a
 * tap, then steps the game until the effect shows. The profile changes locally as soon as a new
 * name or avatar is chosen, and is put back when the server does not take it, so several tests
 * look both before and after the answer. The later tests run against an HTTP server in the same
 * process, which can fail on demand or refuse a certain name. Popups, the NakamaManager and the
 * server's address are reached through static functions, so tests wait for popups to go and undo
 * their settings.
 */
#include <algorithm>
#include <atomic>

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/WarningPopup.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/profile/LeaderboardPopup.h"
#include "lobby/profile/PlayerProfilePopup.h"
#include "lobby/profile/PlayerProfileService.h"
#include "lobby/settings/CloudSettingsUI.h"
#include "persistence/players/LeaderboardFetcher.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/system/LoopbackServer.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "progression/locks/InfoPopupController.h"
#include "server_client/local/LocalGameServer.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class ProfileTest : public GameTest {
protected:
    // Empty until a profile has loaded, and again after a logout, so wait for a value before
    // dereferencing it. It is a reference to the manager's current state: a test that needs the
    // old name or avatar later must copy it first.
    static const std::optional<PlayerData>& Profile() {
        return NakamaManager::Instance()->PlayerProfileManager()->PlayerProfile();
    }
    // Steps frames until a popup of this type is active, and hands the popup to onOpen, where the
    // tests initialize it. With a popup of the same type still active the wait would end at once,
    // on the old one.
    template <class T>
    static Ref<T> Open(std::function<void(T&)> onOpen) {
        Popup::New<T>().OnOpen(std::move(onOpen));
        StepUntil([] { return bool(Popup::TryGetActive<T>()); });
        return Popup::TryGetActive<T>();
    }
};

TEST_F(ProfileTest, ANewGearBringsItsAvatar) {
    const auto save = GetData<PlayerProfileSave>();
    // Waiting here keeps the initial sync from falling between the check before the claim and the
    // one after it.
    ASSERT_TRUE(StepUntil([&] { return save->hasCompletedInitialSync; }));
    const std::string id = PlayerProfileItemSO::AvatarIdOf(ItemNames::GearAnubis);
    EXPECT_FALSE(save->IsItemUnlocked(id, PlayerProfileItemType::Avatar));
    GetItemService()->Reward().Claim(ItemNames::GearAnubis, 1, TransactionLocation::Packs);
    EXPECT_TRUE(save->IsItemUnseen(id, PlayerProfileItemType::Avatar));
    EXPECT_TRUE(GetPlayerProfileService()->Config->GetAvatarById(id)->Icon);
    ASSERT_TRUE(StepUntil([] { return Profile().has_value(); }));
    const auto popup =
        Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
    // A second view of the same unseen state. It is created once and asked again after the popup
    // has closed, so the dot has to follow the save by itself.
    const auto atHome = Instantiate(Assets::Load<SceneObject>("lobby/ProfileButton"))->FindBelow("Dot");
    EXPECT_TRUE(atHome->IsActive());
    for (const auto& button : popup->Owner()->GetComponentsInChildren<PlayerProfileItemButton>())
        if (button->Item()->GetId() == id) EventSystem::Click(button->Owner());
    EXPECT_EQ(popup->Owner()->FindBelow("AvatarImage")->GetComponent<Image>()->Sprite(),
              GetPlayerProfileService()->Config->GetAvatarById(id)->Icon);
    EXPECT_FALSE(save->IsItemUnseen(id, PlayerProfileItemType::Avatar));
    EXPECT_TRUE(save->HasUnseenItems()) << "those that he hasn't tapped";
    // Other items are still unseen at this point, yet the dot must go out: having looked at the
    // profile is enough, without a tap on every item.
    popup->Close();
    EXPECT_FALSE(atHome->IsActive());
}

TEST_F(ProfileTest, AvatarsThatThePlayerLacksComeLast) {
    const auto save = GetData<PlayerProfileSave>();
    ASSERT_TRUE(StepUntil([&] { return Profile() && save->hasCompletedInitialSync; }));
    const auto claimed =
        GetItemService()->Reward().Claim(ItemNames::GearAnubis, 1, TransactionLocation::Packs);
    // Taking the gear away separates owning a gear from owning its avatar. The popup has to go by
    // the unlocks in the save, or this avatar would land among those that he lacks.
    GetGearService()->Remove(std::dynamic_pointer_cast<Gear>(claimed.front().Item));  // its avatar stays
    // Shade is claimed before Mummy, so its avatar is the older one. The check of the sort label
    // below rests on this order.
    for (const ItemNames gear : {ItemNames::GearShade, ItemNames::GearMummy})
        GetItemService()->Reward().Claim(gear, 1, TransactionLocation::Packs);
    const auto popup =
        Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
    // One pass for each sort order. Which one comes first is not assumed; it is read from the
    // buttons, which are fetched anew because toggling may rearrange them.
    for (int order = 0; order < 2; ++order) {
        const auto buttons = popup->Owner()->GetComponentsInChildren<PlayerProfileItemButton>();
        // True if no avatar that he has comes after one that he lacks: has, has, lacks passes,
        // while has, lacks, has fails. This must hold in both sort orders. The predicate also
        // checks on its way that a button he lacks can't be pressed.
        EXPECT_TRUE(std::ranges::is_partitioned(buttons, [&](const auto& button) {
            const auto& item = *button->Item();
            const bool has = item.UnlockedByDefault || save->IsItemUnlocked(item.GetId(), item.Type);
            if (!has)
                EXPECT_FALSE(button->Owner()->template GetComponentInChildren<Button>()->IsInteractable());
            return has;
        })) << order;
        // Gives an iterator, so two places can be compared with <. With Shade at 0 and Mummy at 1
        // the oldest come first and the label must read l_oldest; the other way round it must read
        // l_recent.
        const auto placeOf = [&](ItemNames gear) {
            return std::ranges::find(buttons, gear,
                                     [](const auto& each) { return each->Item()->LinkedGear; });
        };
        const bool isOldestFirst = placeOf(ItemNames::GearShade) < placeOf(ItemNames::GearMummy);
        EXPECT_EQ(popup->Owner()->FindBelow("SortLabel")->GetComponent<Text>()->GetText(),
                  Localization::GetTranslation(isOldestFirst ? "l_oldest" : "l_recent"));
        popup->ToggleSortOrder();
    }
    EventSystem::Click(popup->Owner()->FindBelow("Frames"));
    Engine::Step(0.1);
    EXPECT_FALSE(popup->Owner()->FindBelow("SortLabel")->IsActiveInHierarchy()) << "frames have no age";
    EXPECT_TRUE(std::ranges::any_of(
        popup->Owner()->GetComponentsInChildren<PlayerProfileItemButton>(),
        [](const auto& frame) { return frame->Owner()->FindBelow("Selected")->IsActive(); }));
    EventSystem::Click(popup->Owner()->FindBelow("Badges"));
    Engine::Step(0.1);
    // Taps the first badge of the tab; the popup that follows must say how that badge is earned.
    EventSystem::Click(popup->Owner()->GetComponentInChildren<PlayerProfileItemButton>()->Owner());
    Engine::Step(0.1);
    const auto hint = Popup::TryGetActive<InfoPopupController>();
    ASSERT_TRUE(hint);
    EXPECT_EQ(hint->Owner()->GetComponentInChildren<Text>()->GetText(), "Win a level");
}

TEST_F(ProfileTest, WhoeverLogsOutWithoutAConnectionLeavesHisName) {
    ASSERT_TRUE(StepUntil([] { return Profile().has_value(); }));
    // Must come before the logout, so that the logout finds no connection and has to ask.
    Device::SetInternetReachable(false);
    NakamaManager::Instance()->LogOut().Forget();
    // The predicate acts as well as asks: whenever the question is up it presses the confirm
    // button, then looks whether the user is gone.
    EXPECT_TRUE(StepUntil([] {
        if (const auto question = Popup::TryGetActive<ConfirmationPopup>())
            EventSystem::Click(question->Owner()->FindBelow("ConfirmButton"));
        return NakamaManager::Instance()->UserId().empty();
    }));
    EXPECT_FALSE(Profile());
    // The setting is static and would otherwise last into the tests that follow.
    Device::SetInternetReachable(true);
}

TEST_F(ProfileTest, BadgesComeWithVictories) {
    const auto save = GetData<PlayerProfileSave>();
    // Sets the number of wins, runs the service's step before a scene load and returns a copy of
    // the unlocked badges. The task isn't awaited, so badges have to be granted before it first
    // suspends.
    const auto badges = [&](int wins) {
        GetData<GameParams>()->AnalyticsTracking = wins;
        GetPlayerProfileService()->OnBeforeSceneLoadAsync("MainScene").Forget();
        return save->unlockedBadgeIds;
    };
    EXPECT_THAT(badges(0), testing::IsEmpty());
    // 19 is one short of the third badge and 20 just reaches it, so the limit itself counts. One
    // call from 0 to 19 must also grant both earlier badges, in this order.
    EXPECT_THAT(badges(19), testing::ElementsAre("badge_firstwin", "badge_tenwins"));
    // With the first two marked as seen, the next call must list just the new badge as unseen and
    // not bring back those he already had.
    save->MarkAllAsSeen();
    EXPECT_THAT(badges(20), testing::ElementsAre("badge_firstwin", "badge_tenwins", "badge_twentywins"));
    EXPECT_THAT(save->unseenBadgeIds, testing::ElementsAre("badge_twentywins"));
}

TEST_F(ProfileTest, NamesAreCheckedBeforeTheyAreSent) {
    ASSERT_TRUE(StepUntil([] { return Profile().has_value(); }));
    const auto popup =
        Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
    // An empty answer means that the name is accepted. "Ada" has the least length, 3, and
    // "sixteen_letters_" the greatest, 16. The full-width name has 8 characters but 24 bytes in
    // UTF-8, so length can't be counted in bytes. "Tom_455" shows that digits which could stand
    // for letters don't spoil a name by themselves.
    for (const char* good : {"Ada", "Zoë_42", "Tom_455", "ゲーマー", "Ｚａｈｎｒａｄ", "sixteen_letters_"})
        EXPECT_EQ(popup->ValidateUsername(good), "") << good;
    // Too short with 2 characters, too long with 17, then a space and a semicolon. The rest are
    // rude words, written with digits for letters or with underscores in between, which the check
    // must see through.
    for (const char* bad : {"ab", "seventeen_letters", "a b c", "semi;colon", "sh1thead", "5h17_head",
                            "s_h_i_t", "4n4l", "Nazi_1"})
        EXPECT_NE(popup->ValidateUsername(bad), "") << bad;

    const auto field = popup->Owner()->GetComponentInChildren<TextInput>();
    field->SetText("Gearwright");
    // Raised by hand to play the player finishing his entry; this is what submits the name.
    field->EndEdit.Raise("Gearwright");
    int frames = 0;  // number of frames before the answer comes
    // Used as a counter: the predicate turns true at its 61st call.
    StepUntil([&] { return ++frames > 60; });
    EXPECT_EQ(Profile()->DisplayName, "Gearwright");
    const auto reason = popup->Owner()->FindBelow("UsernameErrorText");
    // A refused entry puts the accepted name back at once. Each round lasts 20 steps of 0.1, or 2
    // seconds, after which the reason must still show. If the second mistake did not start the
    // reason afresh, the fading of the first would hide it during the second round.
    for (int mistake = 0; mistake < 2; ++mistake) {  // the second comes while the first one's reason fades
        field->SetText("no name");
        field->EndEdit.Raise("no name");
        EXPECT_EQ(field->GetText(), "Gearwright");
        for (int frame = 0; frame < 20; ++frame) Engine::Step(0.1);
        EXPECT_TRUE(reason->IsActive());
    }
    // Both names are entered without a frame in between, so the later one has to win although the
    // earlier is still on its way.
    for (const char* name : {"Other", "Gearwright"}) {  // before the server has answered
        field->SetText(name);
        field->EndEdit.Raise(name);
    }
    EXPECT_EQ(Profile()->DisplayName, "Gearwright");
}

TEST_F(ProfileTest, TheTapThatEndsARefusedNameLeavesTheReasonOpen) {
    ASSERT_TRUE(StepUntil([] { return Profile().has_value(); }));
    const auto popup =
        Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
    // One second of frames, so that the popup has finished opening before it is tapped.
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    const auto field = popup->Owner()->GetComponentInChildren<TextInput>();
    // The field needs the focus, since the test is about the tap that takes it away and thereby
    // ends the edit.
    EventSystem::SetFocus(field);
    field->SetText("a b");
    const auto tapOk = [&] {
        // A tap on the screen instead of EventSystem::Click, so that the same touch both ends the
        // edit and lands on the button.
        Input::Tap(ElementFrame::MiddleOnScreen(*popup->Owner()->FindBelow("Ok")));
        for (int frame = 0; frame < 10; ++frame) Engine::Step(1.0 / 60);
    };
    // The first tap ends the edit with a refused name and must not close the popup as well, or the
    // reason would go unread. The second finds no edit to end and closes it.
    tapOk();
    EXPECT_TRUE(popup->IsOpen());
    EXPECT_TRUE(popup->Owner()->FindBelow("UsernameErrorText")->IsActive());
    tapOk();
    // The popup may already be destroyed, so the reference is tested before it is used.
    EXPECT_FALSE(popup && popup->IsOpen());
}

// The first requests fail, as with a bad connection.
class Players : public ILeaderboardItemsProvider {
public:
    Task<std::vector<PlayerData>> GetPlayerDataAsync() override {
        // Call 1 fails and call 2 succeeds. Setting Asked back to 0 makes the next request fail
        // again. As this is a coroutine, the error reaches whoever awaits the task.
        if (++Asked == 1) throw Error("no net");
        PlayerData player;
        player.DisplayName = Name;
        co_return std::vector{player};
    }
    Task<PlayerData> GetLocalPlayerDataAsync() override {
        // Rank 0 stands for a player without a place, which is reported as an error instead of an
        // empty result.
        if (Rank == 0) throw Error("not ranked");
        PlayerData player;
        player.PositionInRanking = Rank;
        co_return player;
    }
    int Asked = 0, Rank = 0;
    std::string Name = "Nadia";
};

TEST_F(ProfileTest, TheLeaderboardTriesAgainUntilItIsClosed) {
    const auto players = std::make_shared<Players>();
    const auto list = [](const LeaderboardPopup& popup) { return popup.Owner()->FindBelow("List"); };
    auto popup = Open<LeaderboardPopup>(
        [&](LeaderboardPopup& opened) { LeaderboardPopup::InitializeAsync(&opened, players, {}).Forget(); });
    EXPECT_FALSE(list(*popup)->IsActive());
    const auto hasScore = [&](const char* icon) { return popup->Owner()->FindBelow(icon)->IsActive(); };
    EXPECT_FALSE(hasScore("Stat1")) << "without a score its icon is a white square";
    EXPECT_TRUE(StepUntil([&] { return list(*popup)->IsActive(); }));
    // One failure and one success: the popup tried again by itself and stopped asking once it had
    // an answer.
    EXPECT_EQ(players->Asked, 2);
    EXPECT_TRUE(hasScore("Stat1"));
    EXPECT_FALSE(hasScore("Stat2"));
    // The player's own rank could not be fetched. This must show as a dash and not keep the list
    // from appearing.
    EXPECT_EQ(popup->Owner()->FindBelow("Own")->FindBelow("RankText")->GetComponent<Text>()->GetText(), "-");

    players->Rank = 2;
    players->Name = "Noor";  // it is the same popup when it is opened again
    // Initializes the popup while it is still open. If the list stayed up with its old line, the
    // wait below would end at once and the name would still be Nadia.
    LeaderboardPopup::InitializeAsync(popup, players, {}).Forget();
    ASSERT_TRUE(StepUntil([&] { return list(*popup)->IsActive(); }));
    const auto line = list(*popup)->GetComponentInChildren<LeaderboardLineEntry>()->Owner();
    EXPECT_EQ(line->FindBelow("PlayerNameText")->GetComponent<Text>()->GetText(), "Noor");
    EXPECT_TRUE(popup->Owner()->FindBelow("Own")->FindBelow("Medal2")->IsActive());

    // Makes the next request fail again, so that the popup is closed when a retry would be due.
    players->Asked = 0;
    popup->Close();
    popup = Open<LeaderboardPopup>(
        [&](LeaderboardPopup& opened) { LeaderboardPopup::InitializeAsync(&opened, players, {}).Forget(); });
    popup->Close();
    // 200 frames are about 3.3 seconds, time enough for a retry to show up. Just the request made
    // on opening may have been counted.
    for (int frame = 0; frame < 200; ++frame) Engine::Step(1.0 / 60);
    EXPECT_LE(players->Asked, 1);

    players->Asked = 0;
    popup = Open<LeaderboardPopup>(
        [&](LeaderboardPopup& opened) { LeaderboardPopup::InitializeAsync(&opened, players, {}).Forget(); });
    // Here the popup is destroyed without Close, so the waiting task has to notice by itself that
    // its popup is gone; touching it would log an exception.
    Destroy(popup->Owner());  // with its scene, while it waits
    for (int frame = 0; frame < 200; ++frame) Engine::Step(1.0 / 60);
    EXPECT_FALSE(log.Contains(LogLevel::Exception, ""));
}

TEST_F(ProfileTest, NobodyIsTakenForWhoeverWasInHisLineBefore) {
    const auto popup = Open<LeaderboardPopup>([](LeaderboardPopup&) {});
    const auto line = popup->Owner()->GetComponentInChildren<LeaderboardLineEntry>();
    // Fills the same line again and again, as happens when lines are reused. If an avatar without
    // a picture left the sprite alone, the line would keep showing the player before.
    const auto picture = [&](const char* avatar) {
        line->Initialize({.AvatarID = avatar}, {}, 0);
        return line->Owner()->FindBelow("AvatarImage")->GetComponent<Image>()->Sprite();
    };
    EXPECT_NE(picture("avatar_gearanubis"), picture("avatar_gearofalaterversion"));
    // The card opened from the line must belong to the player set last, not to one of those above.
    line->Initialize({.DisplayName = "Noor"}, {}, 0);
    line->OpenProfilePopup();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<PlayerProfilePeekPopup>()); }));
    const auto card = Popup::TryGetActive<PlayerProfilePeekPopup>()->Owner();
    EXPECT_EQ(card->FindBelow("NameText")->GetComponent<Text>()->GetText(), "Noor");
}

// A server whose connection can be interrupted.
class FarServer {
protected:
    // The members are ready when this body runs, so the server already has its URL.
    FarServer() { NakamaServer::UseAddress(server->Url("")); }
    ~FarServer() { NakamaServer::UseAddress(""); }

    // Atomic because the test writes it while the server's threads read it. It and the game are
    // declared before the server, so they exist before the first request and outlive the last.
    std::atomic<bool> isGone = false;
    LocalGameServer game{"server.json"};
    // Optional so that a test can shut the server down altogether with reset. That differs from
    // isGone, where the server is still reached but answers with 503.
    std::optional<LoopbackServer> server{[this, answer = game.OverHttp()](LoopbackServer::Request request) {
        if (isGone) return std::optional(LoopbackServer::Answer("503 Gone", ""));
        // Makes the server refuse names with "Unwanted", by inserting a control character.
        if (const auto at = request.Body.find("Unwanted"); at != std::string::npos)
            request.Body.replace(at, 8, "\\u0007");
        return answer(request);
    }};
};

// FarServer comes first among the bases, so the address is set before the game of ProfileTest
// starts, and is given up after that game has ended.
class OnlineProfileTest : public FarServer, public ProfileTest {
protected:
    // Waits until the profile and the save are there, so the tests may use *Profile() right away.
    // GoogleTest's fatal assertions don't work in constructors, hence the plain call.
    OnlineProfileTest() {
        StepUntil(
            [] { return Profile().has_value() && GetData<PlayerProfileSave>()->hasCompletedInitialSync; });
    }
    // Left to FarServer, the server would go after the game, because bases are destroyed in
    // reverse order. If a test has already reset it, this does nothing.
    ~OnlineProfileTest() override { server.reset(); }  // before the clock that its threads read
    static std::string TextOf(const Popup& popup, const char* name) {
        return popup.Owner()->FindBelow(name)->GetComponent<Text>()->GetText();
    }
};

TEST_F(OnlineProfileTest, ANameOrAnAvatarThatTheServerDoesNotTakeIsTakenBack) {
    GetItemService()->Reward().Claim(ItemNames::GearAnubis, 1, TransactionLocation::Packs);
    // Copies, because the profile is about to change and these are the values it must return to.
    const std::string name = *Profile()->DisplayName, avatar = *Profile()->AvatarID,
                      anubis = PlayerProfileItemSO::AvatarIdOf(ItemNames::GearAnubis);
    const auto popup =
        Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
    const auto field = popup->Owner()->GetComponentInChildren<TextInput>();
    const auto atHome =
        Instantiate(Assets::Load<SceneObject>("lobby/ProfileButton"))->FindBelow("UsernameText");
    field->SetText("Unwanted");
    field->EndEdit.Raise("Unwanted");
    // Shown in the profile and at home before the server has answered; the refusal then has to
    // undo both, and the field too.
    EXPECT_EQ(Profile()->DisplayName, "Unwanted");
    EXPECT_EQ(atHome->GetComponent<Text>()->GetText(), "Unwanted");
    EXPECT_TRUE(StepUntil([&] { return field->GetText() == name; }));
    EXPECT_EQ(atHome->GetComponent<Text>()->GetText(), name);
    EXPECT_TRUE(popup->Owner()->FindBelow("UsernameErrorText")->IsActive());
    EXPECT_EQ(Profile()->DisplayName, name);

    // Raises the button's event directly and checks that the avatar changes at once, whether or
    // not the server can be reached.
    const auto choose = [&] {
        for (const auto& button : popup->Owner()->GetComponentsInChildren<PlayerProfileItemButton>()) {
            if (button->Item()->GetId() == anubis) button->Clicked.Raise(*button);
        }
        EXPECT_EQ(Profile()->AvatarID, anubis);
    };
    isGone = true;
    choose();
    EXPECT_TRUE(StepUntil([&] { return Profile()->AvatarID == avatar; }));  // after three failed attempts
    isGone = false;
    choose();
    std::optional<std::string> stored;
    // Takes the avatar from a freshly loaded profile, since the local one would show the choice
    // even if it had not been saved. The connection is declared after the variable it writes to,
    // so it is cut first.
    const ScopedConnection loaded = NakamaManager::Instance()->PlayerProfileManager()->OnProfileLoaded.Add(
        [&](const std::optional<PlayerData>& profile) { stored = profile->AvatarID; });
    StepUntil([&] {
        NakamaManager::Instance()->PlayerProfileManager()->ReloadProfile();
        return stored.has_value();
    });
    EXPECT_EQ(stored, anubis);
}

TEST_F(OnlineProfileTest, AChangeThatIsTriedAgainDoesNotReplaceALaterOne) {
    const auto profiles = NakamaManager::Instance()->PlayerProfileManager();
    // Changes a copy of the current profile and returns the task, so that the test can tell when
    // each of the two updates is over.
    const auto rename = [&](const char* name) {
        PlayerData profile = *Profile();
        profile.DisplayName = name;
        return profiles->UpdatePlayerProfile(profile);
    };
    isGone = true;
    const auto first = rename("Ada");
    // The log line shows that the first update has failed and is due to be tried again. Just then
    // the second must be sent.
    ASSERT_TRUE(
        StepUntil([&] { return log.Contains(LogLevel::Information, "Retrying UpdatePlayerProfile"); }));
    isGone = false;
    const auto second = rename("Eve");
    ASSERT_TRUE(StepUntil([&] { return first.IsDone() && second.IsDone(); }));
    // Asks the server itself, because the local profile would say Eve even if the retry had put
    // Ada back on the server.
    const auto stored = NakamaManager::Instance()->GetClient().GetPlayerProfileAsync(GetPlayerProfileReq());
    ASSERT_TRUE(StepUntil([&] { return stored.IsDone(); }));
    EXPECT_EQ(stored.Result()->PlayerProfile->DisplayName, "Eve");
}

TEST_F(OnlineProfileTest, HoweverOftenThePlayerLogsInTheProfileIsAskedForOnceAtATime) {
    const auto failures = [&] {
        return std::ranges::count_if(log.Messages(LogLevel::Error), [](const std::string& message) {
            return message.starts_with("Failed to retrieve player profile");
        });
    };
    const auto profiles = NakamaManager::Instance()->PlayerProfileManager();
    isGone = true;
    profiles->ForgetProfile();
    for (int login = 0; login < 3; ++login) profiles->ReloadProfile();
    // Three failures alone prove little, as three requests side by side would fail once each. The
    // count after the pause decides: a single series stands at 4, while three parallel ones would
    // go on to 6.
    ASSERT_TRUE(StepUntil([&] { return failures() == 3; }));
    ASSERT_TRUE(StepUntil([&] { return failures() > 3; }));
    // The end is fixed when the lambda is made, so this steps through 5 seconds of unscaled time,
    // in which no fifth attempt may come.
    StepUntil([end = Clock::UnscaledTime() + 5] { return Clock::UnscaledTime() > end; });
    EXPECT_EQ(failures(), 4);
}

TEST_F(OnlineProfileTest, WhoeverCannotDeleteHisAccountWithoutANetworkIsTold) {
    const auto manager = NakamaManager::Instance();
    manager->SetEmailCredentials("a@ombrik.example", "secret");
    // The login starts once, in the capture; the predicate just polls its task.
    ASSERT_TRUE(StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); }));
    const auto settings = Instantiate(Assets::Load<CloudSettingsUI>("lobby/CloudSettings"));
    // Gone for good, after the login that needed it. The player must still get the question first
    // and then a warning, not silence.
    server.reset();
    settings->DeleteAccount();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WarningPopup>()); }));
}

TEST_F(OnlineProfileTest, WhoeverHasClosedHisProfileHearsThatANameWasNotTaken) {
    // Two ways to lose a name: the server refuses "Unwanted", and it can't be used at all for
    // "Ada".
    for (const char* name : {"Unwanted", "Ada"}) {
        isGone = name == std::string("Ada");
        const auto popup =
            Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
        const auto field = popup->Owner()->GetComponentInChildren<TextInput>();
        field->SetText(name);
        field->EndEdit.Raise(name);
        // Closed before the answer, so the popup's own error text can't tell him. A warning with
        // the name as its title has to do so instead.
        popup->Close();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WarningPopup>()); })) << name;
        EXPECT_EQ(TextOf(*Popup::TryGetActive<WarningPopup>(), "Title"), name);
        Popup::TryGetActive<WarningPopup>()->Close();
        // Without this wait the next round could find the old warning and take it for its own.
        StepUntil([] { return !Popup::TryGetActive<WarningPopup>(); });
    }
}

TEST_F(OnlineProfileTest, TheLeaderboardAndThePlayersInItWaitForAServerThatComesBack) {
    isGone = true;
    const LeaderboardSettings settings{.LeaderboardId = "boss_killed_leaderboard", .MaxItemsToFetch = 50};
    const auto leaderboards = NakamaManager::Instance()->LeaderboardManager();
    const auto popup = Open<LeaderboardPopup>([&](LeaderboardPopup& opened) {
        LeaderboardPopup::InitializeAsync(
            &opened, std::make_shared<LeaderboardFetcher>(leaderboards, settings), settings)
            .Forget();
    });
    const auto list = popup->Owner()->FindBelow("List");
    EXPECT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Warning, "will retry"); }));
    EXPECT_FALSE(list->IsActive());
    isGone = false;
    ASSERT_TRUE(StepUntil([&] { return list->IsActive(); }));

    // Opens the card of the first line, waits until its power is no longer the "..." shown while
    // loading, then closes it with a tap outside. The text is copied before the card goes, and the
    // card must be gone before the next call, which would otherwise read the old one.
    const auto peek = [&] {
        list->GetComponentInChildren<LeaderboardLineEntry>()->OpenProfilePopup();
        StepUntil([] {
            const auto card = Popup::TryGetActive<PlayerProfilePeekPopup>();
            return card && TextOf(*card, "PowerText") != "...";
        });
        const auto card = Popup::TryGetActive<PlayerProfilePeekPopup>();
        const std::string power = TextOf(*card, "PowerText");
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);  // until it takes touches
        Input::Tap({1, 1});                                               // beside it
        EXPECT_TRUE(StepUntil([] { return !Popup::TryGetActive<PlayerProfilePeekPopup>(); }));
        return power;
    };
    // The whole text must match, as "950" or "1.2K" would; "N/A" can't. The last call shows that a
    // failure isn't remembered once the server is back.
    EXPECT_THAT(peek(), testing::MatchesRegex("[0-9.]+K?"));
    isGone = true;
    EXPECT_EQ(peek(), "N/A");
    isGone = false;
    EXPECT_THAT(peek(), testing::MatchesRegex("[0-9.]+K?"));
}

}  // namespace
}  // namespace ombrik
