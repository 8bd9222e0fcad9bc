/*
 * Deals the damage of an attack: it gathers the targets, rolls for a critical hit, lets damage
 * types such as melee cleave extend the target list, and then damages the living targets one by
 * one. Lifesteal follows each hit, and the on-hit actions and the sound come after the last.
 * Before it runs, an attack can book its expected damage with the targeting service; Execute
 * releases that booking first, and copies start without one.
 */
#include "actions/library/Attack.h"

#include <algorithm>
#include <cmath>

#include "actions/library/Health.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopKinds.h"
#include "battlefield/units/TroopView.h"
#include "common/components/AudioSourceVariable.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(DamageType)
DESCRIBE(MeleeDamageType)

void MeleeDamageType::OnDamageDataComputed(AttackData& attack, const ActionReferences& references) const {
    if (!references.StatHolder) return;  // a projectile may arrive after its unit has been destroyed
    // The stats are read when the attack lands, unlike those that AttackAction keeps from its
    // creation.
    const auto range = static_cast<float>(references.StatHolder->GetStatValue(StatNames::MELEE_CLEAVE_RANGE));
    const auto maximum = static_cast<std::size_t>(
        std::max(0, RoundToInt(references.StatHolder->GetStatValue(StatNames::MELEE_CLEAVE_MAX_TARGETS))));
    auto& targets = attack.Targets;
    // The maximum includes the targets already chosen: with 3 and one target, cleave adds two at
    // most. A range of 0 or a maximum of 0 turns cleave off.
    if (range == 0 || targets.size() >= maximum) return;
    const auto attacker = references.SourceView.As<TroopController>();
    const bool isBeast = attacker && attacker->IsBeast;
    // Counts down from the original size, so units appended on the way don't become centres of
    // further cleave.
    for (std::size_t i = targets.size(); i-- > 0;) {
        // A copy, because push_back below may move the list's storage.
        const auto target = targets[i];
        if (!target) continue;
        if (isBeast && attacker->View && Display::IsOpen())
            attacker->View->ShowSweep(*target->Owner(), range);
        const float x = target->Owner()->Position().X;
        // Searches around the target, not the attacker, and only among the target's own side.
        const auto near = TroopHelper::GetCharacterManager(target->IsAlly())->Near(x, range);
        std::vector<CrowdEntry> units(near.begin(), near.end());
        // When there are more units than places, Index decides who is hit, not the order in which
        // Near returns them.
        std::ranges::sort(units, {}, &CrowdEntry::Index);
        for (const CrowdEntry& entry : units) {
            const auto& unit = entry.Unit;
            if (targets.size() >= maximum) return;
            // Beasts leave structures out of their cleave. The distance has to be truly smaller
            // than the range, so a unit exactly at its edge isn't hit.
            const bool canBeHit = unit && unit->IsAlive() && !(isBeast && TroopHelper::IsStructure(*unit)) &&
                                  std::abs(unit->Owner()->Position().X - x) < range;
            // Keeps a unit near two targets from being hit twice.
            if (canBeHit && std::ranges::find(targets, unit) == targets.end()) targets.push_back(unit);
        }
    }
}

class AttackAction : public ACompositeAction<AttackActionData>, public IForeseenAttack {
public:
    using Live::Live;
    // Leaves out the critical chance and cleave, as neither is settled before the attack runs.
    double GetForecastBaseDamage(const TroopController& target) const override {
        return GetBaseDamage() * MultiplierFor(target);
    }
    // Books the first target only, even if the attack will hit several.
    void Book() override {
        if (_data->TargetInput.Type() > TargetParameter::TargetType::TROOP_LIST) return;  // raises an error
        const auto targets = TroopsAt(_data->TargetInput);
        if (targets.empty()) return;
        _booking = GetTargetingService()->Book(targets.front(), GetForecastBaseDamage(*targets.front()));
    }
    void ReleaseBooking() override { _booking.reset(); }

private:
    // The values at the time when the action is made. Copies keep them.
    const double _critChance = _data->ShouldAlwaysCrit ? 1 : Stat(StatNames::CRIT_CHANCE);
    const double _critMultiplier = Stat(StatNames::CRIT_MULTIPLIER);
    const double _damage = Stat(StatNames::DAMAGE);
    const double _lifeStealRate = Stat(StatNames::LIFESTEAL);
    const Children _applyOnHit = CreateChildren(
        HasOnHitActions() ? ActionDataList{std::make_shared<ApplyOnHitData>(_data->TargetInput)}
                          : ActionDataList());

    std::shared_ptr<DamageBooking> _booking;

    // The copied pointer would share the original's booking and keep it alive after the original
    // released it.
    void OnCopied() override {
        CompositeActionBase::OnCopied();
        _booking.reset();
    }

