#pragma once

#include <functional>

namespace ombrik {

// For a state that has to reach the disk in one write with the records that it depends on, such as a run and what was paid
// for it.
struct SavedTogether {
    // Called before records are written. Renews that state in the SaveGameService. Null when nobody has one.
    static inline std::function<void()> Renew;
};

}  // namespace ombrik
