/*
 * Obtains an Apple identity token and hands it to the game server, either to link the current
 * account or to log in on a second client. EnsureLogin is the way to a token: it reuses a stored
 * one that still holds, then tries the quick login, then the full sign-in. Both logins go through
 * Take, which stores the user id in the preferences and the token in the protected store. Link and
 * Authenticate read the token back from there, so EnsureLogin must have succeeded first.
 */
#include "persistence/session/AppleAuthProvider.h"

#include <fmt/format.h>

#include <utility>

#include "common/TrustedTime.h"
#include "persistence/session/NakamaLog.h"
#include "persistence/session/NakamaServer.h"
#include "persistence/session/NakamaTimer.h"
#include "persistence/session/Secrets.h"
#include "platform/data/Base64.h"
#include "platform/data/Describe.h"
#include "platform/data/JsonReader.h"
#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {

DESCRIBE(AppleAuthProvider)

namespace {

constexpr const char* ProviderName = "Apple";
constexpr const char* UserKey = "AppleUserId";
constexpr const char* TokenKey = "AppleTokenKey";

// The contents of an identity token.
struct AppleToken {
    DESCRIBED_RECORD(AppleToken)
    std::string iss;
    std::string aud;
    std::int64_t exp = 0;  // Unix seconds
    std::int64_t iat = 0;
    std::string sub;
    std::string c_hash;
    std::int64_t auth_time = 0;
    bool nonce_supported = false;
    int real_user_status = 0;
};
DESCRIBE(AppleToken, (iss, "iss"), (aud, "aud"), (exp, "exp"), (iat, "iat"), (sub, "sub"), (c_hash, "c_hash"),
         (auth_time, "auth_time"), (nonce_supported, "nonce_supported"),
         (real_user_status, "real_user_status"))

AppleToken ReadToken(const std::string& token) {
    // Without a first dot, find gives npos, and adding 1 wraps it to 0, which the check below
    // takes as missing. For "ab.cde.f" begin is 3 and end is 6, so "cde" is decoded.
    const auto begin = token.find('.') + 1;
    const auto end = token.find('.', begin);
    if (begin == 0 || end == token.npos) throw FormatError("The token has no payload.");
    return ReadJson<AppleToken>(DecodeBase64(token.substr(begin, end - begin)));
}

// The two entries belong together: CheckLoginState fails if either is missing.
void ForgetCredential() {
    Preferences::Delete(UserKey);
    ProtectedStore::Delete(TokenKey);
}

}  // namespace

AppleAuthProvider::AppleAuthProvider(Ref<NakamaServer> nakama, std::shared_ptr<AppleSignIn> platform)
    : NakamaAuthProvider(nakama), _platform(std::move(platform)) {}

// The platform object is shared and may outlive this provider, so its callback is cleared here.
AppleAuthProvider::~AppleAuthProvider() { _platform->CredentialsRevoked = nullptr; }

void AppleAuthProvider::Init() {
    if (!_platform->IsSupported()) return NakamaLog::LogWarning("AppleAuth: platform not supported");
    // Answers of the platform may arrive in its Update, so a login that waits for one depends on
    // this callback.
    Nakama->Timer->UpdateCallback(this, &AppleAuthProvider::OnUpdate);
    _platform->CredentialsRevoked = [](const std::string& text) {
        NakamaLog::LogWarning("Apple credentials revoked! " + text);
        ForgetCredential();
    };
}

void AppleAuthProvider::SetCredential(const AppleCredential& credential) {
    NakamaLog::LogInfo("Apple token obtained for " + credential.User);
    Preferences::SetText(UserKey, credential.User);
    ProtectedStore::Set(TokenKey, credential.IdentityToken);
}

// True means that Apple still authorizes this user. An AppleError is logged and counts as a
// refusal, so CheckLoginState then forgets the stored credential too.
Task<bool> AppleAuthProvider::CheckCredentialStatusForUserId(std::string userId) {
    try {
        const AppleCredentialState state = co_await _platform->GetCredentialState(userId);
        if (state == AppleCredentialState::Authorized) co_return true;
        Preferences::Delete(UserKey);
    } catch (const AppleError& error) {
        NakamaLog::LogError(fmt::format("Error while trying to get credential state for AppleID {} {}",
                                        NameOf(error.Code), error.what()));
    }
    co_return false;
}

