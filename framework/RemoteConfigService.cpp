/*
 * Fills a map from class to record once the SDK reports that it has initialised, and answers
 * lookups from that map. InitializeAsync only subscribes and hands out a task; OnSdkInitialized
 * completes it after going through all record classes, so lookups belong after that task has
 * finished.
 */
#include "framework/RemoteConfigService.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(IRemoteConfig)
DESCRIBE(RemoteConfigService)

Task<> RemoteConfigService::InitializeAsync() {
    if (_isInitialized) return Task<>::Completed();
    Grindle::SubscribeOnInitFinishedEvent(this, &RemoteConfigService::OnSdkInitialized);
    return _registered.Task();
}

void RemoteConfigService::OnSdkInitialized(GrindleInitCallbackResult) {
    for (const Type* type : Type::DerivedFrom(IRemoteConfig::StaticType()))
        Guarded(type->Name(), [&] { Register(Grindle::GetItemOrDefault(*type)); });
    _isInitialized = true;
    _registered.TrySetResult();
}

void RemoteConfigService::Register(std::unique_ptr<IRemoteConfig> remoteItem) {
    // Read before the move below empties the pointer. It is the record's dynamic class, so a
    // lookup by one of its base classes does not find it.
    const Type* type = &remoteItem->GetType();
    _remoteConfigs[type] = std::move(remoteItem);
}

Ref<IRemoteConfig> RemoteConfigService::Find(const Type& type) const {
    const auto found = _remoteConfigs.find(&type);
    if (found != _remoteConfigs.end()) return found->second.get();
    GetLogger().LogError("Remote Config of type " + type.FullName() + " is not registered!", {});
    return nullptr;
}

Ref<RemoteConfigService> GetRemoteConfigService() {
    static Ref<RemoteConfigService> running;  // cached, because each gear asks for it in every frame
    if (!running) running = BaseGameContext::Get<RemoteConfigService>();
    return running;
}

}  // namespace ombrik
