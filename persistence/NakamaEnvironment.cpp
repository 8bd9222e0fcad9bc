/*
 * Turns a server environment into the suffix for players; a missing one is logged and gives an
 * empty text.
 */
#include "persistence/NakamaEnvironment.h"

#include "platform/core/Log.h"

namespace ombrik {

std::string NakamaEnvironmentTypeExtensions::ToStringSuffix(
    std::optional<NakamaEnvironmentType> nakamaEnvironment) {
    if (!nakamaEnvironment) {
        Log::Error("NakamaEnvironmentTypeExtensions: nakamaEnvironment is null");
        return {};
    }
    if (nakamaEnvironment == NakamaEnvironmentType::Prod) return {};
    // Local ends here too, as " (Dev)".
    return nakamaEnvironment == NakamaEnvironmentType::Staging ? " (QA)" : " (Dev)";
}

}  // namespace ombrik
