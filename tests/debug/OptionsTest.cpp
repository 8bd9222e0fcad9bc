/*
 * Boots the whole game for each test and works its debug options by name, then checks the effect
 * in saves, preferences, clock, log or panel. An input is written with Set and mostly takes effect
 * with a later Run, while settings such as SetFloor act at once. Some options start a reload that
 * goes on over frames, so the tests step the engine until it has ended and the saves exist again
 * before reading them.
 */
#include "battlefield/stage/GameStateManager.h"
#include "commerce/ads/AdConfigs.h"
#include "debug/menu/ToolReport.h"
#include "debug/menu/Widgets.h"
#include "debug/options/DebugOptionsContainer.h"
#include "debug/options/DebugOptionsPanel.h"
#include "debug/options/TowerModeDebugger.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/modes/ModeManager.h"
#include "items/gears/GearService.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/system/Preferences.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Dropdown.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/Gameplay.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/Analytics.h"
#include "tests/Game.h"
#include "tests/modes/Tower.h"

namespace ombrik {
namespace {

class OptionsTest : public testing::Test {
protected:
    // Access and skipped lessons are set after the reset and before Boot loads, so the game starts
    // with both. The options are made last, once ModeManager exists.
    OptionsTest() {
        Engine::Reset();
        AccessProcess::Trust();
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        if (!StepUntil([] { return ModeManager::Instance() != nullptr; }))
            throw Error("The game does not start.");
        options = std::make_unique<DebugOptionsContainer>();
    }
    ~OptionsTest() override {
        GetData<SummonSave>()->Save();  // each start adds its first gears anew
        Engine::Reset();
    }

    void Run(const char* member) const { options->Find(member).Run(); }
    void Set(const char* member, const Json& value) const { options->Find(member).Set(value); }
    Json Get(const char* member) const { return options->Find(member).Get(); }

    LogCapture log;
    std::unique_ptr<DebugOptionsContainer> options;
};

TEST_F(OptionsTest, MovesTheClock) {
    Set("ManualTimeInput", "2030-02-03 04:05");
    Run("ApplyManualTime");
    EXPECT_EQ(Get("CurrentTimeDisplay"), "2030-02-03 04:05 (Sunday)");
    EXPECT_EQ(Get("TimeMode"), "Manual");
    Set("ManualTimeInput", "tomorrow");
    Run("ApplyManualTime");
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::Contains("[TimeCheats] Invalid format. Use: yyyy-MM-dd HH:mm"));
    // The rejected text has left the manual time alone: a day is added to 2030-02-03 04:05, which
    // gives 2030-02-04 04:05.
    Run("TimeAdd24Hours");
    EXPECT_EQ(Get("CurrentTimeDisplay"), "2030-02-04 04:05 (Monday)");
    Run("TimeReset");
    EXPECT_LT(std::abs((Realtime::UtcNow() - Clock::UtcNow()).TotalSeconds()), 60);
}

TEST_F(OptionsTest, MakesTheInstallationOlder) {
    const double before = Get("InstallAgeHours").AsDouble();
    Set("IncreaseInstallAgeHours", 48);
    Run("ApplyIncreasedInstallAgeHours");
    EXPECT_NEAR(Get("InstallAgeHours").AsDouble(), before + 48, 0.1);
    // With both stored launch dates gone there is no age to add to. The 48 set above is applied
    // once more and gives 48, not before + 96.
    Preferences::Delete("Grindle_FirstAppLaunchDate");
    Preferences::Delete("Analytics.FirstAppLaunch");
    Run("ApplyIncreasedInstallAgeHours");
    EXPECT_NEAR(Get("InstallAgeHours").AsDouble(), 48, 0.1) << "counted from now, not from 1970";
    Run("ResetInstallAgeHours");
    EXPECT_NEAR(Get("InstallAgeHours").AsDouble(), 0, 0.1);
}

TEST_F(OptionsTest, SwitchesTriggersOfAdverts) {
    Set("TriggerEndMatch", false);
    EXPECT_EQ(Preferences::GetInt("triggerEndMatch", -1), 0);
    // Written first so that the last check proves a removal. ResetAll stores the five triggers as
    // 1 but deletes this key.
    Preferences::SetInt("disable_previous_purchase_check", 0);
    Run("ResetAll");
    EXPECT_EQ(Get("TriggerEndMatch"), true);
    for (const char* key :
         {"triggerPreStore", "triggerPostStore", "triggerEndMatch", "triggerExitGame", "triggerQuestClaim"})
        EXPECT_EQ(Preferences::GetInt(key), 1) << key;
    EXPECT_FALSE(Preferences::Has("disable_previous_purchase_check"));
}

TEST_F(OptionsTest, ResetsVideosThatTheGameCounts) {
    const auto placements = GetRemoteConfiguration<RvPlacementRemoteConfig>();
    for (const char* member : {"ResetDailyChestPlacement", "ResetConsecutiveLossPlacement",
                               "ResetDailyQuestPlacement", "ResetWeeklyQuestPlacement",
                               "ResetIapSmallPackBlueCoinsPlacement", "ResetRotatingDailyPlacement"}) {
        Run(member);
        // Takes the newest message and looks up its last word. Without a space rfind gives npos,
        // npos + 1 wraps to 0 and the whole message is used.
        const std::string message = log.Messages(LogLevel::Information).back();
        EXPECT_TRUE(placements->GetPlacement(message.substr(message.rfind(' ') + 1))) << message;
    }
}

TEST_F(OptionsTest, LoadsAnyMissionOfAnyRound) {
    const auto campaign = CurrentChaptersProgression();
    const int chapters = campaign->TotalChapters();
    GetData<GameParams>()->NumFails = 3;
    // Chapter numbers start at 1 and run on into further rounds. With 10 chapters, 12 is the
    // second chapter of the second round: OverScene becomes 10 and SceneOn 1. Mission 3 becomes
    // Level 2.
    Set("ChapterNumber", chapters + 2);
    Set("MissionNumber", 3);
    Run("LoadProgressionChapter");
    const auto loaded = [] { return !NakamaManager::ReloadingGame() && GetData<GameParams>(); };
    ASSERT_TRUE(StepUntil(loaded));
    EXPECT_EQ(GetData<GameParams>()->OverScene, chapters);
    EXPECT_EQ(GetData<GameParams>()->SceneOn, 1);
    EXPECT_EQ(GetData<GameParams>()->NumFails, 0);
    // The tracking number runs on through the rounds: all levels of the first one, plus the index
    // of chapter 1, mission 2, both counted from 0.
    EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking,
              campaign->TotalLevels() + campaign->GetIndexForChapter(1, 2));
    EXPECT_EQ(GetData<GameVariables>()->Level, 2);

