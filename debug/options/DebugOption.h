#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/data/Json.h"

namespace ombrik {

// One line of the options panel. Its functions decide how it looks: with Set it is a switch, a field or a
// number with steps, with Get alone a text, with Run a button.
struct DebugOption {
    std::string Category, Member, Label;  // without a label the member's name is shown
    int Sort = 0;
    double Step = 0;  // of a number
    std::function<Json()> Get;
    std::function<void(const Json&)> Set;
    std::function<void()> Run;
    std::vector<std::string> Choices;  // if the value is one of these texts
};

}  // namespace ombrik
