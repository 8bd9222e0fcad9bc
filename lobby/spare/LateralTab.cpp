/*
 * Shows the background of a group of buttons as long as one of its unlockables is unlocked or
 * foreshadowed. The list is gathered anew at each enabling, and each unlock leads to a fresh look
 * at the whole list.
 */
#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "progression/locks/FeatureLocker.h"

namespace ombrik {

// A group of buttons at the side of the lobby. Its background is shown while at least one of them is visible.
class LateralTab : public Component {
    DESCRIBED_CLASS(LateralTab, Component)

public:
    void OnEnabled() override {
        _unlockablesInTab = Owner()->GetComponentsInChildren<IUnlockable>();
        for (const auto& each : _unlockablesInTab) each->OnUnlock.Add(this, &LateralTab::OnUnlockedCallback);
        OnUnlockedCallback(false);
    }

    void OnDisabled() override {
        for (const auto& each : _unlockablesInTab) {
            // An unlockable may have been destroyed since OnEnabled, so each reference is tested.
            if (each) each->OnUnlock.Remove(this, &LateralTab::OnUnlockedCallback);
        }
    }

private:
    // The argument is ignored, because the answer depends on the whole group and not on one
    // member.
    void OnUnlockedCallback(bool) {
        const bool isSeen = std::ranges::any_of(_unlockablesInTab, [](const auto& each) {
            return each && (each->IsUnlock() || each->IsForshadowing());
        });
        Owner()->GetComponent<Image>()->SetEnabled(isSeen);
        // Raised at each check that finds something visible, including the one in OnEnabled, and
        // not just at a change.
        if (isSeen) _onUnlockEvent.Raise();
    }

    std::vector<Ref<IUnlockable>> _unlockablesInTab;
    AuthoredEvent<> _onUnlockEvent;
};
DESCRIBE(LateralTab, _onUnlockEvent)

}  // namespace ombrik
