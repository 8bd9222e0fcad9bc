#pragma once

#include "platform/core/Log.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik::Tesker {

// Base of a component that exists only once. It stays when its scene is unloaded.
template <class T>
class MonoSingleton : public Component {
public:
    // Null, with a warning, before it is created.
    static Ref<T> Instance() {
        if (!Current()) Log::Warning("Accessing " + T::StaticType().Name() + " before its Awake phase");
        return Current();
    }
    static bool HasInstance() { return bool(Current()); }

    void OnCreated() override {
        if (Current()) {
            Log::Warning("Please make sure there is only one " + T::StaticType().Name() + " in the scene.");
            Destroy(Owner());
            return;
        }
        Current() = static_cast<T*>(this);
        if (Owner()->Parent()) Owner()->SetParent(nullptr);
        Owner()->SurviveSceneChanges();
    }

private:
    static Ref<T>& Current() {
        static Ref<T> current;
        return current;
    }
};

}  // namespace ombrik::Tesker
