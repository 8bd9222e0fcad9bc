#pragma once

#include <ctime>

namespace ombrik {

// Seconds of this thread, which others on the machine change little.
inline double CpuTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace ombrik
