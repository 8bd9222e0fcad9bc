#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class SpriteRenderer;

// A band on the battlefield in which a spell looks for its target.
class SpellRangeIndicator : public Component {
    DESCRIBED_CLASS(SpellRangeIndicator, Component)

public:
    void Show(float centerX, float bottomY, float topY, float halfWidth);
    void Hide();
    bool IsShown() const;

private:
    Ref<SpriteRenderer> _band;
};

}  // namespace ombrik
