/*
 * Declares two players that start a sound or a particle system through the same interface.
 */
#pragma once

#include "battlefield/effects/Players.h"

namespace ombrik {

class AudioSourceVariable;
class ParticleSystem;

class AudioSourceVariablePlayer : public APlayer<AudioSourceVariable> {
    DESCRIBED_CLASS(AudioSourceVariablePlayer, Component)
    void Play(AudioSourceVariable& target) override;
    // The empty body leaves a running sound alone, unlike the particle player, which defines its
    // own Stop.
    void Stop(AudioSourceVariable&) override {}
};

class ParticleSystemPlayer : public APlayer<ParticleSystem> {
    DESCRIBED_CLASS(ParticleSystemPlayer, Component)
    void Play(ParticleSystem& target) override;
    void Stop(ParticleSystem& target) override;
};

}  // namespace ombrik
