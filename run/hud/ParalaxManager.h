#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Camera;

// Moves the layers of a backdrop with the battle's camera, each by a different amount, which gives them depth.
class ParalaxManager : public Component {
    DESCRIBED_CLASS(ParalaxManager, Component)

public:
    struct ParalaxZone {
        DESCRIBED_RECORD(ParalaxZone)
        Ref<SceneObject> Root;
        float MotionMultiplier = 0;       // 1: moves with the camera, as something infinitely far away
        float RepeatWidth = 0;            // above 0: the layer repeats after this width, without end
        bool ClampToTopOfCamera = false;  // never hangs lower than the view's upper edge in the shop
        // Keeps its size on the screen when the camera shows more, so that there isn't too much sky.
        bool GrowsWithView = false;
    };

    void SetCamera(const Ref<Camera>& camera);
    void LateUpdate() override;

private:
    static constexpr float purchaseCameraYPosition = 4.41f;
    static constexpr float UsualHeight = 8;  // height of the view at which layers have their own size

    std::vector<ParalaxZone> allZones;
    Ref<Camera> cam;
    float lastCheckedXPosition = 0;
};

}  // namespace ombrik
