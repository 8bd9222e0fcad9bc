/*
 * Plays bursts of flying currency icons in a stepped engine and counts what reaches its goal. A
 * Counter takes the place of a display: the service starts it with a progress function, lets
 * particles arrive at its attractor and ends it. Cases start bursts, let Play move time forward
 * and compare those counts; others watch the side inventory come and go, or drive a single
 * ParticleItemAnimation by hand.
 */
#include "common/names/ItemNames.h"
#include "common/pooling/Pool.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/flight/ItemAnimation.h"
#include "items/flight/SideInventory.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/ui/RectTransform.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// Counts the calls that it gets.
class Counter : public Component, public IAttractorHolder {
    DESCRIBED_CLASS(Counter, Component)

public:
    Ref<ParticleAttractor> GetAttractor() const override { return Attractor; }
    void PrepareBurst() override { ++Prepared; }
    void OnBurstStarted(std::function<float()> progress) override { ++Started, Progress = progress; }
    void OnBurstEnded() override { ++Ended; }
    // GetAttractor has nothing to hand out before this has run. The attractor sits on the same
    // object as the counter it calls back.
    void OnCreated() override {
        Attractor = Owner()->AddComponent<ParticleAttractor>();
        Attractor->ParticleArrived.Add([this] { ++Arrived; });
    }

    Ref<ParticleAttractor> Attractor;
    std::function<float()> Progress;
    int Prepared = 0, Started = 0, Ended = 0, Arrived = 0;
};
DESCRIBE(Counter)

class FlightTest : public GameTest {
protected:
    static void Play(double seconds) {
        for (double time = 0; time < seconds; time += 0.02) Engine::Step(0.02);
    }
    Ref<Counter> AddCounter(ItemNames item) {
        const auto counter = SceneObject::Create("Counter")->AddComponent<Counter>();
        flight->RegisterAttractor(counter, item);
        return counter;
    }
    // The horizontal place of the bag; the cases expect -215 while it is away and 0 while it is
    // shown.
    static float BagPlace() {
        return Scenes::FindFirst<SideInventory>()
            ->Owner()
            ->Find("SideInventoryRoot")
            ->GetComponent<RectTransform>()
            ->AnchoredX();
    }

    Ref<FlyingCurrencyService> flight = FlyingCurrencyService::Instance();
    static constexpr ItemNames Gems = ItemNames::Diamonds;
};

TEST_F(FlightTest, EveryIconArrivesAndEachBurstEndsOnce) {
    const auto counter = AddCounter(Gems);
    int ended = 0;
    // A burst of nothing must neither animate nor call back. Adding 100 makes a stray call stand
    // out from the two real ones.
    flight->BurstCurrency(0, {}, Gems, {}, [&] { ended += 100; });
    EXPECT_FALSE(flight->HasActiveAnimations());
    flight->BurstCurrency(40, {100, 100}, Gems, {}, [&] { ++ended; });
    flight->BurstCurrency(3, {100, 100}, Gems, {}, [&] { ++ended; });  // before the first icon has left
    Play(1.5);
    EXPECT_GT(counter->Progress(), 0);
    EXPECT_LT(counter->Progress(), 1);
    EXPECT_EQ(ended, 0);
    while (counter->Arrived < 28 && flight->HasActiveAnimations()) Play(0.02);
    Play(0.1);
    // 40 is cut to 25, and the 3 of the other call join the same burst. That makes 28 arrivals
    // with one start and one end for the counter, but a callback for each call.
    EXPECT_EQ(counter->Arrived, 28) << "at most 25 of one call";
    EXPECT_THAT((std::array{counter->Started, counter->Ended, ended}), ElementsAre(1, 1, 2));
    EXPECT_FALSE(flight->HasActiveAnimations());
}

TEST_F(FlightTest, ACounterDoesNotRunBackWhenMoreIconsJoin) {
    const auto counter = AddCounter(Gems);
    flight->BurstCurrency(25, {100, 100}, Gems);
    Play(1.5);
    const float before = counter->Progress();
    EXPECT_GT(before, 0);
    // 125 more icons raise the total from 25 to 150. A plain share of arrivals would drop, say
    // from 10 / 25 = 0.4 to 10 / 150 = 0.07, so the progress must not be just that.
    for (int i = 0; i < 5; ++i) flight->BurstCurrency(25, {100, 100}, Gems);
    Play(0.1);
    EXPECT_GE(counter->Progress(), before);
    EXPECT_EQ(counter->Started, 1);
}

