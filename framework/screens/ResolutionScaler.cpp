/*
 * Watches the proportions of the display and sets the canvas scalers anew when they change, both
 * the UIManager's and its own list.
 */
#include "framework/screens/ResolutionScaler.h"

#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/ui/CanvasScaler.h"

namespace ombrik {

DESCRIBE(ResolutionScaler, _canvasScalers)

float ResolutionScaler::GetResolution() {
    return static_cast<float>(Display::Height()) / static_cast<float>(Display::Width());
}

// Windows can change their shape, and so can phones that fold.
void ResolutionScaler::Update() {
    const float resolution = GetResolution();
    if (resolution != _prevResolution) OnResolutionChanged(resolution);
}

void ResolutionScaler::OnResolutionChanged(float newResolution) {
    _prevResolution = newResolution;
    // 0 matches the width, 1 the height. A display of 1080 by 2400 has a ratio of about 2.2 and
    // gets 0; one of 1536 by 2048 has 1.33 and gets 1.
    const auto fit = [](CanvasScaler& scaler) { scaler.MatchWidthOrHeight = IsPhone() ? 0 : 1; };
    if (const auto manager = UIManager::Instance()) manager->ApplyToCanvasScaler(fit);
    for (const Ref<CanvasScaler>& scaler : _canvasScalers) fit(*scaler);
}

}  // namespace ombrik