Task<AppleSignInStatus> AppleAuthProvider::CheckLoginState() {
    const std::string token = ReadSecret(TokenKey);
    // With nothing stored, the platform isn't asked at all.
    if (!Preferences::Has(UserKey) || token.empty()) co_return AppleSignInStatus::Failure;
    if (co_await CheckCredentialStatusForUserId(Preferences::GetText(UserKey))) {
        try {
            // A token still counts in the second in which it expires: with exp 1000 it is accepted
            // at time 1000 and forgotten at 1001.
            if (ReadToken(token).exp >= TrustedTime::Timestamp()) co_return AppleSignInStatus::Success;
        } catch (const Error&) {  // not logged, since the text could contain parts of the token
            NakamaLog::LogError("Failed to parse saved token");
        }
    }
    // Reached when the user isn't authorized, or the token has expired or can't be read.
    // EnsureLogin then has to get a new one.
    ForgetCredential();
    co_return AppleSignInStatus::Failure;
}

Task<AppleSignInStatus> AppleAuthProvider::Take(Task<AppleCredential> login, std::string failure) {
    try {
        // Awaited inside the try block, because an error of the login surfaces here and not where
        // the task was made.
        const AppleCredential credential = co_await login;
        // Other kinds of credential have no user id and no token, so nothing is stored for them.
        if (credential.IsAppleId) {
            SetCredential(credential);
            co_return AppleSignInStatus::Success;
        }
        NakamaLog::LogError("Failed to retrieve Apple id credential");
    } catch (const AppleError& error) {
        NakamaLog::LogError(fmt::format("{} {} {}", failure, NameOf(error.Code), error.what()));
        // Kept apart from a failure so that Link can report Cancel instead of Fail.
        if (error.Code == AppleErrorCode::Canceled) co_return AppleSignInStatus::Canceled;
    }
    co_return AppleSignInStatus::Failure;
}

Task<AppleSignInStatus> AppleAuthProvider::AttemptQuickLogin() {
    return Take(_platform->QuickLogin(), "Quick Apple Login Failed");
}

Task<AppleSignInStatus> AppleAuthProvider::SignInWithApple() {
    return Take(_platform->LoginWithAppleId(), "Sign in with Apple failed");
}

Task<AppleSignInStatus> AppleAuthProvider::EnsureLogin() {
    if (!_platform->IsSupported()) co_return AppleSignInStatus::Failure;
    if (co_await CheckLoginState() == AppleSignInStatus::Success) co_return AppleSignInStatus::Success;
    // A canceled quick login doesn't end the attempt; the player still gets the full sign-in, and
    // its status is the one returned.
    if (co_await AttemptQuickLogin() == AppleSignInStatus::Success) co_return AppleSignInStatus::Success;
    co_return co_await SignInWithApple();
}

Task<LinkResult> AppleAuthProvider::Link() {
    const AppleSignInStatus status = co_await EnsureLogin();
    if (status == AppleSignInStatus::Failure) co_return LinkResult::Fail;
    if (status == AppleSignInStatus::Canceled) co_return LinkResult::Cancel;
    co_return co_await FinishLink(Nakama->Client().LinkAppleAsync(AccountApple{ReadSecret(TokenKey)}),
                                  ProviderName);
}

Task<bool> AppleAuthProvider::Unlink() {
    return FinishUnlink(Nakama->Client().UnlinkAppleAsync(AccountApple{""}), ProviderName);
}

Task<std::optional<NakamaHttpClient>> AppleAuthProvider::Authenticate() {
    if (co_await EnsureLogin() != AppleSignInStatus::Success) co_return std::nullopt;
    NakamaHttpClient client = Nakama->NewClient();
    // Read after EnsureLogin, which may have replaced the stored token.
    const AccountApple account{ReadSecret(TokenKey)};
    co_return co_await FinishLogIn(
        client, client.AuthenticateAppleAsync(AuthenticateAppleRequest{account, false}), ProviderName);
}

}  // namespace ombrik
