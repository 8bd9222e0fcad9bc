#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/data/Json.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "server_client/ApiResponseException.h"
#include "server_client/local/ServerContent.h"
#include "server_client/local/ServerState.h"

namespace ombrik {

// The leaderboard that contains all players. Profiles show the score and position in it.
constexpr const char* MainLeaderboard = "boss_killed_leaderboard";

// Raise this to refuse a request of the local server.
class Refusal : public Error {
public:
    Refusal(GrpcStatusCode code, const std::string& message) : Error(message), Code(code) {}
    GrpcStatusCode Code;
};

// Authored data of the server: the parts of ServerContent that requests need.
struct ServerWorld {
    TimeSpan SessionLength;
    std::vector<ServerFeature> Features;
    std::map<std::string, ServerAccount> OtherPlayers;  // by user id
};

// One request to the local server, as the functions that answer it see it.
class LocalRequest {
public:
    LocalRequest(const ServerWorld& world, ServerState& state, DateTime now, DateTime onDevice);

    const ServerWorld& World;
    const ServerState& State;
    // For changes of the state. The server writes its file before it answers.
    ServerState& Change();
    bool HasChanged() const { return _hasChanged; }

    DateTime Now;        // whole seconds
    DateTime OnDevice;   // by which sessions end, since the client uses that clock, too
    std::string UserId;  // the player who asks; empty if no session is needed
    std::vector<std::pair<std::string, std::string>> Parameters;  // from path and query
    Json Body;
    std::optional<std::string> Document;  // if set, this text is the answer
    std::string DocumentName;

    const ServerAccount& Account() const { return State.Accounts.at(UserId); }
    ServerAccount& ChangeAccount() { return Change().Accounts.at(UserId); }

    // The player to whom a session's token belongs; empty if it has ended or never existed.
    std::string UserOfToken(const std::string& token) const;

    // Raises a JsonError if a value in the body has a wrong type, so that the request is refused.
    template <class Message>
    Message Read() const {
        Message message;
        JsonReader().Read(message, Body);
        return message;
    }
    // The messages in a list that the body must have.
    template <class Message>
    std::vector<Message> ReadList(std::string_view name) const {
        std::vector<Message> list;
        for (const Json& element : Body.At(name).AsArray())
            JsonReader({}, name).Read(list.emplace_back(), element);
        return list;
    }
    // The parameter of that name, or the default.
    std::string Text(std::string_view name, std::string_view defaultValue = {}) const;
    int Number(std::string_view name, int defaultValue) const;

private:
    ServerState& _state;
    bool _hasChanged = false;
};

template <class Message>
Json ToAnswer(const Message& message) {
    return JsonWriter().Write(message);
}

}  // namespace ombrik
