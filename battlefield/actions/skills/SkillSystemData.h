#pragma once

#include "battlefield/actions/blackboard/Parameter.h"

namespace ombrik {

// The keys that all skills and effects share.
struct SkillSystemData {
    TroopParameter SelfTarget{"self"};
    TroopListParameter OnHitTargets{"onHitTargets"};  // whom the latest hit has met
    GearControllerParameter Gear{"gear"};             // the gear whose perk acts
};

}  // namespace ombrik
