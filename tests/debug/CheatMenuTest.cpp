/*
 * Operates the developers' menu as a developer would and checks the effect on the game's services
 * and saved data. The fixture starts the game, trusts the process, waits for the lobby and opens
 * the menu; its helpers then find a section by title, press a button by label and read the menu's
 * answer. The menu can be destroyed and made again during a test, so GetMenu and Section search
 * the scenes at each call. The last test does without the fixture and looks at the game as players
 * get it.
 */
#include "debug/menu/CheatMenu.h"

#include "board/input/GearInputController.h"
#include "common/config/Difficulty.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/CheatEnabler.h"
#include "debug/menu/ToolReport.h"
#include "debug/simulator/SimulatorScreen.h"
#include "framework/RemoteConfigService.h"
#include "framework/modes/ModeManager.h"
#include "framework/screens/UIManager.h"
#include "items/currencies/CurrencyService.h"
#include "lobby/MainMenu.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Format.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/TextInput.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/generation/SpawnSchedules.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The lobby with the developers' menu open.
class CheatMenuTest : public GameTest {
protected:
    CheatMenuTest() {
        GetData<GameVariables>()->FirstTutorial = true;  // otherwise a run begins at once
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        AccessProcess::Trust();
        const auto isInLobby = [] {
            return GetMenu() && ModeManager::Instance()->CurrentMode().As<MainMenu>();
        };
        // StepUntil is false if the lobby doesn't come in time. Throwing here keeps the tests from
        // using an empty menu.
        if (!StepUntil(isInLobby)) throw Error("There is no menu in the lobby.");
        GetMenu()->ShowWindow();
    }

    static Ref<CheatMenu> GetMenu() { return Scenes::FindFirst<CheatMenu>(); }
    static std::vector<std::string> Titles() {
        std::vector<std::string> titles;
        for (const auto& section : Scenes::FindAll<Cheat::Window>())
            titles.push_back(section->Module()->Title());
        return titles;
    }
    static SceneObject& Section(const std::string& title) {
        for (const auto& section : Scenes::FindAll<Cheat::Window>())
            if (section->Module()->Title() == title) return *section->Owner();
        throw Error("There is no section " + title);
    }
    // What the menu says about the last press.
    static std::string Report() {
        return Scenes::FindFirst<ToolReport>()->Owner()->GetComponentInChildren<Text>()->GetText();
    }
    // Compares the first text below each button with the label. If none matches, the index is the
    // size of the list and at() throws, where dereferencing the iterator would be undefined.
    static void Press(const std::string& label, const std::string& section) {
        const auto buttons = Section(section).GetComponentsInChildren<Button>();
        const auto button = std::ranges::find_if(buttons, [&](const auto& each) {
            return each->Owner()->template GetComponentInChildren<Text>()->GetText() == label;
        });
        EventSystem::Click(buttons.at(button - buttons.begin())->Owner());
    }
};

TEST_F(CheatMenuTest, ShowsTheSectionsOfTheLobbyWhileThereIsAccess) {
    EXPECT_THAT(Titles(), ElementsAre("TimeScale", "Currencies", "Timers", "Account", "Boss Mode",
                                      "Deckbuilding", "HP Display", "Daily Chest", "Troop Simulator"));
    const auto board = Scenes::FindFirst<GearInputController>();
    // A second block under the menu's name is refused, which shows that the open menu holds it.
    // Unblocking is refused after access is withdrawn, so the menu has released the board on its
    // way out.
    EXPECT_FALSE(board->BlockInput("CheatMenu")) << "it is blocked already";
    AccessProcess::SetAccess(false);
    EXPECT_FALSE(GetMenu());
    EXPECT_FALSE(board->UnblockInput("CheatMenu"));
    AccessProcess::SetAccess(true);
    EXPECT_TRUE(GetMenu());
    EXPECT_THAT(Titles(), testing::IsEmpty()) << "it is closed";
}

TEST_F(CheatMenuTest, AToolIsThereWhileItsSwitchIsOnAndThereIsAccess) {
    AccessProcess::SetAccess(false);
    const auto place =
        MakeObject(R"({"CheatEnabler": {"featureDisplayName": "Torch", "tool": "debug/Label"}})");
    const auto enabler = place->GetComponent<CheatEnabler>();
    EXPECT_EQ(place->ChildCount(), 0) << "it isn't even loaded";
    AccessProcess::SetAccess(true);
    EXPECT_TRUE(place->Child(0)->IsActive());
    // The switch hides the tool without removing it: Child(0) is still there, but inactive.
    // Without access from the start, there was no child at all.
    CheatSettings::EnableCheat("Torch", false);
    enabler->RefreshVisibility();
    EXPECT_FALSE(place->Child(0)->IsActive());
}

TEST_F(CheatMenuTest, ABalanceThatCannotBeIsNeverSet) {
    const auto currency = GetWallet()->Currencies.at(0);
    const auto field = Section("Currencies").GetComponentInChildren<TextInput>();
    field->SetContentType(ContentType::Standard);  // accepts any text, to test the check behind it
    // Each row has the text, the balance after Set and the balance after a following Add. "70"
    // turns 100 into 70 and then 140. "-5" can't be set, so 100 stays, but it can be added and
    // leaves 95. "-200" would end below zero both ways and changes nothing.
    for (const auto& [text, set, added] :
         std::vector<std::tuple<const char*, double, double>>{{"70", 70, 140},
                                                              {"0", 0, 0},
                                                              {"-5", 100, 95},
                                                              {"-200", 100, 100},
                                                              {"NaN", 100, 100},
                                                              {"1e999", 100, 100},
                                                              {"", 100, 100}}) {
        // Empties the wallet first, so each row starts from exactly 100 whatever the last one
        // left.
        currency->Consume(currency->Amount());
        currency->Add(100);
        field->SetText(text);
        Press("Set", "Currencies");
        EXPECT_EQ(currency->Amount(), set) << text;
        Press("Add", "Currencies");
        EXPECT_EQ(currency->Amount(), added) << text;
        // A balance of 100 marks the refused rows. That works only as long as no accepted row ends
        // at 100 too.
        EXPECT_EQ(Report(),
                  added == 100 ? Format("Add: \"{0}\" would leave no valid amount.", text) : "Add: done");
    }
}

