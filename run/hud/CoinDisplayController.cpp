/*
 * Keeps the shown number behind the purse by the coins that haven't arrived yet. Collected coins
 * start a burst of particles, and each arrival at the attractor refreshes the number and plays a
 * sound. Coins still on the battlefield are held back through a pending count, which callers raise
 * and the wave-end burst lowers. Separately, wave, shop and state events drive the entrance
 * animation and hide the counter in the lobby.
 */
#include "run/hud/CoinDisplayController.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "common/components/AudioSourceVariable.h"
#include "common/utility/NumberConverter.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/IWave.h"

namespace ombrik {

DESCRIBE(CoinDisplayController, (_particleImage, Optional), _particleImageBurst, _particleImageWaveEnd,
         _attractor, (_displayText, Optional), _source, (_entranceAnimator, Optional),
         (_premiumVariantRoot, Optional), (_amountChanged, Optional), _amountChangedMoveDistance,
         _amountChangedMoveDuration, _amountChangedFadeDuration)

void CoinDisplayController::OnCreated() {
    _active = this;
    if (!_amountChanged) return;
    _amountChangedInitialLocalPosition = _amountChanged->Owner()->LocalPosition();
    _amountChanged->Owner()->SetActive(false);
}

void CoinDisplayController::OnFirstFrame() {
    if (_particleImage) _attractor->AddParticleSystem(_particleImage);
    _attractor->AddParticleSystem(_particleImageBurst);
    _attractor->AddParticleSystem(_particleImageWaveEnd);
    _attractor->ParticleArrived.Add(this, &CoinDisplayController::PayDownOutstanding);
    const auto purse = GameWorldStatsManager::Instance();
    purse->OnCoinsCollected.Add(this, &CoinDisplayController::CoinsCollected);
    // A change of the purse also leaves out what is still flying, or the number would jump ahead
    // of the icons.
    purse->OnCoinsChanged.Add(this,
                              [this](float coins) { UpdateDisplayValue(RoundToInt(coins) - Outstanding()); });
    const auto bus = GetNotificationService();
    bus->Subscribe(NotificationGameplay::WaveFinished, this, &CoinDisplayController::WaveFinished);
    bus->Subscribe(NotificationGameplay::ShopOpened, this, &CoinDisplayController::ShopOpened);
    bus->Subscribe(NotificationGameplay::ShopClosed, this, &CoinDisplayController::ShopClosed);
    const auto states = GameStateManager::Instance();
    states->OnStateChanged.Add(this, &CoinDisplayController::StateChanged);
    // The event reports only later changes, so the current state is applied by hand.
    StateChanged(states->CurrentGameState());
    UpdateDisplayValue(purse->Coins());
}

void CoinDisplayController::OnDestroyed() {
    // A newer instance may have taken over the static reference by now, and must keep it.
    if (_active == this) _active = nullptr;
}

// The displayed number

// The number of coins that are on their way to the counter. Those of the end of a wave are pending until they
// leave the ground.
int CoinDisplayController::Outstanding() const {
    // Particles of the wave-end burst aren't counted. With 10 icons flying, 5 coins pending and
    // 100 in the purse, the counter shows 85.
    return (_particleImage ? _particleImage->ParticleCount() : 0) + _particleImageBurst->ParticleCount() +
           _pendingWorldCoins;
}

void CoinDisplayController::UpdateDisplayValue(int coins) {
    // Spending while icons fly can push the difference below zero: 3 coins less 10 outstanding
    // would be -7, and 0 is shown.
    if (_displayText) _displayText->SetText(NumberConverter::ReturnIdleMoneyString(std::max(0, coins), 2));
}

void CoinDisplayController::Refresh() {
    const int coins = GameWorldStatsManager::Instance()->Coins(), outstanding = Outstanding();
    // With 100 coins, 2 outstanding show 98, but 1 outstanding shows 100 rather than 99.
    UpdateDisplayValue(outstanding == 1 ? coins : coins - outstanding);  // the last coin is just arriving
}

void CoinDisplayController::PayDownOutstanding() {
    Refresh();
    _source->Play();
}

void CoinDisplayController::ResetPendingWorldCoins() {
    _pendingWorldCoins = 0;
    Refresh();
}

// Flying coins

void CoinDisplayController::CoinsCollected(Vec2 screenPosition, int amount, CoinSource source) {
    if (source != CoinSource::GENERIC) return;
    Burst(_particleImageBurst, screenPosition, amount);
    Refresh();
}

void CoinDisplayController::PlayWaveEndBurstFromPosition(Vec2 screenPosition, int amount) {
    // Clamped, so releasing more than was announced can't leave a negative count that would raise
    // the displayed number. The arriving particles refresh the text.
    _pendingWorldCoins = std::max(0, _pendingWorldCoins - amount);
    Burst(_particleImageWaveEnd, screenPosition, amount);
}

void CoinDisplayController::Burst(const Ref<ParticleSystem>& coins, Vec2 screenPosition, int amount) {
    coins->Owner()->SetPosition(screenPosition);
    // One icon stands for one coin up to the cap. Of 50 coins 35 fly, and since Outstanding counts
    // icons, the other 15 show at once.
    coins->Emit(std::min(amount, MAX_COINS_PER_BURST));
}

void CoinDisplayController::ShowAmountGained(int amount) {
    if (amount < 1 || !_amountChanged) return;
    const auto text = _amountChanged->Owner();
    text->SetLocalPosition(_amountChangedInitialLocalPosition);
    _amountChanged->SetText(Format("+{0}", amount));
    _amountChanged->SetAlpha(1);
    // An earlier sequence would otherwise go on moving and fading the same text, and its last
    // callback would hide the new amount.
    _amountChangedSequence.Kill();
    TweenSequence sequence;
    // With the default durations this takes 0.7 + 0.7 + 0.5 = 1.9 seconds, the first 0.7 of them
    // before the text is activated.
    sequence.AppendInterval(0.7f)
        .AppendCallback([text] { text->SetActive(true); })
        .Append(Tween::LocalMove(text, Axis::Y,
                                 _amountChangedInitialLocalPosition.Y + _amountChangedMoveDistance,
                                 _amountChangedMoveDuration)
                    .SetEase(Ease::OutSine))
        .Append(Tween::Fade(_amountChanged, 0, _amountChangedFadeDuration))
        .AppendCallback([text] { text->SetActive(false); });
    sequence.BindTo(this);
    _amountChangedSequence = sequence;
}

// Entrance and exit

void CoinDisplayController::PlayEntranceAnimation(bool enters) {
    // Repeated requests are ignored, so a shop that opens after a won wave doesn't replay the
    // entrance. A forced hide blocks entering but never leaving.
    if (!_entranceAnimator || enters == _isShowing || (enters && _forcedHidden)) return;
    _isShowing = enters;
    // A trigger stays set until a transition uses it, so a leftover opposite one could reverse
    // this animation later.
    _entranceAnimator->ResetTrigger(enters ? "TriggerOut" : "TriggerIn");
    _entranceAnimator->SetTrigger(enters ? "TriggerIn" : "TriggerOut");
}

void CoinDisplayController::SetForcedHidden(bool isHidden) {
    // Lifting the ban doesn't bring the counter back by itself; that takes the next call that lets
    // it enter.
    _forcedHidden = isHidden;
    if (isHidden) PlayEntranceAnimation(false);
}

void CoinDisplayController::SetShopVariant(bool isPremium) {
    if (_premiumVariantRoot) _premiumVariantRoot->SetActive(isPremium);
}

void CoinDisplayController::WaveFinished(NotificationEventData data) {
    if (data.GetValue<CompletionStatus>("status") == CompletionStatus::SUCCESS) PlayEntranceAnimation(true);
}

void CoinDisplayController::StateChanged(GameState state) {
    const bool isLobby = GameStateManager::IsLobby(state);
    // The lobby ends a forced hide, so it doesn't carry over into the next run.
    if (isLobby) _forcedHidden = false;
    Owner()->SetActive(!isLobby);
}

}  // namespace ombrik
