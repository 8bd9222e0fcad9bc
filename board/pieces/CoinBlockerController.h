#pragma once

#include "board/grid/GearGridController.h"
#include "board/pieces/BoardPiece.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Animator;
class Sprite;
class WorldText;

// A barrier over one or more pegs, until it is paid away with coins of the run: by a tap on its price.
class CoinBlockerController : public Component, public ICustomGearInformationReceiver {
    DESCRIBED_CLASS(CoinBlockerController, Component)

public:
    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    void TryBuy();  // does nothing while something else locks the peg: a lesson counts on the coins
    int Cost() const { return _hasPurchased ? 0 : _cost; }
    Vec3 PricePosition() const;
    const Ref<GearPeg>& Peg() const { return _attachedPeg; }
    void Lock();
    void Unlock();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { _coins = {}; }
    void Update() override;

private:
    void RefreshAvailability(int coins);
    std::vector<Ref<GearPeg>> CoveredPegs() const;

    std::vector<Cell> _allBlockerOffsets;  // besides its own peg
    Ref<WorldText> _costText;
    Ref<Animator> _boards;          // the template for what lies over each peg
    Ref<Sprite> _boardsBeforeGear;  // leave room to see what is paid for
    std::vector<Ref<Animator>> _lying;
    Ref<SceneObject> _price;
    Ref<SceneObject> _yesAffordParent, _noAffordParent;  // below the price, as in the shop
    Color _unavailableColor{1, 0, 0, 1};
    float _unavailableBounceScale = 1.5f;
    float _unavailableBounceDuration = 0.2f;
    TapDetector _taps, _priceTaps;
    ScopedConnection _coins;  // while it is enabled
    int _cost = 0;
    bool _hasPurchased = false;
    Ref<GearPeg> _attachedPeg;
};

}  // namespace ombrik
