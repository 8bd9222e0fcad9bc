/*
 * Adds options to the table and guards them. Button and Add append an entry under the current
 * category, and the other methods change the entry added last, so they need one to exist. Access
 * is checked at each press or change and not when the table is built.
 */
#include "debug/options/OptionTable.h"

#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

OptionTable& OptionTable::Button(std::string member, std::function<void()> run) {
    Add(std::move(member), nullptr, nullptr);
    Options.back().Run = [run] {
        if (AccessProcess::IsGranted()) run();
    };
    return *this;
}

OptionTable& OptionTable::Add(std::string member, std::function<Json()> get,
                              std::function<void(const Json&)> set) {
    Options.push_back({.Category = _category, .Member = std::move(member), .Get = std::move(get)});
    // Set stays empty for a read-only option, since the panel recognises one by that.
    if (set) {
        Options.back().Set = [set](const Json& value) {
            if (AccessProcess::IsGranted()) set(value);
        };
    }
    return *this;
}

// Also overwrites the sort: after Sorted(3), a Named without a number sets it back to 0.
OptionTable& OptionTable::Named(std::string label, int sort) {
    Options.back().Label = std::move(label);
    return Sorted(sort);
}
OptionTable& OptionTable::Sorted(int sort) {
    Options.back().Sort = sort;
    return *this;
}
OptionTable& OptionTable::InSteps(double step) {
    Options.back().Step = step;
    return *this;
}
OptionTable& OptionTable::Of(std::vector<std::string> choices) {
    Options.back().Choices = std::move(choices);
    return *this;
}

}  // namespace ombrik
