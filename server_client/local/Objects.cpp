/*
 * Reads, writes and deletes the objects stored for a player, and copies whole sets of them to and
 * from templates. Changes are made on a copy of the player's objects, which replaces the stored
 * set only when the entire list has been accepted. Each write or restore gives an object a new
 * version, by which a later write can tell whether the client has seen the latest one.
 */
#include "platform/system/Device.h"
#include "server_client/local/Answers.h"
#include "server_client/messages/Accounts.h"

namespace ombrik::localServer {
namespace {

// Of other players' objects, only this one may be read.
constexpr std::string_view PublicCollection = "PlayerData", PublicKey = "SharedData";

void CheckAddress(const auto& message) {
    if (message.Collection.value_or("").empty() || message.Key.value_or("").empty()) {
        throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "An object needs a collection and a key.");
    }
}

// Players with an account are searched first, then the authored ones. An unknown user simply has
// no objects, so reading from one finds nothing instead of being refused.
const StoredObjects& ObjectsOf(const LocalRequest& request, const std::string& userId) {
    for (const auto* accounts : {&request.State.Accounts, &request.World.OtherPlayers}) {
        const auto account = accounts->find(userId);
        if (account != accounts->end()) return account->second.Objects;
    }
    // Static, because a reference to it is returned and has to outlive the call.
    static const StoredObjects none;
    return none;
}

}  // namespace

// The result points into `objects`, so it is valid only until that entry is erased or the map goes
// away.
const StorageObject* FindObject(const StoredObjects& objects, const std::string& collection,
                                const std::string& key) {
    const auto keys = objects.find(collection);
    if (keys == objects.end()) return nullptr;
    const auto object = keys->second.find(key);
    return object == keys->second.end() ? nullptr : &object->second;
}

// Objects that don't exist are left out, so the answer can be shorter than the list of ids and
// must be matched by collection and key, not by index.
Json ReadStorageObjects(LocalRequest& request) {
    StorageObjects answer;
    for (const ReadStorageObjectId& id : request.ReadList<ReadStorageObjectId>("object_ids")) {
        CheckAddress(id);
        const std::string userId = id.UserId.value_or(request.UserId);
        if (userId != request.UserId && (id.Collection != PublicCollection || id.Key != PublicKey)) {
            throw Refusal(GrpcStatusCode::PERMISSION_DENIED, "This object belongs to somebody else.");
        }
        if (const auto* object = FindObject(ObjectsOf(request, userId), *id.Collection, *id.Key))
            answer.Objects.push_back(*object);
    }
    return ToAnswer(answer);
}

// Writes all objects or none: if one has changed since the client read it, none is written.
Json WriteStorageObjects(LocalRequest& request) {
    StorageObjectAcks answer;
    // A refusal further down leaves by exception before this copy is stored, which is what keeps
    // the state unchanged.
    StoredObjects objects = request.Account().Objects;
    for (const WriteStorageObject& written : request.ReadList<WriteStorageObject>("objects")) {
        CheckAddress(written);
        if (!written.Value) throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "An object needs a value.");
        // The search is in the copy, so it sees earlier writes of the same request. If one list
        // writes a key twice, both times with the version "a" that is stored, the first write
        // replaces "a" and the second is refused, and with it the whole request.
        const StorageObject* kept = FindObject(objects, *written.Collection, *written.Key);
        // An object that doesn't exist can be written with any version.
        if (kept && written.Version && *written.Version != kept->Version) {
            throw Refusal(GrpcStatusCode::INVALID_ARGUMENT,
                          "The object has another version: " + *written.Key);
        }
        const std::string version = Device::NewUuid();
        objects[*written.Collection][*written.Key] = {written.Collection, written.Key, request.UserId,
                                                      written.Value,      version,     request.Now.ToIso()};
        answer.Acks.push_back({written.Collection, written.Key, version, request.UserId});
    }
    request.ChangeAccount().Objects = std::move(objects);
    return ToAnswer(answer);
}

// Deleting something that doesn't exist is no error. A collection that loses its last object stays
// as an empty map, in which FindObject finds nothing.
Json DeleteStorageObjects(LocalRequest& request) {
    StoredObjects objects = request.Account().Objects;
    for (const DeleteStorageObjectId& id : request.ReadList<DeleteStorageObjectId>("object_ids")) {
        CheckAddress(id);
        const auto collection = objects.find(*id.Collection);
        if (collection != objects.end()) collection->second.erase(*id.Key);
    }
    request.ChangeAccount().Objects = std::move(objects);
    return {Json::Members()};
}

Json CreateAccountTemplate(LocalRequest& request) {
    if (request.Read<CreateAccountTemplateDebugReq>().UserId != request.UserId) {
        throw Refusal(GrpcStatusCode::PERMISSION_DENIED, "Only one's own account can become a template.");
    }
    const std::string id = Device::NewUuid();
    // The template is a copy, so later writes to the account don't alter it.
    request.Change().Templates[id] = request.Account().Objects;
    return ToAnswer(CreateAccountTemplateDebugResp{id});
}

Json RestoreAccountTemplate(LocalRequest& request) {
    const auto message = request.Read<RestoreAccountTemplateDebugReq>();
    if (message.DestinationUserId != request.UserId) {
        throw Refusal(GrpcStatusCode::PERMISSION_DENIED, "Only one's own account can be replaced.");
    }
    const auto found = request.State.Templates.find(message.TemplateId.value_or(""));
    if (found == request.State.Templates.end())
        throw Refusal(GrpcStatusCode::NOT_FOUND, "There is no such template.");
    // Copied again, so that the same template can be restored any number of times.
    StoredObjects objects = found->second;
    for (auto& [collection, keys] : objects) {
        for (auto& [key, object] : keys) {
            object.UserId = request.UserId;
            // With a new version, a write that still carries the version from before the restore
            // is refused instead of overwriting the restored object.
            object.Version = Device::NewUuid();
            object.UpdateTime = request.Now.ToIso();
        }
    }
    // This replaces the whole set: objects that the template lacks are gone afterwards.
    request.ChangeAccount().Objects = std::move(objects);
    return {Json::Members()};
}

}  // namespace ombrik::localServer
