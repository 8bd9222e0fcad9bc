#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How a lesson's step finds an element: by the id of its TutorialTarget, or by a direct reference.
DESCRIBED_ENUM(TargetType, TargetID, Reference)

}  // namespace ombrik
