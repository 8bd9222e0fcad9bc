/*
 * Moves each backdrop layer by a share of the camera's horizontal movement since the last frame,
 * and shifts repeating layers by whole widths to keep them near the view. SetCamera sets the
 * starting point for this; without a camera LateUpdate does nothing.
 */
#include "run/hud/ParalaxManager.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ParalaxManager::ParalaxZone, Root, MotionMultiplier, RepeatWidth, ClampToTopOfCamera, GrowsWithView)
DESCRIBE(ParalaxManager, allZones)

void ParalaxManager::SetCamera(const Ref<Camera>& camera) {
    cam = camera;
    lastCheckedXPosition = camera->Owner()->Position().X;
}

void ParalaxManager::LateUpdate() {
    if (!cam) return;
    const Vec3 view = cam->Owner()->Position();
    const float moved = view.X - lastCheckedXPosition;
    const float lowest = cam->OrthographicSize() + purchaseCameraYPosition;
    // A view 10 high gives 1.25; one lower than UsualHeight gives 1, so layers never shrink.
    const float growth = std::max(2 * cam->OrthographicSize() / UsualHeight, 1.0f);
    lastCheckedXPosition = view.X;
    for (const auto& zone : allZones) {
        Vec3 place = zone.Root->Position();
        place.X += moved * zone.MotionMultiplier;
        const float scale = zone.GrowsWithView ? growth : 1;
        // With a width of 10, the view at 26 and the layer at 3, 2.3 rounds to 2 and the layer
        // goes to 23, within half a width of the view.
        if (const float width = zone.RepeatWidth * scale; width > 0)
            place.X += std::round((view.X - place.X) / width) * width;
        if (zone.ClampToTopOfCamera) place.Y = std::max(place.Y, lowest);
        zone.Root->SetPosition(place);
        if (zone.GrowsWithView) zone.Root->SetLocalScale({scale, scale, 1});
    }
}

}  // namespace ombrik
