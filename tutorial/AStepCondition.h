#pragma once

#include "platform/data/Described.h"

namespace ombrik::FTUE {

// Something that has to be true before a lesson begins, or before a ConditionalStep plays its steps. The classes stand in
// tutorial/steps.
class AStepCondition : public Described {
    DESCRIBED_CLASS(AStepCondition, Described)

public:
    virtual bool IsValid() const = 0;
};

}  // namespace ombrik::FTUE