    // An attack made while hit actions are being made gets none of its own; otherwise an attack
    // among them could ask for hit actions again without end. A module whose list is empty needs
    // no child either, while a source without a module still gets one.
    bool HasOnHitActions() const {
        if (MakingHitActions::IsNow()) return false;
        const auto module = _references.Source.As<TroopAIModule>();
        return Get(_data->ApplyOnHit) && !(module && module->OnHitActions.Actions().empty());
    }

    double GetBaseDamage() const {
        float multiplier = 1;
        if (!_parameters->TryGetParameter(_data->DamageMultiplierInput, multiplier)) multiplier = 1;
        return _damage * multiplier;
    }

    float MultiplierFor(const TroopController& target) const {
        return target.IsStructureKind() ? Get(_data->StructureDamageMultiplier) : 1;
    }

    // An override of the rate goes before ShouldAlwaysCrit, because it replaces the stored chance.
    // The damage types run after the roll, so units added by cleave share its outcome.
    AttackData ComputeAttackData() const {
        const double chance = _data->CritRateOverrideInput ? Get(_data->CritRateOverrideInput) : _critChance;
        const float multiplier = _data->CritMultiplierOverrideInput ? Get(_data->CritMultiplierOverrideInput)
                                                                    : static_cast<float>(_critMultiplier);
        // A multiplier of 1 doesn't count as critical even if the roll succeeds. That lets the
        // value 1 stand for a normal hit, which Execute relies on when it picks the sound.
        const bool isCritical = chance > Random::Shared().Float(0, 1) && multiplier != 1;
        AttackData attack{TroopsAt(_data->TargetInput), GetBaseDamage(), isCritical ? multiplier : 1};
        for (const auto& type : _data->DamageTypes) type->OnDamageDataComputed(attack, _references);
        // Units that are hit by cleave join the list, so that later actions also reach them.
        if (_data->TargetInput.Type() == TargetParameter::TargetType::TROOP_LIST) {
            // Writes into the list on the blackboard itself, so everyone who holds it sees the
            // change.
            if (const auto targets = Get(TroopListParameter(_data->TargetInput.GetUsedParameter())))
                *targets = attack.Targets;
        }
        return attack;
    }

    // A critical hit falls back to the basic sound if the flags don't allow CRIT; the two aren't
    // played together.
    void PlayAudio(bool isCritical) const {
        const auto provider = _references.SourceView.As<IAttackAudioProvider>();
        if (!provider) return;
        const auto allows = [this](AttackAudioType sound) {
            return (static_cast<int>(_data->Audio) & static_cast<int>(sound)) != 0;
        };
        Ref<AudioSourceVariable> sound;
        if (isCritical && allows(AttackAudioType::CRIT))
            sound = provider->CriticalHitAttackSource();
        else if (allows(AttackAudioType::BASIC))
            sound = provider->BasicHitAttackSource();
        if (sound) sound->Play();
    }

    Task<> Execute() override {
        // From here on the real damage counts, so the expected one mustn't stay booked beside it.
        ReleaseBooking();
        const AttackData attack = ComputeAttackData();
        const auto attacker = _references.SourceView.As<TroopController>();
        for (const auto& target : attack.Targets) {
            // Tested in the loop, since an earlier hit may have killed or removed a later target.
            if (!target || !target->IsAlive()) continue;
            const double damage = attack.Damage * MultiplierFor(*target);
            TroopCombatController::ApplyDamage(target, damage, attack.CriticalMultiplier, attacker);
            // Lifesteal is reckoned before the critical multiplier: 20 damage with a structure
            // multiplier of 1.5 is 30, and a rate of 0.1 heals 3. The attacker is tested again
            // after the damage, which may have had effects on it.
            if (_lifeStealRate > 0 && attacker && attacker->IsAlive())
                attacker->HealthController->HealThis(damage * _lifeStealRate, true, true);
        }
        auto hits = ExecuteActionsAsync(_applyOnHit);
        // Without an open display no coroutine is made for the sound and the task of the hit
        // actions is returned directly.
        return Display::IsOpen() ? PlayAudioAfter(std::move(hits), attack.CriticalMultiplier != 1) : hits;
    }
    Task<> PlayAudioAfter(Task<> hits, bool isCritical) const {
        // Keeps the action alive while the coroutine waits, as PlayAudio reads its members
        // afterwards.
        const auto self = shared_from_this();
        co_await std::move(hits);
        PlayAudio(isCritical);
    }
};
ACTION_CLASS(AttackAction, "Action - AttackAction", AttackActionData, DamageTypes, ShouldAlwaysCrit, Audio,
             TargetInput, DamageMultiplierInput, CritRateOverrideInput, CritMultiplierOverrideInput,
             ApplyOnHit, StructureDamageMultiplier)

}  // namespace ombrik
