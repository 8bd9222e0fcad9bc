#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/data/Described.h"

namespace ombrik {

// The messages that travel between the game and its server. Their descriptions hold the JSON names, which
// reader and writer share. A text that is none is left out of a message, an empty one is sent; lists and maps
// start empty.
//
// Here: signing in.

// The answer of every login. The token says who the user is and when the session ends; see NakamaSession.
struct Session {
    DESCRIBED_RECORD(Session)
    bool Created = false;  // this login made the account
    std::optional<std::string> Token;
    std::optional<std::string> RefreshToken;
    std::optional<std::string> UserId;
};

struct AccountApple {
    DESCRIBED_RECORD(AccountApple)
    std::optional<std::string> Token;
};

struct AccountDevice {
    DESCRIBED_RECORD(AccountDevice)
    std::optional<std::string> Id;
};

struct AccountEmail {
    DESCRIBED_RECORD(AccountEmail)
    std::optional<std::string> Email;
    std::optional<std::string> Password;
};

struct AccountFacebook {
    DESCRIBED_RECORD(AccountFacebook)
    std::optional<std::string> Token;
};

struct AccountFacebookInstantGame {
    DESCRIBED_RECORD(AccountFacebookInstantGame)
    std::optional<std::string> SignedPlayerInfo;
};

struct AccountGameCenter {
    DESCRIBED_RECORD(AccountGameCenter)
    std::optional<std::string> PlayerId;
    std::optional<std::string> BundleId;
    std::int64_t TimestampSeconds = 0;
    std::optional<std::string> Salt;
    std::optional<std::string> Signature;
    std::optional<std::string> PublicKeyUrl;
};

struct AccountGoogle {
    DESCRIBED_RECORD(AccountGoogle)
    std::optional<std::string> code;  // of the server-side access that the player granted
};

struct AuthenticateAppleRequest {
    DESCRIBED_RECORD(AuthenticateAppleRequest)
    std::optional<AccountApple> Account;
    std::optional<bool> Create;
};

struct AuthenticateEmailRequest {
    DESCRIBED_RECORD(AuthenticateEmailRequest)
    std::optional<AccountEmail> Account;
    std::optional<bool> Create;
};

struct AuthenticateFacebookInstantGameRequest {
    DESCRIBED_RECORD(AuthenticateFacebookInstantGameRequest)
    std::optional<AccountFacebookInstantGame> Account;
    std::optional<bool> Create;
};

struct AuthenticateGameCenterRequest {
    DESCRIBED_RECORD(AuthenticateGameCenterRequest)
    std::optional<AccountGameCenter> Account;
    std::optional<bool> Create;
};

struct AuthenticateGoogleRequest {
    DESCRIBED_RECORD(AuthenticateGoogleRequest)
    std::optional<AccountGoogle> Account;
    std::optional<bool> Create;
};

struct AuthenticateDeviceRequest {
    DESCRIBED_RECORD(AuthenticateDeviceRequest)
    std::optional<AccountDevice> Account;
    std::optional<bool> Create;
    std::optional<std::string> TeskerId;
    int UtcOffset = 0;  // whole hours
};

struct AuthenticateFacebookRequest {
    DESCRIBED_RECORD(AuthenticateFacebookRequest)
    std::optional<AccountFacebook> Account;
    std::optional<bool> Create;
    std::optional<bool> Sync;
};

struct AuthenticateEmailRequestCodeRequest {
    DESCRIBED_RECORD(AuthenticateEmailRequestCodeRequest)
    std::optional<std::string> Email;
    bool Create = false;
};

struct AuthenticateEmailVerifyCodeRequest {
    DESCRIBED_RECORD(AuthenticateEmailVerifyCodeRequest)
    std::optional<std::string> Email;
    std::optional<std::string> Code;
    bool Create = false;
};

struct SessionRefreshRequest {
    DESCRIBED_RECORD(SessionRefreshRequest)
    std::optional<std::string> Token;
};

struct Empty {
    DESCRIBED_RECORD(Empty)
};

}  // namespace ombrik
