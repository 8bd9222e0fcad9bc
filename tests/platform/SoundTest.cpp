/*
 * Tests sound at three levels: a SoundMix that is fed and emptied by hand, clips built from
 * written notes, and AudioSource components that play through AudioOutput. The mix tests start
 * sounds and then pull samples with Take, and the sum of what is playing is compared with numbers
 * worked out beforehand. Time in a mix passes only by taking samples, while the component tests on
 * the game's clock advance it with Engine::Step. AudioOutput::Mix() is shared between tests, so
 * those that use it silence it with StopAll.
 */
#include <SDL.h>
#include <gmock/gmock.h>

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/data/JsonReader.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioOutput.h"
#include "platform/sound/AudioSource.h"
#include "platform/sound/SoundMix.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class SoundTest : public testing::Test {
protected:
    // The reset runs before and after each test, so engine state neither comes in from an earlier
    // test nor leaks into the next one.
    SoundTest() { Engine::Reset(); }
    ~SoundTest() override { Engine::Reset(); }
};

// The samples are shared and constant, so one clip can back several sounds at once, as the ramp
// below does.
AudioClip::Samples Clip(std::vector<float> samples) {
    return std::make_shared<const std::vector<float>>(std::move(samples));
}

// Takes the next count samples, which moves the sounds in the mix on by as many. The buffer starts
// at 9 so that samples the mix fails to write can't pass for silence.
std::vector<float> Take(SoundMix& mix, int count) {
    std::vector<float> samples(count, 9.0f);
    mix.Take(samples.data(), count);
    return samples;
}

TEST_F(SoundTest, AddsUpSoundsOfAnyPitchVolumeAndGroup) {
    SoundMix mix;
    EXPECT_THAT(Take(mix, 2), ElementsAre(0, 0));
    const AudioClip::Samples ramp = Clip({0, 0.1f, 0.2f, 0.3f, 0.4f});
    const auto near = [](float value) { return FloatNear(value, 1e-5f); };

    mix.Start({.Samples = ramp, .Pitch = -1});
    EXPECT_THAT(Take(mix, 2), ElementsAre(0, 0)) << "there is nothing before its start";
    // Half the pitch reads the ramp at 0, 0.5 and 1, and the value between two samples is
    // interpolated: 0, 0.05, 0.1.
    mix.Start({.Samples = ramp, .Pitch = 0.5f});
    EXPECT_THAT(Take(mix, 3), ElementsAre(near(0), near(0.05f), near(0.1f)));
    mix.SetGroupVolume(AudioGroup::Music, 0.5f);
    // Volume 3 times the group's 0.5 makes 1.5, so the music adds 0, 0.15, 0.3 while the first
    // sound goes on with 0.15, 0.2, 0.25. The last sample only closes the clip: the loop goes from
    // position 3 back to 0, so the music then gives 0.45, 0, 0.15, and the first sound gives 0.3,
    // 0.35 and ends on reaching position 4.
    mix.Start({.Samples = ramp, .Group = AudioGroup::Music, .IsLooping = true, .Volume = 3});
    EXPECT_THAT(Take(mix, 3), ElementsAre(near(0.15f), near(0.35f), near(0.55f)));
    // Taken holds one group's share of the latest Take, with the volumes already applied.
    EXPECT_THAT(mix.Taken(AudioGroup::Music), ElementsAre(near(0), near(0.15f), near(0.3f)));
    // The first sound has ended.
    EXPECT_THAT(Take(mix, 3), ElementsAre(near(0.75f), near(0.35f), near(0.15f)));
}

// The largest jump between neighbouring samples, which is what is heard as a click. Fewer than two
// samples give 0.
float LargestStep(const std::vector<float>& samples) {
    float largest = 0;
    for (std::size_t i = 1; i < samples.size(); ++i)
        largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
    return largest;
}

