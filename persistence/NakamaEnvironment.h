#pragma once

#include <optional>
#include <string>

#include "platform/data/Enumeration.h"

namespace ombrik {

// The game servers that a build can talk to.
DESCRIBED_ENUM(NakamaEnvironmentType, Local, Dev, Staging, Prod)

struct NakamaEnvironmentTypeExtensions {
    // What players see behind the name of the version: " (QA)"; nothing for Prod.
    static std::string ToStringSuffix(std::optional<NakamaEnvironmentType> nakamaEnvironment);
};

}  // namespace ombrik
