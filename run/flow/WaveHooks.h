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

class PurchaseShopController;

// The steps before and after the combat of a wave.

// A step that waits for somebody: until then, until it is skipped, or until the run is over.
class AWaitingWaveHook : public IWaveHook {
public:
    bool Skippable() const override { return true; }

protected:
    // Calls `giveUp` when the run is cancelled.
    Task<> WaitForEnd(CancellationToken run, std::function<void()> giveUp);
    void End() { _end.TrySetResult(); }
    void Begin() { _end = {}; }

private:
    TaskSource<> _end;
};

// Moves the camera on to the next fight.
class TransitionWaveHook : public IWaveHook {
public:
    static constexpr float MOVE_DURATION = 1;

    TransitionWaveHook(Ref<SceneObject> cameraTracking, std::shared_ptr<FightDetail> wave)
        : _cameraTracking(cameraTracking), _waveData(std::move(wave)) {}

    bool Skippable() const override { return true; }
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override { _sequence.Complete(); }

private:
    Ref<SceneObject> _cameraTracking;
    std::shared_ptr<FightDetail> _waveData;
    Tween _sequence;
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

// Waits until a popup of that class has come and gone.
template <class T>
class WaitPopupCloseWaveHook : public AWaitingWaveHook {
public:
    Task<> Execute(CancellationToken run, bool) override {
        Begin();
        Await().Forget();
        co_await WaitForEnd(run, [this] { End(); });
    }
    void CompleteNow() override { End(); }

private:
    // One that nobody opens any more would be waited for without end.
    static constexpr double LongestWait = 6;

    Task<> Await() {
        const double start = Clock::Time();
        co_await tasks::Until(
            [start] { return Popup::TryGetActive<T>() || Clock::Time() - start > LongestWait; });
        co_await tasks::Until([] { return !Popup::TryGetActive<T>(); });
        End();
    }
};

}  // namespace ombrik
