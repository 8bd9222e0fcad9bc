#pragma once

#include "server_client/local/LocalRequest.h"

// The functions that answer requests to the local server. The table in LocalGameServer.cpp assigns them to
// requests.
namespace ombrik::localServer {

// Accounts.cpp
Json LogIn(LocalRequest& request);
Json RefreshSession(LocalRequest& request);
Json LinkIdentity(LocalRequest& request);
Json UnlinkIdentity(LocalRequest& request);
Json GetAccount(LocalRequest& request);
Json UpdateAccount(LocalRequest& request);
Json DeleteAccount(LocalRequest& request);
Json MergeAccount(LocalRequest& request);
Json AssociateTeskerId(LocalRequest& request);
Json UnlinkTeskerId(LocalRequest& request);

// Objects.cpp
Json ReadStorageObjects(LocalRequest& request);
Json WriteStorageObjects(LocalRequest& request);
Json DeleteStorageObjects(LocalRequest& request);
Json CreateAccountTemplate(LocalRequest& request);
Json RestoreAccountTemplate(LocalRequest& request);
const StorageObject* FindObject(const StoredObjects& objects, const std::string& collection,
                                const std::string& key);  // may be null

// Players.cpp
Json GetPlayerProfile(LocalRequest& request);
Json GetPlayerProfiles(LocalRequest& request);
Json UpdatePlayerProfile(LocalRequest& request);
Json ListPlayers(LocalRequest& request);
Json ListPlayersAroundOwner(LocalRequest& request);
Json ListScores(LocalRequest& request);
Json ListScoresAroundOwner(LocalRequest& request);
Json WriteScore(LocalRequest& request);
Json DeleteScore(LocalRequest& request);
// Whether a name is readable for others.
bool IsGoodName(const std::string& name);

// Features.cpp
Json ListFeatureInstances(LocalRequest& request);
Json GetBattlePassConfigs(LocalRequest& request);

}  // namespace ombrik::localServer
