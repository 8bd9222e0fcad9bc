/*
 * Links, unlinks and logs in with an address and a password that are held in memory.
 * SetEmailAndPassword has to come before Link or Unlink, which otherwise end without a request to
 * the server.
 */
#include "persistence/session/EmailPasswordAuthProvider.h"

#include <utility>

#include "persistence/session/NakamaLog.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/Describe.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {

DESCRIBE(EmailPasswordAuthProvider)

namespace {
constexpr const char* ProviderName = "email/password";
}

void EmailPasswordAuthProvider::SetEmailAndPassword(std::string email, std::string password) {
    // The parameters hide the members of the same name, hence the explicit this.
    this->email = std::move(email);
    this->password = std::move(password);
}

bool EmailPasswordAuthProvider::HasCredentials() const {
    if (!email.empty() && !password.empty()) return true;
    NakamaLog::LogError("Email and password wasn't set correctly!");
    return false;
}

AccountEmail EmailPasswordAuthProvider::Account() const { return {email, password}; }

Task<LinkResult> EmailPasswordAuthProvider::Link() {
    if (!HasCredentials()) return Task<LinkResult>::From(LinkResult::Fail);
    // The name becomes part of the log line, which then reads "Successfully linked with
    // email/password!".
    return FinishLink(Nakama->Client().LinkEmailAsync(Account()), std::string("with ") + ProviderName);
}

Task<bool> EmailPasswordAuthProvider::Unlink() {
    if (!HasCredentials()) return Task<bool>::From(false);
    SetUnlinked();
    return FinishUnlink(Nakama->Client().UnlinkEmailAsync(Account()), ProviderName);
}

Task<std::optional<NakamaHttpClient>> EmailPasswordAuthProvider::Authenticate() {
    // The login runs on a new client, which FinishLogIn returns if the server accepts the
    // credentials.
    NakamaHttpClient client = Nakama->NewClient();
    return FinishLogIn(client, client.AuthenticateEmailAsync(AuthenticateEmailRequest{Account(), false}),
                       ProviderName);
}

}  // namespace ombrik
