#include <algorithm>

#include "platform/system/Device.h"
#include "server_client/local/Answers.h"
#include "server_client/messages/Accounts.h"

namespace ombrik::localServer {
namespace {

using Objects = std::map<std::string, StorageObject>;

// Of other players' objects, only these may be read.
constexpr std::string_view publicObjects[] = {"PlayerData/SharedData"};

template <class Message>
std::string NameOfObject(const Message& message) {
    if (message.Collection.value_or("").empty() || message.Key.value_or("").empty()) {
        throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "An object needs a collection and a key.");
    }
    return *message.Collection + '/' + *message.Key;
}

const StorageObject* FindObject(const LocalRequest& request, const std::string& userId,
                                const std::string& name) {
    for (const auto* accounts : {&request.State.Accounts, &request.World.OtherPlayers}) {
        const auto account = accounts->find(userId);
        if (account == accounts->end()) continue;
        const auto object = account->second.Objects.find(name);
        if (object != account->second.Objects.end()) return &object->second;
    }
    return nullptr;
}

}  // namespace

Json ReadStorageObjects(LocalRequest& request) {
    StorageObjects answer;
    for (const ReadStorageObjectId& id : request.Read<ReadStorageObjectsRequest>().ObjectIds) {
        const std::string name = NameOfObject(id);
        const std::string userId = id.UserId.value_or("");
        if (userId != request.UserId && std::ranges::find(publicObjects, name) == std::end(publicObjects)) {
            throw Refusal(GrpcStatusCode::PERMISSION_DENIED, "This object belongs to somebody else.");
        }
        if (const StorageObject* object = FindObject(request, userId, name))
            answer.Objects.push_back(*object);
    }
    return ToAnswer(answer);
}

// All or none: one object that has changed since the writer saw it stops the others too.
Json WriteStorageObjects(LocalRequest& request) {
    const auto message = request.Read<WriteStorageObjectsRequest>();
    for (const WriteStorageObject& written : message.Objects) {
        const StorageObject* kept = FindObject(request, request.UserId, NameOfObject(written));
        // Where nothing is kept, nothing can be lost, whatever the writer believes to have seen.
        if (kept && written.Version && *written.Version != kept->Version) {
            throw Refusal(GrpcStatusCode::INVALID_ARGUMENT,
                          "The object has another version: " + *written.Key);
        }
    }
    StorageObjectAcks answer;
    Objects& objects = request.ChangeAccount().Objects;
    for (const WriteStorageObject& written : message.Objects) {
        const std::string version = Device::NewUuid();
        objects[NameOfObject(written)] = {written.Collection,         written.Key, request.UserId,
                                          written.Value.value_or(""), version,     request.Now.ToIso()};
        answer.Acks.push_back({written.Collection, written.Key, version, request.UserId});
    }
    return ToAnswer(answer);
}

Json DeleteStorageObjects(LocalRequest& request) {
    std::vector<std::string> names;
    for (const auto& id : request.Read<DeleteStorageObjectsRequest>().ObjectIds)
        names.push_back(NameOfObject(id));
    for (const std::string& name : names) request.ChangeAccount().Objects.erase(name);
    return {Json::Members()};
}

Json CreateAccountTemplate(LocalRequest& request) {
    if (request.Read<CreateAccountTemplateDebugReq>().UserId != request.UserId) {
        throw Refusal(GrpcStatusCode::PERMISSION_DENIED, "Only one's own account can become a template.");
    }
    const std::string id = Device::NewUuid();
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
    Objects objects = found->second;
    for (auto& [name, object] : objects) {
        object.UserId = request.UserId;
        object.Version = Device::NewUuid();
        object.UpdateTime = request.Now.ToIso();
    }
    request.ChangeAccount().Objects = std::move(objects);
    return {Json::Members()};
}

}  // namespace ombrik::localServer
