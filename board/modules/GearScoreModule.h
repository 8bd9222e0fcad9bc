#pragma once

#include "board/gear/AGearModule.h"

namespace ombrik {

// What a gear adds to the production of its chain. A chain begins with 1, and each gear changes the value in turn.
class GearScoreModule : public AGearModule {
public:
    explicit GearScoreModule(GearController& gear);

    virtual int CalculationPrioirtyHigherFirst() const { return 0; }
    virtual float GetScoreValue(float currentScoreValue);
    virtual bool IsMultiplier() const { return false; }

    float ScoreValue() const { return _scoreValue; }
    void SetScoreValue(float value);

private:
    float _scoreValue;
};

}  // namespace ombrik
