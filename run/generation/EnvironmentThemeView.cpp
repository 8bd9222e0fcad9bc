#include "run/generation/EnvironmentThemeView.h"

#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "run/hud/ParalaxManager.h"

namespace ombrik {

DESCRIBE(EnvironmentThemeView, (parallaxManager, Optional))

void EnvironmentThemeView::SetCamera(const Ref<Camera>& camera) {
    if (parallaxManager && camera) parallaxManager->SetCamera(camera);
}

}  // namespace ombrik
