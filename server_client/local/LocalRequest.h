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

// The leaderboard in which everybody is; profiles show the score and the position that a player has there.
constexpr const char* mainLeaderboard = "boss_killed_leaderboard";

// Ends a request of the local server with an answer that refuses it.
class Refusal : public Error {
public:
    Refusal(GrpcStatusCode code, const std::string& message) : Error(message), Code(code) {}
    GrpcStatusCode Code;
};

// What the authors have given the server: the parts of ServerContent that requests need.
struct ServerWorld {
    TimeSpan SessionLength;
    std::vector<ServerFeature> Features;
    std::map<std::string, ServerAccount> OtherPlayers;  // by user id
};

// One request to the local server, as the functions that answer it see it.
class LocalRequest {
public:
    LocalRequest(const ServerWorld& world, ServerState& state, DateTime now);

    const ServerWorld& World;
    const ServerState& State;
    // The same state, to be changed: the server writes its file before it answers.
    ServerState& Change();
    bool HasChanged() const { return _hasChanged; }

    DateTime Now;        // whole seconds
    std::string UserId;  // who asks; empty where no session is needed
    std::vector<std::pair<std::string, std::string>> Parameters;  // of path and query
    Json Body;
    std::optional<std::string> Document;  // a text that is the answer as it stands
    std::string DocumentName;

    const ServerAccount& Account() const { return State.Accounts.at(UserId); }
    ServerAccount& ChangeAccount() { return Change().Accounts.at(UserId); }

    // Whose session a token stands for; empty when it is over or there never was one. Sessions live by the
    // device's clock, by which the client judges them too.
    std::string UserOfToken(const std::string& token) const;

    // Raises a JsonError where the body has something of another type: what is not understood is refused.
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
