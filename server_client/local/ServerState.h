#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/data/DateTime.h"
#include "platform/data/Described.h"
#include "server_client/messages/Profiles.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

// The state of the local server, as it is stored in its file.

using StoredObjects = std::map<std::string, std::map<std::string, StorageObject>>;  // by collection and key

struct ServerScore {
    DESCRIBED_RECORD(ServerScore)
    int Points = 0;
    DateTime Time;  // of two equal scores the older one ranks first
};

struct ServerAccount {
    DESCRIBED_RECORD(ServerAccount)
    DateTime CreateTime;
    std::vector<std::string> TeskerIds;
    PlayerData Profile;  // without points and position, which are computed from the scores
    StoredObjects Objects;
    std::map<std::string, ServerScore> Scores;  // by leaderboard
};

// An identity that may sign in, and its account.
struct ServerIdentity {
    DESCRIBED_RECORD(ServerIdentity)
    std::string UserId;
    std::string Salt;  // this and the next member are only for email addresses
    std::string PasswordHash;
};

struct ServerSession {
    DESCRIBED_RECORD(ServerSession)
    std::string UserId;
    DateTime ExpireTime;
};

struct ServerState {
    DESCRIBED_RECORD(ServerState)
    std::map<std::string, ServerAccount> Accounts;     // by user id
    std::map<std::string, ServerIdentity> Identities;  // by kind and name: "email:somebody@example.com"
    std::map<std::string, ServerSession> Sessions;     // by the hash of the token, which only the client has
    std::map<std::string, StoredObjects> Templates;    // copies of an account's objects
};

}  // namespace ombrik
