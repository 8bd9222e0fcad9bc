#pragma once

#include <memory>
#include <vector>

#include "debug/menu/ACheatModule.h"

namespace ombrik {

// Knows every module of the debug menu.
class DebugCustomUtility {
public:
    // One of each class, made on the first call: by priority, then by title.
    static const std::vector<std::unique_ptr<ACheatModule>>& GetAllCustomDebugger();
    static void Clear();
};

}  // namespace ombrik
