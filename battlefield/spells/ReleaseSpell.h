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
    Ref<SceneObject> Sender;              // to whom a returning projectile comes back
    int Index = 0, Total = 1;             // of several that are released one after another
};

// The one way in which spells come onto the battlefield. Returns the spell's object.
Ref<SceneObject> ReleaseSpell(const SpellToRelease& spell);
// Gives the same values to a spell that was created otherwise and stands in its place. Call it before its first frame.
void PrepareSpell(const Ref<SceneObject>& object, const SpellToRelease& spell);

}  // namespace ombrik
