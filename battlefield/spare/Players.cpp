#include "battlefield/spare/Players.h"

#include "common/components/AudioSourceVariable.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"

namespace ombrik {

DESCRIBE(AudioSourceVariablePlayer, _target)
DESCRIBE(ParticleSystemPlayer, _target)

void AudioSourceVariablePlayer::Play(AudioSourceVariable& target) { target.Play(); }

void ParticleSystemPlayer::Play(ParticleSystem& target) { target.Play(); }

void ParticleSystemPlayer::Stop(ParticleSystem& target) { target.Stop(); }

}  // namespace ombrik
