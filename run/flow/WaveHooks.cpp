/*
 * Runs the steps around a fight as coroutines: the way of the camera, the checkpoint, the choice
 * of perks and the shop. Steps that wait for the player call Begin, hand a callback to their popup
 * or shop, and then suspend in WaitForEnd until that callback ends the step or the run is
 * cancelled. CompleteNow cuts a step short and can arrive while Execute is still suspended, so the
 * steps keep what they need to notice it.
 */
#include "run/flow/WaveHooks.h"

#include "actions/perks/PerkService.h"
#include "battlefield/stage/GameStateManager.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ContextVariables.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/InterruptedRun.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/ChapterSetupController.h"
#include "run/generation/FightDetail.h"
#include "run/generation/FightRules.h"
#include "run/hud/CheckpointPopup.h"
#include "run/hud/MiniBossCanvasController.h"
#include "run/hud/PerkSelectionPopup.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "run/towers/SiegeTowerEnemy.h"
#include "tutorial/FtueWaveGate.h"

namespace ombrik {

Task<> AWaitingWaveHook::WaitForEnd(CancellationToken run, std::function<void()> giveUp) {
    // A copy, so that the cancel callback can still end the wait when this hook no longer exists.
    const TaskSource<> end = _end;
    const auto cancelling = run.Register([end, giveUp = std::move(giveUp)] {
        giveUp();
        end.TrySetResult();  // in case `giveUp` didn't, because the object that ends this step has gone
    });
    co_await end.Task();
    // Cancelling also completes the wait, so this check is what keeps a cancelled run from going
    // on as if the step had ended normally.
    run.ThrowIfCancelled();
}

Task<> DeactivateEnemyTowerWaveHook::Execute(CancellationToken, bool) {
    if (_enemyTower) _enemyTower->Owner()->SetActive(false);
    return Task<>::Completed();
}

Task<> FtueWaveGateHook::Execute(CancellationToken run, bool) {
    return _gate.WaitIfClaimedAsync(std::move(run));
}
void FtueWaveGateHook::CompleteNow() { _gate.Release(); }

// Camera

Task<> TransitionWaveHook::Execute(CancellationToken run, bool) {
    GameStateManager::Instance()->SetGameState(GameState::Transition);
    GetNotificationService()->Notify(NotificationGameplay::TransitionStarted);
    // Without a rule the camera goes as far as StructureSpawnWaveHook places its first structure
    // ahead, so both have to use the same distance. A rule replaces the way entirely: direction
    // (0, 1, 0) and distance 12 give (0, 12, 0).
    Vec3 way{ContextVariables::OFFSET_PER_FIGHT, 0, 0};
    if (const auto* rule = _waveData->TryGetExtraFightRule<FightCameraTransitionComponent>()) {
        way = rule->GetCameraTransitionDirection() * rule->GetCameraTransitionDistance();
        if (rule->GetCameraTransition()) co_await rule->GetCameraTransition()->PlayTransitionAsync();
        run.ThrowIfCancelled();  // the scene may have been unloaded, and the camera with it
    }
    TweenSequence sequence;
    sequence.Append(Tween::Move(_cameraTracking, _cameraTracking->Position() + way, MOVE_DURATION)
                        .SetEase(Ease::InOutCirc));
    sequence.AppendInterval(0.5f);
    _sequence = sequence;
    // CompleteNow may have come during the transition awaited above, when this sequence didn't
    // exist yet; the flag makes up for it.
    if (_isSkipped) sequence.Complete();
    const auto cancelling = run.Register([sequence] { sequence.Complete(); });
    co_await sequence.Done();
}

void TransitionWaveHook::CompleteNow() {
    _isSkipped = true;
    _sequence.Complete();
}

// Popups

Task<> CheckpointWaveHook::Execute(CancellationToken run, bool isRevive) {
    const auto* rule = _waveData->TryGetExtraFightRule<FightCheckpointComponent>();
    if (isRevive || !rule || !rule->IsCheckpoint()) co_return;
    // The chest of the last floor opens on the way up: waits until the player has closed it.
    co_await tasks::Until([] { return !Popup::TryGetActive<MiniBossCanvasController>(); }, run);
    const auto popup = Popup::New<CheckpointPopup>().Build();
    co_await popup->AnimateAsync();
    // The popup may have gone while its animation was awaited.
    if (popup) popup->Close();
}

Task<> PerkSelectionWaveHook::Execute(CancellationToken run, bool) {
    const auto perks = CurrentMode()->TryGetModuleOfType<IPerkModeModule>();
    if (perks->PerkService().DropPool().empty()) co_return;  // the player has all perks
    Begin();
    const auto recorder = RunRecorder::Current();
    // Taking the flag also clears it, so perks that were paid for are handed on as paid only once.
    const bool arePaid = recorder && recorder->TakePaidPerks();
    _perkSelectionPopup =
        Popup::New<PerkSelectionPopup>()
            .OnOpen([=](PerkSelectionPopup& popup) { popup.Initialize(perks->PerkService(), arePaid); })
            .Build();
    // Noted at the moment of payment, so that a fight begun anew offers these perks again. The
    // recorder is looked up then, since there may be none.
    _perkSelectionPopup->RerollPaid.Add([] {
        if (const auto recorder = RunRecorder::Current()) recorder->KeepPaidPerks();
    });
    _perkSelectionPopup->PerkSelected.Add([this] { CompleteNow(); });
    co_await WaitForEnd(run, [this] { CompleteNow(); });
}

void PerkSelectionWaveHook::CompleteNow() {
    if (_perkSelectionPopup) _perkSelectionPopup->Close();
    End();
}

// Shop

Task<> ShopWaveHook::Execute(CancellationToken run, bool isRevive) {
    // The record serves one shop only: when this step runs again, the pointer is null and the shop
    // opens in the usual way.
    const auto interrupted = std::exchange(_interrupted, nullptr);
    // Comes before the delay, so that a skip during it is seen by IsOver below.
    Begin();
    const auto towers = GetRemoteConfiguration<ABTestingHeroBuildingConfig>();
    if (isRevive && towers->Enable && towers->StoreReappearDelay > 0)
        co_await tasks::DelayRealtime(towers->StoreReappearDelay, run);
    if (IsOver()) co_return;  // the step was skipped meanwhile
    if (const auto chapter = ChapterSetupController::Instance()) chapter->EnterShopMusic();
    GameStateManager::Instance()->SetGameState(GameState::Store);
    if (interrupted) interrupted->EnterShop();
    // A record without offerings still goes through EnterShop, but the shop then opens as for a
    // new visit.
    if (interrupted && interrupted->Record().ShopOfferings)
        _shop->OpenWithSavedOfferings([this] { End(); }, *interrupted->Record().ShopOfferings);
    else
        _shop->Open([this] { End(); });
    co_await WaitForEnd(run, [] {});  // the shop isn't closed here, since that would start a fight
}

void ShopWaveHook::CompleteNow() {
    if (_shop) _shop->Close(true);
    // Ends the step even if the shop hasn't been opened yet, and so has no callback that could do
    // it.
    End();
}

}  // namespace ombrik
