#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// The game servers that a build can talk to.
DESCRIBED_ENUM(NakamaEnvironmentType, Local, Dev, Staging, Prod)

}  // namespace ombrik
