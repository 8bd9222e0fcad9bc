#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "persistence/ServerBaseData.h"
#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class DataReader;
class DataWriter;
class NakamaServer;
class NakamaStorage;
class SharedData;
struct StorageObject;

// The records of the player, one for each class. Installed first, then loaded, and from then on found by their class.
//
// A record that is saved waits in a queue. A flush writes the text of each one that waits; from there on only texts
// travel: into the journal, all of a flush in one step, then to the mirror files and to the server. See JournalFile,
// NakamaStorage, DataReader and DataWriter.
class DataManager : public std::enable_shared_from_this<DataManager> {
public:
    explicit DataManager(Ref<NakamaServer> server);
    ~DataManager();

    // Creates the record with its defaults; `onLoaded` runs when it has been loaded. Ignored after the load.
    template <class T>
    void AddDataToSystem(std::function<void()> onLoaded = {}) {
        Install(std::make_unique<T>(), std::move(onLoaded));
    }
    // Loads from the device, and from the server if it answers in time.
    Task<> LoadAll(double longestInSeconds);
    bool IsLoaded() const { return _isLoaded; }

    // By the exact class; null when there is none, and before the load.
    template <class T>
    Ref<T> GetData() const {
        return GetData(T::StaticType()).template As<T>();
    }
    Ref<ServerBaseData> GetData(const Type& type) const;
    const std::vector<std::string>& Keys() const { return _keys; }
    // Puts the record in place of the one of its class, and saves it. References to the old one read as null after
    // this frame, and saving it does nothing.
    void ReplaceData(std::unique_ptr<ServerBaseData> record);
    // Null when there is no such class of records here.
    std::unique_ptr<ServerBaseData> CreateFromRawData(const std::string& key, const std::string& text) const;
    Task<std::shared_ptr<SharedData>> LoadSharedData(std::string userId);

    // Call it every 120 frames: writes what was saved to the disk, and now and then to the server.
    void Tick();
    // Starts writing at once. True once everything that was saved so far is on the disk.
    Task<bool> SavePendingData();
    // Returns when everything is on the disk.
    bool SavePendingDataNow();
    // Call it when the player leaves the game. He may go on with another device, so the server gets what he has changed.
    void PutAside();
    // Call it when the player comes back. He may have played elsewhere: the server is asked, see DataReader.
    void Wake();
    void Touch();  // call it whenever he presses something
    // Nothing can be written to the disk: saved records only reach the server, if that can be reached.
    bool IsDiskFull() const;
    // Sends everything that was saved so far to the server. True once the server has it; false if it can't be reached.
    Task<bool> SendPendingData();

    // Saves the file of values that never leave the device. It reaches the disk together with the records
    // that are saved in the same frame.
    void SaveLocalFile(std::string text);
    std::optional<std::string> LocalFile() const;
    void SetLocalFileAside(const std::string& reason);  // renames a file that can't be read
    void EndFrame();

    // For a logout: deletes all that the account has on this device, for good. This and the next two functions
    // end the use of this DataManager: another one loads the records again, and until then GetData returns null.
    void ClearData();
    // Gives the device to that account, with its records, in one step on the disk. For a merge of accounts.
    void ClearOldDataAndWriteNewOne(const std::string& userId, const std::vector<StorageObject>& records);
    void Dispose();  // saves first

    // Called when the server's copies have replaced records while the game runs: everything has to be loaded again.
    std::function<void()> OnReplaced;
    // Whether the server's copies may replace records now.
    std::function<bool()> CanReplace;

private:
    void Install(std::unique_ptr<ServerBaseData> record, std::function<void()> onLoaded);
    void Fill(ServerBaseData& record);
    void Register(ServerBaseData& record);
    void Flush();
    void FlushLocal();
    void Detach();
    void TakeReplaced(const std::vector<std::string>& keys);

    const std::shared_ptr<NakamaStorage> _storage;
    const std::shared_ptr<DataReader> _reader;
    const std::shared_ptr<DataWriter> _writer;
    std::vector<std::string> _keys;  // in the order of their installation
    OrderedMap<const Type*, std::unique_ptr<ServerBaseData>> _records;
    OrderedMap<const Type*, std::function<void()>> _loadDataCallbacks;
    std::vector<const Type*> _queue;
    std::vector<std::unique_ptr<ServerBaseData>> _detached;  // replaced; their functions may still run
    bool _isLoaded = false;
    std::optional<std::string> _localFile;  // will be written at the end of the frame
};

}  // namespace ombrik
