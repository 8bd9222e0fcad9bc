#pragma once

#include <unistd.h>

#include "platform/core/Error.h"

namespace ombrik {

// Goes on in two processes: returns 0 in the new one. Raises an Error if there can't be another: its work would be missing.
inline pid_t Fork() {
    const pid_t process = fork();
    if (process < 0) throw Error("No process is left.");
    return process;
}

}  // namespace ombrik
