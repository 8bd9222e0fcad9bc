/*
 * Finds profile items and country flags by text ids. An item's id isn't stored but built from its
 * type and the name of its enum value, so both loading and searching depend on those names. When
 * the configuration is read, it loads avatars, frames and badges from their folders, and the
 * lookups then scan these lists or the flag entries from the start. A search without a match gives
 * null.
 */
#include "lobby/profile/PlayerProfileConfigSO.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"

namespace ombrik {

DESCRIBE(PlayerProfileItemSO, (Type, "kind"), Icon, LinkedGear, FrameId, BadgeId, Wins, UnlockedByDefault)
DESCRIBE(CountryFlagEntry, CountryCode, FlagSprite)
DESCRIBE(CountryFlagsSO, _countryFlags)
DESCRIBE(PlayerProfileConfigSO, CountryFlags)

std::string PlayerProfileItemSO::AvatarIdOf(ItemNames gear) { return "avatar_" + ToLower(NameOf(gear)); }

// An avatar linked to ChestWood gets the id "avatar_chestwood". Renaming an enum value therefore
// changes the id, and ids kept elsewhere no longer match.
std::string PlayerProfileItemSO::GetId() const {
    switch (Type) {
        case PlayerProfileItemType::Avatar:
            return AvatarIdOf(LinkedGear);
        case PlayerProfileItemType::Frame:
            return "frame_" + ToLower(NameOf(FrameId));
        case PlayerProfileItemType::Badge:
            return "badge_" + ToLower(NameOf(BadgeId));
    }
    return ToLower(NameOf(Type));
}

std::string PlayerProfileItemHelper::GetGearAvatarId(ItemNames gear) {
    return GEAR_AVATAR_PREFIX + NameOf(gear);
}

// Reverses GetGearAvatarId by cutting off the prefix and looking up the rest as an enum name. An
// id of another kind or an unknown name gives UNDEFINED.
ItemNames PlayerProfileItemHelper::GetGearFromAvatarId(const std::string& id) {
    const auto gear = IsGearAvatar(id)
                          ? EnumFromName<ItemNames>(id.substr(std::string_view(GEAR_AVATAR_PREFIX).size()))
                          : std::nullopt;
    return gear.value_or(ItemNames::UNDEFINED);
}

// Both sides are put in lower case, so "us" and "US" find the same flag.
Ref<Sprite> CountryFlagsSO::Find(std::string_view code) const {
    const auto found = std::ranges::find(_countryFlags, ToLower(code), [](const CountryFlagEntry& entry) {
        return ToLower(NameOf(entry.CountryCode));
    });
    return found == _countryFlags.end() ? nullptr : found->FlagSprite;
}

Ref<Sprite> CountryFlagsSO::GetCountryFlag(std::string_view isoCode) const {
    // An empty code looks for an entry named NONE, whereas the overload below returns null for
    // that value without searching.
    if (isoCode.empty()) return Find("NONE");
    const auto flag = Find(isoCode);
    if (!flag) Log::Warning("No flag sprite found for ISO code: " + std::string(isoCode));
    return flag;
}

Ref<Sprite> CountryFlagsSO::GetCountryFlag(CountryCode code) const {
    if (code == CountryCode::NONE) return nullptr;
    const auto flag = Find(NameOf(code));
    if (!flag) Log::Warning("No flag sprite found for country code: " + NameOf(code));
    return flag;
}

void PlayerProfileConfigSO::OnRead() {
    Avatars = Assets::LoadAll<PlayerProfileItemSO>("profile/Avatars");
    Frames = Assets::LoadAll<PlayerProfileItemSO>("profile/Frames");
    Badges = Assets::LoadAll<PlayerProfileItemSO>("profile/Badges");
}

// The id is built anew for each item compared, and the first match wins if two items share one.
Ref<PlayerProfileItemSO> PlayerProfileConfigSO::Find(const Items& items, std::string_view id) {
    const auto found = std::ranges::find(items, id, [](const auto& item) { return item->GetId(); });
    return found == items.end() ? nullptr : *found;
}

Ref<PlayerProfileItemSO> PlayerProfileConfigSO::GetItemById(std::string_view id) const {
    if (const auto avatar = GetAvatarById(id)) return avatar;
    if (const auto frame = GetFrameById(id)) return frame;
    return GetBadgeById(id);
}

// A type other than Avatar or Frame ends up with the badges, so a new type needs its own branch
// here.
const PlayerProfileConfigSO::Items& PlayerProfileConfigSO::GetItemsByType(PlayerProfileItemType type) const {
    return type == PlayerProfileItemType::Avatar  ? Avatars
           : type == PlayerProfileItemType::Frame ? Frames
                                                  : Badges;
}

}  // namespace ombrik
