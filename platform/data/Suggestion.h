#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

// The end of a message about a name that nobody knows: `; did you mean "Viking"?`, or when none of the names is near
// enough, all of them if they are few: `; there are Daily, Weekly`.
std::string DidYouMean(std::string_view wrong, const std::vector<std::string>& names);
// For a name of the wrong kind: "; "items/Diamonds" is one" names the most similar right one, however different it is.
std::string OneIs(std::string_view wrong, const std::vector<std::string>& names);

}  // namespace ombrik
