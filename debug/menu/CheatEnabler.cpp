/*
 * Creates a tool's object when it is first to be visible, and afterwards only switches it on and
 * off. While the component is enabled, events of AccessProcess drive RefreshVisibility and Hide;
 * the menu's settings page calls RefreshVisibility too.
 */
#include "debug/menu/CheatEnabler.h"

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {

DESCRIBE(CheatEnabler, _featureDisplayName, _tool, (_root, Optional))

bool CheatEnabler::ShouldBeVisible() const {
    return AccessProcess::IsGranted() && CheatSettings::IsCheatEnabled(_featureDisplayName);
}

void CheatEnabler::RefreshVisibility() {
    const bool isVisible = ShouldBeVisible();
    if (isVisible && !_root) _root = Instantiate(Assets::Load<SceneObject>(_tool), Owner());
    if (_root) _root->SetActive(isVisible);
}

void CheatEnabler::Hide() {
    if (_root) _root->SetActive(false);
}

void CheatEnabler::OnEnabled() {
    // Access may have been granted before this component listened, so the state is read once by
    // hand.
    RefreshVisibility();
    AccessProcess::InstantiateAccessButton().Add(this, &CheatEnabler::RefreshVisibility);
    AccessProcess::DisposeAccessButton().Add(this, &CheatEnabler::Hide);
}

void CheatEnabler::OnDisabled() {
    AccessProcess::InstantiateAccessButton().Remove(this, &CheatEnabler::RefreshVisibility);
    AccessProcess::DisposeAccessButton().Remove(this, &CheatEnabler::Hide);
}

}  // namespace ombrik
