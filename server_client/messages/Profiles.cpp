/*
 * Describes the profile messages and reads the result of a profile update more strictly than other
 * enums. ProfileResult replaces the usual reader for that one enum through ValueTypeOf, so an
 * unfamiliar refusal isn't taken for success.
 */
#include "server_client/messages/Profiles.h"

#include "platform/data/Describe.h"

namespace ombrik {

namespace {

class ProfileResult : public valueTypes::Enum<UpdatePlayerProfileResult> {
public:
    // The base class reads first; then the raw text is checked. Text and numbers are compared
    // alike, so "SUCCESS", "0", 0 and null stay SUCCESS. If the base class ends at SUCCESS for
    // anything else, say 7, the result becomes REFUSED.
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        Enum::Read(value, json, reader);
        auto& result = *static_cast<UpdatePlayerProfileResult*>(value);
        const std::string text = json.IsString() ? json.AsString() : json.ToText();
        const bool isSuccess = text == "SUCCESS" || text == "0" || text == "null";
        if (result == UpdatePlayerProfileResult::SUCCESS && !isSuccess)
            result = UpdatePlayerProfileResult::REFUSED;
    }
};

}  // namespace

template <>
const ValueType& ValueTypeOf<UpdatePlayerProfileResult>() {
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const ProfileResult type;
    return type;
}

DESCRIBE(GetPlayerProfileReq)
DESCRIBE(Badge, (BestPosition, "best_position"), (Counter, "counter"))
DESCRIBE(PlayerData, (Badge, "badge"), (UserId, "user_id"), (DisplayName, "display_name"),
         (AvatarURL, "avatar_url"), (AvatarID, "avatar_id"), (Points, "points"),
         (PositionInRanking, "position_in_ranking"), (CountryCode, "country_code"), (FrameID, "frame_id"))
DESCRIBE(GetPlayerProfileResp, (PlayerProfile, "player_profile"))
DESCRIBE(GetPlayerProfilesReq, (UserIds, "user_ids"))
DESCRIBE(GetPlayerProfilesResp, (PlayerProfiles, "player_profiles"))
DESCRIBE(UpdatePlayerProfileReq, (BadgeIds, "badge_ids"), (DisplayName, "display_name"),
         (AvatarID, "avatar_id"), (AvatarURL, "avatar_url"), (CountryCode, "country_code"),
         (FrameId, "frame_id"))
DESCRIBE(UpdatePlayerProfileResp, (PlayerProfile, "player_profile"), (Result, "result"))

}  // namespace ombrik
