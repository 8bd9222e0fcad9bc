/*
 * Declares two gears that change the score of their chain, each with a score module that does the
 * arithmetic. The gear keeps the data and creates the module; the module refers back to the gear
 * and reads the data at each call, so a change in the gear shows in the next score.
 */
#pragma once

#include "board/gear/GearController.h"
#include "board/modules/GearScoreModule.h"

namespace ombrik {

class Animator;
class WorldText;

// Multiplies the score of its chain.
class MultiplierGearController : public GearController {
    DESCRIBED_CLASS(MultiplierGearController, GearController)

public:
    ombrik::GearType GearType() const override { return GearType::Producer; }
    bool CanBeFrozen() const override { return true; }
    void OnCreated() override;

    // Filled in OnCreated; keeps its default if the gear name has no entry.
    MultiplierComponent MultiplierData;

protected:
    std::unique_ptr<GearScoreModule> CreateScoreModule() override;
};

class MultiplierScoreModule : public GearScoreModule {
public:
    explicit MultiplierScoreModule(MultiplierGearController& gear) : GearScoreModule(gear), _gear(gear) {}
    int CalculationPrioirtyHigherFirst() const override { return -99; }  // after all additions
    // A score of 6 and a factor of 2 give 12; an addition made afterwards would escape the factor.
    float GetScoreValue(float current) override { return current * _gear.MultiplierData.MultiplierValue; }
    bool IsMultiplier() const override { return true; }

private:
    MultiplierGearController& _gear;
};

// Its score grows with the void stones in its chain.
class VoidGearController : public GearController {
    DESCRIBED_CLASS(VoidGearController, GearController)

public:
    // Only sets a mark, so many board changes before one Update cost a single count.
    void Refresh() { _pendingRefresh = true; }
    void DoRefresh();
    float GetValue() const;
    bool IsRefreshPending() const { return _pendingRefresh; }

    void OnBoardChanged() override { Refresh(); }
    void OnFirstFrame() override;
    void Update() override;

protected:
    std::unique_ptr<GearScoreModule> CreateScoreModule() override;

private:
    float _incrementPerAttached = 0.25f;
    Ref<WorldText> _displayText;
    Ref<ombrik::Animator> _textAnimator;
    bool _pendingRefresh = false;
    // As of the last DoRefresh; 0 while the gear is on no peg.
    int _numTouching = 0;
};

class VoidScoreModule : public GearScoreModule {
public:
    explicit VoidScoreModule(VoidGearController& gear) : GearScoreModule(gear), _gear(gear) {}
    float GetScoreValue(float current) override;

private:
    VoidGearController& _gear;
};

}  // namespace ombrik
