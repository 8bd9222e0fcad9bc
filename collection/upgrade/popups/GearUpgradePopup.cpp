/*
 * Connects the parts of a popup in which a gear is upgraded: two buttons for stepping through
 * gears, a preview, and the upgrade modules. Initialize gives the preview and the modules the same
 * gear. A change of module resets the preview, and an upgrade announced by the gear service closes
 * the popup, which closes the modules too.
 */
#include "collection/upgrade/popups/GearUpgradePopup.h"

#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/RankupModule.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(GearUpgradePopup, _nextGear, _prevGear, _view, _modules)

void GearUpgradePopup::OnCreated() {
    Popup::OnCreated();
    _modules->Changing.Add([this] { _view->ResetPreview(); });
    GetGearService()->UpgradeSystem().onUpgrade.Add(this, &GearUpgradePopup::OnUpgrade);
}

void GearUpgradePopup::Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onNext,
                                  std::function<void()> onPrev) {
    _nextGear->Clicked.Add(std::move(onNext));
    _prevGear->Clicked.Add(std::move(onPrev));
    _view->Initialize(gear);
    // The modules may call this after the popup has gone, so it holds a Ref and tests it instead
    // of using this.
    _modules->Initialize(gear, [self = Ref(this)] {
        if (self) self->Close();
    });
}

void GearUpgradePopup::ActivateRankUpModule() {
    _modules->ActivateModule(_modules->GetModule<RankupModule>());
}

void GearUpgradePopup::OnClose() { _modules->Close(); }

}  // namespace ombrik
