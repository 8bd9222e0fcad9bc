/*
 * Creates a spell and hands its values to whichever parts of its tree can take them. PrepareSpell
 * looks the parts up by interface or class, so a template without one of them is simply passed
 * over.
 */
#include "battlefield/spells/ReleaseSpell.h"

#include "battlefield/projectiles/LaunchingAttacker.h"
#include "battlefield/spells/SpellLaunchedBomb.h"

namespace ombrik {

Ref<SceneObject> ReleaseSpell(const SpellToRelease& spell) {
    const auto object = Instantiate(spell.Template, spell.Position, spell.Rotation);
    PrepareSpell(object, spell);
    return object;
}

void PrepareSpell(const Ref<SceneObject>& object, const SpellToRelease& spell) {
    for (const auto& gear : object->GetComponentsInChildren<IGear>(true)) gear->SetPower(spell.Power);
    for (const auto& area : object->GetComponentsInChildren<IAreaOfEffectGear>(true))
        area->SetAreaOfEffectMultiplier(spell.Size);
    for (const auto& targeted : object->GetComponentsInChildren<ITargetedSpell>(true))
        targeted->SetCaster(spell.Caster);
    for (const auto& bomb : object->GetComponentsInChildren<SpellLaunchedBomb>(true)) {
        bomb->TargetIndex = spell.Index;
        bomb->TotalSpawnCount = spell.Total;
    }
    for (const auto& attacker : object->GetComponentsInChildren<LaunchingAttacker>(true))
        attacker->SendingTransform = spell.Sender;
    // Multiplies the template's own scale, so 0.5 with a Size of 1.5 becomes 0.75. A second call
    // on the same object would therefore scale it again.
    object->SetLocalScale(object->LocalScale() * spell.Size);
}

}  // namespace ombrik
