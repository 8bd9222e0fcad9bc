/*
 * Presses gears on a board and checks when the range of a spell is shown. The indicator must
 * appear only while a spell gear is held down and spells aim at whoever is below. Each press has
 * to be released before the next one.
 */
#include "battlefield/spells/SpellRangeIndicator.h"

#include "battlefield/targeting/TargetingConfig.h"
#include "framework/RemoteConfigService.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/input/Input.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

class SpellRangeIndicatorTest : public BoardTest {
protected:
    // The spell gear lands in column 0, the one that releases a unit in column 1.
    SpellRangeIndicatorTest() { Place("Fire Caveman"); }
    void Press(int column) {
        // Input works in screen coordinates, so the gear's place goes through the camera.
        const Vec3 place = Camera::Main()->WorldToScreen(GearAt(column, 0)->Position());
        Input::Press({place.X, place.Y});
        Wait(0.05);
    }
    const Ref<SpellRangeIndicator> indicator = Scenes::FindFirst<SpellRangeIndicator>(true);
    const Ref<TargetingConfig> config = GetRemoteConfiguration<TargetingConfig>();
};

TEST_F(SpellRangeIndicatorTest, ShowsBelowAPressedGearHowFarItReaches) {
    Press(0);
    EXPECT_FALSE(indicator->IsShown());  // a spell without a range
    Input::Release();
    Wait(0.1);

    // The game reads this same object, so the first gear behaves differently from here on.
    config->SpellTargetingMode = SpellTargetingMode::BELOW;
    Press(1);
    EXPECT_FALSE(indicator->IsShown());  // a gear that releases a unit
    Input::Release();
    Wait(0.1);

    Press(0);
    ASSERT_TRUE(indicator->IsShown());
    EXPECT_NEAR(indicator->Owner()->Position().X, GearAt(0, 0)->Position().X, 0.01f);
    EXPECT_EQ(indicator->Owner()->GetComponentInChildren<SpriteRenderer>()->Size().X, 6);
    Input::Release();
    Wait(0.1);
    EXPECT_FALSE(indicator->IsShown());
}

}  // namespace
}  // namespace ombrik
