/*
 * Shows one reward as a card that can lie face down, be turned by a tap or a stroke, and sway.
 * Initialize picks the rarity that colours the effects and calls the subclass's Show, which fills
 * the face and may prepare an experience amount. Reveal turns the card in two halves, after which
 * Landed marks it revealed, starts the effects and raises OnRevealed. A card dealt face up skips
 * that path and bursts its experience at once. Initialize has to come first, since the sounds and
 * rays read the rarity.
 */
#include "collection/reveal/SummonView.h"

#include <algorithm>

#include "collection/gears/CardPopUp.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/popups/GearPopups.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/views/UIService.h"
#include "items/NumberExtension.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardLook.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Noise.h"
#include "platform/data/Random.h"
#include "platform/input/Input.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(HoverData, RotationAmplitude, PositionAmplitude, RotationSpeed, PositionSpeed)
DESCRIBE(SummonView, _itemView, _gxpAmount, _rotateParent, _hiddenImage, _cardFrame, _hiddenGlow, _glowImage,
         _imagesToColor, _button, _onTapParticles, _mirrorImage, _mirrorSpeed, _flipSource, _revealSource,
         _burst)
DESCRIBE(SummonGearView, _newGearDisplay, _knownGearDisplay)
DESCRIBE(SummonGxpView, _bgRarity)

void SummonView::OnCreated() { _button->Clicked.Add(this, &SummonView::TurnOver); }

void SummonView::Initialize(const RewardData& reward, bool isHidden, bool isBroken) {
    _isRevealed = !isHidden;
    _item = reward.Item;
    _rarity = RarityWith(reward.Options, reward.Item->Rarity());
    _hiddenImage->SetActive(isHidden);
    _itemView->Owner()->SetActive(!isHidden);
    _mirrorImage->SetActive(false);
    _gxpAmount->Owner()->SetActive(false);
    // Has to precede BurstExperience below, which does nothing unless Show has called
    // ShowExperience.
    Show(reward, _rarity, isBroken);
    for (const auto& image : _imagesToColor) image->SetColor(_rarity->Colors.BackgroundColor);
    for (const auto& particles : _onTapParticles) {
        particles->Stop();
        particles->StartColor = _rarity->Colors.VFXColor;
        // Multiplies the value already there, 10 becoming 30 at order 3, and so counts on running
        // once per card.
        particles->Burst *= _rarity->Order;  // none for common cards
    }
    _glowImage->SetColor(_rarity->Colors.OuterGlowColor);
    // The colour is set now with no alpha, so that TweenGlow and Flash need to change the alpha
    // only.
    _hiddenGlow->SetColor(_rarity->Colors.OuterGlowColor.WithAlpha(0));
    _burst->SetActive(false);
    if (isHidden) {
        _cardFrame->SetColor(_rarity->Colors.OutlineColor);
        _glowImage->SetAlpha(0);
    } else {
        Tween::Fade(_glowImage, 0, 1).SetDelay(0.5f);
        BurstExperience();
    }
}

void SummonView::SetRotation(Vec3 degrees) {
    _rotateParent->SetLocalRotation(Quaternion::FromEuler(degrees));
}
Tween SummonView::TweenRotation(Vec3 degrees, float seconds, Easing ease) {
    return Tween::LocalRotate(_rotateParent, degrees, seconds).SetEase(ease);
}
void SummonView::TweenGlow(float alpha, float seconds) {
    Tween::Fade(_hiddenGlow, alpha, seconds).SetEase(Ease::InQuad);
}

void SummonView::TurnOver() {
    if (_isRevealed)
        OnClickedRevealed();
    else
        Reveal();
}

void SummonView::OnPointerMove(const PointerEvent& event) {
    // Move events keep coming while the pointer strokes the card; Reveal ignores those after the
    // first.
    if (Input::IsPointerHeld()) Reveal();
}

