/*
 * Ties the sign-in messages to their JSON names. Requests for a provider or device nest its proof
 * as "account" beside "create", as in {"account":{"id":"x"},"create":true}, while logins by an
 * emailed code carry "email" and "code" at the top level.
 */
#include "server_client/messages/Authentication.h"

#include "platform/data/Describe.h"

namespace ombrik {

// A member whose own name is already the JSON name, such as code of AccountGoogle, stands without
// a pair; renaming it would therefore change the message too. The key "token" appears in several
// types, where only the surrounding message tells which token it is.
DESCRIBE(Session, (Created, "created"), (Token, "token"), (RefreshToken, "refresh_token"),
         (UserId, "user_id"))
DESCRIBE(AccountApple, (Token, "token"))
DESCRIBE(AccountDevice, (Id, "id"))
DESCRIBE(AccountEmail, (Email, "email"), (Password, "password"))
DESCRIBE(AccountFacebook, (Token, "token"))
DESCRIBE(AccountFacebookInstantGame, (SignedPlayerInfo, "signed_player_info"))
DESCRIBE(AccountGameCenter, (PlayerId, "player_id"), (BundleId, "bundle_id"),
         (TimestampSeconds, "timestamp_seconds"), (Salt, "salt"), (Signature, "signature"),
         (PublicKeyUrl, "public_key_url"))
DESCRIBE(AccountGoogle, code)
DESCRIBE(AuthenticateAppleRequest, (Account, "account"), (Create, "create"))
DESCRIBE(AuthenticateEmailRequest, (Account, "account"), (Create, "create"))
DESCRIBE(AuthenticateFacebookInstantGameRequest, (Account, "account"), (Create, "create"))
DESCRIBE(AuthenticateGameCenterRequest, (Account, "account"), (Create, "create"))
DESCRIBE(AuthenticateGoogleRequest, (Account, "account"), (Create, "create"))
DESCRIBE(AuthenticateDeviceRequest, (Account, "account"), (Create, "create"), (TeskerId, "tesker_id"),
         (UtcOffset, "utc_offset"))
DESCRIBE(AuthenticateFacebookRequest, (Account, "account"), (Create, "create"), (Sync, "sync"))
DESCRIBE(AuthenticateEmailRequestCodeRequest, (Email, "email"), (Create, "create"))
DESCRIBE(AuthenticateEmailVerifyCodeRequest, (Email, "email"), (Code, "code"), (Create, "create"))
DESCRIBE(SessionRefreshRequest, (Token, "token"))
DESCRIBE(Empty)

}  // namespace ombrik
