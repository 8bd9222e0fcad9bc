#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "run/config/BossAndRevive.h"

namespace ombrik {

class BossModeService;
class NakamaManager;
class RemoteConfigService;

// Decides whether a lost run may go on for a price.
class ReviveMechanicService : public Service {
    DESCRIBED_CLASS(ReviveMechanicService, Service)

public:
    bool ReviveIsAvailable() const;  // in the campaign; by chance, so ask once for each loss
    // How a boss run goes on; null when it can't.
    Ref<BossModeReviveConfig> ReviveIsAvailableInBossMode() const;

private:
    Inject<BossModeService> _bossModeService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
};

}  // namespace ombrik
