#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class PurchaseButton;
class Text;
class Timer;

// Gives a small pack of the shop for a video, so many times. In between it is sold as usual.
class RvSmallPack : public Component {
    DESCRIBED_CLASS(RvSmallPack, Component)

public:
    void OnEnabled() override { Refresh(); }
    void OnDisabled() override { _timer = nullptr; }
    void WatchVideo();

private:
    void Refresh();

    std::string _placementId;
    Ref<ombrik::PurchaseButton> _purchaseButton;
    Ref<SceneObject> _video;  // shown while there is one
    Ref<Text> _counterText;
    std::vector<Ref<SceneObject>> _objectsToHide;  // meanwhile
    std::shared_ptr<Timer> _timer;                 // until there is one again
};

}  // namespace ombrik
