#pragma once

#include <map>
#include <string>

#include "platform/content/Asset.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

namespace Tesker {
class IFeature;
}
class EventButton;

// What the offers of one type look like.
class UIConfig : public Asset {
    DESCRIBED_CLASS(UIConfig, Asset)

public:
    Ref<Sprite> GetSprite(const std::string& key) const;  // or null
    const Ref<Sprite>& FullArt() const { return _fullArt; }
    // Templates. Where one is null, there is no such button.
    const Ref<EventButton>& EventButtonPrefab() const { return _eventButtonPrefab; }
    const Ref<EventButton>& EventShopButtonPrefab() const { return _eventShopButtonPrefab; }

private:
    std::map<std::string, Ref<Sprite>> _spritePairs;  // offers name their badges and pictures by these keys
    Ref<Sprite> _fullArt;                             // for offers without a picture of their own
    Ref<EventButton> _eventButtonPrefab, _eventShopButtonPrefab;  // in the lobby, in the shop
};

// How the live operations of one feature type are displayed.
class LiveOpsConfig : public Asset {
    DESCRIBED_CLASS(LiveOpsConfig, Asset)

public:
    Ref<ombrik::UIConfig> UIConfig;
};

// Finds the display configuration of a live-operations feature by its type, such as "NPO".
class TLDataBridge : public Asset {
    DESCRIBED_CLASS(TLDataBridge, Asset)

public:
    // Raises a NotFoundError for a type without a configuration.
    Ref<LiveOpsConfig> GetConfig(const std::string& id) const;
    Ref<LiveOpsConfig> GetConfig(const Tesker::IFeature& feature) const;

    std::map<std::string, Ref<LiveOpsConfig>> Configs;
};

}  // namespace ombrik
