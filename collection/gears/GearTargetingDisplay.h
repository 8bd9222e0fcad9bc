#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class ClassSO;
class Image;
class ScriptableGear;

// Decides whether the cards of troops and spells show their preferred targets.
class GearTargetingDisplay {
public:
    static bool IsShownFor(const ScriptableGear& gear);
    static void SetupClassIcon(Image& classIcon, const Ref<SceneObject>& iconRoot,
                               const ScriptableGear& gear);
};

// The classes of targets that a gear prefers, one icon each.
class PreferredTargetView : public Component {
    DESCRIBED_CLASS(PreferredTargetView, Component)

public:
    void Setup(const ScriptableGear& gear);
    Ref<Image> GetIcon(std::size_t index);  // created at its first use

private:
    Ref<Image> _iconTemplate;
    std::vector<Ref<ClassSO>> _targetClasses;  // in display order
    std::vector<Ref<Image>> _icons;
};

}  // namespace ombrik
