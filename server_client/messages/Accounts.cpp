/*
 * Pairs the members of the account messages with their snake_case names in JSON. Reading and
 * writing share these lists, so a changed name alters what is understood in both directions.
 */
#include "server_client/messages/Accounts.h"

#include "platform/data/Describe.h"

namespace ombrik {

// In a pair the member comes first and its JSON name second. The quoted name is the agreement with
// the other side: a member can be renamed in the code as long as its text stays. Types without
// members, such as DeleteAccountRequest, are described too, with an empty list.
DESCRIBE(LinkEmailRequestCodeRequest, (Email, "email"))
DESCRIBE(LinkEmailVerifyCodeRequest, (Email, "email"), (Code, "code"))
DESCRIBE(LinkFacebookRequest, (Account, "account"), (Sync, "sync"))
DESCRIBE(User, (DeviceIds, "device_ids"), (TeskerIds, "tesker_ids"), (Id, "id"),
         (DisplayName, "display_name"), (AvatarUrl, "avatar_url"), (FacebookId, "facebook_id"),
         (GoogleId, "google_id"), (GamecenterId, "gamecenter_id"), (SteamId, "steam_id"),
         (CreateTime, "create_time"), (UpdateTime, "update_time"),
         (FacebookInstantGameId, "facebook_instant_game_id"), (AppleId, "apple_id"))
DESCRIBE(Account, (User, "user"), (Devices, "devices"), (Email, "email"), (VerifyTime, "verify_time"),
         (DisableTime, "disable_time"))
DESCRIBE(UpdateAccountRequest, (DisplayName, "display_name"), (AvatarUrl, "avatar_url"))
DESCRIBE(DeleteAccountRequest)
DESCRIBE(DeleteAccountResponse)
DESCRIBE(MergeAccountRequest, (FromAccountSessionToken, "from_account_session_token"))
DESCRIBE(MergeAccountResponse, (Account, "account"))
DESCRIBE(TeskerId, (Id, "id"))
DESCRIBE(TeskerAccount, (Account, "account"), (TeskerIds, "tesker_ids"))
DESCRIBE(ImportFacebookFriendsRequest, (Account, "account"), (Reset, "reset"))
DESCRIBE(CreateAccountTemplateDebugReq, (TemplateName, "template_name"), (UserId, "user_id"))
DESCRIBE(CreateAccountTemplateDebugResp, (TemplateId, "template_id"))
DESCRIBE(RestoreAccountTemplateDebugReq, (TemplateId, "template_id"),
         (DestinationUserId, "destination_user_id"))
DESCRIBE(RestoreAccountTemplateDebugResp)

}  // namespace ombrik
