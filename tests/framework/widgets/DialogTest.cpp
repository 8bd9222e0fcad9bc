/*
 * Places a dialog on a stage as large as the display and checks where its character stands, which
 * parts are visible and when its button appears. Set describes the whole dialog anew, so later
 * calls in a test also show that nothing of the former one remains. MoveToCheapest then shifts it
 * by asking a cost function about possible places.
 */
#include "framework/widgets/Dialog.h"

#include <gmock/gmock.h>

#include <cmath>
#include <optional>

#include "platform/content/Assets.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Engine.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class DialogTest : public testing::Test {
protected:
    DialogTest() {
        Engine::Reset();
        const auto stage = MakeObject(R"({"rect": "1000x2000", "children": [{"use": "ui/Dialog"}]})");
        // The display is 1000 x 2000, so this is its middle.
        stage->SetPosition({500, 1000, 0});
        Display::SetSize(1000, 2000);
        _dialog = stage->GetComponentInChildren<Dialog>();
    }
    ~DialogTest() override { Engine::Reset(); }

    Ref<SceneObject> Part(std::string_view name) const { return _dialog->Owner()->FindBelow(name); }
    // The two directions are kept by separate objects, one moved only sideways and the other only
    // up and down.
    Vec2 CharacterPlace() const {
        return {Part("CharacterXRoot")->GetComponent<RectTransform>()->AnchoredX(),
                Part("CharacterYRoot")->GetComponent<RectTransform>()->AnchoredY()};
    }

    Ref<Dialog> _dialog;
    // Initialized before the constructor's body runs, so the sprite is loaded before
    // Engine::Reset.
    Ref<Sprite> _portrait = Assets::Load<Sprite>("icons/Avatar");
};

TEST_F(DialogTest, TheCharacterStandsWhereItIsTold) {
    _dialog->Set(nullptr, "Hello");
    EXPECT_EQ(CharacterPlace(), (Vec2{0, -100}));
    EXPECT_FALSE(Part("CharacterImage")->IsActive());
    EXPECT_FALSE(Part("Background")->IsActive());

    _dialog->Set(_portrait, "Hello",
                 {.Side = DialogSide::Right, .HeightPercentage = 0.75f, .Button = {{"l_ok"}}});
    // 0.75 of the height of 2000 is 1500, which is 500 above the middle.
    EXPECT_EQ(CharacterPlace(), (Vec2{-270, 500}));
    EXPECT_EQ(Part("CharacterImage")->Scale().X, -1);  // the box is mirrored
    EXPECT_EQ(Part("DialogText")->Scale().X, 1);       // but its text isn't
    EXPECT_EQ(Part("ButtonText")->Scale().X, 1);
    // The same dialog changes sides, so the mirroring of the call before has to be undone.
    _dialog->Set(_portrait, "Hello", {.Side = DialogSide::Left});
    EXPECT_EQ(Part("CharacterImage")->Scale().X, 1);
    EXPECT_TRUE(Part("Background")->IsActive());
}

TEST_F(DialogTest, ItMovesAsideAndComesBackToItsOwnPlace) {
    _dialog->Set(_portrait, "Hello", {.HeightPercentage = 0.21f});
    const float own = CharacterPlace().Y;
    // Keeps the lower edge of the first place asked about, which is where the dialog stands at
    // that time. The later cost functions measure from it.
    std::optional<float> bottom;
    _dialog->MoveToCheapest([&](const Rect& place) {
        if (!bottom) bottom = place.Y;
        return place.Y < *bottom + 50 ? 1.0f : 0.0f;
    });
    EXPECT_GT(CharacterPlace().Y, own);
    // The cost is the distance from the first place, so the cheapest one is the old place again.
    _dialog->MoveToCheapest([&](const Rect& place) { return std::abs(place.Y - *bottom); });
    EXPECT_NEAR(CharacterPlace().Y, own, 0.1f);
    // Going up would lower the cost from 1 only to 0.8. The first move gained a full 1.
    _dialog->MoveToCheapest([&](const Rect& place) { return place.Y < *bottom + 50 ? 1.0f : 0.8f; });
    EXPECT_NEAR(CharacterPlace().Y, own, 0.1f) << "for so little it doesn't jump";
}

TEST_F(DialogTest, ItStaysOnTheScreenWhenThatIsTurned) {
    _dialog->Set(_portrait, "Hello", {.HeightPercentage = 0.9f});
    Display::SetSize(1000, 1500);
    // Places beyond the new upper edge are the cheap ones here, so only the dialog's own limit
    // keeps it on the screen.
    _dialog->MoveToCheapest([](const Rect& place) { return place.Max().Y > 1500 ? 0.0f : 1.0f; });
    EXPECT_LE(_dialog->Extent().Max().Y, 1500.1f);
}

TEST_F(DialogTest, TheButtonMayComeLater) {
    int clicks = 0;
    _dialog->Clicked.Add([&] { ++clicks; });
    _dialog->Set(_portrait, "Read this", {.Button = {{"l_ok", 1.5f}}});
    EXPECT_EQ(CharacterPlace().Y, -100);
    // One second is less than the delay of 1.5, two seconds are more.
    Engine::Step(1);
    EXPECT_FALSE(Part("Button")->IsActive());
    Engine::Step(1);
    EXPECT_TRUE(Part("Button")->IsActive());
    EXPECT_EQ(Part("ButtonText")->GetComponent<Text>()->GetText(), "OK");
    EventSystem::Click(Part("Button"));
    EXPECT_EQ(clicks, 1);

    _dialog->Set(_portrait, "And this", {.Button = {{"l_ok", 1.5f}}});
    // Replaces the dialog while its button is still pending. The two seconds that follow would be
    // enough for the old delay to run out.
    _dialog->Set(_portrait, "No button any more");
    Engine::Step(2);
    EXPECT_FALSE(Part("Button")->IsActive());
}

}  // namespace
}  // namespace ombrik
