#pragma once

#include <vector>

#include "commerce/offers/SaveHandler.h"
#include "platform/core/Ref.h"

namespace ombrik {

class NakamaServer;
class Timer;
struct FeatureInstanceListResp;
struct PLParams;

// Knows which live features the game server runs for this player.
class FeatureInstancesManager : public Object {
    DESCRIBED_CLASS(FeatureInstancesManager, Object)

public:
    explicit FeatureInstancesManager(Ref<NakamaServer> server);

    // Once all services are initialised.
    void OnServicesPostInitialization();
    // Returns at once; the answer replaces the definitions when it comes. One that is announced asks again when it begins.
    void FetchActiveLiveFeaturesAsync();
    const std::vector<LiveFeatureDefinition>& GetLiveFeaturesDefinitions() const { return _definitions; }

private:
    static PLParams GetPLParams();
    void ApplySnapshot(const FeatureInstanceListResp& answer);
    void OnTimerComplete(Timer&) { FetchActiveLiveFeaturesAsync(); }
    void OnLocalFeatureTerminated(LiveFeatureDefinition feature) { std::erase(_definitions, feature); }

    const Ref<NakamaServer> _server;
    std::vector<LiveFeatureDefinition> _definitions;
};

}  // namespace ombrik
