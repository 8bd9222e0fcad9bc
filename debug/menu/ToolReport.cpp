/*
 * Runs a tool's action and tells the outcome in one shared line. Run works at once and judges by
 * the log as well as by exceptions, while Follow awaits a task and looks at exceptions only. Both
 * end in Show, which finds the report in the scene, writes the text and starts the timer that
 * hides it.
 */
#include "debug/menu/ToolReport.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(ToolReport, _text, _seconds)

void ToolReport::Run(const std::string& tool, const std::function<void()>& action) {
    const LogCapture log;
    try {
        action();
    } catch (const std::exception& error) {
        Log::Exception(std::current_exception(), tool);
        return Show(tool, error.what());
    }
    // Of equally bad entries the first wins: after a warning, error A and error B, it is A that is
    // shown.
    const auto worst = std::ranges::max_element(log.Entries(), {}, &LogEntry::Level);
    const bool isFine = worst == log.Entries().end() || worst->Level < LogLevel::Warning;
    Show(tool, isFine ? "" : worst->Message);
}

// The name is taken by value, since the coroutine can go on after its caller's string is gone.
Task<> ToolReport::Follow(std::string tool, Task<> action) {
    std::string problem;
    try {
        co_await action;
    } catch (const std::exception& error) {
        Log::Exception(std::current_exception(), tool);
        problem = error.what();
    }
    Show(tool, problem);
}

void ToolReport::Show(const std::string& tool, const std::string& problem) {
    const auto report = Scenes::FindFirst<ToolReport>(true);
    if (!report) return;
    const auto line = report->Owner();
    report->_text->SetText(tool + ": " + (problem.empty() ? "done" : problem));
    line->SetAsLastSibling();  // above panels that were opened later
    line->SetActive(true);
    // An older timer would hide the new text too early: started 4 seconds ago with 5, it would
    // leave it 1 second.
    report->_end.Kill();
    constexpr float secondsOfSuccess = 1.5f;  // it may lie on buttons that are wanted next
    const float seconds = problem.empty() ? secondsOfSuccess : report->_seconds;
    report->_end = Tween::DelayedCall(seconds, [line] { line->SetActive(false); });
    report->_end.SetRealTime().BindTo(line);
}

}  // namespace ombrik
