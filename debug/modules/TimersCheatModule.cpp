/*
 * Puts a row of buttons in the menu that clear the timers or move them forward by a fixed span.
 * The two local helpers build them: one adds a button with its size, the other makes the action
 * for a span. The timer manager is looked up on a click, not when the section is filled.
 */
#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "framework/BaseGameContext.h"
#include "lobby/MainMenu.h"
#include "persistence/timers/TimerManager.h"
#include "platform/data/Describe.h"
#include "platform/ui/layout/LayoutElement.h"

namespace ombrik {

namespace {

// The clock of all timers in the lobby.
class TimersCheatModule : public ACheatModule {
    DESCRIBED_CLASS(TimersCheatModule, ACheatModule)

public:
    std::string Title() const override { return "Timers"; }
    int Priority() const override { return 1; }

    void InitializeModule(Cheat::Window& window) override {
        // The five buttons get the same size values, so none of them takes more of the row than
        // another.
        const auto add = [&](const char* label, std::function<void()> clicked) {
            window.AddButton(label, std::move(clicked))
                ->LayoutElement()
                ->SetSize(LayoutAxis::Horizontal, {100, -1, 1});
        };
        const auto progress = [](TimeSpan span) {
            // The span is copied into the action, because the parameter is gone when the button is
            // clicked.
            return [span] { BaseGameContext::Get<TimerManager>()->CheatProgressTimer(span); };
        };
        window.BeginHorizontal();
        add("Reset", [] { BaseGameContext::Get<TimerManager>()->CheatClearAllTimers(); });
        add("+1min", progress(TimeSpan::FromMinutes(1)));
        add("+10min", progress(TimeSpan::FromMinutes(10)));
        add("+1h", progress(TimeSpan::FromHours(1)));
        add("+10h", progress(TimeSpan::FromHours(10)));
        window.EndHorizontal();
    }
    void OnMenuActivated() override { ShowOnlyIn<MainMenu>(); }
};
DESCRIBE(TimersCheatModule)

}  // namespace

}  // namespace ombrik
