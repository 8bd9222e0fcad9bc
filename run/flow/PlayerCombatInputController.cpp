/*
 * Each frame it looks for a tap outside the UI during combat, plays a sound and places a pooled
 * effect there.
 */
#include "battlefield/stage/IsInCombat.h"
#include "common/components/AudioSourceVariable.h"
#include "common/pooling/ResourceManager.h"
#include "common/utility/MiscUtility.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Answers taps on the battlefield with a spark and a sound. They have no other effect.
class PlayerCombatInputController : public Component {
    DESCRIBED_CLASS(PlayerCombatInputController, Component)

public:
    void Update() override {
        if (!Input::IsPointerPressed() || MiscUtility::IsPointerOverUIObject() || !IsInCombat()) return;
        // Takes its numbers from Looks and not from Shared, which RunRecorder seeds so that a
        // repeated fight stays the same.
        Random& random = Random::Looks();
        // A draw of 0.15 gives the larger spark, one of 0.5 the usual one.
        const bool isCritical = random.Float(0, 1) <= _critChance01;
        const Vec3 place = Camera::Main()->ScreenToWorld(Input::PointerPosition());
        _audioSource->Play();
        // Z is set to 0 because the converted point would otherwise bring its own depth.
        const auto effect =
            ResourceManager::SpawnFromPool(isCritical ? "TapCrit" : "Tap", {place.X, place.Y, 0});
        effect->SetRotation(effect->Rotation() * Quaternion::FromEuler({0, 0, random.Float(0, 360)}));
    }

private:
    float _critChance01 = 0.2f;  // of getting a larger spark
    Ref<AudioSourceVariable> _audioSource;
};
DESCRIBE(PlayerCombatInputController, _critChance01, _audioSource)

}  // namespace ombrik