    Set("MissionNumber", 999);
    Run("LoadProgressionChapter");
    EXPECT_FALSE(NakamaManager::ReloadingGame());
    Set("ChapterNumber", 1);
    Set("MissionNumber", 1);
    Run("LoadProgressionChapter");
    ASSERT_TRUE(StepUntil(loaded));
    EXPECT_EQ(GetData<GameParams>()->OverScene, 0);
    EXPECT_EQ(GetData<GameVariables>()->Level, 0);

    // In the lobby there is also an option to start at a later wave.
    ASSERT_TRUE(StepUntil([] {
        return GameStateManager::Instance() &&
               GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
    }));
    Set("WaveNumber", 3);
    Run("FightWaveNumber");
    // The mode is tested first, so the progress manager is asked just when a run is there. Wave 3
    // is FightIndex 2.
    const auto isThere = [] {
        return ModeManager::Instance()->CurrentMode().As<Gameplay>() &&
               GameProgressManager::Instance()->FightIndex() == 2;
    };
    ASSERT_TRUE(StepUntil(isThere));
    Set("WaveNumber", 5);
    Run("FightWaveNumber");
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 4);
}

TEST_F(OptionsTest, AccountsTravelAsTemplates) {
    const auto loaded = [] { return !NakamaManager::ReloadingGame() && GetData<GameVariables>(); };
    GetData<GameVariables>()->Level = 4;
    GetData<GameVariables>()->Save();
    Run("Save_1");
    ASSERT_TRUE(StepUntil([&] { return Get("TemplateId1") != ""; }));
    const Json id = Get("TemplateId1");
    EXPECT_EQ(Json(Preferences::GetText("Template/Slot 1")), id);
    GetData<GameVariables>()->Level = 1;
    GetData<GameVariables>()->Save();
    Set("TemplateLoadId", id);
    Run("Load");
    // loaded() may hold before the reload has begun, so the wait also asks for the emptied
    // TemplateLoadId.
    ASSERT_TRUE(StepUntil([&] { return Get("TemplateLoadId") == "" && loaded(); }));
    EXPECT_EQ(GetData<GameVariables>()->Level, 4);
}

// Bases are constructed in the order written, so EventDay is in place before OptionsTest boots the
// game. Swapping them would start the game first.
class TowerOptionsTest : EventDay, public OptionsTest {};

