// What can happen to a unit: it can be frozen, stunned, turned into an animal, or strengthened by food.

#include <algorithm>
#include <ranges>

#include "battlefield/actions/runtime/Knockback.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "battlefield/units/TroopStatsModule.h"
#include "battlefield/units/TroopView.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

namespace {

constexpr AnimatorId Stunned("Stunned"), Meat("Has Meat"), Rainbow("Has Rainbow");

}  // namespace

// Calls a function later, unless the unit has been destroyed.
void TroopController::Later(float seconds, std::function<void()> function) {
    Tween::DelayedCall(seconds, std::move(function)).BindTo(Ref(this));
}

// Meat and rainbow also have objects to show, which works for units without an animation
// controller too.
void TroopController::SetAnimation(AnimatorId flag, bool value) {
    if (AnimationController) AnimationController->SetBool(flag, value);
    if (!References) return;
    if (flag == Meat) SetShown(References->MeatObject, value);
    if (flag == Rainbow) SetShown(References->RainbowObject, value);
}

// Stops the unit with a multiplier of 0 under the given tag. Freeze and stun have tags of their
// own, so the end of one does not release the other. Without a movement controller the result is
// an empty tween.
Tween TroopController::BlockMotion(float duration, const char* tag) {
    if (!MovementController) return {};
    return MovementController->ValueMultiplierHelper.AddMultiplier(
        ValueMultiplierHelper::GetOrCreateTag(tag), 0, OverwriteInstructions::OverwriteIfLongerTimer,
        duration);
}

Tween TroopController::BlockAnimation(float duration, const char* tag) {
    if (!AnimationController) return {};
    return AnimationController->ValueMultiplierHelper.AddMultiplier(
        ValueMultiplierHelper::GetOrCreateTag(tag), 0, OverwriteInstructions::OverwriteIfLongerTimer,
        duration);
}

// Resistance is the share of the time that is taken away: 0.25 makes 3 seconds out of 4, and from
// 1 on the unit is immune.
void TroopController::FreezeThis(float duration) {
    if (Data.FreezeResistance >= 1) return;
    duration *= 1 - Data.FreezeResistance;
    const Tween motion = BlockMotion(duration, "Freeze"), animation = BlockAnimation(duration, "Freeze");
    // A counter, since freezes may overlap: with one of 3 seconds and one of 1 second it goes to
    // 2, then to 1 and 0 as they end.
    ++_frozenBuffer;
    Later(duration, [this] { --_frozenBuffer; });
    // A unit that cannot move has only the timer of its animation. The ice appears only with a
    // running timer, because the timer's completion is what hides it again.
    const Tween& timer = MovementController ? motion : animation;
    if (!References || !timer.IsActive()) return;
    timer.OnComplete([ice = References->FreezeObject] { SetShown(ice, false); });
    SetShown(References->FreezeObject, true);
}

// An immune unit even keeps its skill going. One without a movement controller is interrupted and
// counted as stunned, but shows nothing of it.
void TroopController::StunThis(float duration) {
    if (Data.StunResistance >= 1) return;
    CancelSkill();
    ++_stunBuffer;
    duration *= 1 - Data.StunResistance;
    Later(duration, [this] { EndStun(); });
    if (!MovementController) return;
    BlockMotion(duration, "Stun");
    if (References) SetShown(References->StunnedObject, true);
    SetAnimation(Stunned, true);
}

void TroopController::EndStun() {
    --_stunBuffer;
    if (References) SetShown(References->StunnedObject, false);
    SetAnimation(Stunned, false);
}

// Without a strategy TryFindTarget finds nobody, and with full resistance FreezeThis and StunThis
// return at once. InitializeData loads Data anew, so call this after it.
void TroopController::StopForNobody() {
    TargetStrategy = TargetingStrategies::None;
    Data.FreezeResistance = Data.StunResistance = 1;
    if (MovementController) MovementController->CanKnockback = false;
}

void TroopController::CancelSkill() {
    if (AIModule) AIModule->Interrupt();
}

// Needs AIModule, so the unit must be initialised. The returned action is the handle for removing
// it: beast mode keeps it for that, while the knockback from meat stays.
std::shared_ptr<const IActionData> TroopController::AddKnockbackOnHit(float force) {
    const auto targets = SkillSystemData().OnHitTargets;
    auto knockback = std::make_shared<KnockbackActionData>(TargetParameter(targets), force);
    AIModule->OnHitActions.AddAction(this, knockback);
    return knockback;
}

