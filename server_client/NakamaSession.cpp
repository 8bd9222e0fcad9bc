#include "server_client/NakamaSession.h"

#include "platform/core/Clock.h"
#include "platform/data/Base64.h"
#include "platform/data/Json.h"

namespace ombrik {
namespace {

// A token is three texts with points between; the middle one says in JSON what the token stands for.
Json PayloadOf(const std::string& token) {
    const auto begin = token.find('.');
    const auto end = begin == std::string::npos ? begin : token.find('.', begin + 1);
    if (end == std::string::npos)
        throw FormatError("The game server has given out a malformed session token.");
    return Json::Parse(DecodeBase64(std::string_view(token).substr(begin + 1, end - begin - 1)));
}

std::int64_t ExpiryIn(const Json& payload) {
    // A DateTime on the way limits it to what a date can be.
    return DateTime::FromUnixSeconds(payload.At("exp").AsInteger()).ToUnixSeconds();
}

}  // namespace

NakamaSession::NakamaSession(std::string token, std::string refreshToken, bool created)
    : Token(std::move(token)), RefreshToken(std::move(refreshToken)), Created(created) {
    const Json payload = PayloadOf(Token);
    ExpireTime = ExpiryIn(payload);
    UserId = payload.At("uid").AsString();
    if (!RefreshToken.empty()) RefreshExpireTime = ExpiryIn(PayloadOf(RefreshToken));
}

std::optional<NakamaSession> NakamaSession::Restore(const std::string& token) {
    try {
        return NakamaSession(token);
    } catch (const FormatError&) {
        return std::nullopt;
    }
}

bool NakamaSession::IsExpired() const { return Clock::UtcNow().ToUnixSeconds() > ExpireTime; }

}  // namespace ombrik
