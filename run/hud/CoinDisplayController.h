#pragma once

#include "framework/notifications/NotificationEvent.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class AudioSourceVariable;
class ParticleAttractor;
class ParticleSystem;
class Text;
enum class CoinSource;
enum class GameState;

// The counter of the run's coins on the battle screen. The player owns coins as soon as they are earned, but the
// counter adds them only when they have flown there. Some lie on the battlefield until the end of the wave.
class CoinDisplayController : public Component {
    DESCRIBED_CLASS(CoinDisplayController, Component)

public:
    static constexpr int MAX_COINS_PER_BURST = 35;  // the most icons that fly at once

    static Ref<CoinDisplayController> Active() { return _active; }  // null without a battle screen

    // Coins on the battlefield; see WorldCoinDropEffect.
    int PendingWorldCoins() const { return _pendingWorldCoins; }
    void AddPendingWorldCoins(int amount) { _pendingWorldCoins += amount; }
    void ResetPendingWorldCoins();
    void PlayWaveEndBurstFromPosition(Vec2 screenPosition, int amount);
    void ShowAmountGained(int amount);

    void SetForcedHidden(bool isHidden);  // for tutorials
    void SetShopVariant(bool isPremium);
    void PlayEntranceAnimation(bool enters);
    void PayDownOutstanding();

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    int Outstanding() const;
    void Refresh();
    void CoinsCollected(Vec2 screenPosition, int amount, CoinSource source);
    void Burst(const Ref<ParticleSystem>& coins, Vec2 screenPosition, int amount);
    void UpdateDisplayValue(int coins);
    void StateChanged(GameState state);
    void WaveFinished(NotificationEventData data);
    void ShopOpened(NotificationEventData) { PlayEntranceAnimation(true); }
    void ShopClosed(NotificationEventData) { PlayEntranceAnimation(false); }

    static inline Ref<CoinDisplayController> _active;

    Ref<ParticleSystem> _particleImage;  // played by content
    Ref<ParticleSystem> _particleImageBurst;
    Ref<ParticleSystem> _particleImageWaveEnd;
    Ref<ParticleAttractor> _attractor;
    Ref<Text> _displayText;
    Ref<AudioSourceVariable> _source;
    Ref<Animator> _entranceAnimator;
    Ref<SceneObject> _premiumVariantRoot;
    Ref<Text> _amountChanged;
    float _amountChangedMoveDistance = 40;
    float _amountChangedMoveDuration = 0.7f;
    float _amountChangedFadeDuration = 0.5f;

    int _pendingWorldCoins = 0;
    bool _isShowing = false;
    bool _forcedHidden = false;
    Vec3 _amountChangedInitialLocalPosition;
    Tween _amountChangedSequence;
};

}  // namespace ombrik
