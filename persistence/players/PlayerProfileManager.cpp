/*
 * Loads the player's profile from the server, completes it for new players, and sends changes
 * back. A change is shown at once, sent after those before it, and taken back to the last
 * confirmed profile if it fails. Counters of started and finished updates tell whether a server
 * answer is still current. Since the account can change during any wait, the coroutines remember
 * the user's id and compare it afterwards.
 */
#include "persistence/players/PlayerProfileManager.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "common/localization/Localization.h"
#include "framework/Realtime.h"
#include "persistence/players/GeoIp.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/system/Http.h"
#include "platform/system/Preferences.h"

namespace ombrik {

DESCRIBE(PlayerProfileManager)

namespace {

constexpr const char* LAST_COUNTRY_CHECK_KEY = "LastCountryCheckTimestamp";
constexpr int COUNTRY_CHECK_INTERVAL_HOURS = 24;
// Counts the first attempt too: at most three requests, with two pauses of 2 seconds between them.
constexpr int MAX_UPDATE_RETRIES = 3;
constexpr int RETRY_DELAY_MS = 2000;
constexpr const char* ERROR_EMPTY_DISPLAY_NAME = "DisplayName cannot be null or empty";
constexpr const char* ERROR_UNKNOWN = "Unknown error";
constexpr const char* NoCountry = "NONE";
constexpr double SecondsUntilNextQuestion = 15;

// Missing, empty and whitespace-only texts are all blank. The character is unsigned because
// std::isspace is undefined for negative values.
bool IsBlank(const std::optional<std::string>& text) {
    return !text || std::ranges::all_of(*text, [](unsigned char c) { return std::isspace(c); });
}

bool IsCountry(const std::string& code) { return !code.empty() && code != NoCountry; }

// Players who have a country are only checked once a day.
bool ShouldCheckCountryCode(const std::string& code) {
    // A missing or unreadable time leads to a check. Otherwise 24 * 3600 = 86400 seconds must have
    // passed since the last one.
    const auto last = ParseInt64(Preferences::GetText(LAST_COUNTRY_CHECK_KEY));
    return !IsCountry(code) || !last ||
           Realtime::UtcNow().ToUnixSeconds() - *last >= COUNTRY_CHECK_INTERVAL_HOURS * 3600;
}

}  // namespace

PlayerProfileManager::PlayerProfileManager(Ref<NakamaServer> server) : _server(std::move(server)) {
    ReloadProfile();
}

// Does nothing without a session. Each new session calls it again.
void PlayerProfileManager::ReloadProfile() {
    if (_server->IsUserAuthenticated()) LoadProfile().Forget();
}

void PlayerProfileManager::ForgetProfile() {
    // Cleared as well as the shown profile, or a failed update could bring the old one back into
    // view.
    _takenProfile.reset();
    Show(std::nullopt);
}

Task<> PlayerProfileManager::LoadProfile() {
    const std::string user = _server->UserId();
    // Both numbers are taken before the request: one tells whether a later load has begun, the
    // other whether an update ended while this one was under way.
    const int question = ++_latestQuestion, updatesBefore = _finishedUpdates;
    std::optional<GetPlayerProfileResp> answer;
    try {
        answer = co_await _server->Client().GetPlayerProfileAsync(GetPlayerProfileReq());
    } catch (const ApiResponseException& refusal) {
        // If the session has expired, the next one loads the profile.
        if (refusal.GrpcStatusCode == GrpcStatusCode::UNAUTHENTICATED) co_return;
        Log::Error(std::string("Failed to retrieve player profile ") + refusal.what());
    } catch (const std::exception& error) {
        LogFailure("Failed to retrieve player profile", error);
    }
    // No answer means that the request failed. The pause comes before the checks below, so that
    // they judge the state after it.
    if (!answer) co_await tasks::DelayRealtime(SecondsUntilNextQuestion);
    if (_server->UserId() != user) co_return;
    if (answer && answer->PlayerProfile)
        co_await TryUpdateProfile(*answer->PlayerProfile, updatesBefore);
    else if (answer)
        Log::Warning("TryUpdateProfile: received null player profile data from server");
    else if (!_playerProfile && question == _latestQuestion)
        ReloadProfile();  // a session may be older than the connection, and then no new one comes soon
}

Task<> PlayerProfileManager::TryUpdateProfile(PlayerData profile, int updatesBefore) {
    const std::string user = _server->UserId();
    const bool isNew = IsBlank(profile.DisplayName);
    const std::string known = profile.CountryCode.value_or("");
    std::string country = known;
    // While an update is running the lookup is spared, because the profile would be dropped below
    // anyway.
    if (!IsUpdating() && ShouldCheckCountryCode(known)) {
        country = co_await DetectCountryByIPAsync();
        // The time is kept even if no country was found; that doesn't delay the next check, since
        // players without a country are always checked.
        Preferences::SetText(LAST_COUNTRY_CHECK_KEY, std::to_string(Realtime::UtcNow().ToUnixSeconds()));
        Preferences::Flush();
    }
    if (_server->UserId() != user) co_return;
    // An update that has ended meanwhile may be newer than this answer.
    if (IsUpdating() || _finishedUpdates != updatesBefore) {
        Log::Information("Skipping server profile data - local update pending");
        co_return;
    }
    // An unknown country never replaces a known one. With "DE" known, "FR" counts as a move, while
    // "DE" and "NONE" don't.
    const bool hasMoved = IsCountry(country) && country != known;
    if (hasMoved) profile.CountryCode = country;
    if (isNew) {
        // A blank name marks a new player. The other fields get defaults only where they are
        // blank, so a country that was just found stays.
        profile.DisplayName = GenerateDefaultPlayerName();
        if (IsBlank(profile.AvatarID)) profile.AvatarID = "avatar_gearcaveman";
        if (IsBlank(profile.FrameID)) profile.FrameID = "default_frame_id";
        if (IsBlank(profile.CountryCode)) profile.CountryCode = NoCountry;
    }
    if (isNew || hasMoved) {
        // The update shows the profile itself and sends it to the server; only an unchanged
        // profile is taken over directly.
        UpdatePlayerProfile(profile).Forget();
    } else {
        _takenProfile = profile;
        // The server's profile counts as up to date with all updates started so far, so an older
        // one can't replace it.
        _takenUpdate = _startedUpdates;
        Show(profile);
    }
}

Task<std::string> PlayerProfileManager::UpdatePlayerProfile(PlayerData newProfile) {
    // Refused before it gets a number, so it neither changes what is shown nor holds up other
    // updates.
    if (IsBlank(newProfile.DisplayName)) {
        Log::Error(std::string("UpdatePlayerProfile: ") + ERROR_EMPTY_DISPLAY_NAME);
        co_return ERROR_EMPTY_DISPLAY_NAME;
    }
    const std::string user = _server->UserId();
    const int number = ++_startedUpdates;
    // Shown before the server has answered, so the player sees the change at once.
    Show(newProfile);
    // One after the other: an earlier change that is tried again must not replace this one on the server.
    if (_finishedUpdates < number - 1)
        co_await tasks::Until([=, this] { return _finishedUpdates >= number - 1; });
    const std::string error = co_await TryUpdateProfileWithRetry(newProfile, user);
    // Failed updates are counted too, and before the account is compared; otherwise all later ones
    // would wait forever.
    ++_finishedUpdates;
    if (_server->UserId() != user) {
        // The new account's own load may have been skipped because this update was still pending.
        ReloadProfile();  // loads the profile of the new account
        co_return error;
    }
    if (error.empty() && number > _takenUpdate) {
        _takenProfile = std::move(newProfile);
        _takenUpdate = number;
    }
    // A later change that is on its way stays in sight.
    if (!IsUpdating() && _takenUpdate != _startedUpdates) Show(_takenProfile);
    co_return error;
}

// A refusal by the server is final. After any other error it tries again.
Task<std::string> PlayerProfileManager::TryUpdateProfileWithRetry(PlayerData profile, std::string user) {
    const UpdatePlayerProfileReq request{.DisplayName = profile.DisplayName,
                                         .AvatarID = profile.AvatarID,
                                         .AvatarURL = profile.AvatarURL,
                                         .CountryCode = profile.CountryCode,
                                         .FrameId = profile.FrameID};
    std::string lastError = ERROR_UNKNOWN;  // an empty text would count as success
    for (int attempt = 1; attempt <= MAX_UPDATE_RETRIES; ++attempt) {
        if (attempt > 1) {
            Log::Information(Format("Retrying UpdatePlayerProfile in {0}ms...", RETRY_DELAY_MS));
            co_await tasks::DelayRealtime(RETRY_DELAY_MS / 1000.0);
        }
        // After a change of account nothing more is sent, since the request would reach the wrong
        // profile. The text returned then isn't empty, so it counts as a failure.
        if (_server->UserId() != user) break;
        try {
            const auto answer = co_await _server->Client().UpdatePlayerProfileAsync(request);
            // An empty answer is thrown into the handler below, and so tried again like a lost
            // connection.
            if (!answer) throw FormatError(ERROR_UNKNOWN);
            if (answer->Result == UpdatePlayerProfileResult::SUCCESS) co_return "";
            co_return NameOf(answer->Result);
        } catch (const std::exception& error) {
            lastError = *error.what() ? error.what() : ERROR_UNKNOWN;
            Log::Warning(Format("UpdatePlayerProfile API error (attempt {0}/{1}): {2}", attempt,
                                MAX_UPDATE_RETRIES, lastError));
        }
    }
    co_return lastError;
}

void PlayerProfileManager::Show(std::optional<PlayerData> profile) {
    // Stored before the announcement, which is also raised without a profile when it is forgotten.
    _playerProfile = std::move(profile);
    OnProfileLoaded.Raise(_playerProfile);
}

std::string PlayerProfileManager::GenerateDefaultPlayerName() {
    return Format("{0}_{1}", Localization::GetRawTranslation("player"),
                  Random::Shared().Int(1000, 999'999'999));
}

}  // namespace ombrik
