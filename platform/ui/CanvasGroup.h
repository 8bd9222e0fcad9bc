#pragma once

#include "platform/motion/Animated.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Fades all UI elements of its object and below together, and switches their input.
class CanvasGroup : public Component, public IAnimated {
    DESCRIBED_CLASS(CanvasGroup, Component)

public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    // Buttons and the like answer; otherwise they look disabled.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable) { _isInteractable = isInteractable; }
    // Pointers meet the elements; otherwise they go through to what lies behind.
    bool BlocksRaycasts() const { return _blocksRaycasts; }
    void SetBlocksRaycasts(bool blocks) { _blocksRaycasts = blocks; }

    // Whether all groups of that object and of those above let it answer.
    static bool IsInteractable(const SceneObject& object);

    std::optional<AnimatedProperty> FindAnimated(std::string_view property) override;

private:
    float _alpha = 1;
    bool _isInteractable = true;
    bool _blocksRaycasts = true;
};

}  // namespace ombrik
