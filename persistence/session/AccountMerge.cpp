/*
 * Links a login identity to the present account and, if the identity already belongs to another
 * account, merges the two. LinkProvider first tries a plain link and goes on to Merge when another
 * account exists. Merge has the handler load that account's records and ask which account to keep,
 * then sends the request and, if the other one is kept, switches to it. The handler holds the
 * other account's id and records from the question until TakeOther, so MergeAccounts must run
 * first.
 */
#include "persistence/session/AccountMerge.h"

#include <fmt/format.h>

#include <limits>

#include "common/localization/Localization.h"
#include "framework/popups/InfoPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "persistence/DataManager.h"
#include "persistence/DataReader.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/AtEnd.h"
#include "server_client/messages/Accounts.h"

namespace ombrik {

NakamaAccountMergeHandler::NakamaAccountMergeHandler(std::shared_ptr<DataManager> dataManager)
    : _dataManager(std::move(dataManager)) {}

Task<std::vector<StorageObject>> NakamaAccountMergeHandler::LoadStorage(NakamaHttpClient otherClient) {
    ReadStorageObjectsRequest request;
    for (const std::string& key : _dataManager->Keys())
        request.ObjectIds.push_back({NakamaStorage::CollectionName, key, otherClient.Session()->UserId});
    const auto answer = co_await otherClient.ReadStorageObjectsAsync(request);
    // An empty answer must not pass for an account without records, as the choice would then rest
    // on a wrong picture. The error ends the merge and is caught in LinkProvider.
    if (!answer) throw Error("The other account's records can't be read: the answer is empty.");
    co_return answer->Objects;
}

ServerRecords NakamaAccountMergeHandler::GetServerData(const std::vector<StorageObject>& storage) const {
    ServerRecords records;
    // These records just inform the decision. Objects that yield no record are left out here, but
    // TakeOther passes on the raw storage, which still has them.
    for (const StorageObject& object : storage) {
        auto record = _dataManager->CreateFromRawData(object.Key.value_or(""), object.Value.value_or(""));
        if (record) records.push_back(std::move(record));
    }
    return records;
}

Task<AccountMergeOption> NakamaAccountMergeHandler::Ask() const {
    const TaskSource<AccountMergeOption> decision;
    // Without a listener no copy of the callback exists, so the task is cancelled on return and
    // MergeAccounts takes that as Cancel.
    if (OnMergeConflict) {
        OnMergeConflict(_otherUserId, GetServerData(_otherStorage),
                        [decision](AccountMergeOption option) { decision.TrySetResult(option); });
    }
    return decision.Task();  // is cancelled when the last copy of the callback is released
}

Task<AccountMergeOption> NakamaAccountMergeHandler::MergeAccounts(NakamaHttpClient currentClient,
                                                                  NakamaHttpClient otherClient) {
    // Kept in members because Ask shows them and TakeOther writes them later, without reading from
    // the server again.
    _otherUserId = otherClient.Session()->UserId;
    _otherStorage = co_await LoadStorage(otherClient);
    try {
        SelectedOption = co_await Ask();
    } catch (const CancelledError&) {
        // A question that closes without a decision counts as a refusal, not as an error.
        SelectedOption = AccountMergeOption::Cancel;
    }
    co_return SelectedOption;
}

void NakamaAccountMergeHandler::TakeOther() {
    _dataManager->ClearOldDataAndWriteNewOne(_otherUserId, _otherStorage);
}

namespace {

Task<> SendMerge(NakamaHttpClient kept, NakamaHttpClient givenUp) {
    MergeAccountRequest request;
    // The kept account sends the request and names the one given up by its session token, so
    // swapping the arguments would reverse the merge.
    request.FromAccountSessionToken = givenUp.Session()->Token;
    co_await kept.MergeAccountAsync(request);
}

Task<bool> HaveSameAccount(Ref<NakamaServer> server, std::shared_ptr<NakamaAuthProvider> provider) {
    const auto device = co_await server->AuthenticateDevice();
    // Without a device login the provider isn't asked, and the result is false.
    const auto identity = device ? co_await provider->Authenticate() : std::nullopt;
    co_return identity && identity->Session()->UserId == device->Session()->UserId;
}

// The answer to a merge may get lost. If device and identity now have the same account, the merge was done. The player can't do
// anything meanwhile, and a platform's login may never answer.
Task<bool> AreMerged(Ref<NakamaServer> server, std::shared_ptr<NakamaAuthProvider> provider) {
    constexpr double longestWait = 45;
    const Task<bool> answer = HaveSameAccount(server, provider);
    const Task<> time = tasks::DelayRealtime(longestWait);
    // Goes on with whichever comes first, the comparison of the accounts or the end of the wait.
    co_await tasks::Until([=] { return answer.IsDone() || time.IsDone(); });
    // If the time ran out first, the merge counts as not confirmed and Merge returns Fail.
    co_return answer.IsDone() && answer.Result();
}

Task<LinkResult> Merge(Ref<NakamaServer> server, std::shared_ptr<NakamaAuthProvider> provider,
                       std::shared_ptr<INakamaAccountMergeHandler> mergeHandler) {
    const auto other = co_await provider->Authenticate();
    if (!other || !other->Session()) co_return LinkResult::Fail;
    const NakamaHttpClient current = server->Client();
    // Taken before the question, to be compared with the user after it.
    const std::string user = server->UserId();
    const AccountMergeOption decision = co_await mergeHandler->MergeAccounts(current, *other);
    const bool hasLeft = server->UserId() != user;  // the account may have changed during the question
    // No merge request has been sent yet, so both accounts are still as they were. Unlike Fail,
    // Cancel opens no popup in LinkProvider.
    if (decision == AccountMergeOption::Cancel || hasLeft) co_return LinkResult::Cancel;

    // Blocks the game, because progress made meanwhile would be lost with the account.
    const AtEnd stopWaiting(ProcessingPopup::Show(std::numeric_limits<float>::max()));
    const bool keepsOther = decision == AccountMergeOption::KeepOther;
    // C++ forbids co_await inside a catch block, so the handler just stores the text and AreMerged
    // is awaited after it.
    std::string failure;
    try {
        co_await (keepsOther ? SendMerge(*other, current) : SendMerge(current, *other));
    } catch (const std::exception& error) {
        failure = error.what();
    }
    // An error alone doesn't prove that the merge failed, so it is reported only if the accounts
    // also turn out to be separate or can't be compared in time.
    if (!failure.empty() && !co_await AreMerged(server, provider)) {
        NakamaLog::LogError(
            fmt::format("Can't merge accounts. Decision was {} Error: {}", NameOf(decision), failure));
        co_return LinkResult::Fail;
    }
    // Comes after the server's part, so a failed merge leaves the local data alone. If the present
    // account is kept, its data and session simply stay in use.
    if (keepsOther) {
        mergeHandler->TakeOther();
        server->SwitchAccount(*other->Session());
    }
    // Holds for both decisions: whichever account was kept, the identity now belongs to it.
    provider->SetLinked();
    server->OnAccountMerged.Raise(decision);
    co_return LinkResult::Success;
}

void TellOfFailure() {
    // Without a popup system the failure is told in the log alone.
    if (!PopupSystem::Current()) return;
    Popup::New<InfoPopup>().OnOpen([](InfoPopup& popup) {
        popup.SetTexts(Localization::GetTranslation("l_login_failed"),
                       Localization::GetTranslation("l_login_failed_description"));
    });
}

}  // namespace

// The mark for a linked identity is only changed when the server has linked or merged something.
Task<bool> LinkProvider(Ref<NakamaServer> server, std::shared_ptr<NakamaAuthProvider> provider,
                        std::shared_ptr<INakamaAccountMergeHandler> mergeHandler, std::string providerName) {
    if (!provider) {
        NakamaLog::LogError("Auth Provider not found: " + providerName);
        co_return false;
    }
    // The call returns a function that closes the popup.
    const auto stopWaiting = ProcessingPopup::Show(10);
    LinkResult result = LinkResult::Fail;
    try {
        result = co_await provider->Link();
        // Closed before Merge, so that the waiting popup doesn't cover the question about the
        // accounts.
        stopWaiting();
        if (result == LinkResult::AnotherAccountAlreadyExists)
            result = co_await Merge(server, provider, mergeHandler);
    } catch (const std::exception& error) {
        result = LinkResult::Fail;
        NakamaLog::LogFailure(fmt::format("Failed to link with {}:", providerName), error);
    }
    // Needed for the case that Link threw before the first call. After a normal Link this is the
    // second call, so the function has to allow repetition.
    stopWaiting();
    // A cancelled merge was the player's own choice and shows no message, though the result is
    // false as well.
    if (result == LinkResult::Fail) TellOfFailure();
    co_return result == LinkResult::Success;
}

Task<bool> UnlinkProvider(std::shared_ptr<NakamaAuthProvider> provider, std::string providerName) {
    if (!provider) {
        NakamaLog::LogError("Auth Provider not found: " + providerName);
        co_return false;
    }
    try {
        // Awaited inside the try block, since returning the task itself would let its errors pass
        // by the handler. A failure here is logged and gives false, without a popup.
        co_return co_await provider->Unlink();
    } catch (const std::exception& error) {
        NakamaLog::LogFailure(fmt::format("Failed to unlink with {}:", providerName), error);
        co_return false;
    }
}

}  // namespace ombrik
