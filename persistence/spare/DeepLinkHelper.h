#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "persistence/NakamaEnvironment.h"

namespace ombrik {

// What a link into the game asks for: "...?key=k&environment=prod&variant=b".
struct DeepLink {
    std::string VerificationKey;
    std::optional<NakamaEnvironmentType> Environment;
    std::string Variant;
};

struct DeepLinkHelper {
    // True when it has a key and an environment. Else the result has what comes before the first mistake.
    static bool TryParseUrl(std::string_view link, DeepLink& result);
};

}  // namespace ombrik
