#include "board/modules/GearVisualModule.h"

#include "board/gear/GearController.h"
#include "board/grid/Angles.h"
#include "common/components/FadeGroup.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

void GearVisualModule::Fade(float alpha, float duration) {
    if (const auto group = Gear.baseReferenceContainer->FadeGroup) group->Fade(alpha, duration);
}

void GearVisualModule::SetLowProductionGlow(bool active) const {
    if (const auto& glow = Gear.baseReferenceContainer->LowProductionGlowVFX) glow->SetActive(active);
}

void GearVisualModule::SetLowProductionTextPulse(const Ref<SceneObject>&, bool) {}
void GearVisualModule::SetProductionTextRestScale(const Ref<SceneObject>&, float) {}

void GearVisualModule::Tick() {
    const auto& root = Gear.baseReferenceContainer->ScalerRoot;
    const float scale = root->LocalScale().X;
    if (scale != _targetScale) {
        const float next = scale + (_targetScale - scale) * Clamp01(8 * Clock::DeltaTime());
        root->SetLocalScale({next, next, next});
    }
    const float grey = Gear.CurrentPeg() ? Gear.targetGrayscale : 0;
    if (_currentGrayscale == grey) return;
    _currentGrayscale = MoveTowards(_currentGrayscale, grey, 4 * Clock::DeltaTime());
    const auto& renderer = Gear.baseReferenceContainer->GearSpriteRenderer;
    MaterialProperties properties = renderer->Properties();
    properties.SetFloat("_GreyscaleBlend", _currentGrayscale);
    renderer->SetProperties(std::move(properties));
}

}  // namespace ombrik
