#pragma once

#include <string>

namespace ombrik {

// Opens the pages of the help desk, and passes on who the player is.
class Freshdesk {
public:
    static std::string GetLink(const std::string& paidStatus);
    static void OpenLink(const std::string& paidStatus);
};

}  // namespace ombrik
