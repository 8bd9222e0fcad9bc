#include "lobby/spare/LateralTab.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "progression/locks/FeatureLocker.h"

namespace ombrik {

DESCRIBE(LateralTab, _onUnlockEvent)

void LateralTab::OnEnabled() {
    _unlockablesInTab = Owner()->GetComponentsInChildren<IUnlockable>();
    for (const auto& each : _unlockablesInTab) each->OnUnlock.Add(this, &LateralTab::OnUnlockedCallback);
    OnUnlockedCallback(false);
}

void LateralTab::OnDisabled() {
    for (const auto& each : _unlockablesInTab) {
        if (each) each->OnUnlock.Remove(this, &LateralTab::OnUnlockedCallback);
    }
}

void LateralTab::OnUnlockedCallback(bool) {
    const bool isSeen = std::ranges::any_of(_unlockablesInTab, [](const auto& each) {
        return each && (each->IsUnlock() || each->IsForshadowing());
    });
    Owner()->GetComponent<Image>()->SetEnabled(isSeen);
    if (isSeen) _onUnlockEvent.Raise();
}

}  // namespace ombrik
