#pragma once

#include <ctime>

namespace ombrik {

// Processor time of this thread in seconds, which hardly depends on other programs.
inline double CpuTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace ombrik
