/*
 * Looks up a configuration by its id and throws for an unknown id, so callers need no
 * missing-entry check.
 */
#include "commerce/TLDataBridge.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LiveOpsConfig)
DESCRIBE(TLDataBridge, Configs)

Ref<LiveOpsConfig> TLDataBridge::GetConfig(const std::string& id) const {
    const auto found = Configs.find(id);
    if (found == Configs.end()) throw NotFoundError("No config found for id: " + id);
    return found->second;
}

}  // namespace ombrik
