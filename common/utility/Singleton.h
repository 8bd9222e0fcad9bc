#pragma once

#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Base of a component of which the loaded scenes hold one:
//
//     class ResourceManager : public Singleton<ResourceManager> {
//         DESCRIBED_CLASS(ResourceManager, Singleton<ResourceManager>)
//
// The first one that is created is the instance until its end. A later one says so in the log and destroys
// its object, which is normal when a scene is loaded again while the first one survives.
template <class T>
class Singleton : public Component {
public:
    static Ref<T> Instance() { return instance; }  // null when there is none

    // A class that overrides this calls it first. What it does afterwards, it does in a duplicate too.
    void OnCreated() override {
        if (!instance) {
            instance = static_cast<T*>(this);
        } else if (!IsInstance()) {
            Log::Error(Format("Instance of this singleton already exists! New: {0} | Existing: {1}", Name(),
                              instance->Name()),
                       this);
            Destroy(Owner());
        }
    }

protected:
    bool IsInstance() const { return instance == static_cast<const T*>(this); }

private:
    static inline Ref<T> instance;
};

}  // namespace ombrik