TEST_F(SoundTest, NeitherClicksNorClips) {
    SoundMix mix;
    // The samples are constant, so a jump in the output can only come from how the mix changes or
    // ends the sound.
    const AudioClip::Samples steady = Clip(std::vector<float>(100, 0.5f));
    const int sound = mix.Start({.Samples = steady, .IsLooping = true});
    Take(mix, 10);
    mix.Change(sound, 1, 1.5f);
    EXPECT_LT(LargestStep(Take(mix, 1000)), 0.01f);
    // A stopped sound has to fade: cutting it off would be a step far above 0.01. The fade must
    // also reach exactly 0 within the 1000 samples.
    mix.Stop(sound);
    const auto end = Take(mix, 1000);
    EXPECT_LT(LargestStep(end), 0.01f);
    EXPECT_EQ(end.back(), 0);

    mix.Start({.Samples = steady, .IsLooping = true, .Volume = 1});
    Take(mix, 1);
    // Volume 4 on top of the steady 0.5 would peak at 4.5, so the whole mix has to be turned down
    // to stay below 1.
    mix.Start({.Samples = Clip({0, 1, -1, 1, 0}), .Volume = 4});
    for (const float sample : Take(mix, 10)) EXPECT_LT(std::abs(sample), 1);
    // To bring 4.5 below 1 the gain must drop under about 0.22, which leaves the steady 0.5 near
    // 0.11. It recovers slowly, so it is still low right after the peak and back at 0.5 a second
    // later.
    EXPECT_LT(Take(mix, 1).back(), 0.2f) << "the rest is turned down as well";
    EXPECT_NEAR(Take(mix, AudioClip::SampleRate).back(), 0.5f, 1e-5f);
}

TEST_F(SoundTest, TheMusicStepsBackForAFanfare) {
    SoundMix mix;
    constexpr int second = AudioClip::SampleRate;
    mix.Start(
        {.Samples = Clip(std::vector<float>(100, 0.5f)), .Group = AudioGroup::Music, .IsLooping = true});
    mix.Start({.Samples = Clip(std::vector<float>(second, 0.1f)), .IsFanfare = true});
    // Half a second in, the fanfare of one second is still playing: 0.1 of its own plus the
    // lowered music make about 0.258.
    for (int part = 0; part < 50; ++part) Take(mix, second / 100);
    EXPECT_NEAR(Take(mix, 1).back(), 0.1f + 0.5f * 0.316f, 1e-3f);
    // Another second takes the mix past the fanfare's end and leaves the music about half a second
    // to come back to its full 0.5.
    for (int part = 0; part < 100; ++part) Take(mix, second / 100);
    EXPECT_NEAR(Take(mix, 1).back(), 0.5f, 1e-3f);

    // The fanfare names no group and counts as Sfx. Muted with that group, it must not lower the
    // music either.
    mix.SetGroupVolume(AudioGroup::Sfx, 0);
    mix.Start({.Samples = Clip(std::vector<float>(second, 0.1f)), .IsFanfare = true});
    for (int part = 0; part < 50; ++part) Take(mix, second / 100);
    EXPECT_NEAR(Take(mix, 1).back(), 0.5f, 1e-3f) << "nobody hears this one";
}

TEST_F(SoundTest, ACrowdOfEffectsIsHardlyLouderThanAFew) {
    constexpr int second = AudioClip::SampleRate;
    // Each count gets a mix of its own, and the clips last two seconds so that all of them still
    // sound when the level is read after one. Three effects add up plainly to 0.03, but four times
    // as many are only twice as loud.
    const auto loudnessOf = [](int effects) {
        SoundMix mix;
        for (int i = 0; i < effects; ++i) mix.Start({.Samples = Clip(std::vector<float>(2 * second, 0.01f))});
        for (int part = 0; part < 100; ++part) Take(mix, second / 100);
        return Take(mix, 1).back();
    };
    EXPECT_NEAR(loudnessOf(3), 0.03f, 1e-4f);
    EXPECT_NEAR(loudnessOf(12), 0.06f, 1e-4f);  // and not 0.12
}

