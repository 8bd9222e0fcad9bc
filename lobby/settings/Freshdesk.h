#pragma once

#include <string>

namespace ombrik {

// The pages of the help desk, which are told who asks.
class Freshdesk {
public:
    static std::string GetLink(const std::string& paidStatus);
    static void OpenLink(const std::string& paidStatus);
};

}  // namespace ombrik
