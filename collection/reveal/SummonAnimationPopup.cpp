/*
 * Deals the cards of a summon from one point to their places and lets the player turn them over.
 * Initialize orders the rewards and starts Deal, which spawns the cards one after another. Among
 * several cards, each starts hidden and is counted in _hiddenCount, and Revealed counts down until
 * the popup may be closed or the summon repeated. A single card skips this count. _canTap holds
 * back taps until the dealing is done.
 */
#include "collection/reveal/SummonAnimationPopup.h"

#include <algorithm>

#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/utility/MiscUtility.h"
#include "items/gears/Gear.h"
#include "items/rewards/RewardLook.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(SummonAnimationPopup, _singleCardRoot, _cardSpawnPoints, _summonGearView, _summonGxpView,
         _background, _bottomText, _newGearSummonedText, _purchaseButton, _spawnCardAudioSource,
         _backgroundEase, _backgroundFadeDuration, _backgroundAlpha, _startingFromBottom, _sortByRarity,
         _delayBetweenItems, _drawDuration, _rotationDuration, _scaleDuration, _rotationEase, _scaleEase,
         _moveEase, _glowDelay, _glowSpeed, _appearanceTiltMax, _singleCardScaleModifier,
         _multiCardScaleModifier, _hoverInfos)
DESCRIBE(DuplicateInfoPopup, _close)

namespace {

// The options of a reward can affect its rarity. Without a rarity it counts as 0.
int RarityOf(const RewardData& reward) {
    const auto rarity = RarityWith(reward.Options, reward.Item->Rarity());
    return rarity ? rarity->Order : 0;
}

}  // namespace

void SummonAnimationPopup::Initialize(const SummonResult& result, Vec3 cardOrigin, const Repeat& repeat) {
    // Reset here and not just at creation, because Anim runs Initialize again on the same popup.
    RevealClickTriggered = false;
    _result = result;
    _cardOrigin = cardOrigin;
    _canTap = false;
    _hiddenCount = 0;
    _background->SetAlpha(0);
    auto& rewards = _result.Rewards;
    if (_sortByRarity)
        std::ranges::stable_sort(rewards, std::greater(), RarityOf);
    else
        MiscUtility::Shuffle(rewards, Random::Looks());
    _newGearSummonedText->Owner()->SetActive(!IsMulti() && !_result.NewItems.empty());

    _canRepeat = bool(repeat);
    // A single card offers the repeat at once. With several, the button waits until Revealed has
    // seen the last one.
    _purchaseButton->Owner()->SetActive(_canRepeat && !IsMulti());
    if (repeat) {
        repeat(*_purchaseButton);
        // Closes whether the payment worked or not. After a payment the close event is held back.
        _repeated = _purchaseButton->RegisterOnComplete([this](bool paid) {
            if (paid) ShouldTriggerCloseEvent = false;
            Close();
        });
        _purchaseButton->SetHeaderText(
            Format("{0} x{1}", Localization::GetTranslation("l_summon"), rewards.size()));
    }
    StartRoutine(Deal());
}

void SummonAnimationPopup::OnDestroyed() {
    // Gives up the registration before the popup goes, as its callback uses this object.
    _repeated = {};
    Popup::OnDestroyed();
}

// Plays the same result again. The running Deal is stopped first, or it would go on adding cards
// to the cleared list. With NewItems emptied no card is marked as new, and without a repeat the
// purchase button stays hidden.
void SummonAnimationPopup::Anim() {
    StopAllRoutines();
    for (const auto& card : _summonGearViews) Destroy(card->Owner());
    _summonGearViews.clear();
    _result.NewItems.clear();
    Initialize(SummonResult(_result), _cardOrigin, nullptr);
}