TEST_F(SoundTest, MusicRepeatsItsPhrases) {
    // Puts the phrases and notes into an authored clip and returns a copy of its samples, so two
    // ways of writing the same tune can be compared sample by sample.
    const auto samplesOf = [](const std::string& phrases, const std::string& notes) {
        const auto draft = Assets::Create<AudioClip>();
        JsonReader({.Authored = true})
            .Read(*draft, Json::Parse(R"({"step": 0.01, "phrases": {)" + phrases +
                                      R"(}, "voices": [{"notes": ")" + notes + "\"}]}"));
        return *Assets::Clone(draft)->GetSamples();
    };
    // b contains a and a rest, and b*2 plays that twice. A number after + or - shifts by
    // semitones: a+12 turns C4 E4 into C5 E5, and a-1 turns them into B3 D#4. Lengths such as :2
    // stay as they are.
    EXPECT_EQ(samplesOf(R"("a": "C4 E4:2", "b": "a -")", "b*2 a+12 a-1"),
              samplesOf("", "C4 E4:2 - C4 E4:2 - C5 E5:2 B3 D#4:2"));
    // Only a is defined here. An unknown phrase, a missing, zero or excessive count and a shift
    // that is no number must all be refused.
    for (const std::string wrong : {"b", "a*", "a*0", "a+x", "a*999"})
        EXPECT_THROW(samplesOf(R"("a": "C4")", wrong), FormatError) << wrong;
}

TEST_F(SoundTest, TheSoundsOfTheGameAreHeardFromStartToEnd) {
    for (const Ref<AudioClip>& clip : Assets::LoadAll<AudioClip>("sounds")) {
        // This pointer keeps the samples alive for as long as the reference below is in use.
        const auto made = clip->GetSamples();
        const std::vector<float>& samples = *made;
        EXPECT_NEAR(clip->Length(), static_cast<float>(samples.size()) / AudioClip::SampleRate, 0.001f);
        const auto [lowest, highest] = std::minmax_element(samples.begin(), samples.end());
        EXPECT_GT(*highest, 0.1f) << clip->Name();
        EXPECT_LE(std::max(*highest, -*lowest), 1.0f) << clip->Name();
        // A clip that began or ended away from zero would click there.
        EXPECT_NEAR(samples.front(), 0, 0.01f) << clip->Name();
        EXPECT_NEAR(samples.back(), 0, 0.01f) << clip->Name();
    }
}

TEST_F(SoundTest, ASourcePlaysOnTheGamesClockAlsoWhenNobodyHearsIt) {
    const Ref<AudioClip> clip = Assets::Load<AudioClip>("sounds/Coin");  // 0.49 seconds
    const Ref<AudioSource> source = SceneObject::Create("Speaker")->AddComponent<AudioSource>();
    source->Play();
    EXPECT_FALSE(source->IsPlaying());  // it has no clip yet

    source->SetClip(clip);
    source->Play();
    // 0.4 of the 0.49 seconds pass, so 0.09 are left. The paused second must not use them up. At
    // half pitch they last 0.18 seconds: after 0.15 the source still plays, after 0.2 it is done.
    Engine::Step(0.4);
    EXPECT_TRUE(source->IsPlaying());
    AudioMixer::SetPaused(true);
    Engine::Step(1);
    EXPECT_TRUE(source->IsPlaying());
    AudioMixer::SetPaused(false);
    source->SetPitch(0.5f);  // the rest now takes twice as long
    Engine::Step(0.15);
    EXPECT_TRUE(source->IsPlaying());
    Engine::Step(0.05);
    EXPECT_FALSE(source->IsPlaying());

    source->Play();
    // Deactivating the owner ends the playing, and Play has no effect while the owner stays
    // inactive.
    source->Owner()->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, TheSoundCardRestsWithTheGame) {
    // The dummy drivers need neither a screen nor a sound card. SDL reads these hints when it
    // starts a subsystem, so they come before Display::Open and AudioOutput::Start.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    Display::Open({.Width = 100, .Height = 100});
    AudioOutput::Start(*Assets::Load<AudioClip>("sounds/Click"), {});
    // SDL numbers the devices it opens from 2, since 1 is reserved for its older audio interface.
    constexpr SDL_AudioDeviceID card = 2;  // the first one
    EXPECT_EQ(SDL_GetAudioDeviceStatus(card), SDL_AUDIO_PLAYING);
    for (const bool isPaused : {true, false}) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = isPaused ? SDL_WINDOWEVENT_MINIMIZED : SDL_WINDOWEVENT_RESTORED;
        // The event goes through SDL's own queue, and the game only learns of it during the next
        // Step.
        SDL_PushEvent(&event);
        Engine::Step(0.1);
        EXPECT_EQ(Engine::IsPaused(), isPaused);
        EXPECT_EQ(SDL_GetAudioDeviceStatus(card), isPaused ? SDL_AUDIO_PAUSED : SDL_AUDIO_PLAYING);
    }
    AudioOutput::TakeOver({});
}

