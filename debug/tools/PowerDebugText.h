#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class TroopController;
class WorldText;

// A unit's power above its head, for developers who have switched that on.
class PowerDebugText : public Component {
    DESCRIBED_CLASS(PowerDebugText, Component)

public:
    static bool IsOn();
    static void Toggle();  // for all units, including later ones

    void SetText(const TroopController& troop);
    void OnFirstFrame() override { Owner()->SetActive(IsOn()); }

private:
    Ref<WorldText> _text;
};

// Adds the text to each unit while the texts are switched on.
class PowerDebugTexts : public Component {
    DESCRIBED_CLASS(PowerDebugTexts, Component)

public:
    void Refresh();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Add(TroopController& troop);

    Ref<PowerDebugText> _template;
};

}  // namespace ombrik
