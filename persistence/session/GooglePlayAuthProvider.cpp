/*
 * Gets a server code from Google Play Games and passes it to the game server, to link the current
 * account or to log in on a second client. Both paths first make sure that the player is signed in
 * on the platform, then request the code, and stop if it is empty. The code isn't stored; it is
 * requested anew for each attempt.
 */
#include "persistence/session/GooglePlayAuthProvider.h"

#include <fmt/format.h>

#include <utility>

#include "persistence/session/NakamaLog.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/Describe.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {

DESCRIBE(GooglePlayAuthProvider)

namespace {
constexpr const char* ProviderName = "Google Play Games";
}

GooglePlayAuthProvider::GooglePlayAuthProvider(Ref<NakamaServer> nakama, std::shared_ptr<PlayGames> platform)
    : NakamaAuthProvider(nakama), _platform(std::move(platform)) {}

Task<bool> GooglePlayAuthProvider::EnsureLogin() {
    if (_platform->IsSignedIn()) co_return true;
    // The player is asked to sign in just when the platform has no signed-in player yet.
    const PlayGamesSignInStatus status = co_await _platform->SignIn();
    if (status == PlayGamesSignInStatus::Success) co_return true;
    NakamaLog::LogError(
        fmt::format("[GooglePlayAuthProvider.EnsureLogin] Failed to login with Google Play Games. -> {}",
                    NameOf(status)));
    // A canceled sign-in gives false like an error does, so Link reports Fail for both; the log
    // line tells them apart.
    co_return false;
}

Task<std::string> GooglePlayAuthProvider::GetServerToken() { return _platform->RequestServerSideAccess(); }

Task<LinkResult> GooglePlayAuthProvider::Link() {
    NakamaLog::LogInfo("Linking Google Play Games");
    if (!co_await EnsureLogin()) co_return LinkResult::Fail;
    const std::string token = co_await GetServerToken();
    if (token.empty()) {
        NakamaLog::LogError("Server token is null or empty.");
        co_return LinkResult::Fail;
    }
    co_return co_await FinishLink(Nakama->Client().LinkGoogleAsync(AccountGoogle{token}), ProviderName);
}

Task<bool> GooglePlayAuthProvider::Unlink() {
    return FinishUnlink(Nakama->Client().UnlinkGoogleAsync(AccountGoogle{""}), ProviderName);
}

Task<std::optional<NakamaHttpClient>> GooglePlayAuthProvider::Authenticate() {
    if (!co_await EnsureLogin()) co_return std::nullopt;
    const std::string token = co_await GetServerToken();
    // Ends before a client is made, and the caller sees the same empty result as after a refused
    // login.
    if (token.empty()) co_return std::nullopt;
    NakamaHttpClient client = Nakama->NewClient();
    co_return co_await FinishLogIn(
        client, client.AuthenticateGoogleAsync(AuthenticateGoogleRequest{AccountGoogle{token}, false}),
        ProviderName);
}

}  // namespace ombrik
