#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace ombrik {

// Keeps session tokens and the like in a file that only the user can read. Changes are on the disk when the
// call returns. Those that it doesn't take are kept until the program ends, with an error in the log: a full disk is
// no reason for a login to fail. May be used from any thread.
class ProtectedStore {
public:
    static std::optional<std::string> Get(std::string_view key);
    static void Set(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);
};

}  // namespace ombrik
