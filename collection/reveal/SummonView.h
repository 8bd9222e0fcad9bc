#pragma once

#include <vector>

#include "items/rewards/Rewards.h"
#include "platform/core/Event.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class AudioSource;
class Button;
class Image;
class RewardSO;
class ItemView;
class ParticleSystem;
class Text;

// How a card sways after it has landed.
struct HoverData {
    DESCRIBED_RECORD(HoverData)
    Vec3 RotationAmplitude;  // in degrees
    Vec3 PositionAmplitude;
    float RotationSpeed = 0;
    float PositionSpeed = 0;
};

// A summoned thing as a card, which may lie face down until the player turns it over.
class SummonView : public Component, public IPointerMoveHandler {
    DESCRIBED_CLASS(SummonView, Component)

public:
    void Initialize(const RewardData& reward, bool isHidden, bool isBroken);
    void Reveal(float volume = 1);  // of its sound
    void Flash();
    void SetInHoveringMode(const HoverData& hover);
    void SetRotation(Vec3 degrees);
    Tween TweenRotation(Vec3 degrees, float seconds, Easing ease);
    void TweenGlow(float alpha, float seconds);
    void SetBest();  // the best card of a summon: it gets rays of its own, the larger the rarer it is
    bool IsBest() const { return _isBest; }
    virtual void ActivateNewItem(bool isNew, bool isAlone) {}  // the only card of its summon, and large

    const Ref<ItemView>& SummonItemView() const { return _itemView; }
    Event<std::shared_ptr<Item>> OnRevealed;

    void OnCreated() override;
    void Update() override;
    void OnPointerMove(const PointerEvent& event) override;  // stroking over the cards turns them over

protected:
    virtual void Show(const RewardData& reward, const Ref<RaritySO>& rarity, bool isBroken) = 0;
    virtual void OnClickedRevealed() = 0;
    void ShowExperience(double amount, int size);  // it flies to its counter when the card is seen

    std::shared_ptr<Item> _item;
    Ref<ItemView> _itemView;
    Ref<Text> _gxpAmount;

private:
    void TurnOver();
    void Landed();
    void BeginToSway();
    void PlayRevealSound(float volume) const;
    void ThrowSparks() const;
    void BurstExperience();
    void Burst();

    Ref<SceneObject> _rotateParent;
    Ref<SceneObject> _hiddenImage;
    Ref<Image> _cardFrame, _hiddenGlow, _glowImage;
    std::vector<Ref<Image>> _imagesToColor;
    Ref<Button> _button;
    std::vector<Ref<ParticleSystem>> _onTapParticles;
    Ref<SceneObject> _mirrorImage;
    float _mirrorSpeed = 0.5f;
    Ref<AudioSource> _flipSource, _revealSource;
    Ref<SceneObject> _burst;

    Ref<RaritySO> _rarity;
    bool _isRevealed = false, _isRevealing = false, _isHovering = false, _hasExperience = false,
         _isBest = false;
    HoverData _hoverInfos;
    double _swaysSince = 0;
    float _noiseRow = 0;
};

class SummonGearView : public SummonView {
    DESCRIBED_CLASS(SummonGearView, SummonView)

public:
    void ActivateNewItem(bool isNew, bool isAlone) override;

protected:
    void Show(const RewardData& reward, const Ref<RaritySO>& rarity, bool isBroken) override;
    void OnClickedRevealed() override;

private:
    Ref<SceneObject> _newGearDisplay, _knownGearDisplay;
    bool _hasBeenBroken = false;
};

class SummonGxpView : public SummonView {
    DESCRIBED_CLASS(SummonGxpView, SummonView)

protected:
    void Show(const RewardData& reward, const Ref<RaritySO>& rarity, bool isBroken) override;
    void OnClickedRevealed() override;

private:
    Ref<RewardSO> _card;
    Ref<Image> _bgRarity;
};

}  // namespace ombrik
