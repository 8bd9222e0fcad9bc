#pragma once

#include "collection/upgrade/UpgradeReport.h"
#include "framework/popups/SkippableAnimationPopup.h"
#include "platform/data/Geometry.h"
#include "platform/motion/Ease.h"
#include "platform/scene/AuthoredEvent.h"

namespace ombrik {

class GearView;
class ParticleSystem;

// Things fly into the card of a gear and knock it about; then it grows and the popup closes. Derived classes say what flies.
class UpgradeAnimationPopup : public SkippableAnimationPopup {
    DESCRIBED_CLASS(UpgradeAnimationPopup, SkippableAnimationPopup)

public:
    virtual void Initialize(const UpgradeReport& report);
    void AddImpulse(Vec2 impulse) { _speed = _speed + impulse; }
    AuthoredEvent<> onCardHit;

    void LateUpdate() override;

protected:
    virtual int FlightCount() const = 0;
    virtual Ref<SceneObject> Spawn(int index, const Ref<SceneObject>& root) = 0;
    virtual void OnHit() {}
    void Show(const std::shared_ptr<Gear>& gear, const GearSerializer& record);

private:
    Routine Play();
    void Launch(int index);
    void Hit(Vec2 direction);

    Ref<GearView> _gearView;
    Ref<SceneObject> _flights;  // where they fly, around the card
    float _spawnDelay = 0.12f;
    Curve _spawnDelayCurve = Curve::Linear(0, 1, 1, 0.4f);  // over all flights
    Ref<ParticleSystem> _sparks, _chargeUpSystem;           // the first for each hit, the second for the end
    float _scaleUpDuration = 0.6f, _scaleUpSize = 2.75f;
    Easing _scaleUpCurve = Ease::InBack;
    float _dampening = 8, _accelerationMultiplier = 50;
    float _impulsePerGearImpact = 500;
    Vec2 _position, _speed;  // of the card, relative to the middle
    int _inFlight = 0;
};

// The things that fly are icons of what was paid.
class CurrencyAnimationPopup : public UpgradeAnimationPopup {
    DESCRIBED_CLASS(CurrencyAnimationPopup, UpgradeAnimationPopup)

protected:
    int FlightCount() const override { return _amountToSpawn; }
    Ref<SceneObject> Spawn(int index, const Ref<SceneObject>& root) override;

private:
    std::vector<Ref<SceneObject>> _currenciesPrefab;
    int _amountToSpawn = 12;
};
class GearGxpLevelupAnimationPopup : public CurrencyAnimationPopup {
    DESCRIBED_CLASS(GearGxpLevelupAnimationPopup, CurrencyAnimationPopup)
};
class GearRankupAnimationPopup : public CurrencyAnimationPopup {
    DESCRIBED_CLASS(GearRankupAnimationPopup, CurrencyAnimationPopup)
};

// The things that fly are the gears that were fed, at most ten.
class GearLevelupAnimationPopup : public UpgradeAnimationPopup {
    DESCRIBED_CLASS(GearLevelupAnimationPopup, UpgradeAnimationPopup)

public:
    void Initialize(const UpgradeReport& report) override;

protected:
    int FlightCount() const override { return static_cast<int>(_food.size()); }
    Ref<SceneObject> Spawn(int index, const Ref<SceneObject>& root) override;
    void OnHit() override;

private:
    Ref<GearView> _gearPrefab;
    bool _augmentLevelLive = true;  // the card shows the level that it has reached so far
    UpgradeReport _report;
    std::vector<std::shared_ptr<Gear>> _food;
};

}  // namespace ombrik
