#pragma once

#include <memory>
#include <unordered_map>

#include "common/IRemoteConfig.h"
#include "framework/IService.h"

namespace ombrik {

struct GrindleInitCallbackResult;

// Where the game reads its remote configuration: one shared record for each class of records, taken from the
// publisher SDK once, when that has finished initialising. Every described class that derives from
// IRemoteConfig is there.
class RemoteConfigService : public Service {
    DESCRIBED_CLASS(RemoteConfigService, Service)

public:
    // Waits for the SDK, for as long as that takes. A record whose remote values cannot be read is logged and
    // keeps its defaults.
    Task<> InitializeAsync() override;

    // The record of exactly that class; null, with an error in the log, when there is none.
    template <class T>
    Ref<T> GetRemoteConfiguration() const {
        return Find(T::StaticType()).template As<T>();
    }
    Ref<IRemoteConfig> Find(const Type& type) const;
    // Keeps a record under its own class, in place of an earlier one.
    void Register(std::unique_ptr<IRemoteConfig> remoteItem);

private:
    void OnSdkInitialized(GrindleInitCallbackResult result);

    std::unordered_map<const Type*, std::unique_ptr<IRemoteConfig>> _remoteConfigs;
    TaskSource<> _registered;
};

Ref<RemoteConfigService> GetRemoteConfigService();

// The record of the current context's service.
template <class T>
Ref<T> GetRemoteConfiguration() {
    return GetRemoteConfigService()->GetRemoteConfiguration<T>();
}

}  // namespace ombrik
