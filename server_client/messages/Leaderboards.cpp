/*
 * Gives the members of the leaderboard messages the snake_case keys they have in text form.
 * Requests, single records and lists of records are described here; what each may hold is set by
 * the structs in the header.
 */
#include "server_client/messages/Leaderboards.h"

#include "platform/data/Describe.h"

namespace ombrik {

// Equal keys don't mean equal types: "sort_order" is text in this request and in
// CreateLeaderboard, but a number in Leaderboard, and "operator" is text in CreateLeaderboard but
// an enum in Leaderboard. Both kinds of record list use "records", "owner_records" and "total", so
// the keys alone don't tell which one a text holds.
DESCRIBE(ListLeaderboardRecordsRequest, (OwnerIds, "owner_ids"), (LeaderboardId, "leaderboard_id"),
         (SortOrder, "sort_order"), (Limit, "limit"), (Offset, "offset"))
DESCRIBE(ListLeaderboardRecordsAroundOwnerRequest, (LeaderboardId, "leaderboard_id"), (Limit, "limit"),
         (OwnerId, "owner_id"))
DESCRIBE(WriteLeaderboardRecordRequest, (LeaderboardId, "leaderboard_id"), (Score, "score"))
DESCRIBE(CreateLeaderboard, (Id, "id"), (SortOrder, "sort_order"), (Operator, "operator"), (Title, "title"))
DESCRIBE(DeleteLeaderboardRecordRequest, (LeaderboardId, "leaderboard_id"))
DESCRIBE(LeaderboardCleanupRequest, (LeaderboardId, "leaderboard_id"), (TimeUnix, "time_unix"),
         (Limit, "limit"), (Confirm, "confirm"), (Password, "password"))
DESCRIBE(LeaderboardLookupCleanupRequest, (LeaderboardId, "leaderboard_id"), (TimeUnix, "time_unix"),
         (Limit, "limit"))
DESCRIBE(LeaderboardRecord, (LeaderboardId, "leaderboard_id"), (OwnerId, "owner_id"), (Score, "score"),
         (Rank, "rank"))
DESCRIBE(LeaderboardRecordList, (Records, "records"), (OwnerRecords, "owner_records"), (Total, "total"))
DESCRIBE(LeaderboardPlayerDataRecord, (PlayerData, "player_data"), (LeaderboardId, "leaderboard_id"))
DESCRIBE(LeaderboardPlayerDataRecordList, (Records, "records"), (OwnerRecords, "owner_records"),
         (Total, "total"))
DESCRIBE(Leaderboard, (Id, "id"), (SortOrder, "sort_order"), (Operator, "operator"), (Title, "title"))
DESCRIBE(LeaderboardList, (Leaderboards, "leaderboards"), (Cursor, "cursor"))
DESCRIBE(LeaderboardCleanupResponse, (Owners, "owners"), (TotalExisting, "total_existing"))

}  // namespace ombrik