// Multiplies health by 6 and strengthens hits for BEAST_MODE_DURATION. A second call during that
// time does nothing and does not prolong it. The former maximum is remembered before the change,
// so 100 becomes 600 and then 100 again.
void TroopController::ActivateBeastMode() {
    if (IsBeast) return;
    IsBeast = true;
    const double health = HealthController->MaxHealth();
    HealthController->Initialize(health * 6);

    // Collects a step back for each change that was really made, so the end reverts those and no
    // others.
    std::vector<std::function<void()>> undos;
    // Only rangers go without the knockback, and only while this configuration is enabled.
    if (!GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled ||
        Category() != TroopCategory::Ranger) {
        undos.push_back([this, knockback = AddKnockbackOnHit(3)] {
            AIModule->OnHitActions.RemoveAction(this, knockback);
        });
    }
    const auto raise = [&](StatNames name, double by) {
        const auto modifier = std::make_shared<StatModifier>(by);
        StatsModule->GetStat(name).AddModifier(modifier);
        undos.push_back([this, name, modifier] { StatsModule->GetStat(name).RemoveModifier(modifier); });
    };
    constexpr double smallestRange = 1.5;
    const StatsContainer& stats = StatsModule->Stats();
    if (stats.HasStat(StatNames::MELEE_CLEAVE_RANGE)) {
        // The base value decides, whatever modifiers the stat has: a base of 1 gets 0.5 more, a
        // base of 1.5 or above gets nothing.
        const double range = stats[StatNames::MELEE_CLEAVE_RANGE].BaseValue;
        if (range < smallestRange) raise(StatNames::MELEE_CLEAVE_RANGE, smallestRange - range);
    }
    if (stats.HasStat(StatNames::MELEE_CLEAVE_MAX_TARGETS)) raise(StatNames::MELEE_CLEAVE_MAX_TARGETS, 999);
    // The exchange returns the former value. A unit that could not be knocked back before gets no
    // step back, so the effect of StopForNobody outlasts beast mode.
    if (MovementController && std::exchange(MovementController->CanKnockback, false))
        undos.push_back([this] { MovementController->CanKnockback = true; });
    SetAnimation(Meat, true);
    if (View) View->ShowBeast(true);

    Later(BEAST_MODE_DURATION, [this, health, undos] {
        IsBeast = false;
        HealthController->SetMaxHealth(health);
        for (const auto& undo : undos) undo();
        SetAnimation(Meat, false);
        if (View) View->ShowBeast(false);
    });
}

// Nothing here is taken back later. Each further meal multiplies the maximum reached so far: two
// with a multiplier of 2 turn 100 into 400.
void TroopController::EatMeat(float healthMultiplier, float additionalKnockback) {
    HasMeat = true;
    HealthController->Initialize(HealthController->MaxHealth() * healthMultiplier);
    AddKnockbackOnHit(additionalKnockback);
    SetAnimation(Meat, true);
}

void TroopController::EatStar(float duration, float, float healthMultiplier, float speedMultiplier) {
    HasStar = true;
    SetAnimation(Rainbow, true);
    if (MovementController) {
        MovementController->ValueMultiplierHelper.AddMultiplier(
            ValueMultiplierHelper::GetOrCreateTag("Star"), speedMultiplier,
            OverwriteInstructions::OverwriteIfLongerTimer, duration);
    }
    // Fixed once, so that the same amount is taken back. With 100 and a multiplier of 0.5 it is
    // 50; worked out again from the raised 150, it would be 75.
    const double bonus = HealthController->MaxHealth() * healthMultiplier;
    const auto strengthen = [this](double by) {
        HealthController->SetMaxHealthAlone(HealthController->MaxHealth() + by);
        HealthController->IncrementHealth(by);
    };
    strengthen(bonus);
    Later(duration, [=, this] {
        strengthen(-bonus);  // kills a unit whose health is less than the bonus
        SetAnimation(Rainbow, false);
    });
}

// Resistance lowers the threshold: 0.2 with a resistance of 0.5 asks for at most a tenth of the
// health.
bool TroopController::CanBeExecuted(float threshold) const {
    return Data.ExecutionResistance < 1 && IsAlive() &&
           HealthController->GetHealthPercentage() <= (1 - Data.ExecutionResistance) * threshold;
}

void TroopController::AddStatus(std::shared_ptr<Status> status) {
    // Compares the objects, not their types, so two statuses of the same type can be held at once.
    if (std::ranges::find(_statuses, status) != _statuses.end()) return;
    // Listed before it starts, so that Start already finds it when it asks BelongsToAllies.
    _statuses.push_back(status);
    status->Start(*this);
    OnStatusAdded.Raise(*status);
    // A negative duration means that the status stays until somebody removes it.
    if (status->Duration >= 0) Later(status->Duration, [=, this] { RemoveStatus(status); });
}

// The latest possession wins. With a lasting one for the allies and a later one of 5 seconds for
// the enemies, the unit is an enemy now, but an ally when only lasting ones count.
bool TroopController::BelongsToAllies(Possession counted) const {
    for (const auto& status : std::views::reverse(_statuses)) {
        if (counted == Possession::Lasting && status->Duration >= 0) continue;
        if (status->Type == StatusType::POSSESSION_ALLY) return true;
        if (status->Type == StatusType::POSSESSION_ENEMY) return false;
    }
    return _wasAllyAtFirst;
}

// The pointer is taken by value, as the list may hold the last other one. A timer that fires after
// an earlier removal finds nothing to erase, so End and the event run once.
void TroopController::RemoveStatus(std::shared_ptr<Status> status) {
    if (std::erase(_statuses, status) == 0) return;
    status->End(*this);
    OnStatusRemoved.Raise(*status);
}

}  // namespace ombrik
