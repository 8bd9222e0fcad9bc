/*
 * Opens the debugger, switches between two small pages and closes it again. The pages are found
 * through their class descriptions and sorted by their order index, so the test doesn't register
 * them by hand. They share two variables with the test, one changed by a toggle and one by a
 * button, and the second page shows the count.
 */
#include "sdk_bridge/SdkDebugger.h"

#include <gmock/gmock.h>

#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Toggle.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

namespace {
// The pages are created by the debugger and cannot be handed anything, so they reach these values
// at file level. The test sets them back at its start.
bool isOn = false;
int pressed = 0;
}  // namespace

class NumbersDebugger : public CustomDebugger {
    DESCRIBED_CLASS(NumbersDebugger, CustomDebugger)
public:
    // Has the page built anew whenever it is shown; the label is fixed text and would otherwise
    // keep an old count.
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "Numbers"; }
    int GetOrderIndex() const override { return -1; }
    void SetupScreen(DebuggerScreen& screen) override { screen.Label("pressed", std::to_string(pressed)); }
};
class SwitchesDebugger : public CustomDebugger {
    DESCRIBED_CLASS(SwitchesDebugger, CustomDebugger)
public:
    std::string GetTitle() const override { return "Switches"; }
    // Lower indices come first, so this page at -2 opens before the one at -1, which becomes tab
    // 1.
    int GetOrderIndex() const override { return -2; }
    void SetupScreen(DebuggerScreen& screen) override {
        screen.Button("Press", [] { ++pressed; });
        screen.Toggle(
            "Light", [](bool on) { isOn = on; }, [] { return isOn; });
    }
};
DESCRIBE(NumbersDebugger)
DESCRIBE(SwitchesDebugger)

namespace {

TEST(SdkDebuggerTest, ShowsItsPagesToDevelopersOnly) {
    Engine::Reset();
    isOn = false;
    pressed = 0;
    EXPECT_FALSE(SdkDebugger::TryOpen());
    AccessProcess::Trust();
    ASSERT_TRUE(SdkDebugger::TryOpen());
    // While one debugger is open, a second is refused.
    EXPECT_FALSE(SdkDebugger::TryOpen());

    const auto debugger = Scenes::FindFirst<SdkDebugger>();
    const auto content = debugger->Owner()->FindBelow("Content");
    const auto titleIs = [&](const char* text) {
        return debugger->Owner()->FindBelow("Title")->GetComponent<Text>()->GetText() == text;
    };
    EXPECT_TRUE(titleIs("Switches"));
    EventSystem::Click(content->Child(0));
    EventSystem::Click(content->GetComponentInChildren<Toggle>()->Owner());
    EXPECT_TRUE(isOn);

    EventSystem::Click(debugger->Owner()->FindBelow("Tabs")->Child(1));
    EXPECT_TRUE(titleIs("Numbers"));
    EXPECT_EQ(content->GetComponentInChildren<Text>()->GetText(), "pressed: 1");

    EventSystem::Click(debugger->Owner()->FindBelow("Close"));
    // The debugger is gone after the next step, and the reference then turns empty.
    Engine::Step(0.1);
    EXPECT_FALSE(debugger);
    Engine::Reset();
}

}  // namespace
}  // namespace ombrik
