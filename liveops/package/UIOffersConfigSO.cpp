/*
 * Finds the pictures for badges, popups and items by id. Each getter picks its dictionary and
 * passes it through `Find`, which handles a dictionary that isn't set. The dictionary looks for
 * the id, then for its default picture, and returns null only if both fail. Callers therefore have
 * to expect null.
 */
#include "liveops/package/UIOffersConfigSO.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/scene/SceneObject.h"
#include "sdk_bridge/TeskerLog.h"

namespace ombrik::Tesker {

DESCRIBE(SpriteEntry, Id, Sprite)
DESCRIBE(SpriteDictionarySO, SpriteEntries)
DESCRIBE(UIOffersConfigSO, Items, Popups, Badges, OfferPopups, OfferBadges, OfferBadgesManager,
         TeskerLiveCanvas)

namespace {

constexpr std::string_view SpritesTag = "TESKERLIVE_SPRITES";

// `what` serves only the message, to tell which of the dictionaries is missing from the config.
Ref<Sprite> Find(const Ref<SpriteDictionarySO>& dictionary, std::string_view id, std::string_view what) {
    if (dictionary) return dictionary->GetSpriteById(id);
    TeskerLog::LogError(
        "TESKERLIVE_UI_OFFERS_CONFIG",
        fmt::format("No Scriptable object found for {}. Please add it to the OffersConfigSO config.", what));
    return nullptr;
}

}  // namespace

Ref<Sprite> SpriteDictionarySO::GetSpriteById(std::string_view id) const {
    // An empty dictionary has no default either, so it gets a message of its own instead of the
    // two from `GetDefaultSprite`.
    if (SpriteEntries.empty()) {
        TeskerLog::LogError(
            SpritesTag, fmt::format("No images found in the dictionary {}. Please add some images.", Name()));
        return nullptr;
    }
    // The first match counts. If two entries have the ids "Gem" and "gem", the second is never
    // reached, even if the first has no picture.
    const auto found = std::ranges::find_if(
        SpriteEntries, [&](const SpriteEntry& entry) { return EqualIgnoringCase(entry.Id, id); });
    if (found != SpriteEntries.end()) {
        if (found->Sprite) return found->Sprite;
        TeskerLog::LogDebug(
            SpritesTag,
            fmt::format("Img id: {} found in dictionary but the sprite is null. Using default sprite.", id));
    }
    // Reached in two cases: no entry has the id, or the entry has no picture.
    return GetDefaultSprite(id);
}

Ref<Sprite> SpriteDictionarySO::GetDefaultSprite(std::string_view id) const {
    TeskerLog::LogDebug(
        SpritesTag, id.empty()
                        ? "The id:  is empty. Using default sprite."
                        : fmt::format("Img id: {} not found in the dictionary. Using default sprite.", id));
    // Here the case matters, unlike in the search by id: the entry has to be named exactly
    // "default".
    const auto found = std::ranges::find(SpriteEntries, "default", &SpriteEntry::Id);
    if (found != SpriteEntries.end() && found->Sprite) return found->Sprite;
    TeskerLog::LogError(SpritesTag,
                        fmt::format("Img id: {} not found in the dictionary. Default sprite not found.", id));
    return nullptr;
}

Ref<UIOffersConfigSO> UIOffersConfigSO::Load() {
    return Assets::Load<UIOffersConfigSO>("liveops/UIOffersConfig");
}

Ref<Sprite> UIOffersConfigSO::GetBadgeIconById(std::string_view id) const {
    return Find(Badges, id, "badge icons");
}
Ref<Sprite> UIOffersConfigSO::GetPopupImageById(std::string_view id) const {
    return Find(Popups, id, "popup images");
}
Ref<Sprite> UIOffersConfigSO::GetItemImageById(std::string_view id) const {
    return Find(Items, id, "item images");
}

}  // namespace ombrik::Tesker
