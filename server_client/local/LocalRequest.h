#pragma once

#include <map>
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
    LocalRequest(const ServerWorld& world, ServerState& state);

    const ServerWorld& World;
    const ServerState& State;
    // The same state, to be changed: the server writes its file before it answers.
    ServerState& Change();
    bool HasChanged() const { return _hasChanged; }

    DateTime Now;
    std::string UserId;  // who asks; empty where no session is needed
    std::vector<std::pair<std::string, std::string>> Parameters;  // of path and query
    Json Body;

    const ServerAccount& Account() const { return State.Accounts.at(UserId); }
    ServerAccount& ChangeAccount() { return Change().Accounts.at(UserId); }

    // Whose session a token stands for; empty when it is over or there never was one.
    std::string UserOfToken(const std::string& token) const;

    template <class Message>
    Message Read() const {
        Message message;
        JsonReader({.Lenient = true}).Read(message, Body);
        return message;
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
