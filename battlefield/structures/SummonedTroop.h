#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class ScriptableTroop;

// Becomes a unit of the enemies where it appears.
class SummonedTroop : public Component {
    DESCRIBED_CLASS(SummonedTroop, Component)

public:
    double SummonerPower = 0;  // said by whoever creates it

    void OnFirstFrame() override;

private:
    Ref<ScriptableTroop> _troop;
    float _powerShare = 1;  // of the summoner's
};

}  // namespace ombrik
