#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/data/JsonWriter.h"

namespace ombrik {

class ServerBaseData;

// How everything that is saved stands in its text: numbers for enumerations, and nothing for what equals the
// default of its type.
inline constexpr JsonWriteOptions recordForm{.OmitDefaults = true, .EnumsAsNames = false};

std::string WriteRecord(const ServerBaseData& record);

// Fills the record as far as the text can be read, and returns what couldn't. Numbers come into their bounds, see
// RecordBounds.h. Raises a JsonError when the text is no JSON object at all.
std::vector<std::string> ReadRecord(ServerBaseData& record, std::string_view text);

}  // namespace ombrik
