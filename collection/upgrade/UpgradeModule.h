#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AccessControlButton;
class Gear;

// A part of a screen that improves a gear in one way. Each way is a derived class; content lists them in the
// UpgradeModules of the screen.
class UpgradeModule : public Component {
    DESCRIBED_CLASS(UpgradeModule, Component)

public:
    virtual void Initialize(const std::shared_ptr<Gear>& gear);
    virtual void Activate();
    virtual void Deactivate();
    virtual void OnClose() {}
    virtual bool ShouldAccessBeHidden() const { return false; }
    virtual bool LockedCondition(const Gear& gear) const { return false; }

    void SetCloseScreen(std::function<void()> closeScreen) { _closeScreen = std::move(closeScreen); }
    void CloseScreen() const {
        if (_closeScreen) _closeScreen();
    }
    Ref<AccessControlButton> AccessButton;

protected:
    std::shared_ptr<Gear> _upgradingGear;

private:
    std::vector<Ref<SceneObject>> _toActivate;  // shown while this module is open
    std::function<void()> _closeScreen;
};

// All modules of a screen, of which one is open.
class UpgradeModules : public Component {
    DESCRIBED_CLASS(UpgradeModules, Component)

public:
    // Opens the default module.
    void Initialize(const std::shared_ptr<Gear>& gear, const std::function<void()>& closeScreen);
    void ActivateModule(const Ref<UpgradeModule>& module);  // null: none is open
    void Close();
    // The module of exactly this class, or null.
    template <class T>
    Ref<T> GetModule() const {
        for (const auto& module : _modules) {
            if (&module->GetType() == &T::StaticType()) return module.template As<T>();
        }
        return nullptr;
    }
    Event<> Changing;  // raised before another module opens

    void OnCreated() override;

private:
    std::vector<Ref<UpgradeModule>> _modules;
    Ref<UpgradeModule> _default;
    Ref<UpgradeModule> _activeModule;
    std::shared_ptr<Gear> _gear;
};

}  // namespace ombrik
