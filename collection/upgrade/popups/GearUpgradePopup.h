#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Gear;
class GearPreview;
class UpgradeModules;

// Here gears get levels and ranks for experience cards. It closes with each upgrade, and other popups show the result.
class GearUpgradePopup : public Popup {
    DESCRIBED_CLASS(GearUpgradePopup, Popup)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onNext,
                    std::function<void()> onPrev);
    void ActivateRankUpModule();
    const Ref<UpgradeModules>& Modules() const { return _modules; }

    void OnCreated() override;

protected:
    void OnClose() override;

private:
    void OnUpgrade(int) { Close(); }

    Ref<Button> _nextGear, _prevGear;
    Ref<GearPreview> _view;
    Ref<UpgradeModules> _modules;
};

}  // namespace ombrik