Routine SummonAnimationPopup::Deal() {
    ShowHint();
    const std::size_t count = _result.Rewards.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Only the order of dealing changes, not the place of a reward. Of 10 cards from the
        // bottom, index 9 comes first and index 0, the best if sorted, comes last.
        const std::size_t at = _startingFromBottom ? count - 1 - i : i;
        SpawnCard(_result.Rewards[at], IsMulti() ? _cardSpawnPoints.at(at) : _singleCardRoot);
        // SpawnCard has just appended this card, so back() is the one that belongs to the reward.
        if (_sortByRarity && at == 0) _summonGearViews.back()->SetBest();
        co_await wait::RealSeconds(_delayBetweenItems);
    }
    co_await wait::RealSeconds(_delayBetweenItems);
    _canTap = true;
    // With a single card nothing is hidden, so the back key can close the popup from here on.
    RevealClickTriggered = _hiddenCount == 0;
    Tween::Fade(_background, _backgroundAlpha, _backgroundFadeDuration)
        .SetEase(_backgroundEase)
        .SetRealTime();
}

void SummonAnimationPopup::SpawnCard(const RewardData& reward, const Ref<SceneObject>& slot) {
    // The cast gives null for an item that isn't a Gear, and the GXP view is used instead.
    const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
    const auto card = Instantiate(gear ? _summonGearView : _summonGxpView, slot);
    const Ref<SceneObject> object = card->Owner();
    // The card belongs to its slot but starts at the common origin with no size. The move to local
    // zero below brings it to the slot.
    object->SetPosition(_cardOrigin);
    object->SetLocalScale({0, 0, 0});
    card->Initialize(reward, IsMulti(),
                     std::ranges::find(_result.Broken, reward.Item) != _result.Broken.end());
    // Starts edge-on, with a small random tilt, and turns to face the player. Hovering begins
    // after the turn, as both would change the rotation.
    card->SetRotation({0, 90, Random::Looks().Float(-_appearanceTiltMax, _appearanceTiltMax)});
    card->TweenRotation({0, 0, 0}, _rotationDuration, _rotationEase).SetRealTime().OnComplete([this, card] {
        card->SetInHoveringMode(_hoverInfos);
    });
    Tween::LocalMove(object, {0, 0, 0}, _drawDuration).SetEase(_moveEase).SetRealTime();
    Tween::Scale(object, IsMulti() ? _multiCardScaleModifier : _singleCardScaleModifier, _scaleDuration)
        .SetEase(_scaleEase)
        .SetRealTime();
    _spawnCardAudioSource->Play();
    _summonGearViews.push_back(card);
    card->ActivateNewItem(std::ranges::find(_result.NewItems, reward.Item) != _result.NewItems.end(),
                          !IsMulti());
    if (!IsMulti()) return;
    // Counted before the handler is added, so a reveal always has its card in the count.
    ++_hiddenCount;
    ShowHint();
    Tween::DelayedCall(_glowDelay, [card, speed = _glowSpeed] { card->TweenGlow(1, speed); }).BindTo(card);
    card->OnRevealed.Add([this](const std::shared_ptr<Item>&) { Revealed(); });
}

void SummonAnimationPopup::Revealed() {
    // Runs on for the last hidden card only. The button then appears if a repeat was given to
    // Initialize.
    if (--_hiddenCount > 0) return;
    RevealClickTriggered = true;
    Tween::Fade(_background, 0, _backgroundFadeDuration);
    _purchaseButton->Owner()->SetActive(_canRepeat);
    ShowHint();
}

// The back key first turns the cards over, as a tap does, and then leaves at once, whatever still moves.
void SummonAnimationPopup::OnBackdropClick() {
    if (Input::IsKeyPressed(KeyCode::Escape) && RevealClickTriggered) return Close();
    if (!_canTap) return;
    // With no card hidden a tap closes the popup, otherwise it turns the cards over.
    if (_hiddenCount == 0) return Close();
    constexpr float longestDelay = 0.25f, volumeOfOthers = 0.25f;
    RevealClickTriggered = true;
    for (const auto& card : _summonGearViews) {
        // Random delays of up to 0.25 seconds keep the cards from turning all at once. The best
        // card sounds at full volume and the others at a quarter, so that it stands out.
        Tween::DelayedCall(Random::Looks().Float(0, longestDelay),
                           [card] { card->Reveal(card->IsBest() ? 1 : volumeOfOthers); })
            .SetRealTime()
            .BindTo(card);
    }
}

void SummonAnimationPopup::ShowHint() {
    _bottomText->SetText(
        Localization::GetTranslation(_hiddenCount > 0 ? "tapToRevealAll" : "l_tap_to_close"));
}

}  // namespace ombrik
