#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "persistence/NakamaStorage.h"
#include "platform/core/Ref.h"

namespace ombrik {

class NakamaServer;
class SharedData;
struct StorageObject;

// Reads the server's copies, and decides for each record which copy counts:
//
//     the server has                              then
//     anything, and the records are another's     all of its copies count; what it lacks begins anew
//     none of this record                         ours counts, and is sent
//     the version that we know                    nothing changes
//     a text that we sent on top of that version  it is ours: its answer was lost
//     another version                             ours counts if it is unsent, no new record, and not older;
//                                                 else the server's
//
// Where both have changed, the records that hold what can be bought follow the wallet. See also OwedPurchases.
class DataReader : public std::enable_shared_from_this<DataReader> {
public:
    DataReader(std::shared_ptr<NakamaStorage> storage, Ref<NakamaServer> server);

    // False if there was no answer.
    Task<bool> Read(std::vector<std::string> keys);
    // Another player's shared record; null, with the reason in the log, when there is none.
    Task<std::shared_ptr<SharedData>> LoadSharedDataAsync(std::string userId);

    // Set by the owner of the live records.
    std::function<void()> Flush;       // called before the decision, so that all changes until then count
    std::function<bool()> CanReplace;  // while it returns false, newer copies of the server wait
    std::function<void(const std::vector<std::string>& keys)> OnReplaced;  // by the server's copies

    // Whether the records on this device belong to the account that is signed in. Records of nobody do from now on.
    bool BelongsToUser();

private:
    enum class Winner { None, Ours, Server };  // none if there is nothing to decide

    void Reconcile(std::vector<std::string> keys, const std::vector<StorageObject>& objects);
    Winner Compare(const std::string& key, const StorageObject* object, Winner wallet);
    void ComparePurchases(const std::string& beaten, const std::string& chosen);  // two texts of the wallet

    const std::shared_ptr<NakamaStorage> _storage;
    const Ref<NakamaServer> _server;
};

}  // namespace ombrik
