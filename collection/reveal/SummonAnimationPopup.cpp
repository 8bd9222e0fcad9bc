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
         _background, _veil, _bottomText, _newGearSummonedText, _rarityText, _purchaseButton,
         _spawnCardAudioSource, _backgroundEase, _backgroundFadeDuration, _backgroundAlpha,
         _startingFromBottom, _sortByRarity, _delayBetweenItems, _drawDuration, _rotationDuration,
         _scaleDuration, _rotationEase, _scaleEase, _moveEase, _glowDelay, _glowSpeed, _appearanceTiltMax,
         _singleCardScaleModifier, _multiCardScaleModifier, _hoverInfos)
DESCRIBE(DuplicateInfoPopup, _close)

namespace {

constexpr float SecondsOfWay = 0.3f, RaisedSize = 1.7f;

int RarityOf(const RewardData& reward) {
    const auto rarity = RarityWith(reward.Options, reward.Item->Rarity());
    return rarity ? rarity->Order : 0;
}

}  // namespace

void SummonAnimationPopup::Initialize(const SummonResult& result, Vec3 cardOrigin, const Repeat& repeat) {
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
    _isDealtHidden = IsMulti() || (!rewards.empty() && RarityOf(rewards.front()) >= RaritySO::Epic);
    _newGearSummonedText->Owner()->SetActive(!_isDealtHidden && !_result.NewItems.empty());
    _rarityText->Owner()->SetActive(false);

    _canRepeat = bool(repeat);
    _purchaseButton->Owner()->SetActive(_canRepeat && !_isDealtHidden);
    if (repeat) {
        repeat(*_purchaseButton);
        _repeated = _purchaseButton->RegisterOnComplete([this](bool paid) {
            if (paid) ShouldTriggerCloseEvent = false;
            Close();
        });
        _purchaseButton->SetHeaderText(
            Format("{0} x{1}", Localization::GetTranslation("l_summon"), rewards.size()));
    }
    StartRoutine(Deal());
}

void SummonAnimationPopup::Present(const RewardData& reward) {
    SummonResult result{.Rewards = {reward}, .NewItems = {}, .Broken = {}};
    const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
    if (gear && Has(gear->NotifTag, GearNotifTag::New)) result.NewItems.push_back(gear);
    Initialize(result, _singleCardRoot->Position(), nullptr);
}

void SummonAnimationPopup::OnDestroyed() {
    _repeated = {};
    Popup::OnDestroyed();
}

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
        const std::size_t at = _startingFromBottom ? count - 1 - i : i;
        SpawnCard(_result.Rewards[at], IsMulti() ? _cardSpawnPoints.at(at) : _singleCardRoot);
        if (_sortByRarity && at == 0) _summonGearViews.back()->SetBest();
        co_await wait::RealSeconds(_delayBetweenItems);
    }
    co_await wait::RealSeconds(_delayBetweenItems);
    _canTap = true;
    RevealClickTriggered = _hiddenCount == 0;
    Tween::Fade(_background, _backgroundAlpha, _backgroundFadeDuration)
        .SetEase(_backgroundEase)
        .SetRealTime();
}

void SummonAnimationPopup::SpawnCard(const RewardData& reward, const Ref<SceneObject>& slot) {
    const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
    const auto card = Instantiate(gear ? _summonGearView : _summonGxpView, slot);
    const Ref<SceneObject> object = card->Owner();
    object->SetPosition(_cardOrigin);
    object->SetLocalScale({0, 0, 0});
    card->Initialize(reward, _isDealtHidden,
                     std::ranges::find(_result.Broken, reward.Item) != _result.Broken.end());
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
    const bool isBest = _sortByRarity && &reward == &_result.Rewards.front();
    card->ActivateNewItem(std::ranges::find(_result.NewItems, reward.Item) != _result.NewItems.end(),
                          !IsMulti() || (isBest && card->Rarity()->Order >= RaritySO::Epic));
    if (!_isDealtHidden) return;
    ++_hiddenCount;
    ShowHint();
    Tween::DelayedCall(_glowDelay, [card, speed = _glowSpeed] { card->TweenGlow(1, speed); }).BindTo(card);
    card->OnRevealed.Add([this, card](const std::shared_ptr<Item>&) {
        if (HasItsMoment(*card)) ShowRarity(*card->Rarity());
        if (card->IsBest() && IsMulti()) {
            if (HasItsMoment(*card))
                StartRoutine(PresentBest(card));
            else
                ShineBehindOthers(*card);
        }
        Revealed();
    });
    if (!IsMulti()) StartRoutine(TurnAfterSuspense(card, _singleCardScaleModifier));
}

