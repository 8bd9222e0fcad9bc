/*
 * Operates the settings menu through its sliders, buttons and handlers, both on its own and from
 * the pause popup of a run. The checks cover the pause of the world, the way back to the run or
 * out of it, and what is kept after closing or a restart. Popups and scenes change over several
 * steps, so the tests wait with StepUntil before they look. A Ref that has turned empty serves as
 * the sign that its menu, popup or scene is gone.
 */
#include "lobby/settings/UISettingsMenuController.h"

#include "board/grid/GearPeg.h"
#include "board/input/GearInputController.h"
#include "commerce/ads/AdConfigs.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/InfoPopup.h"
#include "framework/views/UIService.h"
#include "items/currencies/CurrencyService.h"
#include "lobby/settings/Freshdesk.h"
#include "lobby/settings/LanguagePopUp.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Preferences.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Slider.h"
#include "run/WorldSettingsManager.h"
#include "run/hud/InGamePausePopUp.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class SettingsMenuTest : public GameTest {
protected:
    // Shows the menu and steps the engine until it is the active popup, so callers can use it at
    // once. If it does not appear in time, the returned Ref is empty.
    static Ref<UISettingsMenuController> Open() {
        Popup::New<UISettingsMenuController>().OnOpen(
            [](UISettingsMenuController& menu) { menu.Activate(false); });
        StepUntil([] { return bool(Popup::TryGetActive<UISettingsMenuController>()); });
        return Popup::TryGetActive<UISettingsMenuController>();
    }
};

TEST_F(SettingsMenuTest, TheWorldStandsStillWhileItIsOpenAndVolumesLast) {
    const auto menu = Open();
    EXPECT_TRUE(WorldSettingsManager::IsPaused());
    EXPECT_FALSE(menu->Owner()->FindBelow("HapticsRow")->IsActive()) << "it is never offered";
    menu->Owner()->FindBelow("Music")->GetComponent<Slider>()->SetValue(0.25f);
    EXPECT_FLOAT_EQ(WorldSettingsManager::MusicLevel(), 0.25f);
    menu->OnExitButtonPressed();
    EXPECT_FALSE(WorldSettingsManager::IsPaused());
    // Read from a newly opened menu, so the value has to come from the kept level and not from the
    // slider that was moved above.
    EXPECT_FLOAT_EQ(Open()->Owner()->FindBelow("Music")->GetComponent<Slider>()->Value(), 0.25f);
}

TEST_F(SettingsMenuTest, ARunHasThemBehindItsPauseAndReturnsThere) {
    // Both are looked up anew at each call, because the popups come and go while the loop runs and
    // a Ref kept from before could be empty.
    const auto pause = [] { return GetUIService()->LastShown().As<InGamePausePopUp>(); };
    const auto menu = [] { return Popup::TryGetActive<UISettingsMenuController>(); };
    GetUIService()->ShowPopUp<InGamePausePopUp>().Forget();
    // "EndRun" has to come last: it leads back to the pause popup with its confirmation panel
    // open, which is what the checks after the loop rely on.
    for (const char* wayBack : {"CloseButton", "EndRun"}) {
        ASSERT_TRUE(StepUntil([&] { return bool(pause()); }));
        // Taken before the click, so the check below is about this very popup: one step later it
        // must still exist and be nearly opaque.
        const auto look = pause()->Owner()->GetComponent<CanvasGroup>();
        EventSystem::Click(pause()->Owner()->FindBelow("Settings"));
        Engine::Step(0.02);
        EXPECT_TRUE(look && look->Alpha() > 0.9f) << "the run would flash up between them";
        ASSERT_TRUE(StepUntil([&] { return bool(menu()); }));
        EXPECT_TRUE(WorldSettingsManager::IsPaused());
        EventSystem::Click(menu()->Owner()->FindBelow(wayBack));
        ASSERT_TRUE(StepUntil([&] { return pause() && !menu(); })) << wayBack;
        // 50 steps of 0.02 make one second, enough for a late effect of the closing menu to show
        // if it wrongly let the world run on.
        for (int i = 0; i < 50; ++i) Engine::Step(0.02);
        EXPECT_TRUE(WorldSettingsManager::IsPaused());
    }
    EXPECT_TRUE(pause()->Owner()->FindBelow("ConfirmationPanel")->IsActive()) << "nothing ends a run unasked";
    // The board counts as closed while the input controller is among the lockers of a peg. Peg and
    // controller are searched for on each call, so the answer is current.
    const auto isBoardClosed = [] {
        const auto peg = Scenes::FindFirst<GearPeg>();
        return std::ranges::count(peg->Lockers(), Ref<Object>(Scenes::FindFirst<GearInputController>())) > 0;
    };
    EXPECT_TRUE(isBoardClosed());
    pause()->OnOkClicked();
    EXPECT_TRUE(StepUntil([&] { return !isBoardClosed(); }));
}

TEST_F(SettingsMenuTest, ARunThatWasGivenUpEndsEvenIfTheAdvertisementFails) {
    // Throws at the question whether an advertisement may be shown, which is asked on the way out
    // of the run.
    class Broken : public LocalGrindleBackend {
        bool AreInterstitialDisplayConditionsMet() const override { throw Error("no network of ads"); }
    };
    // Interstitials have to be enabled, or the failing backend might not be asked and the test
    // would prove nothing.
    GetRemoteConfiguration<FullScreenInterstitialRemoteConfig>()->Enabled = true;
    Grindle::SetBackend(std::make_unique<Broken>());
    GetUIService()->ShowPopUp<InGamePausePopUp>().Forget();
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<InGamePausePopUp>()); }));
    // Belongs to the scene of the run. Once this Ref is empty and MainScene is found, the run has
    // really been left.
    const auto button = Scenes::FindFirst<PauseButton>();
    Scenes::FindFirst<InGamePausePopUp>()->OnEndRunConfirmed();
    EXPECT_TRUE(StepUntil([&] { return !button && Scenes::Find("MainScene"); }));
    // The error must have been raised and logged; otherwise the run would have ended without
    // meeting the failure at all.
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "no network of ads"));
    EXPECT_FALSE(WorldSettingsManager::IsPaused());
}

