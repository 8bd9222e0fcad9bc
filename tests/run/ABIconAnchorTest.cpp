/*
 * Builds a small HUD with an icon and two anchors, moves the game through its phases and checks
 * where the icon ends up. The remote config gives an anchor index for combat and one for the
 * store, read by the two functions passed to Initialize.
 */
#include "run/hud/ABIconAnchor.h"

#include "framework/RemoteConfigService.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class ABIconAnchorTest : public GameTest {};

TEST_F(ABIconAnchorTest, StandsWhereTheVariantOfThePhaseWantsIt) {
    const auto phases = GameStateManager::Instance();
    phases->SetGameState(GameState::Pregame);
    const auto hud = MakeObject(R"({
        "ABIconAnchor": {"icon": "icon", "anchors": ["left", "right"]},
        "children": [{"name": "icon", "position": [7, 7]}, {"name": "left"},
                     {"name": "right", "position": [3, 0]}]
    })");
    const auto icon = hud->Find("icon");
    const auto config = GetRemoteConfiguration<ABIconPositioningConfig>();
    config->HealthCombatAnchorIndex = 1;
    // With two anchors the valid indices are 0 and 1, so 3 falls back to the first one, left.
    config->HealthStoreAnchorIndex = 3;
    hud->GetComponent<ABIconAnchor>()->Initialize(
        [](const ABIconPositioningConfig& config) { return config.HealthCombatAnchorIndex; },
        [](const ABIconPositioningConfig& config) { return config.HealthStoreAnchorIndex; });
    EXPECT_EQ(icon->Position(), Vec3(7, 7, 0));
    phases->SetGameState(GameState::Combat);
    // The icon takes the anchor's place exactly; its own offset of 7, 7 is not added.
    EXPECT_EQ(icon->Position(), Vec3(3, 0, 0));
    phases->SetGameState(GameState::Store);
    EXPECT_EQ(icon->Parent()->Name(), "left");
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "anchor index 3 is invalid, falling back to control."));
    // Changed after Initialize.
    config->HealthCombatAnchorIndex = -1;
    phases->SetGameState(GameState::Combat);
    EXPECT_EQ(icon->Parent()->Name(), "left");
}

}  // namespace
}  // namespace ombrik
