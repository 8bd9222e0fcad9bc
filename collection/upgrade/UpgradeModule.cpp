/*
 * Keeps at most one module of a screen open and sets the access of the modules' buttons to match.
 * A tap on a button with access leads to ActivateModule, which closes the others, tells the
 * listeners of the change and then opens the chosen one.
 */
#include "collection/upgrade/UpgradeModule.h"

#include "framework/widgets/AccessControlButton.h"
#include "platform/data/Describe.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

DESCRIBE(UpgradeModule, AccessButton, _toActivate)
DESCRIBE(UpgradeModules, _modules, _default)

void UpgradeModule::Initialize(const std::shared_ptr<Gear>& gear) {
    _upgradingGear = gear;
    AccessButton->Owner()->SetActive(!ShouldAccessBeHidden());
}
void UpgradeModule::Activate() { SetShown(_toActivate, true); }
void UpgradeModule::Deactivate() { SetShown(_toActivate, false); }

void UpgradeModules::OnCreated() {
    for (const auto& module : _modules) {
        module->AccessButton->Clicked.Add([this, module](bool hasAccess) {
            if (hasAccess) ActivateModule(module);
        });
    }
}

void UpgradeModules::Initialize(const std::shared_ptr<Gear>& gear, const std::function<void()>& closeScreen) {
    _gear = gear;
    for (const auto& module : _modules) {
        module->SetCloseScreen(closeScreen);
        // The default module is set up even if its condition says locked, because it is opened
        // below in any case.
        if (module == _default || !module->LockedCondition(*gear)) module->Initialize(gear);
    }
    // Forgets the module left open for an earlier gear. Without this, a default that was still
    // active would return early below and not be activated for the new gear.
    ActivateModule(nullptr);
    ActivateModule(_default);
}

void UpgradeModules::ActivateModule(const Ref<UpgradeModule>& module) {
    if (module && module == _activeModule) return;
    _activeModule = module;
    for (const auto& other : _modules) {
        // With a null module nothing is skipped, so each module is closed.
        if (other == module) continue;
        other->Deactivate();
        other->AccessButton->SetHasAccess(other == _default || !_gear || !other->LockedCondition(*_gear));
    }
    if (!module) return;
    // Raised between closing and opening, so that what a listener resets doesn't undo the work of
    // the new module's Activate.
    Changing.Raise();
    module->Activate();
    module->AccessButton->SetHasAccess(false);  // the open module's button can't be used
}

void UpgradeModules::Close() {
    ActivateModule(nullptr);
    for (const auto& module : _modules) module->OnClose();
}

}  // namespace ombrik