TEST_F(TowerOptionsTest, ClimbsTheTowerWhileThereIsOne) {
    ASSERT_TRUE(StepUntil([] { return GetTowerModeService()->IsActive(); }));
    const auto best = [] { return GetTowerModeService()->Save().BestFloorReached; };
    const int floors = GetTowerModeService()->GetFloorCount();
    // The stored floor is the written one minus 2, kept between -1 and floors - 2. So 5 is stored
    // as 3 and reads back as 5, while 0 is stored as -1 and reads back as 1.
    for (const auto& [written, stored] : {std::pair(0, -1), {1, -1}, {5, 3}, {floors + 9, floors - 2}}) {
        Set("SetFloor", written);
        EXPECT_EQ(best(), stored) << written;
        EXPECT_EQ(GetTowerModeService()->Save().CurrentFloor, stored);
        EXPECT_EQ(Get("SetFloor"), stored + 2);
    }
    Run("SetToLastCheckpoint");
    EXPECT_EQ(best(), floors - 6);
    Run("ResetSave");
    EXPECT_EQ(GetTowerModeService()->Save().CurrentFloor, -1) << "the service has the new save";
    // A finished tower counts as inactive: the getter answers -1 and the option below warns.
    GetTowerModeService()->TowerModeInstanceHandle().SetFinished();
    EXPECT_EQ(Get("SetFloor"), -1);
    Run("SetToLastCheckpoint");
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::IsSupersetOf({"Tower Mode is not active. Can't go to floor.",
                                       "Tower Mode is not active. Can't reset save."}));

    // Saves can be reset all the same, and the panel says so.
    DebugOptionsPanel::Open();
    const auto panel = Scenes::FindFirst<DebugOptionsPanel>()->Owner();
    const auto groups = panel->GetComponentInChildren<Dropdown>();
    const auto tower = std::ranges::find(groups->Options(), "Tower Mode", &Dropdown::Option::Text);
    groups->SetValue(static_cast<int>(tower - groups->Options().begin()));
    Engine::Step(0.1);
    // Clicks the first button found in the chosen group; the report expected below shows that it
    // is ResetSave.
    EventSystem::Click(panel->GetComponentInChildren<Cheat::CheatButton>()->Owner());
    EXPECT_EQ(Scenes::FindFirst<ToolReport>()->Owner()->GetComponentInChildren<Text>()->GetText(),
              "ResetSave: done");
}

TEST_F(OptionsTest, NamesAllFaultsOfATowerAtOnce) {
    // The log keeps the messages of former calls, so their number is taken first and that many are
    // cut off afterwards. TestJson must return true exactly when it has logged no error.
    const auto faults = [&](const char* text) {
        const auto before = log.Messages(LogLevel::Error).size();
        const bool isValid = TowerModeDebugger::TestJson(text);
        auto messages = log.Messages(LogLevel::Error);
        messages.erase(messages.begin(), messages.begin() + static_cast<std::ptrdiff_t>(before));
        EXPECT_EQ(isValid, messages.empty());
        return messages;
    };
    using testing::ElementsAre, testing::HasSubstr, testing::_;
    EXPECT_THAT(faults(" "), ElementsAre("JSON is empty."));
    EXPECT_THAT(faults("{"), ElementsAre(HasSubstr("Invalid JSON syntax: ")));
    EXPECT_THAT(faults(R"({"Difficulty": {}})"), ElementsAre("[VALIDATION] Remote is null.", _));
    // Six messages from one call: two fields of the wrong type, a missing list, lengths 2 and 1
    // that differ, a threshold of 0 and one left open. Wrong types do not end the checks.
    EXPECT_THAT(
        faults(R"({"Remote": {"CostInTickets": "five", "GetMaxTicketCapping": []}, "Difficulty": {
                    "PowerThreshold": 0, "FloorXMultiplierJson": [1, 2], "FloorXMinPowerMultiplier": [1]}})"),
        ElementsAre(HasSubstr("[JSON] Remote.CostInTickets: "),
                    HasSubstr("[JSON] Remote.GetMaxTicketCapping: "),
                    HasSubstr("FloorXMaxPowerMultipliers is null"),
                    "[VALIDATION] FloorXMultipliers length (2) != FloorXMinPowerMultipliers length (1).",
                    "[VALIDATION] PowerThreshold should be > 0 (got 0).", _));
    // Lists of equal length are enough here. A PowerThreshold left out is accepted, unlike the
    // explicit 0 above, and so is an empty Remote.
    EXPECT_THAT(
        faults(R"({"Remote": {}, "Difficulty": {"FloorXMultiplierJson": [1], "FloorXMinPowerMultiplier": [1],
                    "FloorXMaxPowerMultiplier": [2]}})"),
        testing::IsEmpty());
}

TEST_F(OptionsTest, OffersAllOfThemInThePanelAndNothingWithoutAccess) {
    DebugOptionsPanel::Open();
    const auto panel = Scenes::FindFirst<DebugOptionsPanel>();
    ASSERT_TRUE(panel);
    const auto groups = panel->Owner()->GetComponentInChildren<Dropdown>();
    for (int i = 0; i < static_cast<int>(groups->Options().size()); ++i) {
        // Each group is shown for a moment, so an error logged while building one is found by the
        // check at the end.
        groups->SetValue(i);
        Engine::Step(0.1);
    }
    AccessProcess::SetAccess(false);
    EXPECT_FALSE(panel->Owner()->IsActive());
    // Without access Set and Run can still be called, but no reload may start and OverScene must
    // stay as it was.
    const int fails = GetData<GameParams>()->OverScene;
    Set("ChapterNumber", 5);
    Run("LoadProgressionChapter");
    EXPECT_FALSE(NakamaManager::ReloadingGame());
    EXPECT_EQ(GetData<GameParams>()->OverScene, fails);
    AccessProcess::SetAccess(true);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
