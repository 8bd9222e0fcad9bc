#pragma once

#include <vector>

#include "battlefield/spells/IGear.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CharacterManager;
class TroopSortingController;
enum class GameState;

// An angle in which something may come to rest.
struct FallAngleChance {
    DESCRIBED_RECORD(FallAngleChance)
    float RotationValue = 0;  // degrees
    bool DoRoll = false;
    float Probability = 1;  // a weight
};

DESCRIBED_ENUM(InitialVelocityMode, None, Random, RandomUp, TowardsCenter, CenterOffset)

// How something is thrown. A value is drawn from each range.
struct VelocityProfile {
    DESCRIBED_RECORD(VelocityProfile)
    InitialVelocityMode VelocityMode{};
    Vec2 ForceRange{3, 5};
    Vec2 CenterOffsetRange;
    Vec2 YPowerRange;
    float DelayTimer = 0;  // seconds before it can land
    bool UseCollider = false;
};

// Whatever is thrown onto the battlefield: it flies in an arc and, where it lands, turns into what it
// carries. Outside of combat it vanishes.
class FallingEntityController : public Component,
                                public IGear,
                                public IAreaOfEffectGear,
                                public IContactListener {
    DESCRIBED_CLASS(FallingEntityController, Component)

public:
    Announcement<> OnThrown;

    // Call this between its creation and its first frame.
    void OverrideVelocityProfile(const VelocityProfile& profile) { _velocityProfile = profile; }
    void SetSpawnObject(Ref<SceneObject> itemSpawn) { _itemSpawn = itemSpawn; }
    void OverrideYPosition(float y);                           // where it lands
    void GuaranteeUpwardArc() { _guaranteeUpwardArc = true; }  // it rises above that height first
    void OverrideSortingOrder(int order);

    double Power() const override { return _power; }
    void SetPower(double power) override { _power = power; }
    float AreaOfEffectMultiplier() const override { return _areaOfEffectMultiplier; }
    void SetAreaOfEffectMultiplier(float multiplier) override { _areaOfEffectMultiplier = multiplier; }

    void OnFirstFrame() override;
    void Update() override;
    void FixedUpdate() override;
    void OnContact(const Contact&) override { _isColliding = true; }

protected:
    virtual Ref<CharacterManager> GetSpawnManager() const;  // the side whose area it lands in
    virtual void Launch();
    virtual void Convert();
    Vec3 LandingPlace() const;

private:
    Routine Begin();
    void OnGameStateChanged(GameState state);

    std::vector<FallAngleChance> _allFallAngleChances;
    VelocityProfile _velocityProfile;
    Ref<SceneObject> _deathVFX;
    Ref<SceneObject> _itemSpawn;
    Ref<Rigidbody> _rigidbody;
    Ref<TroopSortingController> _sortingController;

    bool _overrideY = false;
    bool _guaranteeUpwardArc = false;
    float _finalYPosition = 0;
    FallAngleChance _restingAngle;
    bool _isThrown = false;  // several frames may pass before the first step of physics
    bool _isColliding = false;
    float _rollAdder = 0;
    bool _hasSortingOrderOverride = false;
    double _power = -1;
    float _areaOfEffectMultiplier = 1;
};

}  // namespace ombrik
