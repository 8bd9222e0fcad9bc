#pragma once

#include <functional>
#include <memory>

#include "framework/popups/Popup.h"
#include "platform/core/Clock.h"
#include "platform/motion/Tween.h"
#include "run/flow/IWave.h"

namespace ombrik {

class FtueWaveGate;
class InterruptedRun;
class PerkSelectionPopup;
class PurchaseShopController;
class SiegeTowerEnemy;

// The steps before and after the combat of a wave.

// A step that ends when somebody calls its end, when it is skipped, or with the run.
class AWaitingWaveHook : public IWaveHook {
public:
    bool Skippable() const override { return true; }

protected:
    // Calls `giveUp` when the run is cancelled.
    Task<> WaitForEnd(CancellationToken run, std::function<void()> giveUp);
    void Begin() { _end = {}; }
    void End() { _end.TrySetResult(); }
    bool IsOver() const { return _end.Task().IsDone(); }

private:
    TaskSource<> _end;
};

// Hides the enemy's tower while the player fights a boss.
class DeactivateEnemyTowerWaveHook : public IWaveHook {
public:
    explicit DeactivateEnemyTowerWaveHook(Ref<SiegeTowerEnemy> enemyTower)
        : _enemyTower(std::move(enemyTower)) {}

    bool Skippable() const override { return false; }
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override {}

private:
    Ref<SiegeTowerEnemy> _enemyTower;
};

// Moves the camera on to the next fight.
class TransitionWaveHook : public IWaveHook {
public:
    static constexpr float MOVE_DURATION = 1;

    TransitionWaveHook(Ref<SceneObject> cameraTracking, std::shared_ptr<FightDetail> wave)
        : _cameraTracking(cameraTracking), _waveData(std::move(wave)) {}

    bool Skippable() const override { return true; }
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override;

private:
    Ref<SceneObject> _cameraTracking;
    std::shared_ptr<FightDetail> _waveData;
    Tween _sequence;
    bool _isSkipped = false;
};

// Waits while a tutorial holds the wave.
class FtueWaveGateHook : public IWaveHook {
public:
    explicit FtueWaveGateHook(FtueWaveGate& gate) : _gate(gate) {}

    bool Skippable() const override { return true; }
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override;

private:
    FtueWaveGate& _gate;
};

// Announces a fight that is a checkpoint, behind which later runs can't fall.
class CheckpointWaveHook : public IWaveHook {
public:
    explicit CheckpointWaveHook(std::shared_ptr<FightDetail> wave) : _waveData(std::move(wave)) {}

    bool Skippable() const override { return true; }
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override {}

private:
    std::shared_ptr<FightDetail> _waveData;
};

// The shop between two fights, until the player starts the next one.
class ShopWaveHook : public AWaitingWaveHook {
public:
    explicit ShopWaveHook(Ref<PurchaseShopController> shop) : _shop(shop) {}
    // For a run that goes on: brings its offers back.
    ShopWaveHook(Ref<PurchaseShopController> shop, std::shared_ptr<InterruptedRun> run)
        : _shop(shop), _interrupted(std::move(run)) {}

    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override;

private:
    Ref<PurchaseShopController> _shop;
    std::shared_ptr<InterruptedRun> _interrupted;  // until the shop opens
};

// Offers a perk until one is chosen.
class PerkSelectionWaveHook : public AWaitingWaveHook {
public:
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override;

private:
    Ref<PerkSelectionPopup> _perkSelectionPopup;
};

// Waits until a popup of that class has been opened and closed since the start of the wave.
template <class T>
class WaitPopupCloseWaveHook : public IWaveHook {
public:
    void WaveBegins(CancellationToken run) override {
        _visit = std::make_shared<Visit>();
        Watch(_visit, std::move(run)).Forget();
    }
    bool Skippable() const override { return true; }
    Task<> Execute(CancellationToken run, bool) override {
        const double start = Clock::Time();
        co_await tasks::Until(
            [=, visit = _visit] {
                return visit->IsOver || (!visit->HasCome && Clock::Time() - start > LongestWait);
            },
            run);
    }
    void CompleteNow() override { _visit->IsOver = true; }

private:
    struct Visit {
        bool HasCome = false, IsOver = false;
    };
    // Ends the wait if the popup doesn't open in this time.
    static constexpr double LongestWait = 6;

    static Task<> Watch(std::shared_ptr<Visit> visit, CancellationToken run) {
        co_await tasks::Until([=] { return Popup::TryGetActive<T>() || run.IsCancelled(); });
        visit->HasCome = true;
        co_await tasks::Until([] { return !Popup::TryGetActive<T>(); });
        visit->IsOver = true;
    }

    std::shared_ptr<Visit> _visit;
};

}  // namespace ombrik
