// Steps that speak to the player.
#include "common/names/ItemNames.h"
#include "framework/widgets/Dialog.h"
#include "platform/data/Describe.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialText.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

// Shows the dialog, which stays until another step closes it.
class ShowDialogStep : public AnInstantStep {
    DESCRIBED_CLASS(ShowDialogStep, ATutorialStep)

public:
    // Do cannot wait, so a lesson that should hold until the player has answered needs a
    // WaitForDialogButtonClick after this step.
    void Do(TutorialSystem& system) override {
        system.UI()->Say(_character, TutorialText::Resolve(_textType, _text), _options);
    }

private:
    ItemNames _character = ItemNames::GearCaveman;
    TextType _textType = TextType::Localized;
    std::string _text;
    DialogOptions _options;
};
DESCRIBE(ShowDialogStep, _text, _character, _textType, _options)

class CloseDialogStep : public AnInstantStep {
    DESCRIBED_CLASS(CloseDialogStep, ATutorialStep)

public:
    void Do(TutorialSystem& system) override { system.UI()->Dialog()->Close(); }
};
DESCRIBE(CloseDialogStep)

class WaitForDialogButtonClick : public ATutorialStep {
    DESCRIBED_CLASS(WaitForDialogButtonClick, ATutorialStep)

public:
    // A click counts only if it comes after this step has begun, because the flag and its handler
    // are created here. The dialog stays open afterwards, until CloseDialogStep.
    Routine Execute(Ref<TutorialSystem> system) override {
        bool isClicked = false;
        // The handler writes to isClicked by reference. Declared after the flag, the connection is
        // destroyed before it, so no handler outlives the variable, even if the routine is dropped
        // while waiting.
        const ScopedConnection click = system->UI()->Dialog()->Clicked.Add([&] { isClicked = true; });
        co_await wait::Until([&] { return isClicked; });
    }
};
DESCRIBE(WaitForDialogButtonClick)

}  // namespace ombrik::FTUE
