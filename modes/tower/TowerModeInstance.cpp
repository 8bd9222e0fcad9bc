/*
 * Turns the server's "tower" event into an object with its battle pass. Only the pass is parsed
 * from the event's own text; floors and difficulty are looked up in the remote configuration on
 * each call.
 */
#include "modes/tower/TowerModeInstance.h"

#include "framework/RemoteConfigService.h"
#include "liveops/instances/BattlePassDispatcherBinding.h"
#include "modes/tower/TowerMode.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerModeInstance)

namespace {
const BattlePassDispatcherBinding::ConfigType<TowerModeInstance> type("tower");
}

TowerModeInstance::TowerModeInstance(const FeatureInstance& instance, const Ref<NakamaServer>& server,
                                     const std::string& config)
    : FeatureInstanceWrapper(instance, server) {
    try {
        // Bad text doesn't escape the constructor: MarkFailed keeps the exception instead.
        _battlePassRemoteConfig = ReadJson<BattlePassConfig>(config);
        MarkReady();
    } catch (...) {
        MarkFailed(std::current_exception());
    }
}

const TowerModeNakamaConfig& TowerModeInstance::TowerModeNakamaConfig() const {
    return GetRemoteConfiguration<ABTowerModeDifficulty>()->TowerModeNakamaConfig();
}

// Creating a TowerMode raises an InvalidOperationError while the tower isn't active.
std::shared_ptr<IMode> TowerModeInstance::GetMode() const { return std::make_shared<TowerMode>(); }

}  // namespace ombrik
