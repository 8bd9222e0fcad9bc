#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "liveops/instances/FeatureHandle.h"
#include "platform/core/Announcement.h"
#include "platform/scene/Owned.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class FeatureUnlockerService;
class IBattlePassProgressProvider;
class MainBattlePassInstance;
class MinorRestrictionService;
class NakamaManager;
class Timer;
class TimerManager;
struct ProductReceivedInfo;

DESCRIBED_ENUM(BattlePassPhase, Inactive, Active,
               Grace)  // open rewards can be claimed, but nothing more can be earned

// The passes that are running: the season's, which it creates by itself, and the tower's.
class BattlePassService : public Service {
    DESCRIBED_CLASS(BattlePassService, Service)

public:
    static constexpr const char* TOWER_BP_ID = "tower";
    static constexpr const char* MAIN_BP_ID = "main";
    static constexpr const char* MAIN_BP_UNLOCK_LOCK_ID = "MainBattlePassUnlock";

    ~BattlePassService() override;
    Task<> InitializeAsync() override;

    Ref<ABattlePass> Get(const std::string& id) const;  // null if it isn't running
    std::optional<int> GetTierValue(const std::string& id, int tier) const;
    bool IsMainBPUnlocked() const;
    bool IsXPEarningAllowed() const;
    // Whether the server hasn't told yet if there is a season, as after a start without a network. What a run earns then
    // stays pending.
    bool IsWaitingForSeason() const;
    BattlePassPhase GetPhase(const std::string& id) const;
    BattlePassPhase GetPhase(const Ref<ABattlePass>& pass) const;
    std::optional<DateTime> TryGetPhaseEndUtc(const Ref<ABattlePass>& pass) const;  // only a season has one
    Announcement<> OnPhaseChanged;

    void AddMainProgress(int xp);  // lost if there is no season
    // Creates the pass of a tower's event, which counts the won checkpoints. A second call for the same event
    // does nothing, unless the records have been loaded again.
    void BuildTowerBattlePass(const LiveFeatureDefinition& event, const BattlePassConfig& config,
                              std::shared_ptr<IBattlePassProgressProvider> progress);

    void Register(const std::string& id, Owned<ABattlePass> pass);
    void Unregister(const std::string& id);

private:
    struct Running {
        Owned<ABattlePass> Pass;
        std::optional<LiveFeatureDefinition> Feature;
        std::shared_ptr<LiveFeatureSave> Save;
    };

    FeatureHandle<MainBattlePassInstance>& MainHandle() const;
    void BuildMainBattlePass();
    void TryBuildMain();
    void ArmActiveEndTimer(const MainBattlePassInstance& season);
    void OnActiveEnded(Timer&);
    void End(const std::string& id);
    void OnFeatureTerminated(LiveFeatureDefinition feature);
    void OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded);
    void Keep(const std::string& id, Owned<ABattlePass> pass, const LiveFeatureDefinition& feature,
              std::shared_ptr<LiveFeatureSave> save);
    bool IsBuilt(const std::string& id, const LiveFeatureDefinition& feature,
                 const std::shared_ptr<LiveFeatureSave>& save) const;

    Inject<MinorRestrictionService> _minorRestrictionService;
    Inject<FeatureUnlockerService> _featureUnlockerService;
    Inject<NakamaManager> _nakamaManager;
    Inject<TimerManager> _timerManager;
    std::map<std::string, Running> _battlePasses;
    std::shared_ptr<Timer> _activeEndTimer;
    std::optional<LiveFeatureDefinition> _endedSeason;  // the latest
};

Ref<BattlePassService> GetBattlePassService();

}  // namespace ombrik
