#include "lobby/profile/PlayerProfileConfigSO.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PlayerProfileItemSO, (Type, "kind"), Icon, LinkedGear, FrameId, BadgeId, UnlockedByDefault)
DESCRIBE(CountryFlagEntry, CountryCode, FlagSprite)
DESCRIBE(CountryFlagsSO, _countryFlags)
DESCRIBE(PlayerProfileConfigSO, Avatars, Frames, Badges, CountryFlags)

namespace {

std::string Lower(std::string text) {
    std::ranges::transform(text, text.begin(),
                           [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + 32 : letter; });
    return text;
}

}  // namespace

std::string PlayerProfileItemSO::AvatarIdOf(ItemNames gear) { return "avatar_" + Lower(NameOf(gear)); }

std::string PlayerProfileItemSO::GetId() const {
    switch (Type) {
        case PlayerProfileItemType::Avatar:
            return AvatarIdOf(LinkedGear);
        case PlayerProfileItemType::Frame:
            return "frame_" + Lower(NameOf(FrameId));
        case PlayerProfileItemType::Badge:
            return "badge_" + Lower(NameOf(BadgeId));
    }
    return Lower(NameOf(Type));
}

ItemNames PlayerProfileItemHelper::GetGearFromAvatarId(const std::string& id) {
    const auto gear = IsGearAvatar(id)
                          ? EnumFromName<ItemNames>(id.substr(std::string_view(GEAR_AVATAR_PREFIX).size()))
                          : std::nullopt;
    return gear.value_or(ItemNames::UNDEFINED);
}

Ref<Sprite> CountryFlagsSO::GetCountryFlag(std::string_view isoCode) const {
    const std::string wanted = isoCode.empty() ? "none" : Lower(std::string(isoCode));
    const auto found = std::ranges::find(_countryFlags, wanted, [](const CountryFlagEntry& entry) {
        return Lower(NameOf(entry.CountryCode));
    });
    if (found != _countryFlags.end() && found->FlagSprite) return found->FlagSprite;
    if (!isoCode.empty()) Log::Warning("No flag sprite found for ISO code: " + std::string(isoCode));
    return nullptr;
}

Ref<Sprite> CountryFlagsSO::GetCountryFlag(CountryCode code) const {
    return code == CountryCode::NONE ? nullptr : GetCountryFlag(NameOf(code));
}

Ref<PlayerProfileItemSO> PlayerProfileConfigSO::Find(const Items& items, std::string_view id) {
    const auto found = std::ranges::find(items, id, [](const auto& item) { return item->GetId(); });
    return found == items.end() ? nullptr : *found;
}

Ref<PlayerProfileItemSO> PlayerProfileConfigSO::GetItemById(std::string_view id) const {
    if (const auto avatar = GetAvatarById(id)) return avatar;
    if (const auto frame = GetFrameById(id)) return frame;
    return GetBadgeById(id);
}

const PlayerProfileConfigSO::Items& PlayerProfileConfigSO::GetItemsByType(PlayerProfileItemType type) const {
    return type == PlayerProfileItemType::Avatar  ? Avatars
           : type == PlayerProfileItemType::Frame ? Frames
                                                  : Badges;
}

}  // namespace ombrik
