/*
 * Ties the gift and invitation messages to their names in text form. Each DESCRIBE pairs C++
 * members of one struct in the header with the snake_case keys they go by, so the structs hold the
 * values and these lists hold the spelling.
 */
#include "server_client/messages/Gifts.h"

#include "platform/data/Describe.h"

namespace ombrik {

// Renaming a member leaves the message as it is, but changing the quoted text changes the message:
// SentAtUnixSecs goes by "sent_at_unix_secs" whatever the member is called. Messages without
// fields, such as this one, still have their line.
DESCRIBE(GetPendingGiftsReq)
DESCRIBE(Gift, (Items, "items"), (Id, "id"), (Message, "message"), (SentAtUnixSecs, "sent_at_unix_secs"),
         (ClaimedAtUnixSecs, "claimed_at_unix_secs"), (Type, "type"))
DESCRIBE(GiftsData, (Gifts, "gifts"))
DESCRIBE(GetPendingGiftsResp, (Data, "data"))
DESCRIBE(ClaimGiftsReq, (GiftIds, "gift_ids"))
DESCRIBE(ClaimGiftsResp, (Data, "data"), (ClaimedGifts, "claimed_gifts"))
DESCRIBE(NewGift, (Items, "items"), (Message, "message"))
DESCRIBE(SendGiftsDebugReq, (NewGifts, "new_gifts"), (UserId, "user_id"))
DESCRIBE(SendGiftsDebugResp, (Gifts, "gifts"), (UserId, "user_id"))
DESCRIBE(InvitationRewardItem, (Items, "items"))
DESCRIBE(InvitationData, (Rewards, "rewards"), (InviteCode, "invite_code"), (CanClaimCode, "can_claim_code"),
         (InvitedPlayers, "invited_players"), (HighestClaimedInvitedPlayer, "highest_claimed_invited_player"))
DESCRIBE(InvitationsAcceptReq, (InviteCode, "invite_code"))
DESCRIBE(InvitationsAcceptData, (Data, "data"), (Success, "success"))
DESCRIBE(InvitationsAcceptResp, (Data, "data"), (Enabled, "enabled"))
DESCRIBE(InvitationsAcceptDebugReq, (NumAccepts, "num_accepts"))
DESCRIBE(InvitationsAcceptDebugResp)
DESCRIBE(InvitationsSyncReq, (AckedJoinReward, "acked_join_reward"),
         (HighestAckedInvitedPlayer, "highest_acked_invited_player"))
DESCRIBE(InvitationsSyncData, (Data, "data"), (ClaimedJoinReward, "claimed_join_reward"))
DESCRIBE(InvitationsSyncResp, (Data, "data"), (Enabled, "enabled"))

}  // namespace ombrik
