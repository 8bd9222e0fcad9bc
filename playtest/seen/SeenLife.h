#pragma once

#include <string>

namespace ombrik {

// What somebody sees who comes again and again in his first weeks, and does at home whatever he can.
std::string TellLife();

}  // namespace ombrik
