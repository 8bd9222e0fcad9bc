// Steps that hold a lesson until something happens.

#include "collection/reveal/SummonAnimationPopup.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/chains/OmbrikFeaturePopUp.h"
#include "common/GameState.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "lobby/TabBadges.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/ButtonWatch.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TargetType.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialTarget.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik::FTUE {

namespace {

// Each step's Execute is a coroutine that suspends until its condition holds and then ends, which
// lets the lesson go on. A condition is either read again on each check, such as the clock, the
// touches, the registry or the game state, or it is a flag set by a callback that was connected
// before the wait began. Steps that name a button look it up once through FindButton at their
// start. The values a step works with are the fields named in its DESCRIBE line, as no constructor
// here takes them.
bool IsTouched() { return !Input::Touches().empty(); }

// Returns null, and logs an error, if there is no such button.
Ref<Button> FindButton(std::string_view step, const std::string& id, std::string_view registry = "") {
    const auto button = TutorialTargetRegistry::Instance()->GetTarget<Button>(id);
    // The registry argument is only text for the end of the message and doesn't choose where to
    // look. Step "WaitOrClick" with ID "buy" gives "WaitOrClick: Button with ID 'buy' not found in
    // TutorialTargetRegistry."
    if (!button) Log::Error(Format("{0}: Button with ID '{1}' not found{2}.", step, id, registry));
    return button;
}

}  // namespace

// Time

DESCRIBED_ENUM(WaitType, WaitForSeconds, WaitForSecondsRealtime, WaitForEndOfFrame, WaitForFixedUpdate)

class WaitFor : public ATutorialStep {
    DESCRIBED_CLASS(WaitFor, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // Only the two waits in seconds read _time; the frame and fixed-step waits ignore it.
        switch (_type) {
            case WaitType::WaitForSeconds:
                co_await wait::Seconds(_time);
                break;
            case WaitType::WaitForSecondsRealtime:
                co_await wait::RealSeconds(_time);
                break;
            case WaitType::WaitForEndOfFrame:
                co_await wait::EndOfFrame();
                break;
            case WaitType::WaitForFixedUpdate:
                co_await wait::FixedStep();
                break;
        }
    }

private:
    WaitType _type{};
    float _time = 0;
};
DESCRIBE(WaitFor, _time, _type)

// Touches

class WaitForTouch : public ATutorialStep {
    DESCRIBED_CLASS(WaitForTouch, ATutorialStep)

public:
    // A finger that is already down when the step begins counts, and then the step ends without
    // waiting a frame.
    Routine Execute(Ref<TutorialSystem>) override {
        while (!IsTouched()) co_await wait::EndOfFrame();
    }
};
DESCRIBE(WaitForTouch)

class WaitOrTouch : public ATutorialStep {
    DESCRIBED_CLASS(WaitOrTouch, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        bool isComplete = false;
        // With _time 1 and frames of 0.4 s, the timer goes 1, 0.6, 0.2, -0.2, so the step lasts
        // three frames, or 1.2 s. A _time of zero or less ends it at once, without a look at the
        // touches.
        for (double timer = _time; timer > 0 && !isComplete; timer -= Clock::DeltaTime()) {
            // Touches are read before the frame wait, so even a touch found on the first pass
            // holds the step for one frame.
            isComplete = IsTouched();
            co_await wait::EndOfFrame();
        }
    }

private:
    float _time = 0;  // seconds
};
DESCRIBE(WaitOrTouch, _time)

// Buttons. The wait also ends if the button disappears.

class WaitForButton : public ATutorialStep {
    DESCRIBED_CLASS(WaitForButton, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto button = _targetType == TargetType::Reference ? _targetButton : Find();
        auto result = Press::Done;
        // PointAndWait reports through the pointer how the wait ended. The local lives in the
        // coroutine's frame, so its address stays valid while this step is suspended.
        co_await PointAndWait(system, button, std::nullopt, &result);
        // This second lookup is made for its error log alone, and its result is dropped. A button
        // that was null from the start is left out, so a failed lookup by ID isn't logged twice.
        if (button && result == Press::Gone) Find();
    }

private:
    Ref<Button> Find() const { return FindButton("WaitForButton", _targetID, " in TutorialTargetRegistry"); }