// It trembles and swells before it turns over; a tap spares the wait.
Routine SummonAnimationPopup::TurnAfterSuspense(Ref<SummonView> card, float size) {
    constexpr float seconds = 0.7f, growth = 1.14f, degrees = 5, back = 0.2f;
    constexpr int shakes = 22;
    const Ref<SceneObject> object = card->Owner();
    co_await wait::RealSeconds(_scaleDuration);
    Tween::LocalRotate(object, {0, 0, degrees}, seconds).AsShake(shakes, 0, false).SetRealTime();
    Tween::Scale(object, size * growth, seconds).SetEase(Ease::InQuad).SetRealTime();
    co_await wait::RealSeconds(seconds);
    Tween::LocalRotate(object, {0, 0, 0}, back).SetRealTime();
    Tween::Scale(object, size, back).SetRealTime();
    card->Reveal();
}

void SummonAnimationPopup::ShowRarity(const RaritySO& rarity) {
    constexpr float seconds = 0.35f;
    const Ref<SceneObject> object = _rarityText->Owner();
    _rarityText->SetText(rarity.LocalizedName());
    _rarityText->SetColor(rarity.Colors.RarityTextColor);
    object->SetActive(true);
    object->SetLocalScale({0, 0, 1});
    Tween::Scale(object, 1, seconds).SetEase(Ease::OutBack).SetRealTime();
}

bool SummonAnimationPopup::HasItsMoment(const SummonView& card) {
    return card.IsBest() && card.Rarity()->Order >= RaritySO::Epic;
}

void SummonAnimationPopup::Raise(const SummonView& card) {
    const Ref<SceneObject> object = card.Owner();
    Tween::Fade(_veil, 0.75f, SecondsOfWay).SetRealTime();
    Tween::Move(object, _singleCardRoot->Position(), SecondsOfWay).SetEase(_moveEase).SetRealTime();
    Tween::Scale(object, _multiCardScaleModifier * RaisedSize, SecondsOfWay)
        .SetEase(Ease::OutBack)
        .SetRealTime();
}

// Once all others lie open it rises, still face down. Another tap spares the wait.
Routine SummonAnimationPopup::TurnLast(Ref<SummonView> card) {
    co_await wait::Until([this, card] { return _hiddenCount == 1 || card->IsTurned(); });
    if (card->IsTurned()) co_return;
    Raise(*card);
    StartRoutine(TurnAfterSuspense(card, _multiCardScaleModifier * RaisedSize));
}

Routine SummonAnimationPopup::PresentBest(Ref<SummonView> card) {
    constexpr float secondsInFront = 1.4f;
    const Ref<SceneObject> object = card->Owner();
    Raise(*card);
    co_await wait::RealSeconds(SecondsOfWay + secondsInFront);
    _rarityText->Owner()->SetActive(false);
    Tween::Fade(_veil, 0, SecondsOfWay).SetRealTime();
    Tween::LocalMove(object, {0, 0, 0}, SecondsOfWay).SetEase(_moveEase).SetRealTime();
    Tween::Scale(object, _multiCardScaleModifier, SecondsOfWay).SetEase(Ease::OutBack).SetRealTime();
    co_await wait::RealSeconds(SecondsOfWay);
    ShineBehindOthers(*card);
}

// Its rays reach over the whole table, and would wash out the other cards.
void SummonAnimationPopup::ShineBehindOthers(const SummonView& card) {
    card.Owner()->Parent()->SetAsFirstSibling();
}

void SummonAnimationPopup::Revealed() {
    if (--_hiddenCount > 0) return;
    RevealClickTriggered = true;
    if (IsMulti()) Tween::Fade(_background, 0, _backgroundFadeDuration);
    _purchaseButton->Owner()->SetActive(_canRepeat);
    _newGearSummonedText->Owner()->SetActive(!IsMulti() && !_result.NewItems.empty());
    ShowHint();
}

// The back key first turns the cards over, as a tap does, and then leaves at once, whatever still moves.
void SummonAnimationPopup::OnBackdropClick() {
    if (Input::IsKeyPressed(KeyCode::Escape) && RevealClickTriggered) return Close();
    if (!_canTap) return;
    if (_hiddenCount == 0) return Close();
    // The best card comes last, and is heard above the others.
    constexpr float longestDelay = 0.25f, volumeOfOthers = 0.25f;
    const bool isFirstTap = !std::exchange(RevealClickTriggered, true);
    for (const auto& card : _summonGearViews) {
        if (isFirstTap && IsMulti() && HasItsMoment(*card)) {
            StartRoutine(TurnLast(card));
            continue;
        }
        const bool isBest = card->IsBest();
        const float delay = isBest ? longestDelay : Random::Looks().Float(0, longestDelay);
        Tween::DelayedCall(delay, [card, isBest] { card->Reveal(isBest ? 1 : volumeOfOthers); })
            .SetRealTime()
            .BindTo(card);
    }
}

void SummonAnimationPopup::ShowHint() {
    const bool isHidden = _hiddenCount > 0;
    _bottomText->SetText(isHidden && !IsMulti()
                             ? ""
                             : Localization::GetTranslation(isHidden ? "tapToRevealAll" : "l_tap_to_close"));
}

}  // namespace ombrik
