/*
 * Enters its object in the registry under an id, so that lessons can find it, and takes it out
 * again. The chosen behaviour decides which of the object's events registers it: creation, the
 * first activation or each one. Destruction unregisters it in all cases.
 */
#include "tutorial/pointing/TutorialTarget.h"

#include "platform/data/Describe.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik {

DESCRIBE(TutorialTarget, TargetID, _registerBehaviourType)

void TutorialTarget::OnCreated() {
    if (_registerBehaviourType == RegisterBehaviourType::OnCreated) Register();
}

void TutorialTarget::OnEnabled() {
    const bool isFirst =
        !_hasRegistered && _registerBehaviourType == RegisterBehaviourType::OnFirstActivation;
    if (isFirst || _registerBehaviourType == RegisterBehaviourType::WhileEnabled) Register();
}

void TutorialTarget::OnDisabled() {
    // Raised before unregistering and whatever the behaviour, so listeners can still find the
    // target by its id.
    OnTargetDisabled.Raise();
    if (_registerBehaviourType == RegisterBehaviourType::WhileEnabled) Unregister();
}

void TutorialTarget::OnDestroyed() { Unregister(); }

void TutorialTarget::Register() {
    const auto registry = TutorialTargetRegistry::Instance();
    if (!registry) return;
    registry->Register(TargetID, Owner());
    // Set only after success: if there was no registry at the first activation, the next one tries
    // again.
    _hasRegistered = true;
}

// Another object may have taken the name meanwhile.
void TutorialTarget::Unregister() const {
    const auto registry = TutorialTargetRegistry::Instance();
    if (registry && registry->GetTarget(TargetID) == Owner()) registry->Unregister(TargetID);
}

}  // namespace ombrik