    std::string _targetID;
    TargetType _targetType{};
    // Read only when _targetType is Reference; otherwise the button is found by _targetID. That is
    // why it is described as Optional.
    Ref<Button> _targetButton;
};
DESCRIBE(WaitForButton, _targetID, _targetType, (_targetButton, Optional))

class WaitOrClick : public ATutorialStep {
    DESCRIBED_CLASS(WaitOrClick, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        ButtonWatch watch(FindButton("WaitOrClick", _targetID, " in TutorialTargetRegistry"));
        // The watch is asked before each frame wait, so a finished watch cuts the remaining time
        // short. If _time is zero or less nothing is waited for, though the lookup above has still
        // been made.
        for (double timer = _time; timer > 0 && !watch.IsOver(); timer -= Clock::DeltaTime())
            co_await wait::EndOfFrame();
    }

private:
    std::string _targetID;
    float _time = 0;  // seconds
};
DESCRIBE(WaitOrClick, _targetID, _time)

class WaitForButtonClickWithoutAction : public ATutorialStep {
    DESCRIBED_CLASS(WaitForButtonClickWithoutAction, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto button = FindButton("WaitForButtonClickWithoutAction", _targetID);
        // Leaves before anything is set on the interceptor, so a missing button doesn't hold the
        // lesson.
        if (!button) co_return;
        // Starts as false. It is shared because the interceptor keeps the callback, which could
        // otherwise write to a local of a coroutine that has already ended.
        const auto isComplete = std::make_shared<bool>();
        const auto interceptor = system->InputInterceptor();
        interceptor->SetInterceptTarget(button, [isComplete] { *isComplete = true; });
        ButtonWatch watch(button);
        co_await wait::Until([&] { return *isComplete || watch.IsOver(); });
        if (*isComplete) co_return;
        // Reached only if the watch ended the wait before the interceptor's callback ran. The
        // interceptor comes from the system, not from this step, so the target and the action
        // would stay set after the step.
        interceptor->ClearTarget();
        interceptor->ClearInterceptAction();
    }

private:
    std::string _targetID;
};
DESCRIBE(WaitForButtonClickWithoutAction, _targetID)

// Targets

class WaitUntilTargetRegistered : public ATutorialStep {
    DESCRIBED_CLASS(WaitUntilTargetRegistered, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // Asks for the present state rather than listening for an event, so a target registered
        // before the step began counts too.
        co_await wait::Until([this] { return TutorialTargetRegistry::Instance()->HasTarget(_targetID); });
    }

private:
    std::string _targetID;
};
DESCRIBE(WaitUntilTargetRegistered, _targetID)

class WaitUntilAllTargetsRegistered : public ATutorialStep {
    DESCRIBED_CLASS(WaitUntilAllTargetsRegistered, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        co_await wait::Until([this] {
            // All the targets must be there in the same check: one that goes away before the last
            // one arrives holds the step. An empty list passes at once.
            return std::ranges::all_of(
                _targetIDs, [](const auto& id) { return TutorialTargetRegistry::Instance()->HasTarget(id); });
        });
    }

private:
    std::vector<std::string> _targetIDs;
};
DESCRIBE(WaitUntilAllTargetsRegistered, _targetIDs)

class WaitUntilTargetDisabled : public ATutorialStep {
    DESCRIBED_CLASS(WaitUntilTargetDisabled, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto target = TutorialTargetRegistry::Instance()->GetTarget<TutorialTarget>(_targetID);
        // A target that isn't registered counts as disabled already.
        if (!target) co_return;
        bool isDisabled = false;
        // The connection must keep its name to last through the wait. It is declared after
        // isDisabled, so it is destroyed first and the callback can't write to a dead local.
        const ScopedConnection connection = target->OnTargetDisabled.Add([&] { isDisabled = true; });
        // The reference is tested as well, so the wait also ends if the target goes away without
        // the event.
        co_await wait::Until([&] { return isDisabled || !target; });
    }

private:
    std::string _targetID;
};
DESCRIBE(WaitUntilTargetDisabled, _targetID)

// Game events

