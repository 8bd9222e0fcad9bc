#pragma once

#include <utility>

#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "platform/scene/SceneObject.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

// Shows a copy of a template on the battle screen while the mode is set. `Interface` is the module's interface.
template <class Interface, class View>
class UIInstantiationModeModule : public Interface {
public:
    explicit UIInstantiationModeModule(Ref<View> prefab) : _prefab(std::move(prefab)) {}
    ~UIInstantiationModeModule() override {
        if (_instance) Destroy(ObjectOf(*_instance));
    }

    void InitModule() override {
        const auto screen = UIManager::Instance()->GetScreen<GameplayScreen>();
        if (!_prefab || !screen || _instance) return;
        _instance = Instantiate(_prefab, screen->Owner());
        ObjectOf(*_instance)->SetAsFirstSibling();  // below what comes and goes over all counters
    }
    const Ref<View>& Instance() const { return _instance; }  // null without a template

private:
    static Ref<SceneObject> ObjectOf(SceneObject& object) { return &object; }
    static Ref<SceneObject> ObjectOf(Component& component) { return component.Owner(); }

    Ref<View> _prefab;
    Ref<View> _instance;
};

}  // namespace ombrik
