/*
 * Plays one clip through AudioSourceVariable after chosen pauses and reads from the pitch of the
 * AudioSource whether and how it sounded. One test covers the rising pitch, the other the limit
 * that objects with the same uniqueId share.
 */
#include "common/components/AudioSourceVariable.h"

#include <gmock/gmock.h>

#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/scene/Engine.h"
#include "platform/sound/AudioSource.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::FloatEq;

class AudioSourceVariableTest : public testing::Test {
protected:
    ~AudioSourceVariableTest() override { Engine::Reset(); }

    // Plays the sound after each of these pauses. Returns the pitches, with 0 where nothing was played.
    std::vector<float> Play(const Ref<SceneObject>& object, const std::vector<double>& pauses) const {
        const auto source = object->GetComponent<AudioSource>();
        source->SetClip(Clip);
        std::vector<float> pitches;
        for (const double pause : pauses) {
            Engine::Step(pause);
            // 0.5 serves as a mark: if it is still there after Play(), the sound was held back and
            // 0 is noted. A configuration that itself led to a pitch of 0.5 could not be tested
            // this way.
            source->SetPitch(0.5f);
            object->GetComponent<AudioSourceVariable>()->Play();
            pitches.push_back(source->Pitch() == 0.5f ? 0 : source->Pitch());
        }
        return pitches;
    }

    Ref<AudioClip> Clip = Assets::Create<AudioClip>();
};

TEST_F(AudioSourceVariableTest, ClimbsWhenRepeatedQuicklyAndBeginsAnewAfterAPause) {
    const auto object = MakeObject(R"({"AudioSource": {}, "AudioSourceVariable": {"incrementPitch": true}})");
    EXPECT_THAT(Play(object, {0, 0.5, 0.5, 0.5, 0.5, 0.5, 0.5, 2, 0.5}),
                ElementsAre(FloatEq(1), FloatEq(1.1f), FloatEq(1.2f), FloatEq(1.3f), FloatEq(1.4f),
                            FloatEq(1.5f), FloatEq(1.5f), FloatEq(1), FloatEq(1.1f)));
}

TEST_F(AudioSourceVariableTest, IsNotHeardTooOftenUnderOneName) {
    const auto content =
        R"({"AudioSource": {}, "AudioSourceVariable": {"limitMultiplePlays": true, "uniqueId": "hit"}})";
    const auto one = MakeObject(content), other = MakeObject(content);
    EXPECT_THAT(Play(one, {0, 0.05}), ElementsAre(1, 0));
    // The limit spans both objects: 0.05 + 0.04 = 0.09 seconds after the first sound is too early,
    // 0.19 is late enough.
    EXPECT_THAT(Play(other, {0.04, 0.1}), ElementsAre(0, 1));
    Clock::SetTimeScale(3);  // ears are no faster in a fast game
    // Steps count real seconds. In game time the first pause would be 0.05 * 3 = 0.15 and the
    // sound would be heard.
    EXPECT_THAT(Play(one, {0.05, 0.1}), ElementsAre(0, 1));
}

}  // namespace
}  // namespace ombrik
