#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// What players see of each other.

// A refusal that this client does not know reads as REFUSED; only an answer without a result counts as
// SUCCESS.
DESCRIBED_ENUM(UpdatePlayerProfileResult, SUCCESS, INVALID_DISPLAY_NAME, INVALID_COUNTRY_CODE, REFUSED = -1)

struct GetPlayerProfileReq {
    DESCRIBED_RECORD(GetPlayerProfileReq)
};

struct Badge {
    DESCRIBED_RECORD(Badge)
    int BestPosition = 0;
    int Counter = 0;
};

struct PlayerData {
    DESCRIBED_RECORD(PlayerData)
    std::optional<ombrik::Badge> Badge;
    std::optional<std::string> UserId;
    std::optional<std::string> DisplayName;
    std::optional<std::string> AvatarURL;
    std::optional<std::string> AvatarID;
    int Points = 0;             // score in the ranking
    int PositionInRanking = 0;  // 1 for the first
    std::optional<std::string> CountryCode;
    std::optional<std::string> FrameID;
};

struct GetPlayerProfileResp {
    DESCRIBED_RECORD(GetPlayerProfileResp)
    std::optional<PlayerData> PlayerProfile;
};

struct GetPlayerProfilesReq {
    DESCRIBED_RECORD(GetPlayerProfilesReq)
    std::vector<std::string> UserIds;
};

struct GetPlayerProfilesResp {
    DESCRIBED_RECORD(GetPlayerProfilesResp)
    OrderedMap<std::string, PlayerData> PlayerProfiles;  // by user id
};

struct UpdatePlayerProfileReq {
    DESCRIBED_RECORD(UpdatePlayerProfileReq)
    std::vector<std::string> BadgeIds;
    std::optional<std::string> DisplayName;
    std::optional<std::string> AvatarID;
    std::optional<std::string> AvatarURL;
    std::optional<std::string> CountryCode;
    std::optional<std::string> FrameId;
};

struct UpdatePlayerProfileResp {
    DESCRIBED_RECORD(UpdatePlayerProfileResp)
    std::optional<PlayerData> PlayerProfile;
    UpdatePlayerProfileResult Result = UpdatePlayerProfileResult::SUCCESS;
};

}  // namespace ombrik
