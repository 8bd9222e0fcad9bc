#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "framework/RemoteConfigService.h"

namespace ombrik {

// A service that needs the remote configuration and has one step to initialise itself in.
class BaseService : public Service {
    DESCRIBED_CLASS(BaseService, Service)

public:
    Task<> InitializeAsync() override;

protected:
    virtual Task<> InitializeInternalAsync() = 0;
    const RemoteConfigService& RemoteConfig() const { return *_remoteConfigService; }

private:
    Inject<RemoteConfigService> _remoteConfigService;
};

}  // namespace ombrik
