#pragma once

#include <string>
#include <vector>

namespace ombrik {

class Json;

// Finds things that a lesson names but that don't exist: targets, texts, locks, and cells outside of the board. Each mistake
// is one line with the file, the step and the most similar valid name. Unknown classes and members are found by the reader.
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
