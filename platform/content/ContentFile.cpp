/*
 * Parses a hand-written JSON file with comments allowed, then walks the whole tree and raises an
 * error that tells the place of the first repeated member name it meets.
 */
#include "platform/content/ContentFile.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>
#include <vector>

#include "platform/content/Assets.h"

namespace ombrik {

namespace {

// Where an object has two members with one name, as "children[2].Image"; empty if none has.
std::string FindRepeatedName(const Json& json) {
    if (json.IsArray()) {
        for (std::size_t i = 0; i < json.AsArray().size(); ++i) {
            const std::string below = FindRepeatedName(json.AsArray()[i]);
            // The place is put together on the way out: "Image" becomes "[2].Image" here and
            // "children[2].Image" one level up. No dot goes before another index.
            if (!below.empty()) return fmt::format("[{}]{}{}", i, below.front() == '[' ? "" : ".", below);
        }
    }
    if (!json.IsObject()) return {};
    std::vector<std::string_view> names;
    for (const auto& [name, value] : json.AsObject()) {
        names.push_back(name);
        const std::string below = FindRepeatedName(value);
        if (!below.empty()) return name + (below.front() == '[' ? "" : ".") + below;
    }
    // adjacent_find compares neighbours only, so equal names have to be sorted next to each other.
    std::ranges::sort(names);
    const auto repeated = std::ranges::adjacent_find(names);
    return repeated == names.end() ? "" : std::string(*repeated);
}

}  // namespace

Json ReadContentFile(const std::string& file) {
    Json json = Json::Parse(Assets::ReadText(file), {.AllowComments = true});
    const std::string repeated = FindRepeatedName(json);
    if (!repeated.empty()) throw JsonError(repeated + " stands there twice");
    return json;
}

}  // namespace ombrik