class WaitForLiveOpsPopupOpening : public ATutorialStep {
    DESCRIBED_CLASS(WaitForLiveOpsPopupOpening, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // Only popups shown after this point are noticed, so the step has to be running before the
        // popup opens.
        const ScopedConnection connection =
            BaseGameContext::Get<LiveOpsManager>()->OnLiveOpsPopupShown.Add([this](const auto& popup) {
                // Compares the type objects by address, so the popup must be of exactly the
                // expected class.
                if (&popup->GetType() == &_expectedPopup->GetType()) _isOpened = true;
            });
        co_await wait::Until([this] { return _isOpened; });
    }

private:
    Ref<Popup> _expectedPopup;  // only its class counts
    bool _isOpened = false;
};
DESCRIBE(WaitForLiveOpsPopupOpening, _expectedPopup)

class WaitForFeatureToBeUnlocked : public ATutorialStep {
    DESCRIBED_CLASS(WaitForFeatureToBeUnlocked, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        co_await wait::Until([this] { return GetFeatureUnlockerService()->IsUnlocked(_featureID); });
    }

private:
    std::string _featureID;
};
DESCRIBE(WaitForFeatureToBeUnlocked, _featureID)

class WaitForGameState : public ATutorialStep {
    DESCRIBED_CLASS(WaitForGameState, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        co_await wait::Until([this] {
            // At the very beginning of a run the state is still Pregame.
            const bool hasLeft = _gameState == GameState::Pregame && !GetOpenMainMenu();
            // hasLeft can be true only when waiting for Pregame. Then the state alone isn't
            // enough: with the main menu closed, a matching Pregame is refused and the wait goes
            // on. For other states the comparison decides alone.
            return GamePhase::Current() == _gameState && !hasLeft;
        });
    }

private:
    GameState _gameState{};
};
DESCRIBE(WaitForGameState, _gameState)

class WaitForFreebiesToBeAvailable : public ATutorialStep {
    DESCRIBED_CLASS(WaitForFreebiesToBeAvailable, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // The function itself is passed, not its result, so it is asked anew on each check.
        co_await wait::Until(ShopTabController::DoesHaveFreebie);
    }
};
DESCRIBE(WaitForFreebiesToBeAvailable)

class WaitForClickReveal : public ATutorialStep {
    DESCRIBED_CLASS(WaitForClickReveal, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        co_await wait::Until([] { return bool(Popup::TryGetActive<SummonAnimationPopup>()); });
        // The first wait returns no popup, so it is fetched again here, and the second wait keeps
        // to this one.
        const auto popup = Popup::TryGetActive<SummonAnimationPopup>();
        // The null test comes first because the popup may close before the click; that ends the
        // wait too, and leads to the warning below.
        co_await wait::Until([=] { return !popup || popup->RevealClickTriggered; });
        if (!popup)
            Log::Warning("SummonAnimationPopup not found after waiting. Make sure the popup is open.");
    }
};
DESCRIBE(WaitForClickReveal)

class WaitForPopupsToClose : public ATutorialStep {
    DESCRIBED_CLASS(WaitForPopupsToClose, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        constexpr double gap = 0.4;  // seconds in which another popup may follow
        // Starts at the present time, so the step lasts at least the whole gap even if no popup is
        // open. The value is shared because the lambda below can't change its own copies.
        const auto lastSeen = std::make_shared<double>(Clock::UnscaledTime());
        // A player at home may begin a run meanwhile: then the lesson goes on when he is back.
        const auto isAtHome = [] { return GetOpenMainMenu() && GamePhase::Current() == GameState::Pregame; };
        // wasAtHome is taken once, when the step begins. If the player wasn't at home then, only
        // popups hold the step.
        co_await wait::Until([lastSeen, isAtHome, wasAtHome = isAtHome()] {
            // Each check that finds a popup, or the player away, starts the gap again. If one
            // popup closes at 10.0 and another is open from 10.3 to 12.0, the step ends at about
            // 12.4, not at 10.4.
            if (!PopupSystem::Current()->IsEmpty() || (wasAtHome && !isAtHome()))
                *lastSeen = Clock::UnscaledTime();
            return Clock::UnscaledTime() - *lastSeen >= gap;
        });
    }
};
DESCRIBE(WaitForPopupsToClose)

}  // namespace ombrik::FTUE
