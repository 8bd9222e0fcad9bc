#pragma once

#include <string>
#include <string_view>

namespace ombrik {

class Json;

// Loaded numbers may have any value, since files get damaged and other programs write them. This replaces
// each number of a record by the nearest valid one, so that no other code has to expect levels below 0 or
// counts that overflow. A new member that isn't a plain count, such as an amount or a time, needs a line in
// the table of the source file. Returns a list of the changes for the log; empty if everything was valid.
std::string KeepWithinBounds(std::string_view record, Json& json);

}  // namespace ombrik
