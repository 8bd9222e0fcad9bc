#pragma once

#include <string>

#include "tutorial/ATutorialStep.h"

namespace ombrik::FTUE {

// Takes the price from a purchase button, or gives it back. Until then nobody can bind another price to it.
class SetPurchaseButtonFree : public ATutorialStep {
    DESCRIBED_CLASS(SetPurchaseButtonFree, ATutorialStep)

public:
    SetPurchaseButtonFree() = default;
    SetPurchaseButtonFree(std::string targetID, bool setFree)
        : _targetID(std::move(targetID)), _setFree(setFree) {}
    Routine Execute(Ref<TutorialSystem> system) override;
    void CleanUp(TutorialSystem& system) override;  // nothing stays free

private:
    std::string _targetID;
    bool _setFree = true;
};

}  // namespace ombrik::FTUE
