#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace ombrik {

// The options with which a program was started. Whatever is wrong with one raises an Error that says so:
//
//     CommandLine line("Usage: ombrik_crash [--lives N] [--only KIND]", count, values);
//     if (!line.Read({{"--lives", [&] { lives = line.Number(); }}, {"--only", [&] { kind = line.Text(); }}})) return 0;
class CommandLine {
public:
    CommandLine(std::string help, int count, char** values)
        : _help(std::move(help)), _words(values + 1, values + count) {}

    // Calls the function of each option that is there. False after --help, which only prints the text for it.
    bool Read(const std::map<std::string, std::function<void()>>& options);

    // For these functions: each takes the next word as the value of the present option.
    std::string Text();
    std::string OneOf(const std::vector<std::string>& names);
    std::filesystem::path Path();  // made absolute
    std::filesystem::path File();  // the same, of a file that can be read
    int Number(int least = 1);
    double NumberAbove(double least);
    std::pair<int, int> Size();  // "720x1280"
    // Lists, such as "A,B".
    std::vector<std::string> Texts();
    std::vector<std::string> SomeOf(const std::vector<std::string>& names);
    std::vector<int> Numbers();  // "4-6,9", in ascending order, up to 10000

    [[noreturn]] void Refuse(const std::string& value, const std::string& expected) const;

private:
    const std::string& Known(const std::string& name, const std::vector<std::string>& names) const;
    // The number in a part of the value.
    int Positive(const std::string& part, const std::string& value, const std::string& expected) const;

    const std::string _help;
    const std::vector<std::string> _words;
    std::size_t _next = 0;
    std::string _option;
};

}  // namespace ombrik
