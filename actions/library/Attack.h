#pragma once

#include "battlefield/actions/runtime/Action.h"
#include "platform/content/Asset.h"

namespace ombrik {

// What one strike does, before it does it.
struct AttackData {
    std::vector<Ref<TroopController>> Targets;
    double Damage = 0;
    float CriticalMultiplier = 1;  // exactly 1: no critical hit
};

// Reshapes the attacks that name it.
class DamageType : public Asset {
    DESCRIBED_CLASS(DamageType, Asset)

public:
    virtual void OnDamageDataComputed(AttackData& attack, const ActionReferences& references) const {}
};

// Also hits units near the targets, by the attacker's cleave settings.
class MeleeDamageType : public DamageType {
    DESCRIBED_CLASS(MeleeDamageType, DamageType)

public:
    void OnDamageDataComputed(AttackData& attack, const ActionReferences& references) const override;
};

// Which sounds of the attacker a strike may play. Flags.
DESCRIBED_ENUM(AttackAudioType, NONE, BASIC, CRIT, EVERYTHING)

// An attack whose damage can be told before it strikes.
class IForeseenAttack {
public:
    virtual ~IForeseenAttack() = default;
    virtual double GetForecastBaseDamage(const TroopController& target) const = 0;
    // Books the damage on its first target, until it strikes or somebody gives the booking up.
    virtual void Book() = 0;
    virtual void ReleaseBooking() = 0;
};

// The one action that deals damage by itself.
class AttackActionData : public AActionData {
    AUTHORED_CLASS(AttackActionData, AActionData)

    std::vector<Ref<DamageType>> DamageTypes;
    bool ShouldAlwaysCrit = false;
    AttackAudioType Audio = AttackAudioType::EVERYTHING;
    TargetParameter TargetInput;
    FloatParameter DamageMultiplierInput;  // without a value: 1
    FloatParameter CritRateOverrideInput;
    FloatParameter CritMultiplierOverrideInput;
    OptionalBoolParameter ApplyOnHit{true};
    OptionalFloatParameter StructureDamageMultiplier{1};
};

}  // namespace ombrik
