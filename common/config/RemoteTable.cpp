/*
 * Splits a remote text into lines of cells and converts cells to numbers on request.
 * ReadRemoteTable does the splitting; the line's methods convert later, so a bad number shows only
 * when its cell is asked for.
 */
#include "common/config/RemoteTable.h"

#include "platform/core/Error.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"

namespace ombrik {

int RemoteTableLine::Int(std::size_t cell) const {
    const auto value = ParseInt(Text(cell));
    if (!value) Fail(cell, "Cannot convert " + Text(cell) + " to int");
    return *value;
}

// For cells that may hold something other than a number: it gives the fallback where Int would
// throw.
int RemoteTableLine::IntOr(std::size_t cell, int otherwise) const {
    return ParseInt(Text(cell)).value_or(otherwise);
}

float RemoteTableLine::Float(std::size_t cell) const {
    const auto value = ParseDouble(Text(cell));
    if (!value) Fail(cell, "Cannot convert " + Text(cell) + " to float");
    return static_cast<float>(*value);
}

void RemoteTableLine::Fail(std::size_t cell, std::string_view message) const {
    // Cells are counted from 0 in code but from 1 in the message.
    throw FormatError(Format("line {0}, cell {1}: {2}", _number, cell + 1, message));
}

std::vector<RemoteTableLine> ReadRemoteTable(std::string text) {
    // Line breaks may come as a backslash and an n, two characters; they have to become real
    // breaks before the split.
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    // Quotes are dropped, not interpreted, so a comma between quotes still separates cells.
    std::erase(text, '"');
    std::vector<RemoteTableLine> lines;
    int number = 0;
    for (std::string line : Split(text, '\n')) {
        // Counts blank lines too, so that an error names the line as it stands in the text.
        ++number;
        // Done before the test for emptiness, so that a line with nothing but a carriage return is
        // skipped.
        if (line.ends_with('\r')) line.pop_back();
        if (!line.empty()) lines.emplace_back(number, Split(line, ','));
    }
    // The first line that isn't empty holds the headings.
    if (!lines.empty()) lines.erase(lines.begin());
    return lines;
}

}  // namespace ombrik
