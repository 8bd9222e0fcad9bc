#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class SpriteRenderer;

// Names the parts of a unit's template that others need. All may be missing.
class TroopReferenceContainer : public Component {
    DESCRIBED_CLASS(TroopReferenceContainer, Component)

public:
    Ref<SpriteRenderer> DisplaySprite;
    Ref<SceneObject> DeathObjectAllies;  // shown when it dies on the player's side
    Ref<SceneObject> DeathObjectEnemies;
    Ref<SceneObject> FreezeObject;
    Ref<SceneObject> StunnedObject;
    Ref<SceneObject> SuperUnitAuraVfx;
    Ref<SceneObject> MeatObject;
    Ref<SceneObject> RainbowObject;
    Ref<SceneObject> TargetPointProjectile;  // where projectiles aim
};

// The parent that gives a unit of a higher tier its size.
class TroopScaleRoot : public Component {
    DESCRIBED_CLASS(TroopScaleRoot, Component)
};

}  // namespace ombrik
