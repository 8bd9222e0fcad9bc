#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/data/Json.h"

namespace ombrik {

// One line of the options panel. What it gets, sets or runs decides how it looks: a value that can be set is a switch, a field
// or a number with steps, one that can't a text, and what runs is a button.
struct DebugOption {
    std::string Category, Member, Label;  // without a label the member's name is shown
    int Sort = 0;
    double Step = 0;  // of a number
    std::function<Json()> Get;
    std::function<void(const Json&)> Set;
    std::function<void()> Run;
    std::vector<std::string> Choices;  // of a value that is one of these texts
};

}  // namespace ombrik
