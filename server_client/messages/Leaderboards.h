/*
 * Holds the messages that create leaderboards, write, list and delete records, and clean up old
 * owners. Records come in two forms: LeaderboardRecord has the score and rank itself, while
 * LeaderboardPlayerDataRecord carries a whole player profile from Profiles.h, with the score in
 * its Points. Each form has a list type with the same three members. All of it is plain data whose
 * keys are given in the source file.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "server_client/messages/Profiles.h"

namespace ombrik {

// Rankings by score.

namespace Leaderboards {
// How a new score joins the stored one.
DESCRIBED_ENUM(Operator, NO_OVERRIDE, BEST, SET, INCREMENT, DECREMENT)
}  // namespace Leaderboards

struct ListLeaderboardRecordsRequest {
    DESCRIBED_RECORD(ListLeaderboardRecordsRequest)
    std::vector<std::string> OwnerIds;  // whose own records are wanted beside the range
    std::optional<std::string> LeaderboardId;
    std::optional<std::string> SortOrder;  // "asc" or "desc"
    // Stays 0 unless it is set; unlike the optional limit of the request around an owner, it can't
    // say that no limit was given.
    int Limit = 0;
    int Offset = 0;
};

struct ListLeaderboardRecordsAroundOwnerRequest {
    DESCRIBED_RECORD(ListLeaderboardRecordsAroundOwnerRequest)
    std::optional<std::string> LeaderboardId;
    std::optional<int> Limit;
    std::optional<std::string> OwnerId;
};

struct WriteLeaderboardRecordRequest {
    DESCRIBED_RECORD(WriteLeaderboardRecordRequest)
    std::optional<std::string> LeaderboardId;
    int Score = 0;
};

// Sort order and operator are text here, but a number and an enum in Leaderboard, so what was sent
// can't be compared directly with what is listed.
struct CreateLeaderboard {
    DESCRIBED_RECORD(CreateLeaderboard)
    std::optional<std::string> Id;
    std::optional<std::string> SortOrder;
    std::optional<std::string> Operator;
    std::optional<std::string> Title;
};

struct DeleteLeaderboardRecordRequest {
    DESCRIBED_RECORD(DeleteLeaderboardRecordRequest)
    std::optional<std::string> LeaderboardId;
};

struct LeaderboardCleanupRequest {
    DESCRIBED_RECORD(LeaderboardCleanupRequest)
    std::optional<std::string> LeaderboardId;
    std::int64_t TimeUnix = 0;  // owners older than this
    int Limit = 0;
    // False unless set, so a request that was merely filled with an id and a time does not carry a
    // confirmation.
    bool Confirm = false;
    std::optional<std::string> Password;
};

// Names owners by the same leaderboard, time and limit as LeaderboardCleanupRequest, but has no
// confirmation or password.
struct LeaderboardLookupCleanupRequest {
    DESCRIBED_RECORD(LeaderboardLookupCleanupRequest)
    std::optional<std::string> LeaderboardId;
    std::int64_t TimeUnix = 0;
    int Limit = 0;
};

struct LeaderboardRecord {
    DESCRIBED_RECORD(LeaderboardRecord)
    std::optional<std::string> LeaderboardId;
    std::optional<std::string> OwnerId;
    int Score = 0;
    int Rank = 0;
};

struct LeaderboardRecordList {
    DESCRIBED_RECORD(LeaderboardRecordList)
    std::vector<LeaderboardRecord> Records;
    std::vector<LeaderboardRecord> OwnerRecords;
    int Total = 0;
};

// The type is written ombrik::PlayerData because the member has the same name and would otherwise
// hide it inside the struct.
struct LeaderboardPlayerDataRecord {
    DESCRIBED_RECORD(LeaderboardPlayerDataRecord)
    std::optional<ombrik::PlayerData> PlayerData;
    std::optional<std::string> LeaderboardId;
};

struct LeaderboardPlayerDataRecordList {
    DESCRIBED_RECORD(LeaderboardPlayerDataRecordList)
    std::vector<LeaderboardPlayerDataRecord> Records;
    std::vector<LeaderboardPlayerDataRecord> OwnerRecords;
    int Total = 0;
};

struct Leaderboard {
    DESCRIBED_RECORD(Leaderboard)
    std::optional<std::string> Id;
    int SortOrder = 0;
    // The enum has a namespace of its own, so this member can be called Operator too.
    Leaderboards::Operator Operator = Leaderboards::Operator::NO_OVERRIDE;
    std::optional<std::string> Title;
};

struct LeaderboardList {
    DESCRIBED_RECORD(LeaderboardList)
    std::vector<Leaderboard> Leaderboards;
    std::optional<std::string> Cursor;
};

struct LeaderboardCleanupResponse {
    DESCRIBED_RECORD(LeaderboardCleanupResponse)
    std::vector<std::string> Owners;
    int TotalExisting = 0;
};

}  // namespace ombrik