TEST_F(SettingsMenuTest, ARunThatWasGivenUpIsNotPausedAgain) {
    GetUIService()->ShowPopUp<InGamePausePopUp>().Forget();  // as the settings do
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<InGamePausePopUp>()); }));
    const auto button = Scenes::FindFirst<PauseButton>();
    Scenes::FindFirst<InGamePausePopUp>()->OnEndRunConfirmed();
    // Called while the scene of the run still stands, between the confirmation and the change of
    // scene. The popup must not turn up in the lobby because of it.
    button->Pause();
    ASSERT_TRUE(StepUntil([&] { return !button && Scenes::Find("MainScene"); }));
    EXPECT_FALSE(Scenes::FindFirst<InGamePausePopUp>());
}

TEST_F(SettingsMenuTest, AllSettingsAreThereAfterAKill) {
    // A menu that is closed without a change reports nothing.
    auto menu = Open();
    menu->OnExitButtonPressed();
    EXPECT_TRUE(StepUntil([&] { return !menu; }));
    const auto& records = dynamic_cast<LocalGrindleBackend&>(Grindle::Backend()).Records();
    // Counts by the name of each record. The menu must be gone first, as a report made while it
    // closes would otherwise be missed.
    EXPECT_EQ(std::ranges::count(records, "settings_changed", &AnalyticsRecord::Name), 0);

    menu = Open();
    // Writes the stored preference alone. The language itself is checked after the new start,
    // which has to take it from there.
    Preferences::SetText("Language", "DE");  // the list of languages does this
    WorldSettingsManager::Instance()->SetMusicVolumeLevel(0.25f);
    WorldSettingsManager::Instance()->SetSFXVolumeLevel(0.5f);
    WorldSettingsManager::Instance()->SetHapticActivationStatus(false);
    menu->OnExitButtonPressed();
    EXPECT_TRUE(StepUntil([&] { return !menu; }));
    // Stands for the end of the process: the engine is reset and the preferences are read again,
    // so the values checked below must come from what was stored.
    Engine::Reset();
    Preferences::Reload();
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    EXPECT_EQ(Localization::LanguageCode(), "DE");
    EXPECT_FLOAT_EQ(WorldSettingsManager::MusicLevel(), 0.25f);
    EXPECT_FLOAT_EQ(WorldSettingsManager::SFXLevel(), 0.5f);
    EXPECT_FALSE(WorldSettingsManager::IsHapticEnabled());
    // The sliders are checked besides the levels, since a menu could show something other than
    // what is in force.
    menu = Open();
    for (const auto& [row, level] : {std::pair("Music", 0.25f), {"Sound", 0.5f}})
        EXPECT_FLOAT_EQ(menu->Owner()->FindBelow(row)->GetComponent<Slider>()->Value(), level) << row;
}

TEST_F(SettingsMenuTest, EachLanguageHasAButtonAndTheChosenOneLasts) {
    Open()->OnLanguageButtonPressed();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<LanguagePopUp>()); }));
    const auto buttons =
        Popup::TryGetActive<LanguagePopUp>()->Owner()->GetComponentsInChildren<LanguageSelectionButton>();
    // Stops the test on a wrong count, because back() on an empty list would be undefined.
    ASSERT_EQ(buttons.size(), 6u);
    // The last button is taken since its language has to differ from "EN"; choosing the present
    // one would not show that anything changed.
    EventSystem::Click(buttons.back()->Owner()->GetComponentInChildren<Button>()->Owner());
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    EXPECT_NE(Localization::LanguageCode(), "EN");
    // The preference must match the language in force, as the next start reads it.
    EXPECT_EQ(Preferences::GetText("Language"), Localization::LanguageCode());
}

TEST_F(SettingsMenuTest, TheFirstVisitOfTheCommunityIsRewarded) {
    GetData<GameParams>()->SceneOn = 1;
    const auto menu = Open();
    Engine::Step(0.1);
    const auto gift = menu->Owner()->FindBelow("Gift");
    const auto gems = [] { return GetWallet()->GetAmount(ItemNames::Diamonds); };
    // The first click has to pay and hide the gift; the second must leave the balance as it is,
    // though the page is still asked for.
    for (const bool isFirst : {true, false}) {
        const double before = gems();
        EXPECT_EQ(gift->IsActive(), isFirst);
        EventSystem::Click(menu->Owner()->FindBelow("Community"));
        EXPECT_EQ(gems() > before, isFirst);
        EXPECT_FALSE(gift->IsActive());
        EXPECT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Information, "is not opened"); }))
            << "its page, without a window";
        // Without this, the message of the first round would satisfy the wait in the second.
        log.Clear();
    }
}

TEST_F(SettingsMenuTest, WhoeverAsksForPrivacyGetsAnAnswer) {
    EventSystem::Click(Open()->Owner()->FindBelow("Privacy"));
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<InfoPopup>()); }));
}

TEST_F(SettingsMenuTest, TheHelpDeskIsToldWhoAsks) {
    // The space becomes %20 and the ampersand %26. A bare ampersand would end the value and begin
    // another parameter of the query.
    EXPECT_THAT(Freshdesk::GetLink("Not & yet"), testing::EndsWith("&paidStatus=Not%20%26%20yet"));
}

}  // namespace
}  // namespace ombrik
