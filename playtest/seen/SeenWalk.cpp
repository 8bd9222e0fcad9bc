/*
 * Holds the table of all chapters, each a file name with the function that tells its text, and
 * writes the chosen ones. The ten chapters about pages for a young and a rich account are added by
 * a loop. Each chapter is told in a process of its own, which also writes the file, while this
 * process only counts the failures for the exit code.
 */
#include "playtest/seen/SeenWalk.h"

#include <fmt/format.h>

#include "platform/system/Build.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/seen/SeenCustomer.h"
#include "playtest/seen/SeenGears.h"
#include "playtest/seen/SeenLessons.h"
#include "playtest/seen/SeenLife.h"
#include "playtest/seen/SeenLooks.h"
#include "playtest/seen/SeenMeanwhile.h"
#include "playtest/seen/SeenPages.h"
#include "playtest/seen/SeenQuestions.h"
#include "playtest/seen/SeenRuns.h"
#include "playtest/seen/SeenScreens.h"
#include "playtest/seen/SeenShapes.h"
#include "playtest/seen/SeenUnits.h"
#include "playtest/walks/ChosenStops.h"

namespace ombrik {

namespace {

// Name has to be unique in the table, since two chapters of the same name would write the same
// file, at the same time perhaps.
struct Chapter {
    std::string Name;                   // of the file
    std::function<std::string()> Tell;  // runs in a process of its own
};

}  // namespace

int WriteWhatIsSeen(const PlaytestOptions& options) {
    std::vector<Chapter> chapters{
        {"lessons", TellLessons},
        {"lessons-late", TellLateLessons},
        {"lesson-redesign", [] { return TellFirstLesson("Redesign"); }},
        {"lesson-simplified", [] { return TellFirstLesson("Simplified"); }},
        {"run-campaign", TellCampaign},
        {"run-later", TellLaterLevels},
        {"run-boss", TellBossRuns},
        {"run-tower", TellTowerRuns},
        {"run-touches", [] { return TellTouchesInRun(false); }},
        {"run-touches-tower", [] { return TellTouchesInRun(true); }},
        {"run-pictures", TellScreensOfRuns},
        {"boards", TellBoards},
        {"board", TellGears},
        {"units", TellUnits},
        {"looks", TellLooks},
        {"spells", TellSpells},
        {"powers", TellPowers},
        {"bosses-young", [] { return TellPage("9", TabId::Boss); }},
        {"tower-young", [] { return TellPage("12", TabId::TowerMode); }},
        {"poor-new",
         [] {
             return TellPoorPlayer("2", {TabId::Deck, TabId::Gacha});
         }},  // without a shop
        {"poor",
         [] {
             return TellPoorPlayer("9", {TabId::Root, TabId::IAPShop, TabId::Deck, TabId::Skill});
         }},
        {"minor", TellMinor},
        {"closed-store", TellClosedStore},
        {"finished", TellFinishedGame},
        {"waits", TellWaits},
        {"turned", TellTurns},
        {"deeds", TellDeeds},
        {"late-answers", TellLateAnswers},
        {"pictures", TellPictures},
        {"rarities", TellRarities},
        {"pictures-tablet", [] { return TellShape(1024, 768, "EN"); }},
        {"pictures-arabic", [] { return TellShape(1280, 720, "AR"); }},
        {"pictures-japanese", [] { return TellShape(1080, 2400, "JA"); }},
        {"half-way", TellHalfWay},
        {"questions", TellQuestions},
        {"growth", TellGrowth},
        {"days", TellDays},
        {"life", TellLife},
        {"customer", TellCustomer},
    };
    // Every page gives two chapters: home becomes home-young with account 9 and home-rich with
    // account rich. The lambdas copy the page, because they are called long after the loop's list
    // is gone.
    for (const auto& [name, page] : {std::pair("home", TabId::Root),
                                     {"shop", TabId::IAPShop},
                                     {"gears", TabId::Deck},
                                     {"summon", TabId::Gacha},
                                     {"skills", TabId::Skill}}) {
        chapters.push_back({fmt::format("{}-young", name), [=] { return TellPage("9", page); }});
        chapters.push_back({fmt::format("{}-rich", name), [=] { return TellPage("rich", page); }});
    }
    // Has to come after the last chapter is added and before they are counted, as the jobs are
    // numbers into what is left.
    KeepChosen(chapters, options.Stops);
    // The folder lies beside the assets: game/Assets leads to game/playtest/seen. The assets' path
    // must not end with a slash, or parent_path would take away only that.
    const auto folder = std::filesystem::path(build::AssetsFolder()).parent_path() / "playtest/seen";
    int failures = 0;
    // So a chapter chosen alone gives the same text as in the whole walk.
    if (chapters.size() == 1) ReadContent();  // as several do: what is loaded later draws other chances
    RunInProcesses(
        static_cast<int>(chapters.size()),
        [&](int job) {
            const Chapter& chapter = chapters.at(static_cast<std::size_t>(job));
            // The text is complete before the file is touched. A chapter that throws leaves its
            // former file as it was and counts as failed.
            const std::string text = chapter.Tell();
            Files::Write(folder / (chapter.Name + ".txt"), text);
        },
        [&](int, bool hasSucceeded) {
            // Counted here and not in the job, whose process couldn't change this variable.
            failures += !hasSucceeded;
            return true;
        });
    // One code for any number of failures: on POSIX an exit code keeps only eight bits, and 256
    // failures would look like none.
    return failures > 0 ? 1 : 0;
}

}  // namespace ombrik
