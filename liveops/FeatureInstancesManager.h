#pragma once

#include <vector>

#include "liveops/SaveHandler.h"
#include "liveops/instances/FeatureCatalog.h"
#include "platform/core/Event.h"

namespace ombrik {

class Timer;

// Knows which live features the game server runs for this player. Each has a handle that says how it stands:
//
//     auto& tower = NakamaManager::Instance()->FeatureInstancesManager()->Get<TowerModeInstance>();
//     tower.Changed.Add(this, &TowerModeButton::Refresh);
//
// A wrapper class declares itself beside its definition, see SingleWrapperBinding.h and BattlePassDispatcherBinding.h.
class FeatureInstancesManager : public Object {
    DESCRIBED_CLASS(FeatureInstancesManager, Object)

public:
    explicit FeatureInstancesManager(Ref<NakamaServer> server);

    // Called once all services have been initialised.
    void OnServicesPostInitialization();
    // There is one handle for each wrapper class, as long as the game runs.
    template <class Wrapper>
    FeatureHandle<Wrapper>& Get() const {
        return _registry->Get<Wrapper>();
    }
    // Returns at once; the definitions are replaced when the answer comes. At the next start or end of a feature it asks
    // again by itself.
    void FetchActiveLiveFeaturesAsync();
    const std::vector<LiveFeatureDefinition>& GetLiveFeaturesDefinitions() const { return _definitions; }

private:
    static PLParams GetPLParams();
    Task<> ApplySnapshotAsync(FeatureInstanceListResp answer);
    void ScheduleAnticipationRefresh(const FeatureInstance& instance);
    void AskAfter(TimeSpan span);
    void OnTimerComplete(Timer&);
    void OnLocalFeatureTerminated(LiveFeatureDefinition feature);

    const Ref<NakamaServer> _server;
    const std::shared_ptr<FeatureRegistry> _registry = std::make_shared<FeatureRegistry>();
    FeatureCatalog _catalog;
    std::vector<LiveFeatureDefinition> _definitions;
    int _snapshotVersion = 0;
    std::shared_ptr<Timer> _nextQuestion;
};

}  // namespace ombrik
