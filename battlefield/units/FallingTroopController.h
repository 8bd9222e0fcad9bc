#pragma once

#include "battlefield/units/FallingEntityController.h"
#include "common/names/SuperHyperTier.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class ScriptableTroop;
class SpriteRenderer;
class TroopController;

// A unit that is thrown onto the field. It looks like the unit, and becomes it on landing.
class FallingTroopController : public FallingEntityController {
    DESCRIBED_CLASS(FallingTroopController, FallingEntityController)

public:
    Announcement<TroopController&> OnSpawned;

    void Initialize(Ref<ScriptableTroop> troop, bool isAlly, double power, float healthMultiplier,
                    float damageMultiplier, SuperHyperTier tier);
    // It lands at the edge of the screen, so that the unit is seen to leap in instead of just appearing.
    void LeapIn();

    void LateUpdate() override;

protected:
    Ref<CharacterManager> GetSpawnManager() const override;
    void Convert() override;

private:
    void ShowParts(const ScriptableTroop& troop);
    bool IsBeforeBoss() const;

    VelocityProfile _enemyVelocityProfile;
    Ref<SpriteRenderer> _displaySprite;
    Ref<SceneObject> _superUnitLandingFeedbackPrefab;

    Ref<ScriptableTroop> _troop;
    bool _isAlly = false;
    float _healthMultiplier = 1;
    float _damageMultiplier = 1;
    SuperHyperTier _tier{};
    float _alpha = 1;
};

}  // namespace ombrik
