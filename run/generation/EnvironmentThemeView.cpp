/*
 * Passes the camera on to the manager of the backdrop's layers, and does nothing if the camera or
 * the optional manager is missing.
 */
#include "run/generation/EnvironmentThemeView.h"

#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "run/hud/ParalaxManager.h"

namespace ombrik {

DESCRIBE(EnvironmentThemeView, (paralaxManager, Optional))

void EnvironmentThemeView::SetCamera(const Ref<Camera>& camera) {
    if (paralaxManager && camera) paralaxManager->SetCamera(camera);
}

}  // namespace ombrik
