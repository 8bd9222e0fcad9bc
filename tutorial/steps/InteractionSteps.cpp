// Steps that change what the player sees and can touch.
#include <string>
#include <vector>

#include "framework/widgets/AccessControlButton.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TargetType.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialTarget.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

// Switches whole objects on or off. They come either from direct references or from the registry,
// which finds them by their IDs.
class SetActive : public AnInstantStep {
    DESCRIBED_CLASS(SetActive, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        // `_targetType` decides which list counts: for Reference the IDs are ignored, and for any
        // other type the references are.
        const auto targets = _targetType == TargetType::Reference
                                 ? _targets
                                 : TutorialTargetRegistry::Instance()->GetTargets(_targetIDs);
        for (const auto& target : targets) {
            // An empty entry is skipped, and the rest are still switched.
            if (target) target->SetActive(_value);
        }
    }

private:
    TargetType _targetType{};
    std::vector<std::string> _targetIDs;
    std::vector<Ref<SceneObject>> _targets;
    bool _value = false;
};
DESCRIBE(SetActive, _targetType, _targetIDs, _targets, _value)

// Enables or disables all components of the targets, except for those by which lessons find them.
class SetComponentsActive : public AnInstantStep {
    DESCRIBED_CLASS(SetComponentsActive, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        for (const auto& target : TutorialTargetRegistry::Instance()->GetTargets(_targetIDs)) {
            for (const auto& component : target->GetComponents<Component>()) {
                // Only components are switched here, so the object itself keeps its active state,
                // in contrast to SetActive. The transform is spared along with the TutorialTarget.
                if (!component->As<TutorialTarget>() && !component->As<RectTransform>())
                    component->SetEnabled(_value);
            }
        }
    }

private:
    std::vector<std::string> _targetIDs;
    bool _value = false;
};
DESCRIBE(SetComponentsActive, _targetIDs, _value)

DESCRIBED_ENUM(SiblingIndexType, SetAsFirstSibling, SetAsLastSibling, SetSiblingIndex)

class SiblingIndex : public AnInstantStep {
    DESCRIBED_CLASS(SiblingIndex, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        // Without a target nothing is moved, and the lesson goes on in the next frame as usual.
        if (const auto target = TutorialTargetRegistry::Instance()->GetTarget(_targetID)) {
            if (_type == SiblingIndexType::SetAsFirstSibling)
                target->SetAsFirstSibling();
            else if (_type == SiblingIndexType::SetAsLastSibling)
                target->SetAsLastSibling();
            else
                target->SetSiblingIndex(_index);
        }
    }

private:
    std::string _targetID;
    SiblingIndexType _type{};
    // Read only for SetSiblingIndex; the first and last places need no number.
    int _index = 0;
};
DESCRIBE(SiblingIndex, _targetID, _type, _index)

// Lets the next touch on that button through the tutorial's layer.
class AllowButton : public AnInstantStep {
    DESCRIBED_CLASS(AllowButton, ATutorialStep)

public:
    void Do(TutorialSystem& system) override {
        // If the button isn't found, SetTarget isn't called, so the interceptor keeps the target
        // it had before.
        if (const auto button = TutorialTargetRegistry::Instance()->GetTarget<Button>(_targetID))
            system.InputInterceptor()->SetTarget(button);
    }

private:
    std::string _targetID;
};
DESCRIBE(AllowButton, _targetID)

class DisableUIInteraction : public AnInstantStep {
    DESCRIBED_CLASS(DisableUIInteraction, ATutorialStep)

public:
    // The step doesn't undo this itself when it ends. EnableUIInteraction is the step that turns
    // the interaction blocker off.
    void Do(TutorialSystem& system) override { system.UI()->BlockLobby(); }
};
DESCRIBE(DisableUIInteraction)

class EnableUIInteraction : public AnInstantStep {
    DESCRIBED_CLASS(EnableUIInteraction, ATutorialStep)

public:
    void Do(TutorialSystem& system) override {
        // Drops the button that AllowButton may have set, so that this exception doesn't outlast
        // the block it was made for.
        system.InputInterceptor()->ClearTarget();
        system.UI()->ToggleInteractionBlocker(false);
    }
};
DESCRIBE(EnableUIInteraction)

class ToggleForeshadow : public AnInstantStep {
    DESCRIBED_CLASS(ToggleForeshadow, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        const auto* registry = TutorialTargetRegistry::Instance().Get();
        // Looks only for targets that are an AccessControlButton. If no ID leads to one, the loop
        // has nothing to do and the step ends quietly.
        for (const auto& button : registry->GetTargets<AccessControlButton>(_targetID))
            button->SetAllowForeshadowed(_allowForeshadow);
    }

private:
    // A list in spite of its singular name: all its IDs go to the registry in one call.
    std::vector<std::string> _targetID;
    bool _allowForeshadow = false;
};
DESCRIBE(ToggleForeshadow, _targetID, _allowForeshadow)

}  // namespace ombrik::FTUE
