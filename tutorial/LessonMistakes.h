#pragma once

#include <string>
#include <vector>

namespace ombrik {

class Json;

// What a lesson names and what isn't there: targets that no template carries, texts, locks, and cells beside the board. One line
// for each, with the file, the step and the nearest right name. Misspelt classes and members are the reader's business.
class LessonMistakes {
public:
    explicit LessonMistakes(std::string file) : _file(std::move(file)) {}
    std::vector<std::string> In(const Json& lesson);

private:
    void Look(const Json& json, const std::string& place);
    void Check(const std::string& member, const Json& value, const std::string& place);
    void CheckName(const std::string& kind, const std::string& name, const std::vector<std::string>& known,
                   const std::string& place);
    void CheckCell(const Json& cell, const std::string& place);

    std::string _file;
    std::vector<std::string> _found;
};

}  // namespace ombrik
