#pragma once

#include <functional>
#include <memory>

#include "platform/scene/Component.h"

namespace ombrik {

class Timer;

// A video instead of the price for the next upgrade of a chest. It is offered to players without a gem, and
// always succeeds. After some videos there is a pause; when it is over, the button comes back by itself.
class RvDailyChest : public Component {
    DESCRIBED_CLASS(RvDailyChest, Component)

public:
    // `onTransactionSucceed` is called after a watched video, even if this button has been destroyed by then.
    void UpdateView(double chipAmount, bool enable, std::function<void(bool)> onTransactionSucceed);
    void WatchVideo();
    bool IsShown() const;

private:
    Ref<SceneObject> _button;
    Ref<class DailyChestUpgradeStatusView> _upgradeStatusView;
    std::function<void(bool)> _onTransactionSucceed;
    std::shared_ptr<Timer> _timer;
};

}  // namespace ombrik
