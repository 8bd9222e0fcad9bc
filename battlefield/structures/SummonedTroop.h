#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class ScriptableTroop;

// Becomes a unit where it appears, for the side of who called it.
class SummonedTroop : public Component {
    DESCRIBED_CLASS(SummonedTroop, Component)

public:
    // Said by whoever creates it.
    double SummonerPower = 0;
    bool IsAlly = false;

    void OnFirstFrame() override;

private:
    Ref<ScriptableTroop> _troop;
    float _powerShare = 1;  // of the summoner's
};

}  // namespace ombrik
