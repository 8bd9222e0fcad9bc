/*
 * Holds the requests and answers for listing, claiming and sending gifts, and for accepting and
 * syncing invitations. They are plain data without logic: DESCRIBED_RECORD in a struct goes with
 * the DESCRIBE of the same name in the source file. The answers for pending and claimed gifts
 * share GiftsData, and those for accepting and syncing share InvitationData. An optional can tell
 * a missing value from an empty one; plain numbers and flags can't, and start at 0 or false.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Items that the server holds for a player, and invitations of other players.

DESCRIBED_ENUM(GiftType, SUPPORT, WEB_STORE)

struct GetPendingGiftsReq {
    DESCRIBED_RECORD(GetPendingGiftsReq)
};

struct Gift {
    DESCRIBED_RECORD(Gift)
    OrderedMap<std::string, int> Items;  // amounts by item id
    // Can be missing, while ClaimGiftsReq takes plain strings, so check it before asking for a
    // claim.
    std::optional<std::string> Id;
    std::optional<std::string> Message;
    // 64 bits wide, because seconds since 1970 outgrow a signed 32-bit number in 2038.
    std::int64_t SentAtUnixSecs = 0;
    std::int64_t ClaimedAtUnixSecs = 0;
    GiftType Type = GiftType::SUPPORT;
};

struct GiftsData {
    DESCRIBED_RECORD(GiftsData)
    std::vector<Gift> Gifts;
};

struct GetPendingGiftsResp {
    DESCRIBED_RECORD(GetPendingGiftsResp)
    std::optional<GiftsData> Data;
};

struct ClaimGiftsReq {
    DESCRIBED_RECORD(ClaimGiftsReq)
    std::vector<std::string> GiftIds;
};

struct ClaimGiftsResp {
    DESCRIBED_RECORD(ClaimGiftsResp)
    std::optional<GiftsData> Data;
    // One flag for each id, so a single answer can hold different results for the gifts of one
    // request.
    OrderedMap<std::string, bool> ClaimedGifts;  // by gift id
};

struct NewGift {
    DESCRIBED_RECORD(NewGift)
    OrderedMap<std::string, int> Items;  // amounts by item id
    std::optional<std::string> Message;
};

struct SendGiftsDebugReq {
    DESCRIBED_RECORD(SendGiftsDebugReq)
    std::vector<NewGift> NewGifts;
    std::optional<std::string> UserId;
};

struct SendGiftsDebugResp {
    DESCRIBED_RECORD(SendGiftsDebugResp)
    std::vector<Gift> Gifts;
    std::optional<std::string> UserId;
};

struct InvitationRewardItem {
    DESCRIBED_RECORD(InvitationRewardItem)
    OrderedMap<std::string, int> Items;
};

// The keys of Rewards are counts, not positions in a list, so they may have gaps: with keys 1, 3
// and 10 there is no entry for 2.
struct InvitationData {
    DESCRIBED_RECORD(InvitationData)
    OrderedMap<int, InvitationRewardItem> Rewards;  // by number of invited players
    std::optional<std::string> InviteCode;
    bool CanClaimCode = false;
    int InvitedPlayers = 0;
    int HighestClaimedInvitedPlayer = 0;
};

struct InvitationsAcceptReq {
    DESCRIBED_RECORD(InvitationsAcceptReq)
    std::optional<std::string> InviteCode;
};

// Two optionals lie between an answer and the invitations: Data of InvitationsAcceptResp, then
// Data here. Check both before reading further.
struct InvitationsAcceptData {
    DESCRIBED_RECORD(InvitationsAcceptData)
    std::optional<InvitationData> Data;
    bool Success = false;
};

struct InvitationsAcceptResp {
    DESCRIBED_RECORD(InvitationsAcceptResp)
    std::optional<InvitationsAcceptData> Data;
    // Lies outside Data, so it can be read even when Data is missing.
    bool Enabled = false;
};

struct InvitationsAcceptDebugReq {
    DESCRIBED_RECORD(InvitationsAcceptDebugReq)
    int NumAccepts = 0;
};

struct InvitationsAcceptDebugResp {
    DESCRIBED_RECORD(InvitationsAcceptDebugResp)
};

struct InvitationsSyncReq {
    DESCRIBED_RECORD(InvitationsSyncReq)
    bool AckedJoinReward = false;
    int HighestAckedInvitedPlayer = 0;
};

struct InvitationsSyncData {
    DESCRIBED_RECORD(InvitationsSyncData)
    std::optional<InvitationData> Data;
    bool ClaimedJoinReward = false;
};

struct InvitationsSyncResp {
    DESCRIBED_RECORD(InvitationsSyncResp)
    std::optional<InvitationsSyncData> Data;
    bool Enabled = false;
};

}  // namespace ombrik
