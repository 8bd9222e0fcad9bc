#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class AudioSourceVariable;
class ProductionChangeLabel;
class SpriteRenderer;
class WorldText;

// Names the parts of a spawner's template.
class GearSpawnerReferenceContainer : public Component {
    DESCRIBED_CLASS(GearSpawnerReferenceContainer, Component)

public:
    Ref<SceneObject> SpawnObject;  // the template of what it releases
    Ref<SpriteRenderer> FillSprite;
    Ref<SceneObject> ValueDisplayRoot;
    Ref<Animator> ValueDisplayAnimator;
    Ref<SceneObject> SpawnTransform;  // where it releases
    Ref<AudioSourceVariable> SpawnSource;
    Ref<WorldText> ValueDisplayText;
    Color LowProductionColor;
    Color HighProductionColor{0.36f, 0.89f, 0.27f, 1};
    float HighProductionTextScale = 1.25f;
    Ref<ProductionChangeLabel> ChangeLabel;
    Ref<SceneObject> LockObject;  // shown once it may release no more
    Ref<SceneObject> SpawnerVfxRoot;
};

}  // namespace ombrik
