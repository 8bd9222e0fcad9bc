/*
 * Checks the way of coins from a kill to the counter. The purse is credited, coins drop onto the
 * field, and after the wave they fly to the display, which counts them up. The fixture leaves 50
 * coins lying beside 10 that are already shown, and the tests finish the wave and wait for 60.
 */
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/motion/Particles.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/IWave.h"
#include "run/hud/CoinDisplayController.h"
#include "run/hud/WorldCoinDropEffect.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

// A new player is in the first run at once.
class CoinDisplayTest : public GameTest {
protected:
    // Waits for the display before touching the purse, so that it is there to hear of the changes.
    // The wave must have started before the coins are collected, as it is during a wave that they
    // stay on the field.
    CoinDisplayTest() {
        StepUntil([] { return bool(CoinDisplayController::Active()); });
        Engine::Step(0.1);
        purse->SetCoins(10);
        GetNotificationService()->Notify(NotificationGameplay::WaveStarted);
        purse->CollectCoins({300, 900}, 50, CoinSource::KILL);
    }
    std::string Shown() const {
        return CoinDisplayController::Active()
            ->Owner()
            ->FindBelow("CoinsText")
            ->GetComponent<Text>()
            ->GetText();
    }
    // The event carries a status because a wave can also end in another way.
    void FinishWave() {
        GetNotificationService()->Notify(
            NotificationGameplay::WaveFinished,
            NotificationEventData().SetValue("status", CompletionStatus::SUCCESS));
    }
    Ref<GameWorldStatsManager> purse = GameWorldStatsManager::Instance();
    Ref<SceneObject> drops = Scenes::FindFirst<WorldCoinDropEffect>()->Owner();
};

TEST_F(CoinDisplayTest, CoinsOfAFightLieOnTheFieldUntilTheWaveIsOver) {
    EXPECT_EQ(Shown(), "10");
    // The 50 coins aren't drawn one by one: a drop is shown by a limited number of pieces,
    // whatever it is worth.
    EXPECT_EQ(drops->ChildCount(), WorldCoinDropEffect::MAX_COINS_PER_DROP);
    FinishWave();
    const auto gain =
        CoinDisplayController::Active()->Owner()->FindBelow("ParticleImage")->GetComponent<ParticleSystem>();
    EXPECT_TRUE(StepUntil([&] { return gain->ParticleCount() == 1; }));
    // The count must reach 10 + 50 = 60 with no piece left on the field.
    EXPECT_TRUE(StepUntil([&] { return Shown() == "60" && drops->ChildCount() == 0; }));
    EXPECT_EQ(CoinDisplayController::Active()->PendingWorldCoins(), 0);
}

TEST_F(CoinDisplayTest, EachGainRisesFromTheSamePlace) {
    const auto coins = CoinDisplayController::Active();
    const auto gain = coins->Owner()->FindBelow("AmountChanged");
    const float place = gain->LocalPosition().Y;
    coins->ShowAmountGained(5);
    EXPECT_TRUE(StepUntil([&] { return gain->LocalPosition().Y > place + 20; }));
    // Asked for while the first gain is still more than 20 units up. No frame passes before the
    // check, so the text must be put back at once and not start from where it was.
    coins->ShowAmountGained(5);
    EXPECT_EQ(gain->LocalPosition().Y, place);
}

TEST_F(CoinDisplayTest, CoinsThatNobodySawFlyCountAllTheSame) {
    // Removes the pieces themselves before they can arrive, so the amount must not hang on their
    // flight.
    for (const auto& coin : drops->Children()) Destroy(coin.get());
    Engine::Step(0.1);
    FinishWave();
    EXPECT_TRUE(StepUntil([&] { return Shown() == "60"; }));
}

}  // namespace
}  // namespace ombrik
