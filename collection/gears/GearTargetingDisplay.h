#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class ClassSO;
class Image;
class ScriptableGear;

// Cards of troops and spells may tell whom these like to hit.
class GearTargetingDisplay {
public:
    static bool IsShownFor(const ScriptableGear& gear);
    static void SetupClassIcon(Image& classIcon, const Ref<SceneObject>& iconRoot,
                               const ScriptableGear& gear);
};

// The classes that a gear likes to hit, one icon each.
class PreferredTargetView : public Component {
    DESCRIBED_CLASS(PreferredTargetView, Component)

public:
    void Setup(const ScriptableGear& gear);
    Ref<Image> GetIcon(std::size_t index);  // made when it is needed for the first time

private:
    Ref<Image> _iconTemplate;
    std::vector<Ref<ClassSO>> _targetClasses;  // in display order
    std::vector<Ref<Image>> _icons;
};

}  // namespace ombrik
