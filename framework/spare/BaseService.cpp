/*
 * Runs the derived class's own step and then marks the service as initialised.
 */
#include "framework/spare/BaseService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BaseService, _remoteConfigService)

Task<> BaseService::InitializeAsync() {
    co_await InitializeInternalAsync();
    // Not reached if the step throws.
    _isInitialized = true;
}

}  // namespace ombrik
