#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace ombrik {

// Who is signed in, until when, and the token that proves it. The token is a secret: it belongs into the
// protected store and never into the log.
struct NakamaSession {
    // Reads user and end from the token. Raises a FormatError when it is not one of the game server's.
    explicit NakamaSession(std::string token, std::string refreshToken = {}, bool created = false);
    // From a token that was kept; none when it is empty or damaged.
    static std::optional<NakamaSession> Restore(const std::string& token);

    bool IsExpired() const;

    std::string Token;
    std::string RefreshToken;
    std::string UserId;
    std::int64_t ExpireTime;             // Unix seconds, as the next one
    std::int64_t RefreshExpireTime = 0;  // 0 without a refresh token
    bool Created;                        // this login made the account
};

}  // namespace ombrik
