#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "run/config/BossAndRevive.h"

namespace ombrik {

class BossModeService;
class NakamaManager;
class RemoteConfigService;

// Decides whether the player can continue a lost run for a price.
class ReviveMechanicService : public Service {
    DESCRIBED_CLASS(ReviveMechanicService, Service)

public:
    bool ReviveIsAvailable() const;  // in the campaign; partly by chance, so ask only once for each loss
    // The settings for a boss run; null if it can't be continued.
    Ref<BossModeReviveConfig> ReviveIsAvailableInBossMode() const;

private:
    Inject<BossModeService> _bossModeService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
};

}  // namespace ombrik
