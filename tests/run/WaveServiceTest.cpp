/*
 * Runs the wave loop with waves and hooks that write into a shared diary, so the order of its
 * lines shows what was played. Register pairs each wave with a shop hook that runs before it, and
 * the first of these can be made to wait, which holds the loop while a test skips, fails or
 * disposes the run. Further tests cover a long step that outlives its run and the gate with which
 * a tutorial holds a wave.
 */
#include "run/flow/WaveService.h"

#include "run/flow/WaveHooks.h"
#include "tests/Battle.h"
#include "tutorial/FtueWaveGate.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

struct Diary {
    std::vector<std::string> Lines;
};

class WrittenWave : public IWave {
public:
    WrittenWave(Diary& diary, CompletionStatus outcome) : _diary(diary), _outcome(outcome) {}
    // Finishes without ever suspending, so a loop whose hooks do not wait is done as soon as
    // RunWaveLoop returns.
    Task<CompletionStatus> StartWave(int fight, bool isLast, CancellationToken) override {
        _diary.Lines.push_back(Format("fight {0}{1}", fight, isLast ? " last" : ""));
        co_return _outcome;
    }
    void SkipWave(CompletionStatus) override {}

private:
    Diary& _diary;
    CompletionStatus _outcome;
};

// A step that waits until the test ends it, like the shop.
class WrittenHook : public AWaitingWaveHook {
public:
    WrittenHook(Diary& diary, bool waits) : _diary(diary), _waits(waits) {}
    Task<> Execute(CancellationToken run, bool isRevive) override {
        _diary.Lines.push_back(isRevive ? "shop after a revive" : "shop");
        Begin();
        // Holds the loop here until CompleteNow calls End or the run's token is cancelled.
        if (_waits) co_await WaitForEnd(run, [] {});
    }
    void CompleteNow() override { End(); }

private:
    Diary& _diary;
    bool _waits;
};

class WaveServiceTest : public BattlefieldTest {
protected:
    // Only the hook of the first wave can wait; the later ones pass at once, so a single push
    // carries the loop to its end.
    void Register(int count, bool shopWaits = false, CompletionStatus outcome = CompletionStatus::SUCCESS) {
        for (int i = 0; i < count; ++i) {
            const auto wave = std::make_shared<WrittenWave>(diary, outcome);
            service.RegisterWave(wave);
            service.RegisterPreWaveHook(wave, std::make_shared<WrittenHook>(diary, shopWaits && i == 0),
                                        true);
        }
    }
    // Waves and hooks keep a reference to the diary, so it is declared before the service and
    // destroyed after it.
    Diary diary;
    WaveService service;
};

TEST_F(WaveServiceTest, OnlyTheFirstWaveOfARevivedRunIsARepetition) {
    Register(3);
    const auto run = service.RunWaveLoop(1, true);
    ASSERT_TRUE(run.IsDone());
    EXPECT_EQ(run.Result(), CompletionStatus::SUCCESS);
    // Starting at index 1 leaves out fight 0, and the revive flag reaches only the first hook.
    EXPECT_THAT(diary.Lines, ElementsAre("shop after a revive", "fight 1", "shop", "fight 2 last"));
}

TEST_F(WaveServiceTest, SkippedWavesAreNotPlayed) {
    Register(3, true);
    const auto run = service.RunWaveLoop(0, false);
    EXPECT_FALSE(run.IsDone());
    // Ends the waiting shop of wave 0 and goes on at index 2: fights 0 and 1 are not played, and
    // wave 1 does not even open its shop.
    service.CompleteWave(CompletionStatus::SUCCESS, 2);
    Wait(0.1);
    ASSERT_TRUE(run.IsDone());
    EXPECT_THAT(diary.Lines, ElementsAre("shop", "shop", "fight 2 last"));

    const auto lost = service.RunWaveLoop(0, false);
    service.CompleteWave(CompletionStatus::FAIL, 1);
    Wait(0.1);
    EXPECT_EQ(lost.Result(), CompletionStatus::FAIL);
}

// A long step, such as the way to the next floor of the tower.
class LongHook : public IWaveHook {
public:
    bool Skippable() const override { return true; }
    Task<> Execute(CancellationToken, bool) override { co_await tasks::Delay(1); }
    void CompleteNow() override {}
};

TEST_F(WaveServiceTest, ASkippedStepLivesUntilItsOwnEnd) {
    Register(2);
    auto step = std::make_shared<LongHook>();
    // The pointer is moved into the service, so the weak one tells when the last owner has let go
    // of the step.
    const std::weak_ptr<LongHook> end = step;
    service.RegisterPreWaveHook(service.GetWave(0), std::move(step), false);
    const auto run = service.RunWaveLoop(0, false);
    // Index 2 lies past the two waves, so the run ends. The step's delay of 1 second goes on: it
    // is alive at 0.5 and gone at 1.5.
    service.CompleteWave(CompletionStatus::SUCCESS, 2);
    Wait(0.5);
    EXPECT_TRUE(run.IsDone());
    EXPECT_FALSE(end.expired());
    Wait(1);
    EXPECT_TRUE(end.expired());
}

TEST_F(WaveServiceTest, WhoeverWaitsEndsWithTheRun) {
    Register(1, true);
    const auto run = service.RunWaveLoop(0, false);
    service.Dispose();
    Wait(0.1);
    ASSERT_TRUE(run.IsDone());
    // Disposal cancels the waiting shop, and the run passes this on as an exception instead of a
    // status; its fight never starts.
    EXPECT_THROW(run.Result(), CancelledError);
    EXPECT_THAT(diary.Lines, ElementsAre("shop"));
}

TEST_F(WaveServiceTest, ATutorialHoldsAWaveUntilItLetsGo) {
    FtueWaveGate gate;
    EXPECT_TRUE(gate.WaitIfClaimedAsync({}).IsDone());
    // Together with the claim in the first round this makes two, yet a single Release frees the
    // gate: claims are not counted.
    gate.Claim();
    CancellationSource run;
    // The cancelled round comes last because the source stays cancelled. Either way the wait ends
    // and the claim is gone.
    for (const bool isRunOver : {false, true}) {
        gate.Claim();
        const auto wait = gate.WaitIfClaimedAsync(run.Token());
        EXPECT_TRUE(gate.IsHolding());
        if (isRunOver)
            run.Cancel();
        else
            gate.Release();
        Wait(0.1);
        EXPECT_TRUE(wait.IsDone());
        EXPECT_FALSE(gate.IsClaimed());
    }
}

}  // namespace
}  // namespace ombrik
