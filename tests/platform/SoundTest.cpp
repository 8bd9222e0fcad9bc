#include <gmock/gmock.h>

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/sound/SoundMix.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class SoundTest : public testing::Test {
protected:
    SoundTest() { Engine::Reset(); }
    ~SoundTest() override { Engine::Reset(); }
};

AudioClip::Samples Clip(std::vector<float> samples) {
    return std::make_shared<const std::vector<float>>(std::move(samples));
}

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
    mix.Start({.Samples = ramp, .Pitch = 0.5f});
    EXPECT_THAT(Take(mix, 3), ElementsAre(near(0), near(0.05f), near(0.1f)));
    const int loud = mix.Start({.Samples = ramp, .Group = AudioGroup::Music, .IsLooping = true, .Volume = 2});
    EXPECT_THAT(Take(mix, 3), ElementsAre(near(0.15f), near(0.4f), near(0.65f)));
    mix.SetGroupVolume(AudioGroup::Music, 0.5f);
    EXPECT_THAT(Take(mix, 4),
                ElementsAre(near(0.6f), near(0.35f), near(0.1f), near(0.2f)));  // the first has ended
    mix.Change(loud, 1, 100);
    EXPECT_THAT(Take(mix, 2), ElementsAre(1, 0));
    mix.Stop(loud);
    EXPECT_THAT(Take(mix, 1), ElementsAre(0));
}

TEST_F(SoundTest, TheSoundsOfTheGameAreHeardFromStartToEnd) {
    for (const Ref<AudioClip>& clip : Assets::LoadAll<AudioClip>("sounds")) {
        const std::vector<float>& samples = *clip->GetSamples();
        EXPECT_NEAR(clip->Length(), static_cast<float>(samples.size()) / AudioClip::SampleRate, 0.001f);
        const auto [lowest, highest] = std::minmax_element(samples.begin(), samples.end());
        EXPECT_GT(*highest, 0.1f) << clip->Name();
        EXPECT_LE(std::max(*highest, -*lowest), 1.0f) << clip->Name();
        EXPECT_NEAR(samples.front(), 0, 0.01f) << clip->Name();
        EXPECT_NEAR(samples.back(), 0, 0.01f) << clip->Name();
    }
}

TEST_F(SoundTest, ASourcePlaysOnTheGamesClockAlsoWhenNobodyHearsIt) {
    const Ref<AudioClip> clip = Assets::Load<AudioClip>("sounds/Coin");  // 0.49 seconds
    const Ref<AudioSource> source = SceneObject::Create("Speaker")->AddComponent<AudioSource>();
    source->Play();
    EXPECT_FALSE(source->IsPlaying());  // no clip yet

    source->SetClip(clip);
    source->Play();
    Engine::Step(0.4);
    EXPECT_TRUE(source->IsPlaying());
    AudioMixer::SetPaused(true);
    Engine::Step(1);
    EXPECT_TRUE(source->IsPlaying());
    AudioMixer::SetPaused(false);
    source->SetPitch(0.5f);  // what is left now takes twice as long
    Engine::Step(0.15);
    EXPECT_TRUE(source->IsPlaying());
    Engine::Step(0.05);
    EXPECT_FALSE(source->IsPlaying());

    source->Play();
    source->Owner()->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, TheMixerKnowsItsTwoParameters) {
    EXPECT_TRUE(AudioMixer::SetFloat("SfxVolume", -80));
    EXPECT_TRUE(AudioMixer::SetFloat("MusicVolume", -6));
    EXPECT_FALSE(AudioMixer::SetFloat("Volume", -1));
    EXPECT_EQ(AudioMixer::GetFloat("SfxVolume"), -80);
    EXPECT_EQ(AudioMixer::GetFloat("MusicVolume"), -6);
}

}  // namespace
}  // namespace ombrik
