#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "persistence/session/AccountTypes.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "server_client/NakamaHttpClient.h"

namespace ombrik {

class NakamaServer;

// An identity of the player outside the game, with which the account is found again from any device.
class NakamaAuthProvider : public Object {
    DESCRIBED_CLASS(NakamaAuthProvider, Object)

public:
    explicit NakamaAuthProvider(Ref<NakamaServer> nakama);

    virtual void Init() {}
    // Ties the identity to the account that is signed in.
    virtual Task<LinkResult> Link() = 0;
    // Takes it away again.
    virtual Task<bool> Unlink() = 0;
    // A second client, signed in to the account that has the identity; none when there is no such account.
    virtual Task<std::optional<NakamaHttpClient>> Authenticate() = 0;

    // Whether this device has been linked with it; kept between runs.
    void SetLinked();
    void SetUnlinked();
    bool IsLinked() const;

protected:
    template <class Answer>
    using Call = Task<std::optional<Answer>>;

    // These wait for the answer and tell the log what became of the identity.
    Task<LinkResult> FinishLink(Call<struct Empty> call, std::string name);
    Task<bool> FinishUnlink(Call<struct Empty> call, std::string name);
    Task<std::optional<NakamaHttpClient>> FinishLogIn(NakamaHttpClient client, Call<struct Session> call,
                                                      std::string name);

    Ref<NakamaServer> Nakama;
};

}  // namespace ombrik
