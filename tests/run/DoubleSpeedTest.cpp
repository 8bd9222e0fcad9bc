/*
 * Checks the button that sells double speed: when it is there, what pressing it does in each
 * state, and that the purchase lasts. The button works out its state from the level, the game
 * state and what has been bought, so a test changes these and asks again. Opening the popup and
 * buying are answered some frames later and are waited for.
 */
#include "battlefield/stage/GameStateManager.h"
#include "framework/RemoteConfigService.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/ui/Text.h"
#include "run/WorldSettingsManager.h"
#include "run/speed/DoubleSpeedService.h"
#include "run/speed/SpeedUpButtons.h"
#include "sdk_bridge/Grindle.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class DoubleSpeedTest : public GameTest {
protected:
    // The level must be set before the button is made, as that decides whether it stays. One that
    // removes itself during the step leaves an empty reference, and null is returned.
    static Ref<SpeedUpButtonActivationController> ShowAt(int level) {
        GetData<GameParams>()->AnalyticsTracking = level;
        const auto button = Instantiate(Assets::Load<SceneObject>("run/SpeedUp"));
        Engine::Step(0.1);
        return button ? button->GetComponent<SpeedUpButtonActivationController>() : nullptr;
    }
};

TEST_F(DoubleSpeedTest, IsSoldInAFightAndLastsAlsoWhenTheButtonHasGone) {
    // With the default configuration level 2 is too early and level 3 is enough.
    EXPECT_FALSE(ShowAt(2));
    const auto button = ShowAt(3);
    EXPECT_EQ(button->ComputeState(), SpeedButtonState::HIDDEN);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    EXPECT_EQ(button->ComputeState(), SpeedButtonState::PURCHASABLE);
    EXPECT_TRUE(button->Owner()->Find("ForSale")->IsActive());
    button->OnPressed();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<SpeedUpPopupController>()); }));
    EXPECT_TRUE(WorldSettingsManager::IsPaused());
    // Buys through the button inside the popup; the one in the fight only opens it.
    Popup::TryGetActive<SpeedUpPopupController>()
        ->Owner()
        ->GetComponentInChildren<PopupSpeedUpButtonController>()
        ->OnPressed();
    ASSERT_TRUE(StepUntil([&] { return button->ComputeState() == SpeedButtonState::OWNED_ACTIVE; }));
    EXPECT_TRUE(StepUntil([] { return !WorldSettingsManager::IsPaused(); }));
    EXPECT_TRUE(button->Owner()->Find("Fast")->IsActive());
    // Once it is owned, the same press switches the speed off instead of opening the popup.
    button->OnPressed();
    EXPECT_EQ(button->ComputeState(), SpeedButtonState::OWNED_INACTIVE);
    EXPECT_FALSE(button->Owner()->Find("ForSale")->IsActive()) << "it is only switched off";
    // The shop's own button is made after the purchase and has to hide itself, so ownership is
    // read from what was saved and not from the button in the fight.
    const auto atHome = Instantiate(Assets::Load<SceneObject>("shop/SpeedUp"));
    Engine::Step(0.1);
    EXPECT_FALSE(atHome->IsActive()) << "nobody pays twice";
    EXPECT_TRUE(GetData<IapOfferSave>()->Offers.contains(OfferType::SPEED_X2));
}

// The button opens at level 5 and the player is at 4, so the hint counts 5 - 4 = 1 level.
TEST_F(DoubleSpeedTest, ALockedButtonSaysForAMomentWhenItOpens) {
    GetRemoteConfiguration<ABTestingDoubleSpeedConfig>()->speedUpMinLevelToShow = 5;
    const auto button = ShowAt(4);
    const auto hint = button->Owner()->FindBelow("Tooltip");
    // Two ways for the hint to go: after half a second because the fight is left for the shop, and
    // after three seconds by itself while the fight goes on. The second pass also shows that it
    // can be called up again.
    for (const double seconds : {0.5, 3.0}) {
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        button->OnPressed();
        EXPECT_TRUE(hint->IsActive());
        EXPECT_THAT(hint->GetComponentInChildren<Text>()->GetText(), testing::HasSubstr("in 1 "));
        if (seconds < 1) GameStateManager::Instance()->SetGameState(GameState::Store);
        Engine::Step(seconds, 0.1);
        EXPECT_FALSE(hint->IsActive());
    }
}

}  // namespace
}  // namespace ombrik
