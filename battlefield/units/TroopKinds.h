/*
 * Gives units the means to offer hit sounds and a macro to declare a kind in one line. ITEM_KIND
 * both declares and describes the class, so it belongs in a source file, after the description of
 * its base.
 */
#pragma once

#include "battlefield/units/TroopController.h"
#include "common/names/ItemNames.h"

namespace ombrik {

class AudioSourceVariable;

// Whose hits make a sound.
class IAttackAudioProvider {
public:
    virtual ~IAttackAudioProvider() = default;
    virtual Ref<AudioSourceVariable> BasicHitAttackSource() const = 0;
    virtual Ref<AudioSourceVariable> CriticalHitAttackSource() const = 0;
};

// Kinds that derive from TroopController directly lack the audio interface, so code holding a
// plain unit has to find out first whether it offers one.
class SoundingTroop : public TroopController, public IAttackAudioProvider {
    DESCRIBED_CLASS(SoundingTroop, TroopController)

public:
    Ref<AudioSourceVariable> BasicHitAttackSource() const override { return _basicHitAttackSource; }
    Ref<AudioSourceVariable> CriticalHitAttackSource() const override { return _criticalHitAttackSource; }

private:
    Ref<AudioSourceVariable> _basicHitAttackSource;
    Ref<AudioSourceVariable> _criticalHitAttackSource;
};

// A kind of unit that differs only in its balancing values.
#define ITEM_KIND(Class, BaseClass, Id)                             \
    class Class : public BaseClass {                                \
        DESCRIBED_CLASS(Class, BaseClass)                           \
    public:                                                         \
        ItemNames ItemID() const override { return ItemNames::Id; } \
    };                                                              \
    DESCRIBE(Class)

}  // namespace ombrik
