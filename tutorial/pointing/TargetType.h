#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How a step of a lesson names an element: by the id of its TutorialTarget, or because it knows it.
DESCRIBED_ENUM(TargetType, TargetID, Reference)

}  // namespace ombrik
