/*
 * Gives the messages for reading, writing and deleting stored objects their snake_case keys. A
 * "version" that was read goes back with the next write, and the acknowledgement brings one again.
 */
#include "server_client/messages/Storage.h"

#include "platform/data/Describe.h"

namespace ombrik {

// Reads name a "user_id"; the ids for writing and deleting have none.
DESCRIBE(ReadStorageObjectId, (Collection, "collection"), (Key, "key"), (UserId, "user_id"))
DESCRIBE(ReadStorageObjectsRequest, (ObjectIds, "object_ids"))
DESCRIBE(StorageObject, (Collection, "collection"), (Key, "key"), (UserId, "user_id"), (Value, "value"),
         (Version, "version"), (UpdateTime, "update_time"))
DESCRIBE(StorageObjects, (Objects, "objects"))
DESCRIBE(WriteStorageObject, (Collection, "collection"), (Key, "key"), (Value, "value"), (Version, "version"))
DESCRIBE(WriteStorageObjectsRequest, (Objects, "objects"))
DESCRIBE(StorageObjectAck, (Collection, "collection"), (Key, "key"), (Version, "version"),
         (UserId, "user_id"))
DESCRIBE(StorageObjectAcks, (Acks, "acks"))
DESCRIBE(DeleteStorageObjectId, (Collection, "collection"), (Key, "key"))
DESCRIBE(DeleteStorageObjectsRequest, (ObjectIds, "object_ids"))

}  // namespace ombrik
