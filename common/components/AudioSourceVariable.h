#pragma once

#include <string>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AudioClip;
class AudioSource;

// Plays a sound a little different each time, so that many of them do not tire the ear. Several of these can
// share a name: then they are not heard together too often, or climb in pitch together when they follow each
// other quickly.
class AudioSourceVariable : public Component {
    DESCRIBED_CLASS(AudioSourceVariable, Component)

public:
    // Plays the source's clip, without stopping what it is playing already.
    void Play();
    void PlayOneShot(const Ref<AudioClip>& clip);

    void OnCreated() override;
    void OnEnabled() override;

private:
    Routine ChangePitch();
    float RandomPitch() const;
    bool IsTooEarly() const;
    float ClimbedPitch() const;

    Ref<AudioSource> _source;  // by default the one of the same object
    Vec2 _pitchRange{1, 1};    // lowest and highest
    bool _constantPitchChange = false;

    bool _limitMultiplePlays = false;
    float _timeBetweenPlays = 0.1f;
    std::string _uniqueId;

    bool _incrementPitch = false;
    std::string _uniquePitchId;
    float _pitchIncrement = 0.1f;
    float _pitchIncrementMax = 0.5f;
    float _pitchIncrementMaxTime = 2;  // after a pause of this length the pitch starts at the bottom again
};

}  // namespace ombrik
