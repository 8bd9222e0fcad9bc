#pragma once

#include "battlefield/spells/IGear.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

struct SpellToRelease {
    Ref<SceneObject> Template;
    Vec3 Position;
    Quaternion Rotation;
    double Power = 0;
    float Size = 1;                       // of areas and of the object
    std::shared_ptr<SpellCaster> Caster;  // null: the spell makes its own choice
    Ref<SceneObject> Sender;              // what comes back comes back here
    int Index = 0, Total = 1;             // of several that are released one after another
};

// The one way in which spells come onto the battlefield. Returns the spell's object.
Ref<SceneObject> ReleaseSpell(const SpellToRelease& spell);
// Tells the same to one that was made otherwise and stands in its place; before its first frame.
void PrepareSpell(const Ref<SceneObject>& object, const SpellToRelease& spell);

}  // namespace ombrik
