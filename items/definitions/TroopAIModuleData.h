#pragma once

#include <memory>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik {

class IConditionData;
class SkillData;

// What a kind of unit can do, as its file says.
struct TroopAIModuleData {
    DESCRIBED_RECORD(TroopAIModuleData)
    std::shared_ptr<const IConditionData> StopMovementCondition;
    std::vector<std::shared_ptr<const SkillData>> Skills;  // it uses the first one that it can
};

}  // namespace ombrik
