/*
 * Runs the game with remote values read from files and checks that it still plays and logs no
 * unexpected errors. The first test packs the files into as few runs as its simple search finds,
 * then plays each from the first fight to the next shop. The second follows a lost run into the
 * lobby, up to the chest offered there.
 */
#include <algorithm>
#include <filesystem>

#include "lobby/notices/RvConsecutiveLoss.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "run/hud/FailGameCanvasController.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

TEST_F(VariantTest, ARunGoesOnWithAnyRemoteValues) {
    // Files without a value in common are tried in one run.
    std::vector<std::pair<std::string, Json>> trials;
    for (const auto& file : std::filesystem::directory_iterator(Assets::Folder() + "/../tests/remote")) {
        const Json values = ReadValues(file.path().stem());
        // Each file joins the first trial that shares no name with it. Files with the names {A},
        // {B} and {A, C} give two trials: {A, B}, and {A, C} alone, since A is taken in the first.
        const auto clashes = [&](const auto& trial) {
            return std::ranges::any_of(values.AsObject(),
                                       [&](const auto& value) { return trial.second.Find(value.first); });
        };
        const auto free = std::ranges::find_if_not(trials, clashes);
        auto& [names, all] = free == trials.end() ? trials.emplace_back("", Json::Members()) : *free;
        // The names are gathered for the trace, so a failure tells which files were played
        // together.
        names += file.path().stem().string() + ' ';
        for (const auto& [name, value] : values.AsObject()) all.Set(name, value);
    }
    for (const auto& [names, values] : trials) {
        SCOPED_TRACE(names);
        StartWith(values);
        Fight();
        Play(3);
        Run().CheatWinWave(1);
        Play(0.5);
        EXPECT_TRUE(StepUntil(IsInShop));
    }
    // Each also accepts an empty list, so a log without errors passes, and only errors with this
    // text are tolerated.
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::Each(testing::HasSubstr("Remote offer pack")));
}

TEST_F(VariantTest, WhoHasLostIsOfferedAChestForAVideo) {
    Start("LobbyOffers");
    GetData<GameVariables>()->FirstTutorial = true;  // or else the next run begins at once
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    Gameplay::ExitToMainMenu();
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<RvConsecutiveLossPopUp>()); }));
    Play(0.5);
    Scenes::FindFirst<RvConsecutiveLossPopUp>()->OnWoodChestClicked();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<DailyChestOpenAnimationPopup>()); }));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