void SummonView::Reveal(float volume) {
    // The exchange sets the flag and returns its former value, so the first call passes and later
    // ones during the turn leave. Landed clears it once _isRevealed guards instead.
    if (_isRevealed || std::exchange(_isRevealing, true)) return;
    _flipSource->Play();
    // At 90 degrees the card stands edge-on, so the back can be swapped for the face unseen. Two
    // quarters of a second make the whole turn.
    TweenRotation({0, 90, 0}, 0.25f, Ease::InQuad).SetRealTime().OnComplete([this, volume] {
        PlayRevealSound(volume);
        _hiddenImage->SetActive(false);
        _itemView->Owner()->SetActive(true);
        TweenGlow(0, 0.5f);
        TweenRotation({0, 0, 0}, 0.25f, Ease::OutQuad).SetRealTime().OnComplete([this] { Landed(); });
    });
}

void SummonView::PlayRevealSound(float volume) const {
    if (_rarity->CardRevealAudioClip) _revealSource->PlayOneShot(_rarity->CardRevealAudioClip, volume);
}

void SummonView::ThrowSparks() const {
    for (const auto& particles : _onTapParticles) {
        particles->Clear();
        particles->Play();
    }
}

void SummonView::Landed() {
    ThrowSparks();
    _mirrorImage->SetActive(true);
    const auto mirror = RectTransform::Of(*_mirrorImage);
    // The gleam starts 200 units left of its anchor, crosses to 200 on the right and is then
    // hidden again.
    mirror->SetAnchoredPosition({-200, 0});
    Tween::AnchoredMove(mirror, Axis::X, 200, _mirrorSpeed).SetDelay(0.15f).OnComplete([this] {
        _mirrorImage->SetActive(false);
    });
    _isRevealed = true;
    // From here Update may rotate the card again. BeginToSway restarts the strength at zero in the
    // same step, or the card would jump out of its resting position.
    _isRevealing = false;
    BeginToSway();
    // Serves a card that was marked best before it landed; for one already revealed, SetBest does
    // this itself.
    if (_isBest) Burst();
    BurstExperience();
    OnRevealed.Raise(_item);
}

void SummonView::SetBest() {
    constexpr float untilItLies = 0.25f;
    _isBest = true;
    // A card still face down gets its effects from Landed. One that lies face up never passes
    // through Reveal, so the sound and sparks are made up for below.
    if (!_isRevealed) return;
    Tween::DelayedCall(untilItLies,
                       [this] {
                           PlayRevealSound(1);
                           ThrowSparks();
                           Burst();
                       })
        .SetRealTime()
        .BindTo(this);
}

void SummonView::Burst() {
    constexpr float growthPerRarity = 0.4f;
    if (_rarity->Order == 0) return;
    // At order 3 the rays are scaled to 1.2. Order 0 would give a size of zero and has left above.
    const float size = growthPerRarity * static_cast<float>(_rarity->Order);
    _burst->SetLocalScale({size, size, 1});
    for (const auto& image : _burst->GetComponentsInChildren<Image>(true))
        image->SetColor(_rarity->Colors.CardColor);
    _burst->SetActive(true);
    Tween::Scale(_rotateParent, 0.2f, 0.45f).AsPunch(1, 0);
}

void SummonView::Flash() {
    // The two glows overlap briefly: the first is gone after 0.35 seconds, while the second begins
    // to rise at 0.3.
    _hiddenGlow->SetAlpha(1);
    Tween::Fade(_hiddenGlow, 0, 0.35f).SetEase(Ease::InOutExpo);
    _glowImage->SetAlpha(0);
    Tween::Fade(_glowImage, 1, 0.5f).SetDelay(0.3f);
}

void SummonView::SetInHoveringMode(const HoverData& hover) {
    _hoverInfos = hover;
    _isHovering = true;
    BeginToSway();
}

void SummonView::BeginToSway() {
    _swaysSince = Clock::UnscaledTime();
    // A row of the noise between two lines of its grid: on them it rests now and then.
    _noiseRow = static_cast<float>(Random::Looks().Below(1000)) + 0.4f;
}

