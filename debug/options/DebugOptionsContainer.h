#pragma once

#include <string_view>
#include <vector>

#include "debug/options/DebugOption.h"

namespace ombrik {

// Everything that the options panel offers, category by category. The panel makes one when it is first opened.
class DebugOptionsContainer {
public:
    DebugOptionsContainer();

    const std::vector<DebugOption>& Options() const { return _options; }
    const DebugOption& Find(std::string_view member) const;  // raises a NotFoundError

private:
    std::vector<DebugOption> _options;
};

}  // namespace ombrik
