#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/draw/Sprite.h"

namespace ombrik {
class SceneObject;
}

namespace ombrik::Tesker {

struct SpriteEntry {
    DESCRIBED_RECORD(SpriteEntry)
    std::string Id;
    Ref<ombrik::Sprite> Sprite;
};

// Pictures by the ids that the service sends. Unknown ids get the picture of "default".
class SpriteDictionarySO : public Asset {
    DESCRIBED_CLASS(SpriteDictionarySO, Asset)

public:
    // Ignores upper and lower case. Null, with a line in the log, if there is no default either.
    Ref<Sprite> GetSpriteById(std::string_view id) const;
    Ref<Sprite> GetDefaultSprite(std::string_view id) const;

    std::vector<SpriteEntry> SpriteEntries;
};

// What the package's sample views look like: assets/liveops/UIOffersConfig.json
class UIOffersConfigSO : public Asset {
    DESCRIBED_CLASS(UIOffersConfigSO, Asset)

public:
    static Ref<UIOffersConfigSO> Load();
    // Null, with a line in the log, if there is no picture.
    Ref<Sprite> GetBadgeIconById(std::string_view id) const;
    Ref<Sprite> GetPopupImageById(std::string_view id) const;
    Ref<Sprite> GetItemImageById(std::string_view id) const;

    Ref<SpriteDictionarySO> Items, Popups, Badges;
    std::vector<Ref<SceneObject>> OfferPopups, OfferBadges;  // templates
    Ref<SceneObject> OfferBadgesManager, TeskerLiveCanvas;
};

}  // namespace ombrik::Tesker
