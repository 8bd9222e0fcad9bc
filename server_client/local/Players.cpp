/*
 * Answers requests for profiles and leaderboards. No ranking is stored: each request that needs
 * one collects the scores of accounts and authored players and sorts them, so positions always fit
 * the present scores. Profiles take their points and position from the ranking of the main
 * leaderboard, and the lists cut a range out of a ranking. The list functions are templates
 * because the same range is answered either as scores or as whole profiles.
 */
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>

#include "server_client/local/Answers.h"
#include "server_client/messages/Leaderboards.h"

namespace ombrik::localServer {
namespace {

// Account points into the state or the authored data, so a ranking must not be kept beyond the
// request. Position counts from 1.
struct Ranked {
    std::string UserId;
    const ServerAccount* Account;
    ServerScore Score;
    int Position;
};

// Players without a score in this leaderboard are absent from the result. An unknown leaderboard
// gives an empty ranking.
std::vector<Ranked> Rank(const LocalRequest& request, const std::string& leaderboard,
                         bool lowestFirst = false) {
    std::vector<Ranked> ranking;
    for (const auto* accounts : {&request.State.Accounts, &request.World.OtherPlayers}) {
        for (const auto& [userId, account] : *accounts) {
            const auto score = account.Scores.find(leaderboard);
            if (score != account.Scores.end()) ranking.push_back({userId, &account, score->second, 0});
        }
    }
    std::ranges::sort(ranking, [&](const Ranked& a, const Ranked& b) {
        // Comparing with lowestFirst turns the order round: for 30 and 20 the first test is true,
        // so 30 leads normally and 20 leads if lowestFirst is set. Equal points must not get here,
        // because with lowestFirst each would then come before the other, which std::sort doesn't
        // allow.
        if (a.Score.Points != b.Score.Points) return (a.Score.Points > b.Score.Points) != lowestFirst;
        // Among equal points, whoever reached them earlier is ahead.
        return a.Score.Time < b.Score.Time;
    });
    // Equal points still get different positions: 50, 50 and 40 become 1, 2 and 3.
    for (std::size_t i = 0; i < ranking.size(); ++i) ranking[i].Position = int(i) + 1;
    return ranking;
}

// Points and position are set in a copy, and the stored profile keeps its own values.
PlayerData ProfileOf(const Ranked& ranked) {
    PlayerData profile = ranked.Account->Profile;
    profile.Points = ranked.Score.Points;
    profile.PositionInRanking = ranked.Position;
    return profile;
}

// The result points into `ranking`, which has to outlive it. It is null for a player without a
// score.
const Ranked* FindOwner(const std::vector<Ranked>& ranking, const std::string& userId) {
    const auto found = std::ranges::find(ranking, userId, &Ranked::UserId);
    return found == ranking.end() ? nullptr : &*found;
}

// `ranking` is that of the main leaderboard.
std::optional<PlayerData> FindProfile(const LocalRequest& request, const std::vector<Ranked>& ranking,
                                      const std::string& userId) {
    // Somebody with an account but no score in the main leaderboard gets the stored profile as it
    // is. An authored player is found only through the ranking.
    if (const Ranked* ranked = FindOwner(ranking, userId)) return ProfileOf(*ranked);
    const auto account = request.State.Accounts.find(userId);
    return account == request.State.Accounts.end() ? std::nullopt : std::optional(account->second.Profile);
}

std::optional<PlayerData> FindOwnProfile(const LocalRequest& request) {
    return FindProfile(request, Rank(request, MainLeaderboard), request.UserId);
}

// The lists of leaderboards hold either scores alone or whole profiles.
template <class Record>
Record RecordOf(const Ranked& ranked, const std::string& leaderboard) {
    if constexpr (std::is_same_v<Record, LeaderboardRecord>) {
        return {leaderboard, ranked.UserId, ranked.Score.Points, ranked.Position};
    } else {
        return {ProfileOf(ranked), leaderboard};
    }
}

template <class List>
Json ListRange(const LocalRequest& request, const std::vector<Ranked>& ranking, std::int64_t first,
               std::int64_t count) {
    using Record = typename decltype(List::Records)::value_type;
    const std::string leaderboard = request.Text("leaderboard_id");
    const std::int64_t total = std::ssize(ranking);
    List answer;
    answer.Total = int(total);
    // A range that reaches beyond an end is cut: first -5 and count 10 give the indices 0 to 4.
    // The sum is made in 64 bits, so two large int parameters can't overflow it.
    for (std::int64_t i = std::max<std::int64_t>(first, 0); i < std::min(first + count, total); ++i) {
        answer.Records.push_back(RecordOf<Record>(ranking[i], leaderboard));
    }
    // The name can occur several times, once for each owner. Owners are sought in the whole
    // ranking, so they are listed even if they lie outside the range.
    for (const auto& [name, owner] : request.Parameters) {
        if (name != "owner_ids") continue;
        if (const Ranked* ranked = FindOwner(ranking, owner))
            answer.OwnerRecords.push_back(RecordOf<Record>(*ranked, leaderboard));
    }
    return ToAnswer(answer);
}

template <class List>
Json ListTop(const LocalRequest& request) {
    // Any order but "asc" means highest first.
    const auto ranking = Rank(request, request.Text("leaderboard_id"), request.Text("sort_order") == "asc");
    return ListRange<List>(request, ranking, request.Number("offset", 0), request.Number("limit", 100));
}

// Returns the part of the ranking around the owner, who is in the middle unless an end is near.
template <class List>
Json ListAroundOwner(const LocalRequest& request) {
    const auto ranking = Rank(request, request.Text("leaderboard_id"));
    const Ranked* owner = FindOwner(ranking, request.Text("owner_id"));
    if (!owner) return {Json::Members()};
    const std::int64_t count = request.Number("limit", 1);
    // The last index at which a full range can start, or 0 if there are fewer players than asked
    // for, since std::clamp needs an upper bound that isn't below the lower one. With 10 players
    // and a limit of 5 it is 5: position 5 starts at index 2 and shows positions 3 to 7, while
    // position 9 would start at 6 and is moved back to 5, showing 6 to 10.
    const std::int64_t last = std::max<std::int64_t>(std::ssize(ranking) - count, 0);
    return ListRange<List>(request, ranking,
                           std::clamp<std::int64_t>(owner->Position - 1 - count / 2, 0, last), count);
}

// Whether this is a country's code, such as "FR", "PT_AZ" or "GB_SCT". Players who haven't told theirs have "NONE".
bool IsCountry(const std::string& code) {
    // Only the form is tested, not whether such a country exists, which is also why "NONE" passes.
    const auto isPart = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'; };
    return code.size() >= 2 && code.size() <= 6 && std::ranges::all_of(code, isPart);
}

}  // namespace

// The limit is in bytes of UTF-8, so names in many scripts reach it with fewer than 100 letters.
// An empty name is refused because nothing in it is visible.
bool IsGoodName(const std::string& name) {
    if (name.size() > 100) return false;
    bool isVisible = false;
    for (int at = 0; at < std::ssize(name);) {
        UChar32 letter;
        // Moves `at` past one code point, and yields a negative value if the bytes aren't valid
        // UTF-8.
        U8_NEXT(name.data(), at, std::ssize(name), letter);
        if (letter < 0 || u_isISOControl(letter)) return false;
        // Blanks and invisible characters such as zero-width joiners are allowed within a name,
        // but a name can't consist of them alone.
        isVisible |= u_isgraph(letter) && !u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    }
    return isVisible;
}

Json GetPlayerProfile(LocalRequest& request) {
    return ToAnswer(GetPlayerProfileResp{FindOwnProfile(request)});
}

Json GetPlayerProfiles(LocalRequest& request) {
    GetPlayerProfilesResp answer;
    // Ranked once for all the players asked for. Unknown ids are left out of the answer, and a
    // repeated id appears once.
    const std::vector<Ranked> ranking = Rank(request, MainLeaderboard);
    for (const std::string& userId : request.Read<GetPlayerProfilesReq>().UserIds) {
        if (auto profile = FindProfile(request, ranking, userId))
            answer.PlayerProfiles.insert_or_assign(userId, std::move(*profile));
    }
    return ToAnswer(answer);
}

// Members that are missing in the request keep their values.
Json UpdatePlayerProfile(LocalRequest& request) {
    const auto message = request.Read<UpdatePlayerProfileReq>();
    UpdatePlayerProfileResp answer;
    // One bad member stops the whole update, so a good name isn't stored along with a bad country.
    // If both are bad, only the name is reported.
    if (message.DisplayName && !IsGoodName(*message.DisplayName)) {
        answer.Result = UpdatePlayerProfileResult::INVALID_DISPLAY_NAME;
    } else if (message.CountryCode && !IsCountry(*message.CountryCode)) {
        answer.Result = UpdatePlayerProfileResult::INVALID_COUNTRY_CODE;
    } else {
        PlayerData& profile = request.ChangeAccount().Profile;
        if (message.DisplayName) profile.DisplayName = message.DisplayName;
        if (message.CountryCode) profile.CountryCode = message.CountryCode;
        if (message.AvatarID) profile.AvatarID = message.AvatarID;
        if (message.AvatarURL) profile.AvatarURL = message.AvatarURL;
        if (message.FrameId) profile.FrameID = message.FrameId;
    }
    // Read after the update, so the answer shows the new values, or the unchanged ones after a bad
    // member.
    answer.PlayerProfile = FindOwnProfile(request);
    return ToAnswer(answer);
}

Json ListPlayers(LocalRequest& request) { return ListTop<LeaderboardPlayerDataRecordList>(request); }
Json ListPlayersAroundOwner(LocalRequest& request) {
    return ListAroundOwner<LeaderboardPlayerDataRecordList>(request);
}
Json ListScores(LocalRequest& request) { return ListTop<LeaderboardRecordList>(request); }
Json ListScoresAroundOwner(LocalRequest& request) { return ListAroundOwner<LeaderboardRecordList>(request); }

// Only a better score replaces the present one.
Json WriteScore(LocalRequest& request) {
    const auto message = request.Read<WriteLeaderboardRecordRequest>();
    const std::string leaderboard = message.LeaderboardId.value_or("");
    if (leaderboard.empty()) throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "The leaderboard has no name.");
    const auto kept = request.Account().Scores.find(leaderboard);
    // An equal score is not stored, so the player keeps the earlier time and with it the place
    // among equals.
    if (kept == request.Account().Scores.end() || kept->second.Points < message.Score) {
        request.ChangeAccount().Scores[leaderboard] = {message.Score, request.Now};
    }
    // FindOwner can't return null here, because the player has a score by now, old or new. The
    // temporary ranking lives until the end of this statement, long enough for the pointer into
    // it.
    return ToAnswer(
        RecordOf<LeaderboardRecord>(*FindOwner(Rank(request, leaderboard), request.UserId), leaderboard));
}

Json DeleteScore(LocalRequest& request) {
    request.ChangeAccount().Scores.erase(request.Text("leaderboard_id"));
    return {Json::Members()};
}

}  // namespace ombrik::localServer
