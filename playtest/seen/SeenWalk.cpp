#include "playtest/seen/SeenWalk.h"

#include "platform/system/Build.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/seen/SeenPages.h"
#include "playtest/seen/SeenUnits.h"
#include "playtest/walks/ChosenStops.h"

namespace ombrik {

namespace {

struct Chapter {
    const char* Name;       // of the file
    std::string (*Tell)();  // runs in a process of its own
};

}  // namespace

int WriteWhatIsSeen(const PlaytestOptions& options) {
    std::vector<Chapter> chapters{
        {"home-young", TellPagesOfYoungPlayer},
        {"units", TellUnits},
        {"spells", TellSpells},
        {"powers", TellPowers},
    };
    KeepChosen(chapters, options.Stops);
    const auto folder = std::filesystem::path(build::AssetsFolder()).parent_path() / "playtest/seen";
    int failures = 0;
    RunInProcesses(
        static_cast<int>(chapters.size()),
        [&](int job) {
            const Chapter& chapter = chapters.at(static_cast<std::size_t>(job));
            const std::string text = chapter.Tell();
            Files::Write(folder / (std::string(chapter.Name) + ".txt"), text);
        },
        [&](int, bool hasSucceeded) {
            failures += !hasSucceeded;
            return true;
        });
    return failures > 0 ? 1 : 0;
}

}  // namespace ombrik
