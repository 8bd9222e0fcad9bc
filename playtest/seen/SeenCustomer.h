#pragma once

#include <string>

namespace ombrik {

// A player who takes whatever can be had at home, and buys each offer as often as it comes: what he got on each day, and what
// was new on the pages then. Then what differs if he lives elsewhere, and comes at the same hours of his own clock.
std::string TellCustomer();

}  // namespace ombrik
