#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "framework/popups/Popup.h"
#include "persistence/records/LocalSaves.h"
#include "platform/core/Clock.h"
#include "platform/motion/Tween.h"
#include "run/flow/IWave.h"

namespace ombrik {

class FtueWaveGate;
class PerkSelectionPopup;
class PurchaseShopController;
class SiegeTowerEnemy;

// The steps before and after the combat of a wave.

// A step that waits for somebody: until then, until it is skipped, or until the run is over.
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

// A boss stands alone: the enemy's tower is away until it has fallen.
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

// Tells the player that the run can't fall behind this fight any more.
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
    // An unfinished run may bring the offers that it had, or go on behind the shop.
    explicit ShopWaveHook(Ref<PurchaseShopController> shop,
                          std::optional<std::vector<SerializedShopSlot>> savedOfferings = {},
                          bool skipShop = false)
        : _shop(shop), _savedOfferings(std::move(savedOfferings)), _skipShop(skipShop) {}

    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override;

private:
    Ref<PurchaseShopController> _shop;
    std::optional<std::vector<SerializedShopSlot>> _savedOfferings;
    bool _skipShop;
};

// Offers a perk until one is chosen.
class PerkSelectionWaveHook : public AWaitingWaveHook {
public:
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override;

private:
    Ref<PerkSelectionPopup> _perkSelectionPopup;
};

// Waits until a popup of that class has come and gone since the wave began.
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
    // One that nobody opens any more would be waited for without end.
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
