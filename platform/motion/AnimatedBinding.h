#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/motion/Animated.h"

namespace ombrik {

class SceneObject;

// "Panel/Icon/alpha": the object below that root, and the rest. Null when there is no such object.
std::pair<Ref<SceneObject>, std::string_view> LocateAnimated(const Ref<SceneObject>& root,
                                                             std::string_view path);

// What a track changes, with the values from before.
class AnimatedBinding {
public:
    // Empty when nothing below that root has the path's name.
    AnimatedBinding(SceneObject& root, std::string_view path);
    void FindAgain(SceneObject& root, std::string_view path);  // keeps the values from before

    bool IsEmpty() const { return _targets.empty(); }
    bool IsThere() const;  // false if there is no target, or it has been destroyed
    bool IsChanged() const { return _isChanged; }
    void Write(const TweenValue& value);
    void Restore();

private:
    struct Target {
        Ref<Object> Owner;
        AnimatedProperty Property;
        TweenValue Before;
    };
    static std::vector<Target> FindTargets(SceneObject& root, std::string_view path);

    std::vector<Target> _targets;
    bool _isChanged = false;
};

}  // namespace ombrik
