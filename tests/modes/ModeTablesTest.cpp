/*
 * Puts the same questions to the campaign, a boss mission and the tower, and compares the answers
 * with a table that has one column for each. Set() switches the gameplay service to a mode by its
 * number, and the questions then reach that mode through the fixture, so one row gives a new
 * answer after each switch. Answers are turned into text, which lets numbers, flags and type names
 * share a table. A second test switches through the same numbers to see which kind of health
 * module a configuration flag brings.
 */
#include <functional>

#include "board/grid/BoardLevel.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/config/Difficulty.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "modes/modules/HealthModules.h"
#include "modes/tower/TowerMode.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/LevelVariants.h"
#include "run/generation/ProgressService.h"
#include "run/shop/VideoGearOffers.h"
#include "tests/modes/Run.h"
#include "tests/modes/Tower.h"

namespace ombrik {

// Notes the result of a run.
class EndListener : public Object {
    DESCRIBED_CLASS(EndListener, Object)

public:
    EndListener() {
        // Bound to this object, so Note() fills WasBoss as soon as the notification is delivered.
        GetNotificationService()->Subscribe(NotificationGameplay::GameLost, this, &EndListener::Note);
    }
    // Stays empty until a defeat is reported, so a missing notification differs from both "boss"
    // and "none".
    std::string WasBoss;

private:
    void Note(NotificationEventData data) { WasBoss = data.GetValue<bool>("isBossLevel") ? "boss" : "none"; }
};
DESCRIBE(EndListener)

namespace {

// Checks the differences between the campaign, boss missions and the tower.
class ModeTablesTest : public RunTest {
protected:
    // The numbers follow the order of the columns in the table: 0 campaign, 1 boss, 2 tower.
    // Another number would leave the mode as it is.
    void Set(int mode) {
        if (mode == 0) service->SetModeAsync(GameplayMode::Default);
        if (mode == 1) {
            const auto mission = Assets::Load<BossMissionSO>("campaign/bosses/Wolf");
            const BossModeArgs args(mission);
            service->SetModeAsync(GameplayMode::Boss, &args);
        }
        if (mode == 2) {
            // Has to come first, because the constructor of TowerMode throws while no tower event
            // runs.
            OpenTower();
            service->SetModeAsync(std::make_shared<TowerMode>());
        }
    }
    // Tells only whether the mode has such a module, not what the module does; "" stands for no,
    // as in the table.
    template <class Module>
    std::string Has() const {
        return Mode().TryGetModuleOfType<Module>() ? "yes" : "";
    }
    // Shows which of the two saved states a mode writes at its end. Both begin at 7, so "7 7"
    // means that the mode touched neither, while "won -1" means that it wrote the win to the first
    // and -1 to the second.
    std::string StateAtExit() const {
        variables->LastCombatState = variables->LastBossCombatState = 7;
        service->GetCurrentMode()->SaveExitStateInfos(GameState::WinGame);
        const auto text = [](int state) {
            return state == static_cast<int>(GameState::WinGame) ? "won" : std::to_string(state);
        };
        return text(variables->LastCombatState) + " " + text(variables->LastBossCombatState);
    }
};

TEST_F(ModeTablesTest, EachModePlaysByItsOwnRules) {
    params->AnalyticsTracking = 2;
    // The row on the discount after two defeats rests on this count; only the boss answers it with
    // 10.
    params->NumFails = 2;
    // The campaign's column expects this 2 as its progression level and its level in the chapter.
    variables->Level = 2;
    const auto gemGears = GetRemoteConfiguration<ABTestingGemGears>();
    // Both settings name the level chosen above, so the campaign's board has a gem gear to find.
    // With another level there the "yes" of that row would have no ground.
    gemGears->gemGearStartingLevel = 2;
    gemGears->forcedGemGearLevels = {2};
    const auto yes = [](bool is) { return std::string(is ? "yes" : ""); };
    struct Row {
        const char* Rule;
        // Runs only when the loop calls it, after the switch of mode, and not while the table is
        // built.
        std::function<std::string()> Ask;
        std::string Campaign, Boss, Tower;
    };
    // Counted from the chapter itself, so the row still holds when the first chapter gets more or
    // fewer levels.
    const std::string levels = std::to_string(CurrentChaptersProgression()->Chapters[0]->Levels.size());
    const Row rows[] = {
        {"progression level", [&] { return std::to_string(Mode().GetProgressionLevel()); }, "2", "0", "-1"},
        {"level in the chapter", [&] { return std::to_string(Mode().GetChapterLevel()); }, "2", "0", "0"},
        {"levels", [&] { return std::to_string(Mode().GetTotalLevels()); }, levels, "1", "1"},
        {"fights", [&] { return std::to_string(Mode().GetNumberOfWave()); }, "8", "5", "5"},
        {"coins at the start", [&] { return std::to_string(Get<ICoinModeModule>().GetStartingCoins()); },
         "22", "15", "40"},
        {"alternative revive", [&] { return yes(Mode().ShouldUseAlternativeRevive()); }, "", "yes", ""},
        // Only the boss asks for more power than the player's deck has.
        {"hint after a defeat", [&] { return Mode().ShouldShowFailHints(nullptr).value_or(""); }, "",
         "Stronger gears help here. Upgrade yours!", "Merge equal gears, and let them touch more spinners!"},
        {"gem gears on boards", [&] { return yes(BoardLevel::Present().GemGear != NoItem); }, "yes", "", ""},
        {"all gears for a video", [&] { return std::string(Mode().GetAllGearsRVConfig().GetType().Name()); },
         "ABTestingGetAllGearsRVConfig", "ABTestingGetAllGearsRVConfig",
         "ABTestingGetAllGearsTowerModeRVConfig"},
        {"best gear for a video", [&] { return std::string(Mode().GetBestGeasRVConfig().GetType().Name()); },
         "ABTestingGetBestGearRVConfig", "ABTestingGetBestGearRVConfig",
         "ABTestingGetBestGearTowerModeRVConfig"},
        {"weak decks meet weaker enemies",
         [&] {
             // A range between minimum and maximum is what lets enemies follow a weak deck. The
             // tower's minimum does not lie below its maximum, so its answer is empty.
             const auto& difficulty = Mode().GetDifficultySettings();
             return yes(difficulty.GetMinimumGearPower(2) < difficulty.GetMaximumGearPower(2));
         },
         "yes", "yes", ""},
        {"state at the end", [&] { return StateAtExit(); }, "won -1", "-1 won", "7 7"},
        {"health", [&] { return std::to_string(Get<IPlayerHealthModeModule>().GetPlayerHealth()); }, "10",
         "10", "10"},
        {"discount after two defeats",
         [&] { return std::to_string(Get<IGearDiscountModeModule>().ComputeExtraDiscountChance()); }, "0",
         "10", "0"},
        {"name in reports", [&] { return Get<IAnalyticsModeModule>().AnalyticsTrackingID(); }, "normal",
         "boss", "tower_mode"},
        {"reported end",
         [&] {
             // A new listener for each question, so that the answer of the mode before cannot
             // remain in it.
             const EndListener listener;
             Get<IAnalyticsModeModule>().SendEndGameNotification(false);
             return listener.WasBoss;
         },
         "none", "boss", "none"},
        {"button for videos", [&] { return Get<IRewardModeModule>().GetRewardedAdButtonId(); }, "", "Boss",
         ""},
        {"pay twice", [&] { return yes(Get<IRewardModeModule>().IsCollectX2Activated()); }, "yes", "", ""},
        {"daily videos", [&] { return yes(Get<IRewardModeModule>().IsMultipleRewardRvDailyActivated()); }, "",
         "yes", "yes"},
        {"progress", [&] { return Get<IProgressIndicatorModeModule>().GetProgressText(); }, "Wave 1/8",
         "Wave 1/5", "Floor 1/5"},
        {"favoured factions", [&] { return Has<IFactionStatsModifierModeModule>(); }, "", "", "yes"},
        {"timer of waves", [&] { return Has<IEndlessWaveTimerUiModeModule>(); }, "", "", "yes"},
        {"view of factions", [&] { return Has<IInGameFactionBonusUIModeModule>(); }, "", "", "yes"},
        {"free rerolls", [&] { return Has<IFreeRerollModeModule>(); }, "", "", "yes"},
        {"rerolls by itself", [&] { return Has<IAutoRerollModeModule>(); }, "", "", "yes"},
        {"title of the end", [&] { return Has<IEndgameTitleModeModule>(); }, "", "", "yes"},
        {"perks", [&] { return Has<IPerkModeModule>(); }, "", "", "yes"},
        {"rule for skills", [&] { return Has<ISkillModeModule>(); }, "", "", "yes"},
        {"revives of its own", [&] { return Has<IReviveModeModule>(); }, "", "", "yes"},
    };
    // Asks all rows of one mode before the next switch. Rows run from top to bottom and some
    // change shared state, as StateAtExit() does with the variables, so a new row may depend on
    // its place.
    for (int number = 0; number < 3; ++number) {
        Set(number);
        for (const Row& row : rows)
            EXPECT_EQ(row.Ask(), (std::array{row.Campaign, row.Boss, row.Tower}[number]))
                << row.Rule << " of mode " << number;
    }
    // Covers the switches and questions of all three modes, including errors that leave the
    // answers right.
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ModeTablesTest, SiegeTowersStandForTheHealthOfCampaignAndBoss) {
    // Set before the first switch, so that each mode is set up with the flag on.
    GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable = true;
    for (int number = 0; number < 3; ++number) {
        Set(number);
        // False for a missing module as well as for one of another type. The tower is the second
        // case: the table above reads a health of 10 from its module.
        EXPECT_EQ(
            bool(Mode().TryGetModuleOfType<IPlayerHealthModeModule>().As<HeroBuildingHealthModeModule>()),
            number < 2);
    }
}

}  // namespace
}  // namespace ombrik
