#pragma once

#include <string>
#include <string_view>

namespace ombrik {

class Json;

// What is loaded may be anything: files get damaged, and other programs write them. This brings each number of a record to the
// nearest one with which the game can calculate, so that nobody else has to expect levels below 0 or counts that overflow.
// A new member that holds more than a count, such as an amount or a time, gets a line in the table of the source file.
// Returns what was changed, for the log; empty when all is as it should be.
std::string KeepWithinBounds(std::string_view record, Json& json);

}  // namespace ombrik
