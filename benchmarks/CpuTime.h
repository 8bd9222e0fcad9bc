#pragma once

#include <ctime>

namespace ombrik {

// The processor time of all threads in seconds, since several of them draw. Other programs change it little.
inline double CpuTime() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace ombrik
