#pragma once

#include <string>

#include "tutorial/ATutorialStep.h"

namespace ombrik::FTUE {

// Makes a purchase button free, or restores its price. While it is free, other code can't change its price.
class SetPurchaseButtonFree : public ATutorialStep {
    DESCRIBED_CLASS(SetPurchaseButtonFree, ATutorialStep)

public:
    SetPurchaseButtonFree() = default;
    SetPurchaseButtonFree(std::string targetID, bool setFree)
        : _targetID(std::move(targetID)), _setFree(setFree) {}
    Routine Execute(Ref<TutorialSystem> system) override;
    void CleanUp(TutorialSystem& system) override;  // restores the price

private:
    std::string _targetID;
    bool _setFree = true;
};

}  // namespace ombrik::FTUE
