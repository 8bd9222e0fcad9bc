/*
 * Spins a row of pictures by moving each one to the left in every frame and sending those that run
 * out back to the right end. Initialize fills in the perk and starts the reel, and a delayed call
 * later hands the perk's icon to Stop, which just raises a flag. Turn acts on the flag when the
 * next picture wraps round. PlayStop then takes the reel over from Update, with a tween that
 * brings this picture to the middle, and has the card shown after a delay.
 */
#include "actions/perks/PerkRandomWheelView.h"

#include "actions/perks/PerkService.h"
#include "common/components/AudioSourceVariable.h"
#include "common/utility/MiscUtility.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(PerkRandomWheelView, _perkSelectionView, (_randomPerksParent, Optional),
         (_selectedPerkImage, Optional), _perkIconRandomPrefab, _iconsContainer, _randomSprites, _perksCount,
         _spacing, _resetPoint, _speed, _animationDelay, _stopDuration, _stopEase, _cardContainer,
         _cardStartPosition, _cardMoveDelay, _cardMoveDuration, _cardMoveEase, (_ticks, Optional),
         (_rests, Optional))

void PerkRandomWheelView::Initialize(std::shared_ptr<IPerk> selectedPerk,
                                     const std::vector<std::shared_ptr<Perk>>& pool,
                                     PerkSelectionView::OnClick onClick, int index) {
    _selectedPerk = std::move(selectedPerk);
    if (_randomPerksParent) _randomPerksParent->SetActive(!pool.empty());
    if (_randomPerksParent && !pool.empty()) {
        std::size_t i = 0;
        // The perks repeat if there are more pictures than perks: five pictures and a pool of
        // three show 0, 1, 2, 0, 1.
        for (const auto& image : _randomPerksParent->GetComponentsInChildren<Image>())
            image->SetSprite(pool[i++ % pool.size()]->Icon());
    }
    if (_selectedPerkImage) _selectedPerkImage->SetSprite(_selectedPerk->Icon());
    // Must be read before PlayAnimation, because Play moves the card away from its resting place.
    _cardEndPosition = _cardContainer->AnchoredY();
    _perkSelectionView->Initialize(_selectedPerk, std::move(onClick));
    PlayAnimation(index);
}

void PerkRandomWheelView::PlayAnimation(int index) {
    Play();
    // Later reels stop later: with a delay of 0.2, index 0 stops after 0.2 seconds and index 2
    // after 0.6.
    Tween::DelayedCall(static_cast<float>(1 + index) * _animationDelay, [this] {
        Stop(_selectedPerk->Icon());
    }).BindTo(this);
}

void PerkRandomWheelView::Play() {
    for (int i = 0; i < _perksCount; ++i) {
        const auto& icon = _icons.emplace_back(Instantiate(_perkIconRandomPrefab, _iconsContainer));
        icon->SetImage(RandomSprite());
        icon->RectTransform()->SetAnchoredX(static_cast<float>(i) *
                                            (icon->RectTransform()->Width() + _spacing));
    }
    _cardContainer->Owner()->SetActive(false);
    _cardContainer->SetAnchoredY(_cardEndPosition + _cardStartPosition);
    _stopFlag = false;
    _isTurning = true;
}

bool PerkRandomWheelView::ShowsCard() const { return _cardContainer->Owner()->IsActive(); }

void PerkRandomWheelView::Restart() {
    // The tween moves a picture that is destroyed below, so it has to end first.
    _stopping.Kill();
    for (const auto& icon : std::exchange(_icons, {})) Destroy(icon->Owner());
    Play();
}

void PerkRandomWheelView::Stop(Ref<Sprite> sprite) {
    _lastSprite = std::move(sprite);
    _stopFlag = true;
}

void PerkRandomWheelView::Update() {
    if (_isTurning) Turn(_speed * Clock::DeltaTime());
}

void PerkRandomWheelView::Turn(float way) {
    PerkIcon* last = nullptr;
    for (const auto& icon : _icons) {
        const auto place = icon->RectTransform();
        place->SetAnchoredX(place->AnchoredX() - way);
        if (place->AnchoredX() >= -_resetPoint) continue;
        // Adds the length of the whole reel instead of setting a fixed place, so the overshoot is
        // kept and the gaps stay even. Four pictures of width 100 with spacing 10: one at -112
        // goes to 328.
        place->SetAnchoredX(place->AnchoredX() +
                            (place->Width() + _spacing) * static_cast<float>(_perksCount));
        icon->SetImage(RandomSprite());
        if (_ticks) _ticks->Play();
        // Taking the flag back at once makes sure that one picture is chosen, even if several wrap
        // in the same step.
        if (std::exchange(_stopFlag, false)) last = icon.Get();
    }
    // Waits for the end of the loop, so that all pictures have made this step before the stop
    // begins.
    if (last) PlayStop(*last);
}

// Moves the reel until the last picture is in the middle.
void PerkRandomWheelView::PlayStop(PerkIcon& last) {
    last.SetImage(_lastSprite);
    _isTurning = false;
    const auto place = last.RectTransform();
    const float from = place->AnchoredX();
    // The tween gives the way already covered. With from = 330, the picture belongs at 330 at the
    // start and at 0 at the end; Turn gets the difference from where it is now, so the whole reel
    // moves along.
    _stopping = Tween::Value(0.0f, from, _stopDuration,
                             [=, this](float way) { Turn(place->AnchoredX() - (from - way)); });
    _stopping.SetEase(_stopEase).BindTo(this).OnComplete([this] {
        if (_rests) _rests->Play();
    });
    // This delay counts from the start of the slowing down, not from its end.
    Tween::DelayedCall(_cardMoveDelay, [this] { ShowCard(); }).BindTo(this);
}

void PerkRandomWheelView::ShowCard() {
    _cardContainer->Owner()->SetActive(true);
    Tween::AnchoredMove(_cardContainer, Axis::Y, _cardEndPosition, _cardMoveDuration).SetEase(_cardMoveEase);
}

Ref<Sprite> PerkRandomWheelView::RandomSprite() const {
    return _randomSprites.empty() ? nullptr : MiscUtility::GetRandom(_randomSprites, Random::Looks());
}

}  // namespace ombrik
