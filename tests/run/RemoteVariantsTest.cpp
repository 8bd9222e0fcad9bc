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
    for (const auto& file : std::filesystem::directory_iterator(Assets::Folder() + "/../tests/remote")) {
        const std::string name = file.path().stem();
        SCOPED_TRACE(name);
        Start(name);
        Fight();
        Play(3);
        Run().CheatWinWave(1);
        Play(0.5);
        EXPECT_TRUE(StepUntil(IsInShop));
    }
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
