#pragma once

#include <utility>
#include <vector>

#include "platform/ui/controls/Button.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"

namespace ombrik::FTUE {

// Finds the next button that the player has to press, when it is needed.
class ALoopThroughButton {
public:
    virtual ~ALoopThroughButton() = default;
    virtual Ref<Button> GetButton() = 0;  // null: there is none, the loop continues with the next
};

class SimpleButton : public ALoopThroughButton {
public:
    explicit SimpleButton(Ref<Button> button) : _button(std::move(button)) {}
    Ref<Button> GetButton() override { return _button; }

private:
    Ref<Button> _button;
};

// Base of steps in which the player presses several buttons one after the other. `T` is an
// ALoopThroughButton. The loop waits until a hook has ended.
template <class T>
class ALoopThroughButtonsStep : public APointingStep {
public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await BeforeLoop(system);
        for (T& target : GetTargets()) {
            const auto button = target.GetButton();
            if (!button) continue;
            co_await BeforeIteration(system, target);
            co_await WaitForTargetClicked(system, button, AttachFingerToTarget());
            co_await AfterIteration(system, target);
        }
        co_await AfterLoop(system);
    }

protected:
    virtual bool AttachFingerToTarget() const = 0;
    virtual std::vector<T> GetTargets() = 0;  // called once
    virtual Routine BeforeLoop(Ref<TutorialSystem> system) {
        system->UI()->HideFinger();
        co_await wait::EndOfFrame();
    }
    virtual Routine BeforeIteration(Ref<TutorialSystem> system, T target) { co_return; }
    virtual Routine AfterIteration(Ref<TutorialSystem> system, T target) { co_await wait::EndOfFrame(); }
    virtual Routine AfterLoop(Ref<TutorialSystem> system) { co_return; }

    Routine WaitForTargetClicked(Ref<TutorialSystem> system, Ref<Button> button, bool isAttached,
                                 Press* result = nullptr) {
        Finger finger = Look();
        finger.IsAttached = isAttached;
        return PointAndWait(system, button, finger, result);
    }
};

}  // namespace ombrik::FTUE
