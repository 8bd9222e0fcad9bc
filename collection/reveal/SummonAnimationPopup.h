#pragma once

#include <functional>
#include <vector>

#include "collection/reveal/SummonView.h"
#include "collection/summon/SummonResult.h"
#include "framework/popups/Popup.h"

namespace ombrik {

class Button;
class PurchaseButton;

// Deals the summoned cards. A single one lies face up; of several the player turns over one by one, or all at once.
class SummonAnimationPopup : public Popup {
    DESCRIBED_CLASS(SummonAnimationPopup, Popup)

public:
    using Repeat = std::function<void(PurchaseButton&)>;  // makes that button offer the same summon again

    void Initialize(const SummonResult& result, Vec3 cardOrigin, const Repeat& repeat);
    void Anim();  // deals the same cards once more
    const std::vector<Ref<SummonView>>& SummonViews() const { return _summonGearViews; }

    bool ShouldTriggerCloseEvent = true;  // false when another summon follows
    bool RevealClickTriggered = false;    // the player sees all cards, or will at once

    void OnDestroyed() override;

protected:
    void OnBackdropClick() override;

private:
    Routine Deal();
    void SpawnCard(const RewardData& reward, const Ref<SceneObject>& slot);
    void Revealed();
    bool IsMulti() const { return _result.Rewards.size() > 1; }
    void ShowHint();

    Ref<SceneObject> _singleCardRoot;
    std::vector<Ref<SceneObject>> _cardSpawnPoints;
    Ref<SummonView> _summonGearView, _summonGxpView;
    Ref<Image> _background;
    Ref<Text> _bottomText, _newGearSummonedText;
    Ref<PurchaseButton> _purchaseButton;
    Ref<AudioSource> _spawnCardAudioSource;
    Easing _backgroundEase = Ease::OutBack;
    float _backgroundFadeDuration = 0.4f;
    float _backgroundAlpha = 0.75f;
    bool _startingFromBottom = false;
    bool _sortByRarity = true;
    float _delayBetweenItems = 0.2f;
    float _drawDuration = 0.25f, _rotationDuration = 0.25f, _scaleDuration = 0.5f;
    Easing _rotationEase = Ease::OutQuad, _scaleEase = Ease::OutQuad, _moveEase = Ease::OutQuad;
    float _glowDelay = 0, _glowSpeed = 0.25f;
    float _appearanceTiltMax = 10;
    float _singleCardScaleModifier = 1.5f, _multiCardScaleModifier = 1;
    HoverData _hoverInfos;

    SummonResult _result;
    Vec3 _cardOrigin;
    bool _canTap = false;
    bool _canRepeat = false;
    int _hiddenCount = 0;
    std::vector<Ref<SummonView>> _summonGearViews;
    ScopedConnection _repeated;
};

// Explains what becomes of gears that the player owns already.
class DuplicateInfoPopup : public Popup {
    DESCRIBED_CLASS(DuplicateInfoPopup, Popup)

public:
    const Ref<Button>& CloseButton() const { return _close; }

private:
    Ref<Button> _close;
};

}  // namespace ombrik
