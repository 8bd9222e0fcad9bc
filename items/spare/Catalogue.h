#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/core/Error.h"
#include "platform/data/JsonReader.h"

namespace ombrik {

// What a text of the remote configuration defines, by id.
template <class Definition>
class Catalogue {
public:
    // `list` is where `Config` has the definitions, `id` where each has its id. No text is an empty catalogue; raises an
    // InvalidArgumentError when two definitions have the same id, or one has none.
    template <class Config>
    void Read(const std::string& text, std::vector<Definition> Config::*list, std::string Definition::*id) {
        if (text.empty()) return;
        const auto config = ReadJson<Config>(text);
        for (const Definition& each : config.*list) {
            if ((each.*id).empty() || !_definitions.try_emplace(each.*id, each).second)
                throw InvalidArgumentError("Each definition needs an id of its own, not \"" + each.*id +
                                           "\".");
        }
    }

    const Definition& Get(const std::string& id) const {
        const auto found = _definitions.find(id);
        if (found == _definitions.end()) throw NotFoundError("Nothing is defined as " + id + ".");
        return found->second;
    }

private:
    std::map<std::string, Definition> _definitions;
};

}  // namespace ombrik
