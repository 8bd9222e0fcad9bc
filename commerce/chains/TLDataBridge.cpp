/*
 * Looks up how offers are displayed, by keys set in the assets. A feature is found by its Type,
 * not its Id.
 */
#include "commerce/chains/TLDataBridge.h"

#include "commerce/chains/EventButton.h"
#include "liveops/offers/IFeature.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UIConfig, _spritePairs, _fullArt, _eventButtonPrefab, _eventShopButtonPrefab)
DESCRIBE(LiveOpsConfig, UIConfig)
DESCRIBE(TLDataBridge, Configs)

Ref<Sprite> UIConfig::GetSprite(const std::string& key) const {
    // A missing picture gives null, so callers can fall back, whereas a missing configuration in
    // GetConfig throws.
    const auto found = _spritePairs.find(key);
    return found == _spritePairs.end() ? nullptr : found->second;
}

Ref<LiveOpsConfig> TLDataBridge::GetConfig(const std::string& id) const {
    const auto found = Configs.find(id);
    if (found == Configs.end()) throw NotFoundError("No config found for id: " + id);
    return found->second;
}

Ref<LiveOpsConfig> TLDataBridge::GetConfig(const Tesker::IFeature& feature) const {
    return GetConfig(feature.Type);
}

}  // namespace ombrik
