#pragma once

#include "board/gear/AGearModule.h"
#include "platform/core/Ref.h"

namespace ombrik {

class SceneObject;

// How a gear looks: its size, its grey when it isn't connected.
class GearVisualModule : public AGearModule, public IModuleUpdate {
public:
    explicit GearVisualModule(GearController& gear) : AGearModule(gear) {}

    float TargetScale() const { return _targetScale; }
    void SetTargetScale(float scale) { _targetScale = scale; }
    void Fade(float alpha, float duration);

    void SetLowProductionGlow(bool active) const;
    // The number that shows the production.
    void SetLowProductionTextPulse(const Ref<SceneObject>& displayRoot, bool active);
    void SetProductionTextRestScale(const Ref<SceneObject>& displayRoot, float restScale);
    void KillProductionTextScaleTween() {}

    void Tick() override;

private:
    float _targetScale = 1;
    float _currentGrayscale = 0;
};

}  // namespace ombrik
