#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/JsonWriter.h"

namespace ombrik {

class ServerBaseData;

// The form in which records are stored: enumerations as numbers, and without members that equal the default
// of their type.
inline constexpr JsonWriteOptions RecordForm{.OmitDefaults = true, .EnumsAsNames = false};

std::string WriteRecord(const ServerBaseData& record);

bool IsReadable(const std::optional<std::string>& text);  // whether it is a JSON object

// Fills the record as far as the text can be read, and returns the errors. Numbers are brought into their
// bounds, see RecordBounds.h. Raises a JsonError if the text is no JSON object.
std::vector<std::string> ReadRecord(ServerBaseData& record, std::string_view text);

}  // namespace ombrik
