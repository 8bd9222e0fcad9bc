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

// Decides between two accounts when one identity would lead to both.
class INakamaAccountMergeHandler {
public:
    virtual ~INakamaAccountMergeHandler() = default;
    virtual Task<AccountMergeOption> MergeAccounts(NakamaHttpClient currentClient,
                                                   NakamaHttpClient otherClient) = 0;
    // The server has merged them, and the other account is the one that is left.
    virtual void TakeOther() = 0;
};

// Shows the other account's records to whoever decides, and puts them on this device.
class NakamaAccountMergeHandler : public INakamaAccountMergeHandler {
public:
    using CloseCallback = std::function<void(AccountMergeOption)>;
    using MergeConflictDelegate = std::function<void(const std::string& otherUserId,
                                                     const ServerRecords& otherRecords, CloseCallback close)>;

    explicit NakamaAccountMergeHandler(std::shared_ptr<DataManager> dataManager);

    // Without a delegate, or when it drops `close` without calling it, the answer is Cancel.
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

// How a NakamaServer links an identity; it has the comments.
Task<bool> LinkProvider(Ref<NakamaServer> server, std::shared_ptr<NakamaAuthProvider> provider,
                        std::shared_ptr<INakamaAccountMergeHandler> mergeHandler, std::string providerName);
Task<bool> UnlinkProvider(std::shared_ptr<NakamaAuthProvider> provider, std::string providerName);

}  // namespace ombrik
