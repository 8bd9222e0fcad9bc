#pragma once

#include <limits>
#include <memory>
#include <string>

#include "framework/modes/Mode.h"
#include "framework/notifications/NotificationEvent.h"
#include "items/rewards/Rewards.h"
#include "platform/core/Task.h"
#include "run/towers/SiegeTowers.h"

namespace ombrik {

class AllyManager;
class EnemyManager;
class FightDetail;
class FtueWaveGate;
class GearController;
class GearInputController;
class IMode;
class IWave;
class IWaveImplementation;
class InterruptedRun;
class PurchaseShopController;
class RunRecorder;
class ScriptableGear;
class ShopWaveHook;
class StructureSpawnWaveHook;
class WaveService;

// A run: it turns the fights that the present mode has generated into waves, plays them, and ends in victory or defeat.
class Gameplay : public Mode {
    DESCRIBED_CLASS(Gameplay, Mode)

public:
    static constexpr const char* GearInfoPopupId = "GearInfoPopup";

    Gameplay();
    ~Gameplay() override;

    float GetFightProgress() const;
    void Revive(bool isPremiumRevive);
    void LoseExitToMainMenu();
    static void ExitToMainMenu();
    // For a run that is given up, whether it is being played or was interrupted. Saves it.
    static void CountAsLeft(IMode& mode);
    // Asks the player whether he means to give up a run of that mode, and says what it costs him.
    static std::string QuestionBeforeLeaving(const IMode& mode);

    // For developers.
    void CheatWinFight() { CompleteWaves(true, std::numeric_limits<int>::max()); }
    void CheatLoseFight() { CompleteWaves(false, 1); }
    void CheatWinWave(int wavesToSkip) { CompleteWaves(true, wavesToSkip); }

    void Update() override;
    void OnDestroyed() override;

protected:
    void OnEnterInternal() override;
    void OnExitInternal() override;

private:
    void Record();
    void FollowChips();
    void RaiseTowers();
    void ResetShopOffers() const;
    void ChooseNextPage() const;
    void BuildWaves();
    void CreateWave(const std::shared_ptr<FightDetail>& fight, const IWaveImplementation& implementation,
                    FtueWaveGate* gate);
    std::shared_ptr<IWave> ChooseWave(const std::shared_ptr<FightDetail>& fight,
                                      const std::shared_ptr<StructureSpawnWaveHook>& structure, bool isBoss,
                                      bool isLast) const;
    Ref<PurchaseShopController> ShopBefore(const FightDetail& fight) const;
    std::shared_ptr<ShopWaveHook> VisitBefore(const FightDetail& fight) const;
    Task<> RunLoopAsync(int startWave, bool isRevive);
    Task<> WinFight();
    void LoseFight();
    void GivePendingRewards(float fightPercent);
    void OnExitFight(NotificationEventData);
    void OnGearHeld(GearController& gear);
    void OnGearReleased();
    static void MuteGearRotation(bool mute);
    static void CollectCoins(int amount);
    void CompleteWaves(bool isWon, int count);

    Ref<AllyManager> _allyManager;
    Ref<EnemyManager> _enemyManager;
    int _premiumRevivePayout = 30;
    Ref<ScriptableGear> _premiumReviveGear;
    Ref<SceneObject> _cameraTracking;  // the battle camera follows it
    Ref<PurchaseShopController> _defaultShop;
    Ref<PurchaseShopController> _premiumShop;  // opens before fights with a structure
    Ref<SceneObject> _gameplayRoot;
    Ref<GearInputController> _gearInputController;
    Ref<HeroBuildingSettings> _heroBuildingSettings;

    SiegeTowers _towers;  // null in the usual run
    std::shared_ptr<WaveService> _waveService;
    std::shared_ptr<IMode> _currentMode;
    std::shared_ptr<InterruptedRun> _interrupted;  // until it goes on; null for a new run
    std::shared_ptr<RunRecorder> _recorder;        // null in a new player's first run, which begins anew
    bool _hasQuit = false;
    std::vector<PendingReward> _rewardsBeforeLoss;  // given back by a revive, such as trophies
};

}  // namespace ombrik