TEST_F(FlightTest, FliesToTheLatestCounterOrIntoTheBag) {
    const auto first = AddCounter(Gems), second = AddCounter(Gems);
    flight->BurstCurrency(2, {}, Gems);
    Play(0.5);
    // The icons were bound for the second counter, the latest one. Without it they turn to the
    // first, which then gets a start and an end of its own.
    flight->UnregisterAttractor(second, Gems);
    second->Owner()->SetActive(false);  // in the middle of the flight
    Play(2);
    EXPECT_THAT((std::array{second->Arrived, first->Arrived}), ElementsAre(0, 2));
    EXPECT_THAT((std::array{first->Started, first->Ended}), ElementsAre(1, 1));

    EXPECT_EQ(BagPlace(), -215);
    // With game time standing still, icons and bag have to move on unscaled time.
    Clock::SetTimeScale(0);  // a popup may hold the game
    flight->ForceSideInventory = true;
    flight->BurstCurrency(3, {}, Gems);
    flight->BurstCurrencyWithoutAttractors(3, {}, ItemNames::RankToken);
    Play(0.8);
    EXPECT_EQ(BagPlace(), 0);
    EXPECT_EQ(first->Started, 1);
    while (flight->HasActiveAnimations()) Play(0.02);
    flight->BurstCurrencyWithoutAttractors(3, {}, ItemNames::RankToken);
    Play(0.8);
    EXPECT_EQ(BagPlace(), 0) << "it was about to go";
    Play(3);
    EXPECT_EQ(BagPlace(), -215);
}

TEST_F(FlightTest, ListsAreSummedUpByItemAndFlyOneAfterTheOther) {
    const auto coinCounter = AddCounter(ItemNames::BlueCoins), gemCounter = AddCounter(Gems);
    const auto own = [](ItemNames item, double amount) {
        // The wallet owns the currency, so the shared pointer gets a deleter that does nothing.
        return RewardData{std::shared_ptr<Item>(&GetWallet()->GetCurrency(item), [](Item*) {}), amount, {}};
    };
    flight->BurstRewards({own(ItemNames::BlueCoins, 3), own(Gems, 2), own(ItemNames::BlueCoins, 4)}, {});
    Play(0.1);
    EXPECT_EQ(coinCounter->Started, 0);
    Play(0.1);
    // The coins are summed up to 3 + 4 = 7 and go first; after about 0.2 seconds the gems are
    // still waiting.
    EXPECT_THAT((std::array{coinCounter->Started, gemCounter->Started}), ElementsAre(1, 0));
    Play(3);
    EXPECT_THAT((std::array{coinCounter->Arrived, gemCounter->Arrived}), ElementsAre(7, 2));
}

TEST_F(FlightTest, AChangeOfTheSceneEndsAllBursts) {
    const auto counter = AddCounter(Gems);
    int ended = 0;
    for (const auto item : {Gems, ItemNames::BlueCoins})
        flight->BurstCurrency(9, {}, item, {}, [&] { ++ended; });
    // Everything has ended when Result() returns: both callbacks have run, also the one for coins
    // without a counter, and no icon arrives afterwards.
    flight->OnSceneUnloadedAsync("MainScene").Result();
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(counter->Ended, 1);
    EXPECT_FALSE(flight->HasActiveAnimations());
    Play(1.5);
    EXPECT_EQ(counter->Arrived, 0);
}

TEST_F(FlightTest, AnIconThatIsLostHoldsUpNothing) {
    const Ref<SceneObject> emitter = SceneObject::Create("Emitter");
    const auto system = emitter->AddComponent<ParticleSystem>();
    ParticleItemAnimation burst(emitter, nullptr, Gems, nullptr);
    EXPECT_EQ(burst.Progress(), 1);
    burst.Animate(2, {});
    EXPECT_EQ(burst.Progress(), 0);
    const auto tick = [&](double seconds) {
        // No service drives this burst, so it is ticked by hand after each engine step.
        for (double time = 0; time < seconds; time += 0.1) Engine::Step(0.1), burst.Tick();
    };
    system->Stop(true, ParticleStop::StopEmittingAndClear);
    tick(0.7);
    // The cleared icons can never arrive. The burst waits for them a while and gives up between
    // about 0.7 and 1.2 seconds.
    EXPECT_TRUE(burst.IsAnimating());
    tick(0.5);
    EXPECT_FALSE(burst.IsAnimating());
}

}  // namespace
}  // namespace ombrik
