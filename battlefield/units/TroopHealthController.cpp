/*
 * Keeps the health of one fighting object and turns blows and healing into changes of it, with the
 * effects that show them. A blow passes the dodge roll, the multipliers and the override in
 * DamageThis, and healing its own checks in HealThis; both then meet in IncrementHealth, where the
 * shield, the second override and the limits apply. Health is stored through SetHealth, which
 * tells the listeners, and death goes through Die, which lets it happen once per life. The heights
 * of rising numbers and the frame of the last critical star are shared by all units.
 */
#include "battlefield/units/TroopHealthController.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopView.h"
#include "battlefield/units/ValueMultiplierHelper.h"
#include "common/pooling/ResourceManager.h"
#include "items/NumberExtension.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"

namespace ombrik {

DESCRIBE(FlyingNumber, _text, _animator)
DESCRIBE(TroopHealthController, _topObjectsOffset, _doSpawnHealthBar, (_healthBarPrefabOverride, Optional),
         _healthBarEnabledByDefault, (_healthBarRootOverride, Optional))

namespace {

// The numbers in the air, with the place and time of their start. All rise at the same speed, so that they stay apart.
struct RisingNumber {
    Vec3 Place;
    double Time;
};
std::vector<RisingNumber> risingNumbers;
std::int64_t lastStar = -1;  // the frame in which a critical hit was shown
// No unit owns these two, so the end of a unit doesn't clear them; the hook puts both back to
// their starting values.
const ResetHook reset([] {
    risingNumbers.clear();
    lastStar = -1;
});

// A place above other numbers: "40" next to "0" would read as 400. None where so many are healed at once that their numbers
// would hide the fight.
std::optional<Vec3> FindFreePlace(Vec3 place) {
    constexpr float highest = 0.7f;
    // Taken from the wished height before the loop raises it: a number may move up by at most 0.7.
    const float above = place.Y + highest;
    constexpr float width = 0.6f, height = 0.3f, speed = 0.875f, lifeTime = 0.8f;
    const double now = Clock::Time();
    std::erase_if(risingNumbers, [=](const auto& number) { return now - number.Time > lifeTime; });
    // Numbers keep rising after their start, so their present height counts: one that began at 1.0
    // is at 1.35 after 0.4 seconds.
    const auto heightOf = [=](const RisingNumber& number) {
        return number.Place.Y + speed * static_cast<float>(now - number.Time);
    };
    // From the lowest up, one pass is enough: each step lifts the place clear of that number and
    // of those below it. With numbers at 0 and 0.1, a place at 0 goes to 0.3 and then to 0.4.
    std::ranges::sort(risingNumbers, {}, heightOf);
    for (const RisingNumber& number : risingNumbers) {
        if (std::abs(number.Place.X - place.X) < width && std::abs(heightOf(number) - place.Y) < height)
            place.Y = heightOf(number) + height;
    }
    if (place.Y > above) return std::nullopt;
    risingNumbers.push_back({place, now});
    return place;
}

}  // namespace

void FlyingNumber::SetText(double amount) { _text->SetText(NumberExtension::Format(amount)); }
void FlyingNumber::Retrigger() { _animator->SetTrigger("Reset"); }

TroopHealthController::TroopHealthController() = default;
TroopHealthController::~TroopHealthController() = default;

void TroopHealthController::OnCreated() {
    _animationController = Owner()->GetComponent<TroopAnimationController>();
}

// The side is looked up by its interface, since structures and towers have health too. Until then
// _owner is null and DamageThis announces no hit.
void TroopHealthController::OnFirstFrame() {
    _owner = Owner()->GetComponent<ITeamAffiliated>();
    PlaceHealthBar();
}

// Also called by Reinitialize, so it must do nothing while a bar is still there. Without an
// override the bar comes from the pool.
void TroopHealthController::PlaceHealthBar() {
    if (!_doSpawnHealthBar || _healthBar || !Display::IsOpen()) return;
    const Ref<SceneObject> bar =
        _healthBarPrefabOverride ? Instantiate(_healthBarPrefabOverride, Owner())
                                 : ResourceManager::SpawnFromPool("HealthBar", Owner()->Position(), Owner());
    if (!bar) return;
    bar->SetLocalPosition(_topObjectsOffset);
    _healthBar = bar->GetComponent<HealthBarController>();
    if (_healthBar) _healthBar->Initialize(this, true, _healthBarEnabledByDefault, _healthBarRootOverride);
}

// NaN has to be stopped before it is stored: it passes through the clamp, and as every comparison
// with it is false, the unit could no longer die by losing health. Infinite values count as
// numbers here.
bool TroopHealthController::IsNumber(double amount) const {
    if (!std::isnan(amount)) return true;
    Log::Error("Damage or healing is no number and counts as 0. Is there a 0 in the balancing table?", this);
    return false;
}

void TroopHealthController::DamageThis(double damage, float critMultiplier, Ref<TroopController> attacker) {
    if (!_isAlive || !Damageable || !IsInCombat() || !IsNumber(damage)) return;
    // A dodged blow ends here: no reflection, no loss of shield or health, and no OnHit.
    if (_dodge > 0 && Random::Shared().Float(0, 1) < _dodge) {
        if (Display::IsOpen()) ResourceManager::SpawnFromPool("Dodge", EffectPosition());
        return;
    }
    // A multiplier below 1 never weakens a blow. Damage 10 with crit 2 and one damage multiplier
    // of 0.5 gives -10; from here on damage is negative.
    const float crit = std::max(critMultiplier, 1.0f);
    double amount = -std::abs(crit * damage);
    for (const float multiplier : _damageMultiplier) amount *= multiplier;
    if (DamageTakenPassthroughOverride) {
        amount = DamageTakenPassthroughOverride(amount, crit, attacker);
        if (!IsNumber(amount)) return;
    }
    // This must come before the health changes, as only damage that the unit still had health for
    // is reflected. At 30 health, a blow of 50 with a share of 0.5 returns 15.
    if (attacker && _damageReflection && _damageReflection->Multiplier() > 0) {
        TroopCombatController::ApplyAttack(
            attacker,
            {.Damage = std::max(amount, -_health) * _damageReflection->Multiplier(), .CritMultiplier = crit});
    }
    // One star for each blow: those of all whom a sweep hits would hide them.
    if (critMultiplier > 1 && Display::IsOpen() &&
        std::exchange(lastStar, Clock::FrameCount()) != Clock::FrameCount())
        ResourceManager::SpawnFromPool("DamageNumberCrit", EffectPosition());
    // A multiplier of 0 or the override can leave nothing of the blow, and then there is no
    // reaction to show.
    if (amount < 0 && _animationController) _animationController->Hit();
    if (amount < 0 && attacker && attacker->View && Display::IsOpen()) attacker->View->ShowBlow(*Owner());
    IncrementHealth(amount);
    // Raised after the change, so listeners see the health that is left. A blow that the shield
    // took whole is announced as well.
    if (_owner) {
        if (const auto side = TroopHelper::GetCharacterManager(_owner->IsAlly()))
            side->RaiseOnHit(attacker, _owner);
    }
}

void TroopHealthController::HealThis(double healing, bool showAnimation, bool showNumber) {
    if (!_isAlive || !Damageable || _health >= _maxHealth || !IsNumber(healing)) return;
    if (showAnimation && _animationController) _animationController->Heal();
    // The number shows the healing offered, including what would go beyond the maximum.
    if (showNumber && Display::IsOpen()) ShowHealing(std::abs(healing));
    IncrementHealth(healing);
}

void TroopHealthController::IncrementHealth(double increment) {
    if (!IsNumber(increment) || (increment > 0 && !Damageable)) return;
    // The shield takes damage first and only the rest goes on. With a shield of 30, damage of 50
    // empties it and leaves -20 for the health; damage of 30 or less ends here.
    if (increment < 0 && _shielding > 0) {
        const double left = _shielding + increment;
        _shielding = std::max(0.0, left);
        OnShieldingChanged.Raise(*this, _shielding);
        if (left >= 0) return;
        increment = left;
    }
    if (HealPassthroughOverride) {
        increment = HealPassthroughOverride(increment);
        if (!IsNumber(increment)) return;
    }
    SetHealth(std::clamp(_health + increment, 0.0, _maxHealth));
    if (_health <= 0) KillThis();
}

// Neither limits the value nor kills; callers do that. The old value is saved first so that
// listeners can compare it with LastHealth.
void TroopHealthController::SetHealth(double health) {
    _lastHealth = _health;
    _health = health;
    OnHealthChanged.Raise(*this, health);
}

// Returns true only for the first call in a life, which keeps OnKilled from being raised twice.
// The new generation makes RemoveBookedDamage ignore bookings from before the death.
bool TroopHealthController::Die() {
    if (!_isAlive) return false;
    _isAlive = false;
    _bookedDamage = 0;
    ++_lifeGeneration;
    TroopController::NoteLoss();
    return true;
}

// IsAlive is false at once, so blows and healing during the delay have no effect. The delayed call
// holds a bare pointer to this component and is therefore bound to it.
void TroopHealthController::KillThis() {
    if (!Die()) return;
    if (Owner()->IsActiveInHierarchy())
        Tween::DelayedCall(0.1f, [this] { OnKilled.Raise(*this); }).BindTo(Ref(this));
    else
        OnKilled.Raise(*this);
}

void TroopHealthController::InstantKillThis() {
    if (Die()) OnKilled.Raise(*this);
}

void TroopHealthController::Initialize(double health) {
    _maxHealth = health;
    SetHealth(health);
    OnMaxHealthChanged.Raise(*this, health);
}

void TroopHealthController::SetMaxHealth(double health) {
    // Both must be read before anything is overwritten. When the maximum becomes 150, 100 of 100
    // turns into 150 and 40 of 100 stays 40; when it becomes 50, 80 of 100 turns into 50.
    const bool wasFull = _health == _maxHealth, hadHealth = _health > 0;
    health = std::max(health, 0.0);  // modifiers may make it negative
    _maxHealth = health;
    SetHealth(wasFull || health < _health ? health : _health);
    OnMaxHealthChanged.Raise(*this, health);
    // A unit that had no health before, such as one not yet initialized, isn't killed by a maximum
    // of 0.
    if (hadHealth && health == 0) KillThis();
}

// Health above the new maximum stays until IncrementHealth next clamps it.
void TroopHealthController::SetMaxHealthAlone(double health) {
    _maxHealth = health;
    OnMaxHealthChanged.Raise(*this, health);
}

// Life and maximum are restored before SetHealth, so its listeners already see a living unit with
// the right percentage.
void TroopHealthController::Reinitialize(double maxHealth, double health) {
    ++_lifeGeneration;
    _bookedDamage = 0;
    _isAlive = Damageable = true;
    _maxHealth = maxHealth;
    SetHealth(health);
    OnMaxHealthChanged.Raise(*this, maxHealth);
    PlaceHealthBar();
}

void TroopHealthController::SetDodge(double percent) { _dodge = Clamp01(static_cast<float>(percent) / 100); }

// Compares floats exactly: pass the very value that was added. An unknown one changes nothing.
void TroopHealthController::RemoveDamageMultiplier(float multiplier) {
    const auto found = std::ranges::find(_damageMultiplier, multiplier);
    if (found != _damageMultiplier.end()) _damageMultiplier.erase(found);
}

double TroopHealthController::GetReceivedDamageMultiplier() const {
    double product = 1;
    for (const float multiplier : _damageMultiplier) product *= multiplier;
    return product;
}

void TroopHealthController::AddDamageReflection(float share, const void* source) {
    if (!_damageReflection) _damageReflection = std::make_unique<ValueMultiplierHelper>(EvaluationType::Max);
    _damageReflection->AddMultiplier(source, share, OverwriteInstructions::AlwaysOverwrite);
}

void TroopHealthController::RemoveDamageReflection(const void* source) {
    if (!_damageReflection) return;
    _damageReflection->RemoveMultiplier(source);
    // DamageThis takes a missing helper to mean that nothing is reflected.
    if (_damageReflection->IsEmpty()) _damageReflection.reset();
}

void TroopHealthController::IncrementShield(double increment) {
    _shielding += increment;
    OnShieldingChanged.Raise(*this, _shielding);
}

void TroopHealthController::ClearShielding() {
    _shielding = 0;
    OnShieldingChanged.Raise(*this, 0);
}

// A booking of 50 made before a death must not reduce what others have booked on the revived unit,
// hence the generation.
void TroopHealthController::RemoveBookedDamage(double amount, int lifeGeneration) {
    if (lifeGeneration == _lifeGeneration) _bookedDamage = std::max(0.0, _bookedDamage - amount);
}

void TroopHealthController::AddManagedDOT(Ref<SimpleDOTController> effect) {
    if (std::ranges::find(_managedDots, effect) == _managedDots.end()) _managedDots.push_back(effect);
}

// An effect that is gone may still be listed as a null Ref, so each is tested before its Id is
// read.
bool TroopHealthController::ContainsManagedDOT(int id) const {
    return std::ranges::any_of(_managedDots, [&](const auto& effect) { return effect && effect->Id == id; });
}

Vec3 TroopHealthController::EffectPosition() const {
    const Vec3 aside = CrowdView::AsideOf(*Owner());
    if (!_healthBar) return Owner()->Position() + aside + Vec3{0, 0.5f, 0};
    return _healthBar->Owner()->Position() + aside + Vec3{Random::Looks().Float(-0.2f, 0.2f), 0.1f, 0};
}

// Healing in quick succession is shown as one rising number.
void TroopHealthController::ShowHealing(double healing) {
    // Measured from the start of the number, not from the latest healing: of healings at 0, 0.3
    // and 0.6 seconds, the first two share a number and the third begins another.
    const bool isNew = Clock::Time() - _lastHealDisplayTime > 0.5;
    if (isNew) {
        _lastHealDisplayTime = Clock::Time();
        _healSum = 0;
        _lastHealText = nullptr;
        if (const auto place = FindFreePlace(EffectPosition())) {
            const auto effect = ResourceManager::SpawnFromPool("HealNumber", *place);
            if (effect) _lastHealText = effect->GetComponent<FlyingNumber>();
        }
    }
    _healSum += healing;
    // Without a free place, healing stays unshown until the next number is due.
    if (!_lastHealText) return;
    // Small healing of 0.2 is shown as 1 rather than 0.
    _lastHealText->SetText(std::max(1.0, Round(_healSum)));
    if (!isNew) _lastHealText->Retrigger();
}

}  // namespace ombrik
