/*
 * Walks through the words of a command line once, from front to back. Read takes a word as an
 * option and calls its function, which fetches its value with one of the other methods; these go
 * through Text, which moves the shared position on. Read then finds the next option there. Values
 * are checked as they are taken, and a bad one ends the reading with an Error that names the
 * present option.
 */
#include "platform/system/CommandLine.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <unistd.h>

#include <algorithm>
#include <set>

#include "platform/core/Error.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

bool CommandLine::Read(const std::map<std::string, std::function<void()>>& options) {
    while (_next < _words.size()) {
        _option = _words[_next++];
        // Comes before the lookup, so no program has to list it. Options in front of it have
        // already been carried out.
        if (_option == "--help") {
            fmt::print("{}\n", _help);
            return false;
        }
        const auto option = options.find(_option);
        if (option == options.end()) {
            std::vector<std::string> names;
            for (const auto& [name, _] : options) names.push_back(name);
            throw Error("There is no option " + _option + DidYouMean(_option, names) +
                        "\n--help lists them.");
        }
        option->second();
    }
    return true;
}

std::string CommandLine::Text() {
    // An empty word is refused like a missing one.
    if (_next == _words.size() || _words[_next].empty()) throw Error(_option + " needs a value.");
    return _words[_next++];
}

// Known returns a reference to the temporary text; it is copied into the result before that text
// is gone.
std::string CommandLine::OneOf(const std::vector<std::string>& names) { return Known(Text(), names); }

std::filesystem::path CommandLine::Path() { return std::filesystem::absolute(Text()); }

std::filesystem::path CommandLine::File() {
    const std::string text = Text();
    // Directories are ruled out separately, because access also succeeds for one that can be read.
    if (std::filesystem::is_directory(text) || access(text.c_str(), R_OK) != 0)
        Refuse(text, "a file that can be read");
    return std::filesystem::absolute(text);
}

int CommandLine::Number(int least) {
    const std::string text = Text();
    const auto number = ParseInt(text);
    if (!number || *number < least) Refuse(text, fmt::format("a whole number from {} on", least));
    return *number;
}

double CommandLine::NumberAbove(double least) {
    const std::string text = Text();
    const auto number = ParseDouble(text);
    // Negated rather than written as <=, so that a NaN would be refused too.
    if (!number || !(*number > least)) Refuse(text, fmt::format("a number above {}", least));
    return *number;
}

std::pair<int, int> CommandLine::Size() {
    const std::string text = Text(), expected = "a size such as 720x1280";
    const auto x = text.find('x');
    if (x == std::string::npos) Refuse(text, expected);
    // For "720x1280" the parts are "720" and "1280"; a refusal still quotes the whole value.
    return {Positive(text.substr(0, x), text, expected), Positive(text.substr(x + 1), text, expected)};
}

std::vector<std::string> CommandLine::Texts() { return Split(Text(), ','); }

std::vector<std::string> CommandLine::SomeOf(const std::vector<std::string>& names) {
    std::vector<std::string> texts = Texts();
    // Called only for its check: the first unknown name throws.
    for (const std::string& text : texts) Known(text, names);
    return texts;
}

std::vector<int> CommandLine::Numbers() {
    constexpr int largest = 10'000;  // a slip of the finger must not fill the memory
    const std::string expected = "numbers such as 4-6,9";
    // The set sorts the numbers and drops repeated ones: "9,4-6,5" gives 4, 5, 6, 9.
    std::set<int> numbers;
    for (const std::string& range : Texts()) {
        const auto dash = range.find('-');
        const int first = Positive(range.substr(0, dash), range, expected);
        const int last =
            dash == std::string::npos ? first : Positive(range.substr(dash + 1), range, expected);
        // Has to come before the loop, which would otherwise insert a huge range first. A range
        // that runs backwards, such as 6-4, is refused as well.
        if (last < first || last > largest) Refuse(range, expected);
        for (int number = first; number <= last; ++number) numbers.insert(number);
    }
    return {numbers.begin(), numbers.end()};
}

// With Number this reads, for example: --lives needs a whole number from 1 on, not "x".
void CommandLine::Refuse(const std::string& value, const std::string& expected) const {
    throw Error(fmt::format("{} needs {}, not \"{}\".", _option, expected, value));
}

const std::string& CommandLine::Known(const std::string& name, const std::vector<std::string>& names) const {
    if (std::ranges::find(names, name) == names.end())
        Refuse(name, fmt::format("one of {}", fmt::join(names, ", ")));
    return name;
}

int CommandLine::Positive(const std::string& part, const std::string& value,
                          const std::string& expected) const {
    // What is no number becomes 0 and so fails the same check as zero and negative numbers.
    const int number = ParseInt(part).value_or(0);
    if (number <= 0) Refuse(value, expected);
    return number;
}

}  // namespace ombrik
