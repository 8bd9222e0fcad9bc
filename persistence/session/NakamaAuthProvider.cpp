/*
 * Holds what the identity providers share: the mark on the device that says whether an identity is
 * linked, and the handling of the server's answers. A provider starts a request and passes it to
 * one of the Finish methods, which await it and turn exceptions into results, so that callers
 * needn't catch them.
 */
#include "persistence/session/NakamaAuthProvider.h"

#include <fmt/format.h>

#include "persistence/session/NakamaLog.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/Describe.h"
#include "platform/system/Preferences.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {

DESCRIBE(NakamaAuthProvider)

NakamaAuthProvider::NakamaAuthProvider(Ref<NakamaServer> nakama) : Nakama(nakama) {}

// Reaches the disk at once. Otherwise a killed game would take the player for a guest, and owe him what he has given up.
void NakamaAuthProvider::SetLinked() {
    Preferences::SetInt(GetType().Name(), 1);
    Preferences::Flush();
}
void NakamaAuthProvider::SetUnlinked() { Preferences::SetInt(GetType().Name(), -1); }
// The key is the name of the concrete type, so providers don't share a mark, and renaming a class
// would lose its mark. A missing entry reads as -1, which means not linked.
bool NakamaAuthProvider::IsLinked() const { return Preferences::GetInt(GetType().Name(), -1) > 0; }

Task<LinkResult> NakamaAuthProvider::FinishLink(Call<Empty> call, std::string name) {
    // Remembered before the wait, during which the player may move to another account.
    const std::string user = Nakama->UserId();
    try {
        co_await call;
    } catch (const ApiResponseException& error) {
        // Not a plain failure: the identity belongs to another account, and the caller can start a
        // merge.
        if (error.GrpcStatusCode == GrpcStatusCode::ALREADY_EXISTS) {
            NakamaLog::LogWarning("MERGE Accounts!");
            co_return LinkResult::AnotherAccountAlreadyExists;
        }
        NakamaLog::LogError(fmt::format("Failed To link {}. -> {}", name, error.what()));
        co_return LinkResult::Fail;
    } catch (const std::exception& error) {
        NakamaLog::LogFailure("Unexpected error:", error);
        co_return LinkResult::Fail;
    }
    NakamaLog::LogInfo(fmt::format("Successfully linked {}!", name));
    // The link belongs to the previous account, so the mark must not be set for the new one.
    if (Nakama->UserId() != user) co_return LinkResult::Cancel;  // the account has changed meanwhile
    SetLinked();
    co_return LinkResult::Success;
}

Task<bool> NakamaAuthProvider::FinishUnlink(Call<Empty> call, std::string name) {
    try {
        co_await call;
    } catch (const std::exception& error) {
        NakamaLog::LogFailure(fmt::format("Failed to unlink {}.", name), error);
        co_return false;
    }
    // Comes after the answer, so a failed request doesn't change the mark here.
    SetUnlinked();
    NakamaLog::LogInfo(name + " unlinked");
    co_return true;
}

Task<std::optional<NakamaHttpClient>> NakamaAuthProvider::FinishLogIn(NakamaHttpClient client,
                                                                      Call<Session> call, std::string name) {
    try {
        co_await call;
    } catch (const std::exception& error) {
        NakamaLog::LogFailure(fmt::format("Failed to create session with {}.", name), error);
        co_return std::nullopt;
    }
    // The call's own answer isn't used; the caller continues with the client that was passed in.
    co_return client;
}

}  // namespace ombrik
