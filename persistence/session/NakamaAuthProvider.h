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

// An identity of the player outside the game, by which his account can be found from any device.
class NakamaAuthProvider : public Object {
    DESCRIBED_CLASS(NakamaAuthProvider, Object)

public:
    explicit NakamaAuthProvider(Ref<NakamaServer> nakama);

    virtual void Init() {}
    // Links the identity to the account that is signed in.
    virtual Task<LinkResult> Link() = 0;
    // Removes the link.
    virtual Task<bool> Unlink() = 0;
    // Returns a second client, signed in to the account that the identity belongs to; empty if there is none.
    virtual Task<std::optional<NakamaHttpClient>> Authenticate() = 0;

    // Whether this device has been linked with it; kept between runs.
    void SetLinked();
    void SetUnlinked();
    bool IsLinked() const;

protected:
    template <class Answer>
    using Call = Task<std::optional<Answer>>;

    // These wait for the server's answer, and log the result for the identity.
    Task<LinkResult> FinishLink(Call<struct Empty> call, std::string name);
    Task<bool> FinishUnlink(Call<struct Empty> call, std::string name);
    Task<std::optional<NakamaHttpClient>> FinishLogIn(NakamaHttpClient client, Call<struct Session> call,
                                                      std::string name);

    Ref<NakamaServer> Nakama;
};

}  // namespace ombrik
