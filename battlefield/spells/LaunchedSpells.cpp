/*
 * Brings spells onto the field from a gear. ALaunchedSpell moves its own object to a landing
 * place, releases the real spell there through ReleaseSpell and then destroys itself; derived
 * classes decide only how far from the middle of the view it lands. ZombieArmSpawnerController has
 * no flight and creates its object at once.
 */
#include "battlefield/projectiles/Flight.h"
#include "battlefield/spells/ASpell.h"
#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"

namespace ombrik {

// Jumps from its gear onto the field, where the spell itself begins.
class ALaunchedSpell : public ASpell {
    DESCRIBED_CLASS(ALaunchedSpell, ASpell)

public:
    void OnFirstFrame() override {
        const Vec2 heights = TroopHelper::GetCharacterManager(true)->YSpawnRange();
        // Fixed at the start, so a camera that moves during the flight does not shift it. With the
        // camera at X 10, LandingX() of -3.5 and heights of -3 and 1, the landing is at (6.5, -1)
        // and the spell appears at (6.5, -1.4).
        const Vec3 landing{CameraManager2D::Instance()->Owner()->Position().X + LandingX(),
                           (heights.X + heights.Y) / 2, 0};
        const Flight flight{.MotionCurve = _motionCurve,
                            .JumpHeight = _jumpHeight,
                            .IsSpeedBased = _speedBasedMotion,
                            .Duration = _tweenMotionTime};
        flight.To(Owner(), landing).OnComplete([this, landing] {
            // Passes on the power and size that the launcher was given. Both are read from this
            // object on landing, so the release has to come before Destroy.
            ReleaseSpell({.Template = _spawnPrefab,
                          .Position = landing - Vec3{0, 0.4f, 0},
                          .Power = Power(),
                          .Size = AreaOfEffectMultiplier()});
            Destroy(Owner());
        });
    }

protected:
    virtual float LandingX() const = 0;  // from the middle of the view

private:
    Easing _motionCurve{Ease::Linear};
    bool _speedBasedMotion = false;
    float _tweenMotionTime = 0.5f;
    float _jumpHeight = 0;
    Ref<SceneObject> _spawnPrefab;
};
DESCRIBE(ALaunchedSpell, _motionCurve, _speedBasedMotion, _tweenMotionTime, _jumpHeight, _spawnPrefab)

class LaunchedBowlingBall : public ALaunchedSpell {
    DESCRIBED_CLASS(LaunchedBowlingBall, ALaunchedSpell)

protected:
    // Called once for each launch, so the flight and the release share one random place.
    float LandingX() const override { return Random::Shared().Float(-2, 2); }
};
DESCRIBE(LaunchedBowlingBall)

class LaunchedRollingRock : public ALaunchedSpell {
    DESCRIBED_CLASS(LaunchedRollingRock, ALaunchedSpell)

protected:
    float LandingX() const override { return -3.5f; }
};
DESCRIBE(LaunchedRollingRock)

// Brings an arm out of the ground, somewhere near the middle.
class ZombieArmSpawnerController : public Component {
    DESCRIBED_CLASS(ZombieArmSpawnerController, Component)

public:
    void OnFirstFrame() override {
        const float x =
            CameraManager2D::Instance()->Owner()->Position().X + Random::Shared().Float(-2.5f, 2.5f);
        // Uses Instantiate rather than ReleaseSpell, so no power or size is handed to the arm
        // here.
        Instantiate(_armPrefab, Vec3{x, TroopHelper::GetCharacterManager(true)->GetYSpawn(), 0});
        Destroy(Owner());
    }

private:
    Ref<SceneObject> _armPrefab;
};
DESCRIBE(ZombieArmSpawnerController, _armPrefab)

}  // namespace ombrik
