/*
 * Passes play and stop on to an audio source, and lets parts outlive their object.
 */
#include "battlefield/effects/Players.h"

#include "common/components/AudioSourceVariable.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(AudioSourcePlayer, _target)

void AudioSourcePlayer::Play(AudioSource& target) { target.Play(); }
void AudioSourcePlayer::Stop(AudioSource& target) { target.Stop(); }

void LeaveBehind(const Ref<SceneObject>& part, float seconds) {
    // Has to happen before the old parent is destroyed, or the part goes with it.
    part->SetParent(nullptr);
    part->SetActive(true);
    Destroy(part, seconds);
}

}  // namespace ombrik
