#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik {

// Stored objects: JSON texts that belong to a user, found by collection and key.

struct ReadStorageObjectId {
    DESCRIBED_RECORD(ReadStorageObjectId)
    std::optional<std::string> Collection;
    std::optional<std::string> Key;
    std::optional<std::string> UserId;
};

struct ReadStorageObjectsRequest {
    DESCRIBED_RECORD(ReadStorageObjectsRequest)
    std::vector<ReadStorageObjectId> ObjectIds;
};

struct StorageObject {
    DESCRIBED_RECORD(StorageObject)
    std::optional<std::string> Collection;
    std::optional<std::string> Key;
    std::optional<std::string> UserId;
    std::optional<std::string> Value;       // a JSON document
    std::optional<std::string> Version;     // changes with every write
    std::optional<std::string> UpdateTime;  // date and time with offset
};

struct StorageObjects {
    DESCRIBED_RECORD(StorageObjects)
    std::vector<StorageObject> Objects;
};

struct WriteStorageObject {
    DESCRIBED_RECORD(WriteStorageObject)
    std::optional<std::string> Collection;
    std::optional<std::string> Key;
    std::optional<std::string> Value;    // a JSON document
    std::optional<std::string> Version;  // the one last seen; empty when none was
};

struct WriteStorageObjectsRequest {
    DESCRIBED_RECORD(WriteStorageObjectsRequest)
    std::vector<WriteStorageObject> Objects;
};

struct StorageObjectAck {
    DESCRIBED_RECORD(StorageObjectAck)
    std::optional<std::string> Collection;
    std::optional<std::string> Key;
    std::optional<std::string> Version;
    std::optional<std::string> UserId;
};

struct StorageObjectAcks {
    DESCRIBED_RECORD(StorageObjectAcks)
    std::vector<StorageObjectAck> Acks;
};

struct DeleteStorageObjectId {
    DESCRIBED_RECORD(DeleteStorageObjectId)
    std::optional<std::string> Collection;
    std::optional<std::string> Key;
};

struct DeleteStorageObjectsRequest {
    DESCRIBED_RECORD(DeleteStorageObjectsRequest)
    std::vector<DeleteStorageObjectId> ObjectIds;
};

}  // namespace ombrik
