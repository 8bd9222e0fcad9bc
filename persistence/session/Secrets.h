#pragma once

#include <string>
#include <string_view>

namespace ombrik {

// From the protected store; empty when there is none. What earlier versions have left in the preferences
// moves there.
std::string ReadSecret(std::string_view key);

}  // namespace ombrik
