// Steps that point at elements of the screen and press them.
#include "commerce/chains/ChainedOfferPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "lobby/PreGameRootCanvasController.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "run/flow/Gameplay.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

namespace {

// Returns null after a warning if nothing is registered under the id. Callers have to check for
// that; they then skip their pointing, so a missing element does not stop the lesson.
Ref<SceneObject> FindTarget(const std::string& id) {
    const auto target = TutorialTargetRegistry::Instance()->GetTarget(id);
    if (!target) Log::Warning(Format("Target with ID '{0}' not found for ShowFinger step.", id));
    return target;
}

}  // namespace

// Shows the finger, which stays until another step hides or replaces it.
class ShowFinger : public APointingStep {
    DESCRIBED_CLASS(ShowFinger, APointingStep)

public:
    // Without a target the step ends at once and leaves a finger of an earlier step as it is,
    // unlike ShowFingerAndWaitForButton, which hides it.
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto target = FindTarget(_targetID);
        if (!target) co_return;
        system->UI()->ShowFinger(Look(), target);
        co_await wait::NextFrame();
    }

private:
    std::string _targetID;
};
DESCRIBE(ShowFinger, _targetID)

class HideFinger : public AnInstantStep {
    DESCRIBED_CLASS(HideFinger, ATutorialStep)

public:
    void Do(TutorialSystem& system) override { system.UI()->HideFinger(); }
};
DESCRIBE(HideFinger)

class ShowFingerAndWaitForButton : public APointingStep {
    DESCRIBED_CLASS(ShowFingerAndWaitForButton, APointingStep)

public:
    // The lesson goes on when PointAndWait has finished and one more frame has passed, or at once
    // if the target is missing.
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto target = FindTarget(_targetID);
        if (!target) co_return system->UI()->HideFinger();  // hides that of an earlier step
        co_await PointAndWait(system, target->GetComponent<Button>(), Look());
        co_await wait::NextFrame();
    }

private:
    std::string _targetID;
};
DESCRIBE(ShowFingerAndWaitForButton, _targetID)

// Leads the player to the home page of the lobby, and then to the button that starts the fight.
class LeadPlayerToStartFight : public ATutorialStep {
    DESCRIBED_CLASS(LeadPlayerToStartFight, ATutorialStep)

public:
    static constexpr const char* PlayButtonID = "UIMenu_PlayButton";
    static constexpr const char* FightButtonID = "UIMenu_FightButton";

    // There are three cases. Without a menu but in an active run there is nothing to do; without
    // either, an error is logged and the step ends; with a menu the player is led on by one or two
    // presses.
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto menu = GetOpenMainMenu();
        const auto run = Scenes::FindFirst<Gameplay>();
        // This has to come before the check for a missing menu, or a player who is already
        // fighting would cause the error below.
        if (!menu && run && run->IsActive()) co_return;  // the player is already in the run
        if (!menu) {
            Log::Error("MainMenuScreen is not opened. Cannot lead player to start fight.");
            co_return;
        }
        // The play button is needed only while the lobby's page is closed. If it is open already,
        // the player is led straight to the fight button.
        if (!menu->ScreenSystem()->IsScreenOpened<PreGameRootCanvasController>()) {
            system->UI()->BlockLobby();
            co_await Press(system, PlayButtonID);
        }
        co_await Press(system, FightButtonID);
        // Takes back the limits on input once the last press is over. This also runs if a button
        // was not found, since Press then simply returns, so the player is not left with a blocked
        // screen.
        system->InputInterceptor()->ClearTarget();
        system->UI()->ToggleInteractionBlocker(false);
    }

private:
    // The id is taken by value so that the coroutine's frame owns the string. A reference would
    // depend on the caller's temporary, built from a character constant, for as long as the player
    // takes to press.
    static Routine Press(Ref<TutorialSystem> system, std::string id) {
        const auto target = FindTarget(id);
        const Finger finger{.Type = FingerType::Click, .Rotation = {0, 180, 0}};
        if (target) co_await PointAndWait(system, target->GetComponent<Button>(), finger);
    }
};
DESCRIBE(LeadPlayerToStartFight)

// Points at the first step of the chain of offers that can be bought.
class ChainedOfferStep : public ATutorialStep {
    DESCRIBED_CLASS(ChainedOfferStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        // Lets the current frame finish first, so that a popup opened during it can be found
        // below.
        co_await wait::EndOfFrame();
        const auto popup = Popup::TryGetActive<ChainedOfferPopup>();
        const auto offer = popup ? popup->GetFirstButton() : nullptr;
        if (!offer || !offer->IsPurchasable()) co_return;  // the game was closed after it had been bought
        const Finger finger{.Type = _fingerType, .Rotation = _rotation, .Scale = _scale, .IsAttached = true};
        co_await PointAndWait(system, offer->PurchaseButtonComponent(), finger);
    }

private:
    FingerType _fingerType{};
    Vec3 _rotation{};
    Vec3 _scale{1, 1, 1};
};
DESCRIBE(ChainedOfferStep, _fingerType, _rotation, _scale)

// Steps that press buttons for the player

class UnregisterTarget : public AnInstantStep {
    DESCRIBED_CLASS(UnregisterTarget, ATutorialStep)

public:
    // Later steps that look for this id find nothing unless it is registered again, and take their
    // path for a missing target.
    void Do(TutorialSystem&) override { TutorialTargetRegistry::Instance()->UnregisterTarget(_targetID); }

private:
    std::string _targetID;
};
DESCRIBE(UnregisterTarget, _targetID)

class InvokeButtonClick : public AnInstantStep {
    DESCRIBED_CLASS(InvokeButtonClick, ATutorialStep)

public:
    // Raises the button's event itself, so its listeners run without a finger or a touch by the
    // player. If there is no such button, only a warning is logged and the lesson goes on.
    void Do(TutorialSystem&) override {
        if (const auto button = TutorialTargetRegistry::Instance()->GetTarget<Button>(_targetID))
            button->Clicked.Raise();
        else
            Log::Warning(
                Format("Button with ID '{0}' not found or does not have a Button component.", _targetID));
    }

private:
    std::string _targetID;
};
DESCRIBE(InvokeButtonClick, _targetID)

class SimulateClickOnTab : public ATutorialStep {
    DESCRIBED_CLASS(SimulateClickOnTab, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        constexpr double slide = 0.5;  // how many seconds the pages and the tabs below them move
        const auto menu = GetMainMenuScreen();
        // Read before the click, which changes the current tab. A missing menu counts as being
        // there, since nothing will slide. For example, if the wanted tab is already shown, the
        // step waits one frame; from another tab it waits 0.5 seconds.
        const bool isThere = !menu || menu->CurrentTab() == _tabId;
        if (menu) menu->SimulateClickOnTab(_tabId, true);
        if (isThere)
            co_await wait::NextFrame();
        else
            co_await wait::RealSeconds(slide);
    }

private:
    TabId _tabId{};
};
DESCRIBE(SimulateClickOnTab, _tabId)

}  // namespace ombrik::FTUE
