/*
 * Ties the close button, the preview and the modules of the upgrade screen together. Initialize
 * fills the preview, fades the menu tabs and opens a module; each module gets a callback that ends
 * in CloseScreen, as does the close button.
 */
#include "collection/upgrade/UpgradeScreen.h"

#include "collection/upgrade/AbilitiesModule.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/RankupModule.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(UpgradeScreen, _close, _preview, _modules)

void UpgradeScreen::OnCreated() {
    _close->Clicked.Add(this, &UpgradeScreen::CloseScreen);
    _modules->Changing.Add([this] { _preview->ResetPreview(); });
}

void UpgradeScreen::Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose) {
    _onClose = std::move(onClose);
    // Has to precede the modules: their Initialize opens the default one, which raises Changing
    // and so resets this preview.
    _preview->Initialize(gear);
    if (const auto menu = GetMainMenuScreen()) menu->TabsController()->FadeOut(true);
    _modules->Initialize(gear, [self = Ref(this)] {
        if (self) self->CloseScreen();
    });
    const auto abilities = _modules->GetModule<AbilitiesModule>();
    const auto& upgrades = GetGearService()->UpgradeSystem();
    // Both limits must be reached. A gear at its highest level but below the last rank stays on
    // the default module.
    if (upgrades.IsMaxLevel(*gear) && upgrades.IsMaxRank(*gear) && !abilities->ShouldAccessBeHidden())
        _modules->ActivateModule(abilities);  // all that is left to change
}

void UpgradeScreen::ActivateRankUpModule() { _modules->ActivateModule(_modules->GetModule<RankupModule>()); }

void UpgradeScreen::CloseScreen() {
    if (!Owner()->IsActiveInHierarchy()) return;  // the player has left it already
    // The open module is shut before the listener runs, so its Deactivate has been called by then.
    _modules->ActivateModule(nullptr);
    if (_onClose) _onClose();
}

void UpgradeScreen::OnClose() { _modules->Close(); }

}  // namespace ombrik
