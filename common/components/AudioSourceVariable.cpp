/*
 * Plays clips through an AudioSource with a pitch drawn anew for each play, and lets components of
 * the same name share a minimum gap or a climbing pitch. PlayOneShot asks for the gap first and
 * for the climb afterwards, so a refused play does not move the pitch up. The shared state sits in
 * two maps outside the components and stays until the reset hook clears it. Both use unscaled
 * time.
 */
#include "common/components/AudioSourceVariable.h"

#include <algorithm>
#include <unordered_map>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(AudioSourceVariable, (_source, Optional), _pitchRange, _constantPitchChange, _limitMultiplePlays,
         _timeBetweenPlays, _uniqueId, _incrementPitch, _uniquePitchId, _pitchIncrement, _pitchIncrementMax,
         _pitchIncrementMaxTime, Play)

namespace {

struct Climb {
    double LastTime;
    float Step = 0;
};

// The time of the last play, by the shared name.
std::unordered_map<std::string, double> lastPlayTimes;
std::unordered_map<std::string, Climb> climbs;

const ResetHook reset([] {
    lastPlayTimes.clear();
    climbs.clear();
});

}  // namespace

void AudioSourceVariable::OnCreated() {
    if (!_source) _source = Owner()->GetComponent<AudioSource>();
    if (_source) _source->SetPitch(RandomPitch());
}

void AudioSourceVariable::OnEnabled() {
    if (_constantPitchChange) StartRoutine(ChangePitch());
}

Routine AudioSourceVariable::ChangePitch() {
    while (_source) {
        _source->SetPitch(RandomPitch());
        co_await wait::NextFrame();
    }
}

void AudioSourceVariable::Play() {
    if (_source) PlayOneShot(_source->Clip());
}

void AudioSourceVariable::PlayOneShot(const Ref<AudioClip>& clip) {
    // IsTooEarly has to be the last test, because a play that it lets through is recorded at once.
    if (!_source || !clip || IsTooEarly()) return;
    _source->SetPitch(ClimbedPitch() + RandomPitch());
    _source->PlayOneShot(clip);
}

bool AudioSourceVariable::IsTooEarly() const {
    if (!_limitMultiplePlays) return false;
    // The entry is made with the current time, so isFirst is needed to let the first play through.
    // A refused play leaves the time alone: with a gap of 0.1, plays at 0, 0.05 and 0.12 are
    // heard, refused and heard.
    const auto [last, isFirst] = lastPlayTimes.try_emplace(_uniqueId, Clock::UnscaledTime());
    if (!isFirst && Clock::UnscaledTime() - last->second <= _timeBetweenPlays) return true;
    last->second = Clock::UnscaledTime();
    return false;
}

float AudioSourceVariable::ClimbedPitch() const {
    if (!_incrementPitch) return 0;
    Climb& climb = climbs.try_emplace(_uniquePitchId, Climb{Clock::UnscaledTime()}).first->second;
    if (Clock::UnscaledTime() - climb.LastTime >= _pitchIncrementMaxTime) climb.Step = 0;
    climb.LastTime = Clock::UnscaledTime();
    // Returns the present step and stores the next one. With 0.1 and a maximum of 0.5 quick plays
    // add 0, 0.1, 0.2 and so on up to 0.5, and stay there.
    return std::exchange(climb.Step, std::min(climb.Step + _pitchIncrement, _pitchIncrementMax));
}

float AudioSourceVariable::RandomPitch() const { return Random::Looks().Float(_pitchRange.X, _pitchRange.Y); }

}  // namespace ombrik
