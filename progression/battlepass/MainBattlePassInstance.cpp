/*
 * Reads a season's configuration from text while the instance is constructed, and reports the
 * outcome by marking the instance ready or failed.
 */
#include "progression/battlepass/MainBattlePassInstance.h"

#include "liveops/instances/BattlePassDispatcherBinding.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MainBattlePassInstance)

namespace {
const BattlePassDispatcherBinding::ConfigType<MainBattlePassInstance> type("main");
}

MainBattlePassInstance::MainBattlePassInstance(const FeatureInstance& instance,
                                               const Ref<NakamaServer>& server, const std::string& config)
    : FeatureInstanceWrapper(instance, server) {
    // No exception leaves the constructor: after a failure the instance exists, carries the error,
    // and its configuration keeps the default values.
    try {
        _config = ReadJson<MainBattlePassConfig>(config);
        MarkReady();
    } catch (...) {
        MarkFailed(std::current_exception());
    }
}

}  // namespace ombrik
