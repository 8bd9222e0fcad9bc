/*
 * Connects the generic player to two kinds of target: both pass Play on to it, but only the
 * particle system is told to stop.
 */
#include "battlefield/effects/Players.h"
#include "common/components/AudioSourceVariable.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"

namespace ombrik {

class AudioSourceVariablePlayer : public APlayer<AudioSourceVariable> {
    DESCRIBED_CLASS(AudioSourceVariablePlayer, Component)
    void Play(AudioSourceVariable& target) override { target.Play(); }
    // Does nothing on purpose of the interface alone: a sound that has started is not cut off from
    // here.
    void Stop(AudioSourceVariable&) override {}
};
DESCRIBE(AudioSourceVariablePlayer, _target)

class ParticleSystemPlayer : public APlayer<ParticleSystem> {
    DESCRIBED_CLASS(ParticleSystemPlayer, Component)
    void Play(ParticleSystem& target) override { target.Play(); }
    void Stop(ParticleSystem& target) override { target.Stop(); }
};
DESCRIBE(ParticleSystemPlayer, _target)

}  // namespace ombrik
