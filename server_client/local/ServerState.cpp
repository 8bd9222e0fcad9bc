/*
 * Describes the stored records of the local server, from a single score up to the whole state,
 * without separate names for the members.
 */
#include "server_client/local/ServerState.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ServerScore, Points, Time)
DESCRIBE(ServerAccount, CreateTime, TeskerIds, Profile, Objects, Scores)
DESCRIBE(ServerIdentity, UserId, Salt, PasswordHash)
DESCRIBE(ServerSession, UserId, ExpireTime)
DESCRIBE(ServerState, Accounts, Identities, Sessions, Templates)

}  // namespace ombrik
