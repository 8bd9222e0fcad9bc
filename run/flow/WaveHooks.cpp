#include "run/flow/WaveHooks.h"

#include "common/RemoteConfigService.h"
#include "common/config/RunContentVariants.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "items/ContextVariables.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/GameStateManager.h"
#include "run/generation/ChapterSetupController.h"
#include "run/generation/FightDetail.h"
#include "run/generation/FightRules.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

Task<> AWaitingWaveHook::WaitForEnd(CancellationToken run, std::function<void()> giveUp) {
    const auto cancelling = run.Register(std::move(giveUp));
    co_await _end.Task();
    run.ThrowIfCancelled();
}

// Camera

Task<> TransitionWaveHook::Execute(CancellationToken run, bool) {
    GameStateManager::Instance()->SetGameState(GameState::Transition);
    GetNotificationService()->Notify(NotificationGameplay::TransitionStarted);
    Vec3 way{ContextVariables::OFFSET_PER_FIGHT, 0, 0};
    if (const auto* rule = _waveData->TryGetExtraFightRule<FightCameraTransitionComponent>()) {
        way = rule->GetCameraTransitionDirection() * rule->GetCameraTransitionDistance();
        if (rule->GetCameraTransition()) co_await rule->GetCameraTransition()->PlayTransitionAsync();
    }
    TweenSequence sequence;
    sequence.Append(Tween::Move(_cameraTracking, _cameraTracking->Position() + way, MOVE_DURATION)
                        .SetEase(Ease::InOutCirc));
    sequence.AppendInterval(0.5f);
    _sequence = sequence;
    const auto cancelling = run.Register([sequence] { sequence.Complete(); });
    co_await sequence.Done();
}

// Shop

Task<> ShopWaveHook::Execute(CancellationToken run, bool) {
    if (_skipShop) co_return;
    Begin();
    if (const auto chapter = ChapterSetupController::Instance()) chapter->EnterShopMusic();
    GameStateManager::Instance()->SetGameState(GameState::Store);
    if (_savedOfferings)
        _shop->OpenWithSavedOfferings([this] { End(); }, *_savedOfferings);
    else
        _shop->Open([this] { End(); });
    co_await WaitForEnd(run, [this] { CompleteNow(); });
}

void ShopWaveHook::CompleteNow() { _shop->Close(true); }

}  // namespace ombrik
