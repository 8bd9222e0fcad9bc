/*
 * Declares a provider that holds an address and a password from the call that sets them to the
 * requests that send them.
 */
#pragma once

#include <string>

#include "persistence/session/NakamaAuthProvider.h"

namespace ombrik {

// A forward declaration is enough for the return type of Account(); the .cpp includes the full
// type.
struct AccountEmail;

// Address and password are never stored.
class EmailPasswordAuthProvider : public NakamaAuthProvider {
    DESCRIBED_CLASS(EmailPasswordAuthProvider, NakamaAuthProvider)

public:
    using NakamaAuthProvider::NakamaAuthProvider;

    void SetEmailAndPassword(std::string email, std::string password);

    Task<LinkResult> Link() override;
    Task<bool> Unlink() override;
    Task<std::optional<NakamaHttpClient>> Authenticate() override;

private:
    bool HasCredentials() const;
    AccountEmail Account() const;

    std::string email;
    std::string password;
};

}  // namespace ombrik
