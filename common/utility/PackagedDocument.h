#pragma once

#include <string>

#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/data/JsonReader.h"

namespace ombrik {

// Reads a table that comes with the game and is no asset, such as "campaign/Bosses.txt". Errors name the file.
template <class Record>
Record ReadPackagedDocument(const std::string& file, const JsonReadOptions& options = {}) {
    const std::string text = Assets::ReadText(file);
    try {
        return ReadJson<Record>(text, options);
    } catch (const Error& error) {
        throw FormatError("assets/" + file + ": " + error.what());
    }
}

}  // namespace ombrik