void SummonView::Update() {
    // During a turn the sway would overwrite the rotation that the tween sets. Cards lying face
    // down do sway.
    if (!_isHovering || _isRevealing) return;
    constexpr double secondsUntilItSways = 0.5;  // or it would jump
    const double now = Clock::UnscaledTime();
    const float noise = PerlinNoise(_noiseRow, static_cast<float>(now) * _hoverInfos.RotationSpeed);
    const auto strength = static_cast<float>(std::min((now - _swaysSince) / secondsUntilItSways, 1.0));
    // Noise runs from about 0 to 1 and is stretched to -1 to 1. With an amplitude of 10 degrees,
    // noise of 0.75 and 0.25 seconds gone, this gives 10 * 0.5 * 0.5 = 2.5 degrees.
    SetRotation(_hoverInfos.RotationAmplitude * (2 * noise - 1) * strength);
}

void SummonView::ShowExperience(double amount, int size) {
    _hasExperience = true;
    // The size applies to the icon alone; its tag closes before the number.
    _gxpAmount->SetText(Format("<size={0}><sprite={1}></size>+{2}", size,
                               GetWallet()->Get(ItemNames::Gxp)->SpriteIndex,
                               NumberExtension::Format(amount, 1)));
}

void SummonView::BurstExperience() {
    constexpr int icons = 10;
    if (!_hasExperience) return;
    // The number appears even without the flight service. The icons are a fixed ten, whatever the
    // amount.
    _gxpAmount->Owner()->SetActive(true);
    if (const auto flight = FlyingCurrencyService::Instance())
        flight->BurstCurrency(icons, Vec2::Of(Owner()->Position()), ItemNames::Gxp);
}

// Gears

void SummonGearView::Show(const RewardData& reward, const Ref<RaritySO>& rarity, bool isBroken) {
    // The item has to be a Gear: the cast gives null for anything else, and the broken case below
    // dereferences it.
    const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
    const auto view = _itemView.As<GearView>();
    view->Initialize(gear);
    view->HideNotif();
    view->HideNewNotif();
    _hasBeenBroken = isBroken;
    if (!isBroken) return;
    view->SetDeactivatedMaterial(true);
    ShowExperience(GetGearService()->UpgradeSystem().GetGxpBreakAmount(*gear), 80);
}

void SummonGearView::ActivateNewItem(bool isNew, bool isAlone) {
    constexpr float sizeInLargeCard = 0.5f;  // what it is good for matters less than who has come
    // With experience cards no gear is fed to another.
    const bool mayBeFed = !_hasBeenBroken && !GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate;
    // A new gear never gets the other sign, and a known one that can't be fed gets neither.
    _newGearDisplay->SetActive(isNew);
    _knownGearDisplay->SetActive(!isNew && mayBeFed);
    if (isAlone) _knownGearDisplay->SetLocalScale({sizeInLargeCard, sizeInLargeCard, 1});
}

void SummonGearView::OnClickedRevealed() {
    if (_hasBeenBroken) return;
    const auto data = std::make_shared<CardPopUpViewData>();
    data->AssociatedGear = std::dynamic_pointer_cast<Gear>(_item);
    data->ScriptableGear = data->AssociatedGear->GearSettings;
    GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
}

// Everything else

void SummonGxpView::Show(const RewardData& reward, const Ref<RaritySO>& rarity, bool isBroken) {
    _itemView->Initialize(*reward.Item);
    _bgRarity->SetSprite(rarity->GxpCardBg ? rarity->GxpCardBg : rarity->CardBg);
    ShowExperience(reward.Amount, 50);
    const auto& cards = GetGearService()->Settings->GxpByRarity;
    const auto order = static_cast<std::size_t>(rarity->Order);
    // The rarity's order is the index into the cards. With four cards, orders 0 to 3 find one; a
    // higher order gives null, and a tap on the revealed card then does nothing.
    _card = order < cards.size() ? cards[order] : nullptr;
}

void SummonGxpView::OnClickedRevealed() {
    if (_card) GxpPopup::Show(_card);
}

}  // namespace ombrik
