/*
 * Declares the screen that owns the gear preview and the upgrade modules and reports to its opener
 * when it is left.
 */
#pragma once

#include <functional>
#include <memory>

#include "framework/screens/Screen.h"

namespace ombrik {

class Button;
class Gear;
class GearPreview;
class UpgradeModules;

// Where a gear is fed and ranked up.
class UpgradeScreen : public Screen {
    DESCRIBED_CLASS(UpgradeScreen, Screen)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose);
    void ActivateRankUpModule();
    void CloseScreen();
    const Ref<UpgradeModules>& Modules() const { return _modules; }

    void OnCreated() override;

protected:
    void OnClose() override;

private:
    Ref<Button> _close;
    Ref<GearPreview> _preview;
    Ref<UpgradeModules> _modules;
    // Run by CloseScreen and not by OnClose, which only closes the modules.
    std::function<void()> _onClose;
};

}  // namespace ombrik
