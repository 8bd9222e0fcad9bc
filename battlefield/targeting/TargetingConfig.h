/*
 * Declares the remote settings for how units and spells pick targets; by default both modes are
 * CONTROL and overkill avoidance is off.
 */
#pragma once

#include "common/IRemoteConfig.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(UnitTargetingMode, CONTROL, IDEAL)

DESCRIBED_ENUM(SpellTargetingMode, CONTROL, IDEAL, BELOW)

class TargetingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(TargetingConfig, IRemoteConfig)

public:
    // The namespace is spelled out because the field has the same name as its type.
    ombrik::UnitTargetingMode UnitTargetingMode = ombrik::UnitTargetingMode::CONTROL;
    ombrik::SpellTargetingMode SpellTargetingMode = ombrik::SpellTargetingMode::CONTROL;
    bool IsOverkillAvoidanceEnabled = false;
    float SpellBelowRangeDistance = 3;
};

}  // namespace ombrik
