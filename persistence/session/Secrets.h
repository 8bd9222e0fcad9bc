#pragma once

#include <string>
#include <string_view>

namespace ombrik {

// Reads from the protected store; empty if there is no such secret. If an earlier version has left it in the
// preferences, it is moved to the store.
std::string ReadSecret(std::string_view key);

}  // namespace ombrik