TEST_F(CheatMenuTest, ShowsTheSpeedThatASimulatedFightHasLeft) {
    const auto slider = Section("TimeScale").GetComponentInChildren<Slider>();
    slider->SetValue(4);
    EXPECT_EQ(Clock::TimeScale(), 4);
    Press("Open Simulator", "Troop Simulator");
    // Leaving the simulator sets the speed back to 1 behind the menu's back. The slider still
    // stood at 4, so it has to take the current speed when the window is shown again.
    UIManager::Instance()->GetScreen<SimulatorScreen>()->ConfigPanel->OnLeavePressed.Raise();
    EXPECT_EQ(Clock::TimeScale(), 1);
    GetMenu()->ShowWindow();
    EXPECT_EQ(slider->Value(), 1);
}

TEST_F(CheatMenuTest, ANewDayForTheChestsBeginsAtOnce) {
    const auto chests = GetDailyChestService();
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    chests->Refresh();
    chests->EnsureHasChest();
    // The feature is unlocked and a chest ensured beforehand, since the -1 after the reset, for no
    // chest, would prove nothing if there had been none.
    ASSERT_EQ(chests->GetFirstChest(), 0);
    Press("Reset", "Daily Chest");
    EXPECT_EQ(chests->GetFirstChest(), -1);
}

TEST_F(CheatMenuTest, OnlyMovedSlidersChangeABoss) {
    const auto save = [] { return GetData<BossSave>(); };
    // Validate replaces the menu. The old reference must become empty and a new menu appear;
    // waiting only for a menu would be satisfied by the old one. The new one starts closed and is
    // opened for the next step.
    const auto validate = [] {
        const auto menu = GetMenu();
        Press("Validate", "Boss Mode");
        ASSERT_TRUE(StepUntil([&] { return !menu && GetMenu(); }));
        GetMenu()->ShowWindow();
    };
    // Looked up at each use, because sliders found earlier went away with the former menu.
    const auto slider = [](int index) {
        return Section("Boss Mode").GetComponentsInChildren<Slider>().at(index);
    };
    save()->BossProgress["Wolf"] = 10;  // one more than its slider allows
    save()->BossHardModeLevel["Wolf"] = 3;
    // No slider was moved, so nothing may be written: 10 isn't cut down to the slider's limit, and
    // Robot, which had no progress, gets no entry.
    validate();
    EXPECT_EQ(save()->GetLevel("Wolf"), 10);
    EXPECT_EQ(save()->GetHardModeLevel("Wolf"), 3);
    EXPECT_FALSE(save()->BossProgress.contains("Robot"));

    slider(1)->SetValue(1);
    validate();
    EXPECT_EQ(save()->GetHardModeLevel("Wolf"), 1);
    // Progress at the top leads into the next hard mode: the level starts again at 0, and hard
    // mode goes from 1 to 2.
    slider(0)->SetValue(10);
    validate();
    EXPECT_EQ(save()->GetLevel("Wolf"), 0);
    EXPECT_EQ(save()->GetHardModeLevel("Wolf"), 2);
}

TEST_F(CheatMenuTest, ExplainsWhyEnemiesAreStrong) {
    const auto explanation = CurrentMode()->TryGetModuleOfType<ICheatWaveInfoModeModule>();
    const auto difficulty = GetRemoteConfiguration<ABDifficultyByLevel>();
    difficulty->MinimumGearPower = {20};
    difficulty->MaximumGearPower = {60};
    // The two extremes of the range: with no power required the minimum 20 applies, with a million
    // the maximum 60. The line break in the expected text keeps 20 from matching a longer number
    // such as 200.
    for (const auto& [required, power] : {std::pair(0, "20"), std::pair(1'000'000, "60")}) {
        difficulty->RequiredPlayerPower = {required};
        EXPECT_THAT(explanation->GenerateGameplayInfo(),
                    HasSubstr(std::string("Power in Range: ") + power + "\n"));
    }
}

// Even if the preference and all switches are on, for example after the device was a developer's.
TEST(ToolsTest, PlayersSeeNothingOfThem) {
    Engine::Reset();
    // Unlike in the fixture, Trust isn't called. Access alone must not be enough, so IsGranted
    // stays false and the switches have no effect.
    AccessProcess::SetAccess(true);
    CheatSettings::DisableFtue(true);
    MiniBossSpawningController::ForceMiniboss = true;
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    EXPECT_FALSE(Scenes::FindFirst<CheatMenu>(true));
    EXPECT_FALSE(CheatSettings::IsFtueDisabled());
    EXPECT_FALSE(AccessProcess::IsGranted());
    // A static flag that would otherwise stay on for later tests in this process.
    MiniBossSpawningController::ForceMiniboss = false;
}

}  // namespace
}  // namespace ombrik
