#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class ScriptableTroop;

// Turns into a unit where it appears, on the side of its summoner.
class SummonedTroop : public Component {
    DESCRIBED_CLASS(SummonedTroop, Component)

public:
    // Set by whoever creates the object.
    double SummonerPower = 0;
    bool IsAlly = false;

    void OnFirstFrame() override;

private:
    Ref<ScriptableTroop> _troop;
    float _powerShare = 1;  // of the summoner's
};

}  // namespace ombrik
