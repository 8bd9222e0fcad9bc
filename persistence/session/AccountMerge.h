#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "persistence/session/AccountTypes.h"
#include "platform/core/Task.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

class DataManager;
class NakamaAuthProvider;
class NakamaServer;

// Decides between two accounts when an identity that the player links belongs to another account already.
class INakamaAccountMergeHandler {
public:
    virtual ~INakamaAccountMergeHandler() = default;
    virtual Task<AccountMergeOption> MergeAccounts(NakamaHttpClient currentClient,
                                                   NakamaHttpClient otherClient) = 0;
    // Call it when the server has merged this account into the other one: the device takes the records of that.
    virtual void TakeOther() = 0;
};

// Lets `OnMergeConflict` decide, with the other account's records, and writes these to the device if that account stays.
class NakamaAccountMergeHandler : public INakamaAccountMergeHandler {
public:
    using CloseCallback = std::function<void(AccountMergeOption)>;
    using MergeConflictDelegate = std::function<void(const std::string& otherUserId,
                                                     const ServerRecords& otherRecords, CloseCallback close)>;

    explicit NakamaAccountMergeHandler(std::shared_ptr<DataManager> dataManager);

    // If there is no delegate, or if it releases `close` without calling it, the answer is Cancel.
    Task<AccountMergeOption> MergeAccounts(NakamaHttpClient currentClient,
                                           NakamaHttpClient otherClient) override;
    void TakeOther() override;

    MergeConflictDelegate OnMergeConflict;
    AccountMergeOption SelectedOption = AccountMergeOption::Cancel;

private:
    Task<std::vector<StorageObject>> LoadStorage(NakamaHttpClient otherClient);
    Task<AccountMergeOption> Ask() const;
    ServerRecords GetServerData(const std::vector<StorageObject>& storage) const;

    const std::shared_ptr<DataManager> _dataManager;
    std::string _otherUserId;
    std::vector<StorageObject> _otherStorage;
};

// Used by NakamaServer to link an identity; see there.
Task<bool> LinkProvider(Ref<NakamaServer> server, std::shared_ptr<NakamaAuthProvider> provider,
                        std::shared_ptr<INakamaAccountMergeHandler> mergeHandler, std::string providerName);
Task<bool> UnlinkProvider(std::shared_ptr<NakamaAuthProvider> provider, std::string providerName);

}  // namespace ombrik
