#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Camera;

// Moves the layers of a backdrop with the battle's camera, each by its share, so that they seem near or far.
class ParalaxManager : public Component {
    DESCRIBED_CLASS(ParalaxManager, Component)

public:
    struct ParalaxZone {
        DESCRIBED_RECORD(ParalaxZone)
        Ref<SceneObject> Root;
        float MotionMultiplier = 0;  // 1: moves with the camera, as if it were infinitely far
        float RepeatWidth = 0;  // above 0: the layer has no end, since it looks the same after so many units
        bool ClampToTopOfCamera = false;  // never hangs lower than the view's upper edge in the shop
        bool GrowsWithView =
            false;  // what is far away doesn't shrink when more is seen, so that it isn't all sky
    };

    void SetCamera(const Ref<Camera>& camera);
    void LateUpdate() override;

private:
    static constexpr float purchaseCameraYPosition = 4.41f;
    static constexpr float usualHeight = 8;  // of the view: layers grow from there on

    std::vector<ParalaxZone> allZones;
    Ref<Camera> cam;
    float lastCheckedXPosition = 0;
};

}  // namespace ombrik
