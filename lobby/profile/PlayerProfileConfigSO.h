#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/names/ItemId.h"
#include "lobby/profile/CountryCode.h"
#include "persistence/records/PlayerProfileSave.h"
#include "platform/content/Asset.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBED_ENUM(FrameIds, UNDEFINED = -1, Default, Bronze, Silver, Gold, Diamond, Legendary)
DESCRIBED_ENUM(BadgeIds, UNDEFINED = -1, FirstWin, TenWins, TwentyWins)

// An avatar, a frame or a badge that players can show to others.
// Each avatar belongs to a gear, with which the player gets it.
class PlayerProfileItemSO : public Asset {
    DESCRIBED_CLASS(PlayerProfileItemSO, Asset)

public:
    static std::string AvatarIdOf(ItemNames gear);
    std::string GetId() const;  // "avatar_gearcaveman", "frame_gold": the id in saves and on the server

    PlayerProfileItemType Type{};
    Ref<Sprite> Icon;
    ItemNames LinkedGear = NoItem;
    FrameIds FrameId = FrameIds::UNDEFINED;
    BadgeIds BadgeId = BadgeIds::UNDEFINED;
    int Wins = 0;  // a badge comes with so many won levels
    bool UnlockedByDefault = false;
};

// Converts the older ids of avatars: "gear_GearCaveman".
class PlayerProfileItemHelper {
public:
    static std::string GetGearAvatarId(ItemNames gear);
    static ItemNames GetGearFromAvatarId(const std::string& id);  // UNDEFINED if it belongs to no gear
    static bool IsGearAvatar(const std::string& id) { return id.starts_with(GEAR_AVATAR_PREFIX); }

private:
    static constexpr const char* GEAR_AVATAR_PREFIX = "gear_";
};

struct CountryFlagEntry {
    DESCRIBED_RECORD(CountryFlagEntry)
    ombrik::CountryCode CountryCode{};
    Ref<Sprite> FlagSprite;
};

class CountryFlagsSO : public Asset {
    DESCRIBED_CLASS(CountryFlagsSO, Asset)

public:
    // Null, with a warning in the log, for an unknown country. Without a code, the flag of players without a country.
    Ref<Sprite> GetCountryFlag(std::string_view isoCode) const;
    Ref<Sprite> GetCountryFlag(CountryCode code) const;

private:
    Ref<Sprite> Find(std::string_view code) const;

    std::vector<CountryFlagEntry> _countryFlags;
};

// All avatars, frames, badges and flags. The first three are whatever stands in the files of these names beside it.
class PlayerProfileConfigSO : public Asset {
    DESCRIBED_CLASS(PlayerProfileConfigSO, Asset)

public:
    using Items = std::vector<Ref<PlayerProfileItemSO>>;

    void OnRead();

    // Null when there is none.
    Ref<PlayerProfileItemSO> GetAvatarById(std::string_view id) const { return Find(Avatars, id); }
    Ref<PlayerProfileItemSO> GetFrameById(std::string_view id) const { return Find(Frames, id); }
    Ref<PlayerProfileItemSO> GetBadgeById(std::string_view id) const { return Find(Badges, id); }
    Ref<PlayerProfileItemSO> GetItemById(std::string_view id) const;
    const Items& GetItemsByType(PlayerProfileItemType type) const;
    Ref<Sprite> GetCountryFlag(std::string_view isoCode) const {
        return CountryFlags->GetCountryFlag(isoCode);
    }

    Items Avatars, Frames, Badges;
    Ref<CountryFlagsSO> CountryFlags;

private:
    static Ref<PlayerProfileItemSO> Find(const Items& items, std::string_view id);
};

}  // namespace ombrik
