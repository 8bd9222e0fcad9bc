/*
 * Locks its own peg and those at the listed offsets until coins are paid or Unlock is called.
 * InformationReceived reads the cost, lays boards over the pegs and locks them; Update then turns
 * taps into TryBuy or a hint, and TryBuy takes the coins and calls Unlock. Once _hasPurchased is
 * set, Update, TryBuy and a second Unlock return at once.
 */
#include "board/pieces/CoinBlockerController.h"

#include <limits>

#include "battlefield/stage/IRun.h"
#include "board/grid/GearPeg.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PieceText.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"

namespace ombrik {

DESCRIBE(CoinBlockerController, _allBlockerOffsets, _boards, _boardsBeforeGear, _price, _costText,
         _yesAffordParent, _noAffordParent, _unavailableColor, _unavailableBounceScale,
         _unavailableBounceDuration)

void CoinBlockerController::OnCreated() { _priceTaps.Watch(*_price); }

void CoinBlockerController::OnEnabled() {
    // The connection reports later changes, so the present amount is shown first. Amounts arrive
    // as float and lose their fraction: 49.9 counts as 49 and doesn't cover a cost of 50.
    RefreshAvailability(IRun::Current()->Coins());
    _coins = IRun::Current()->OnCoinsChanged.Add(
        this, [this](float coins) { RefreshAvailability(static_cast<int>(coins)); });
}

void CoinBlockerController::InformationReceived(const std::vector<std::string>& information,
                                                GearPeg& targetPeg, bool) {
    const auto cost = BoardPiece::ReadNumber(*this, information);
    if (!cost) return;
    // Zero is accepted, but a negative cost would add coins in TryBuy.
    if (*cost < 0) return BoardPiece::Refuse(*this, information, BoardPiece::ExpectedOneValue);
    _attachedPeg = &targetPeg;
    _cost = *cost;
    _costText->SetText(Format("{0}<sprite=1>", _cost));
    BoardPiece::AttachTo(*this, targetPeg);
    for (const auto& peg : CoveredPegs()) {
        _lying.push_back(Instantiate(_boards, peg->RestingPosition(), {}, Owner()));
        _lying.back()->SetEnabled(false);
        // Keeps its own reference to the boards, since _lying.back() changes with the next pass.
        // It runs at once for a gear already there and again for later ones; an emptied peg keeps
        // the last sprite.
        const auto showGear = [this, boards = _lying.back()](const Ref<GearController>& gear) {
            if (gear) boards->Owner()->GetComponentInChildren<SpriteRenderer>()->SetSprite(_boardsBeforeGear);
        };
        showGear(peg->GearDisplay());
        peg->OnGearChanged.Add(this, showGear);
    }
    // Comes after the loop, so that the colliders of the new boards are found too.
    _taps.Watch(*Owner());  // all that it covers
    Lock();
    RefreshAvailability(IRun::Current()->Coins());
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

// A tap beside the price asks what this is, and may be far from it. The price itself may be held like any button, unless
// there is a gear below: a hold asks about that one.
void CoinBlockerController::Update() {
    if (_hasPurchased) return;
    // Both detectors are asked before anything is decided, as each must see presses and releases
    // itself.
    const bool isTapped = _taps.WasTapped();
    const bool hasGear = _attachedPeg && _attachedPeg->GearDisplay();
    if (_priceTaps.WasTapped(hasGear ? TapDetector::Longest : std::numeric_limits<double>::infinity()))
        return TryBuy();
    if (!isTapped || !_attachedPeg) return;
    PassingHint::Say(PieceText::WhyClosed(*_attachedPeg));
    Tween::CompleteAll(_price);
    Tween::Scale(_price, {0.25f, 0.25f, 0}, 1).AsPunch(2, 1);
}

Vec3 CoinBlockerController::PricePosition() const { return _price->Position(); }

void CoinBlockerController::TryBuy() {
    if (_hasPurchased) return;
    if (_attachedPeg && _attachedPeg->IsLockedByOthersThan(this))
        return PassingHint::Say(PieceText::WhyClosedForNow(*_attachedPeg));
    const auto run = IRun::Current();
    // With a cost of 50, 50 coins are enough, and 30 lead to a hint about the missing 20.
    if (run->Coins() >= _cost) {
        run->IncrementCoins(-_cost);
        Unlock();
        return;
    }
    PassingHint::Say(PieceText::MissingCoins(_cost - run->Coins()));
    const auto text = _costText->Owner();
    // A killed tween leaves the text at its size of that moment, hence the reset. Two loops of
    // half the duration, there and back, add up to the set one: 0.1 + 0.1 for 0.2.
    Tween::KillAll(text);
    text->SetLocalScale({1, 1, 1});
    Tween::Scale(text, _unavailableBounceScale, _unavailableBounceDuration / 2).SetLoops(2, LoopType::Yoyo);
}

void CoinBlockerController::Unlock() {
    if (std::exchange(_hasPurchased, true)) return;
    if (_attachedPeg) {
        // Worked out while the piece and its locks are still on the peg, the state that the hint
        // was about.
        PassingHint::Withdraw(PieceText::WhyClosed(*_attachedPeg));
        _attachedPeg->Drawn.Piece = nullptr;
    }
    for (const auto& peg : CoveredPegs()) peg->RemovePegLock(this);
    _taps.SetEnabled(false);
    _price->SetActive(false);
    for (const auto& boards : _lying) {
        boards->SetEnabled(true);
        boards->SetTrigger("Buy");
    }
    // The boards are children of this object, so the delay gives them time to play what "Buy"
    // starts.
    Destroy(Owner(), 5);
}

void CoinBlockerController::RefreshAvailability(int coins) {
    _costText->SetColor(coins < _cost ? _unavailableColor : Color());
    _yesAffordParent->SetActive(coins >= _cost);
    _noAffordParent->SetActive(coins < _cost);
}

}  // namespace ombrik
