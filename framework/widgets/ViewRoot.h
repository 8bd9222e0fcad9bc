#pragma once

#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class SceneObject;

// A small view that lies in a row with others.
class IViewRoot {
public:
    virtual ~IViewRoot() = default;
    virtual Ref<SceneObject> Root() const = 0;
};

class IViewRootExtension {
public:
    // Lets the views pop up one after the other.
    static void DoChain(const std::vector<Ref<IViewRoot>>& views, float delayBetween);
};

}  // namespace ombrik
