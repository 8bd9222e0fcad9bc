#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class ScriptableTroop;

// A unit on the battlefield.
class TroopController : public Component {
    DESCRIBED_CLASS(TroopController, Component)
};

// A unit that still falls onto the field.
class FallingTroopController : public Component {
    DESCRIBED_CLASS(FallingTroopController, Component)
};

}  // namespace ombrik
