#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "persistence/DataReader.h"

namespace ombrik {

struct StorageObjectAcks;
struct WriteStorageObject;

// Sends what has changed, in batches. The journal holds each text before it is sent, so a lost answer is no loss: the
// next read tells whether it has arrived. While the disk is full the server is the only one who keeps anything: then all
// goes in one piece.
class DataWriter : public std::enable_shared_from_this<DataWriter> {
public:
    static constexpr int WriteToCloudCooldownInSeconds = 15;
    static constexpr std::size_t WriteToCloudBatchSizeLimit = 15000;  // unless a single record has more

    DataWriter(std::shared_ptr<NakamaStorage> storage, std::shared_ptr<DataReader> reader,
               Ref<NakamaServer> server);

    // Starts sending if there is something to send, the server can be reached, and enough time has passed.
    void Tick();
    // Sends without waiting for that time. True once the server has everything.
    Task<bool> ForceWriteDataToCloud();

private:
    bool IsDone() const;
    Task<> SendAll();
    // Both return false if nothing more can be done now.
    Task<bool> SendNext();
    void NoteAsSent(const std::vector<WriteStorageObject>& batch);
    Task<bool> ReadAgain(std::vector<WriteStorageObject> batch);
    // Returns whether any of the batch has arrived.
    bool Acknowledge(const std::vector<WriteStorageObject>& batch, const StorageObjectAcks& answer);
    std::vector<std::string> KeysToReadFirst() const;
    std::vector<WriteStorageObject> NextBatch(std::size_t sizeLimit) const;

    const std::shared_ptr<NakamaStorage> _storage;
    const std::shared_ptr<DataReader> _reader;
    const Ref<NakamaServer> _server;
    double _lastTime = -WriteToCloudCooldownInSeconds;  // in real time since start-up
    bool _isSending = false;
};

}  // namespace ombrik
