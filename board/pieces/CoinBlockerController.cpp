#include "board/pieces/CoinBlockerController.h"

#include "board/grid/GearPeg.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(CoinBlockerController, _allBlockerOffsets, _costText, (_animator, Optional), _unavailableColor,
         _unavailableBounceScale, _unavailableBounceDuration)

void CoinBlockerController::OnCreated() {
    _taps.Watch(*Owner());
    if (_animator) _animator->SetEnabled(false);
}

void CoinBlockerController::OnEnabled() {
    RefreshAvailability(GameWorldStatsManager::Instance()->Coins());
    GameWorldStatsManager::Instance()->OnCoinsChanged.Add(this, &CoinBlockerController::OnCoinsChanged);
}

void CoinBlockerController::OnDisabled() {
    if (const auto stats = GameWorldStatsManager::Instance())
        stats->OnCoinsChanged.Remove(this, &CoinBlockerController::OnCoinsChanged);
}

void CoinBlockerController::InformationReceived(const std::vector<std::string>& information,
                                                GearPeg& targetPeg, bool) {
    const auto cost = BoardPiece::ReadNumber(*this, information);
    if (!cost) return;
    if (*cost < 0) return BoardPiece::Refuse(*this, information, BoardPiece::ExpectedOneValue);
    _attachedPeg = &targetPeg;
    _cost = *cost;
    SetAsking(false);
    BoardPiece::AttachTo(*this, targetPeg);
    Lock();
    RefreshAvailability(GameWorldStatsManager::Instance()->Coins());
}

std::vector<Ref<GearPeg>> CoinBlockerController::CoveredPegs() const {
    std::vector<Ref<GearPeg>> pegs;
    if (!_attachedPeg) return pegs;
    pegs.push_back(_attachedPeg);
    for (const Cell offset : _allBlockerOffsets) {
        if (const auto peg = GearGridController::Instance()->TryGetPegFromIndex(_attachedPeg->Cell + offset))
            pegs.push_back(peg);
    }
    return pegs;
}

void CoinBlockerController::Lock() {
    for (const auto& peg : CoveredPegs()) peg->AddPegLock(this);
}

// A tap can go astray, and the coins are many: only the second one pays.
void CoinBlockerController::Update() {
    if (_hasPurchased) return;
    if (_askedUntil > 0 && Clock::UnscaledTime() > _askedUntil) SetAsking(false);
    if (!_taps.WasTapped()) return;
    if (_askedUntil > 0 || GameWorldStatsManager::Instance()->Coins() < _cost)
        TryBuy();
    else
        SetAsking(true);
}

void CoinBlockerController::SetAsking(bool isOn) {
    constexpr double secondsToAnswer = 4;
    _askedUntil = isOn ? Clock::UnscaledTime() + secondsToAnswer : 0;
    _costText->SetText(Format(isOn ? "{0}<sprite=1>?" : "{0}<sprite=1>", _cost));
    const auto text = _costText->Owner();
    Tween::KillAll(text);
    text->SetLocalScale({1, 1, 1});
    if (isOn) Tween::Scale(text, 1.2f, 0.25f).SetLoops(-1, LoopType::Yoyo);
}

void CoinBlockerController::TryBuy() {
    if (_hasPurchased) return;
    const auto stats = GameWorldStatsManager::Instance();
    if (stats->Coins() >= _cost) {
        stats->IncrementCoins(-_cost);
        Unlock();
        return;
    }
    const auto text = _costText->Owner();
    Tween::KillAll(text);
    text->SetLocalScale({1, 1, 1});
    Tween::Scale(text, _unavailableBounceScale, _unavailableBounceDuration / 2).SetLoops(2, LoopType::Yoyo);
}

void CoinBlockerController::Unlock() {
    if (std::exchange(_hasPurchased, true)) return;
    SetAsking(false);
    for (const auto& peg : CoveredPegs()) peg->RemovePegLock(this);
    _taps.SetEnabled(false);
    if (_animator) {
        _animator->SetEnabled(true);
        _animator->SetTrigger("Buy");
    }
    Destroy(Owner(), 5);
}

void CoinBlockerController::RefreshAvailability(int coins) {
    _costText->SetColor(coins < _cost ? _unavailableColor : Color());
}

}  // namespace ombrik