TEST_F(SoundTest, OnlyWhatRepeatsEndsWithItsObject) {
    // With a handler that does nothing, the test itself takes the samples from the shared mix.
    AudioOutput::TakeOver([](const AudioClip&) {});
    // The settings are put right behind the clip's name in the JSON, so they are either empty or
    // begin with a comma. Coin lasts 0.49 seconds, so a sound that outlives its object is still
    // heard after the tenth of a second taken here.
    const auto isHeardAfterItsObject = [](const std::string& settings) {
        AudioOutput::Mix().StopAll();
        const auto object = MakeObject(R"({"AudioSource": {"clip": "sounds/Coin")" + settings + "}}");
        object->GetComponent<AudioSource>()->Play();
        DestroyNow(object);
        Take(AudioOutput::Mix(), AudioClip::SampleRate / 10);  // a sound that ends fades for a moment
        return std::ranges::any_of(Take(AudioOutput::Mix(), 1000), [](float sample) { return sample != 0; });
    };
    EXPECT_TRUE(isHeardAfterItsObject(""));
    EXPECT_FALSE(isHeardAfterItsObject(R"(, "loop": true)"));
    AudioOutput::Mix().StopAll();
    AudioOutput::TakeOver(nullptr);
}

TEST_F(SoundTest, ASourcePlaysOneThingAtATimeAsFastAsItIsTold) {
    AudioOutput::TakeOver([](const AudioClip&) {});
    SoundMix& mix = AudioOutput::Mix();
    mix.StopAll();
    const auto source =
        MakeObject(R"({"AudioSource": {"clip": "sounds/Coin", "loop": true}})")->GetComponent<AudioSource>();
    std::vector<float> heard[2];
    // The first round sets pitch 2 before Play, the second plays at 1 and changes to 2 before a
    // sample is taken. Both must give exactly the same samples, without a glide from the old
    // pitch.
    for (const bool isToldLater : {false, true}) {
        Take(mix, AudioClip::SampleRate);  // until nothing is softer because of earlier sounds
        source->SetPitch(isToldLater ? 1 : 2);
        source->Play();
        source->SetPitch(2);
        heard[isToldLater] = Take(mix, 1000);
        mix.StopAll();
    }
    EXPECT_EQ(heard[0], heard[1]);

    // Each Play has to replace the sound before it, also after a change of clip. The clips loop,
    // so one left behind would still be heard after the single Stop.
    source->Play();
    source->Play();
    source->SetClip(Assets::Load<AudioClip>("sounds/Click"));
    source->Play();
    source->Stop();
    Take(mix, AudioClip::SampleRate / 10);
    EXPECT_THAT(Take(mix, 1000), testing::Each(0));
    AudioOutput::TakeOver(nullptr);
}

TEST_F(SoundTest, TheMixerKnowsItsTwoParameters) {
    // The values are decibels. At -80 the effect adds next to nothing (0.8 * 0.0001), at -6 the
    // music comes to 0.8 * 0.501, about 0.4.
    EXPECT_TRUE(AudioMixer::SetFloat("SfxVolume", -80));
    EXPECT_TRUE(AudioMixer::SetFloat("MusicVolume", -6));
    EXPECT_FALSE(AudioMixer::SetFloat("Volume", -1));
    EXPECT_EQ(AudioMixer::GetFloat("SfxVolume"), -80);
    EXPECT_EQ(AudioMixer::GetFloat("MusicVolume"), -6);

    SoundMix& mix = AudioOutput::Mix();
    for (const AudioGroup group : {AudioGroup::Sfx, AudioGroup::Music})
        mix.Start({.Samples = Clip({0.8f, 0.8f, 0.8f}), .Group = group});
    EXPECT_THAT(Take(mix, 1), ElementsAre(FloatNear(0.4f, 0.01f)));  // 6 dB less are half as much
    mix.StopAll();
}

}  // namespace
}  // namespace ombrik
