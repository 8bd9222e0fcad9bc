#pragma once

#include <functional>
#include <memory>

#include "platform/scene/Component.h"

namespace ombrik {

class Timer;

// In place of the price of the next attempt at a better chest: whoever has no gem gets it for a video, for sure. After some of
// them comes a rest, and then the button returns by itself.
class RvDailyChest : public Component {
    DESCRIBED_CLASS(RvDailyChest, Component)

public:
    // `onTransactionSucceed` is called after a watched video, also when this has gone by then.
    void UpdateView(double chipAmount, bool enable, std::function<void(bool)> onTransactionSucceed);
    void WatchVideo();
    bool IsShown() const;

    void OnDestroyed() override { _timer = nullptr; }

private:
    Ref<SceneObject> _button;
    Ref<class DailyChestUpgradeStatusView> _upgradeStatusView;
    std::function<void(bool)> _onTransactionSucceed;
    std::shared_ptr<Timer> _timer;
};

}  // namespace ombrik
