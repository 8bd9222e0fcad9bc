/*
 * Gives the functions that answer a request a read-only view of the state, and notes when one of
 * them asks to change it. Parameters are looked up by name as text, and numbers are parsed from
 * that text, so for both a missing parameter yields the default.
 */
#include "server_client/local/LocalRequest.h"

#include "platform/data/Numbers.h"
#include "platform/system/Device.h"

namespace ombrik {

LocalRequest::LocalRequest(const ServerWorld& world, ServerState& state, DateTime now, DateTime onDevice)
    : World(world),
      State(state),
      Now(DateTime::FromUnixSeconds(now.ToUnixSeconds())),
      OnDevice(DateTime::FromUnixSeconds(onDevice.ToUnixSeconds())),
      _state(state) {}

ServerState& LocalRequest::Change() {
    _hasChanged = true;
    return _state;
}

// Sessions are stored under the SHA-256 of their token, so the token is hashed before the search.
// A session that expires at exactly OnDevice has already ended.
std::string LocalRequest::UserOfToken(const std::string& token) const {
    const auto session = State.Sessions.find(Sha256Hex(token));
    return session != State.Sessions.end() && session->second.ExpireTime > OnDevice ? session->second.UserId
                                                                                    : "";
}

std::string LocalRequest::Text(std::string_view name, std::string_view defaultValue) const {
    for (const auto& [key, value] : Parameters) {
        if (key == name) return value;
    }
    return std::string(defaultValue);
}

int LocalRequest::Number(std::string_view name, int defaultValue) const {
    const std::string text = Text(name);
    // A parameter that is present but empty, as in "limit=", also gets the default.
    if (text.empty()) return defaultValue;
    const bool isPlain = text.find_first_not_of("-0123456789") == text.npos;  // without "+" and blanks
    if (const auto number = isPlain ? ParseInt(text) : std::nullopt) return *number;
    throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, std::string(name) + " is no number in range.");
}

}  // namespace ombrik
