/*
 * Splits comma-separated text into numbered lines, whose cells are converted to numbers only on
 * request. A cell that Int or Float can't read ends in a FormatError with its position, while
 * IntOr falls back to a given value.
 */
#include "collection/summon/RemoteTable.h"

#include <algorithm>

#include "platform/core/Error.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"

namespace ombrik {

int RemoteTableLine::Int(std::size_t cell) const {
    const auto value = ParseInt(Text(cell));
    if (!value) Fail(cell, "int");
    return *value;
}

int RemoteTableLine::IntOr(std::size_t cell, int otherwise) const {
    return ParseInt(Text(cell)).value_or(otherwise);
}

float RemoteTableLine::Float(std::size_t cell) const {
    const auto value = ParseDouble(Text(cell));
    if (!value) Fail(cell, "float");
    return static_cast<float>(*value);
}

void RemoteTableLine::Fail(std::size_t cell, std::string_view kind) const {
    throw FormatError(
        Format("line {0}, cell {1}: Cannot convert {2} to {3}", _number, cell + 1, Text(cell), kind));
}

std::vector<RemoteTableLine> ReadRemoteTable(std::string text) {
    // Line breaks may arrive as a backslash and an n, which must become real breaks before the
    // split.
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    std::erase(text, '"');
    std::vector<RemoteTableLine> lines;
    int number = 0;
    for (const std::string& line : Split(text, '\n')) {
        // The header is skipped but counted, so the first data line is number 2.
        if (++number > 1) lines.emplace_back(number, Split(line, ','));
    }
    return lines;
}

}  // namespace ombrik
