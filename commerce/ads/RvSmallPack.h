#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class PurchaseButton;
class Text;
class Timer;

// Gives a small pack of the shop for a video, a limited number of times. Between them the pack has its usual price.
class RvSmallPack : public Component {
    DESCRIBED_CLASS(RvSmallPack, Component)

public:
    void OnEnabled() override { Refresh(); }
    void WatchVideo();

private:
    void Refresh();

    std::string _placementId;
    Ref<ombrik::PurchaseButton> _purchaseButton;
    Ref<SceneObject> _video;  // shown while there is a video
    Ref<Text> _counterText;
    std::vector<Ref<SceneObject>> _objectsToHide;  // hidden while there is a video
    std::shared_ptr<Timer> _timer;                 // runs until the next video
};

}  // namespace ombrik
