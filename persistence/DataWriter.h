#pragma once

#include <memory>
#include <vector>

#include "persistence/DataReader.h"

namespace ombrik {

struct StorageObjectAcks;
struct WriteStorageObject;

// Sends all that has changed, in one request, and always with the wallet: the server writes all of it or nothing, and
// refuses it if the wallet isn't the one that we know. So nobody ever reads half a state, and whoever sends without
// having heard of another device changes nothing. What the player has changed goes with his level, see DataReader.
//
// The journal holds each text before it is sent, so a lost answer is no loss: the next read tells whether it has arrived.
// While the disk is full, the server is the only one who keeps anything.
class DataWriter : public std::enable_shared_from_this<DataWriter> {
public:
    static constexpr int WriteToCloudCooldownInSeconds = 15;

    DataWriter(std::shared_ptr<NakamaStorage> storage, std::shared_ptr<DataReader> reader,
               Ref<NakamaServer> server);

    // Every 15 seconds sends what the player has changed, or asks the server if that is due. What the game changes by
    // itself, such as pay that the lobby gives, waits until he touches the game.
    void Tick();
    // Sends everything at once. True once the server has it.
    Task<bool> ForceWriteDataToCloud();

private:
    bool IsDone() const;
    Task<> SendAll();
    // Both return whether the next batch can be sent.
    Task<bool> SendNext();
    Task<bool> ReadAgain(std::vector<WriteStorageObject> batch);
    void NoteAsSent(const std::vector<WriteStorageObject>& batch);
    // Returns whether any of the batch has arrived.
    bool Acknowledge(const std::vector<WriteStorageObject>& batch, const StorageObjectAcks& answer);
    std::vector<WriteStorageObject> NextBatch() const;

    const std::shared_ptr<NakamaStorage> _storage;
    const std::shared_ptr<DataReader> _reader;
    const Ref<NakamaServer> _server;
    double _lastTime = -WriteToCloudCooldownInSeconds;  // in real time since start-up
    bool _isSending = false;
    bool _isForced = false;  // also send what the game has changed by itself, until the server has everything
};

}  // namespace ombrik
