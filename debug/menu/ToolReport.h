#pragma once

#include <functional>
#include <string>

#include "platform/core/Task.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// A line over the developers' tools that says for some seconds what the last one has done, or why it hasn't.
class ToolReport : public Component {
    DESCRIBED_CLASS(ToolReport, Component)

public:
    // Calls the action of that tool. The line shows the worst warning or error that it has logged, or "done".
    // Errors go no further.
    static void Run(const std::string& tool, const std::function<void()>& action);
    // For what goes on after the press: tells its end.
    static Task<> Follow(std::string tool, Task<> action);

private:
    static void Show(const std::string& tool, const std::string& problem);  // empty: it is done

    Ref<Text> _text;
    float _seconds = 5;  // of a problem
    Tween _end;
};

}  // namespace ombrik
