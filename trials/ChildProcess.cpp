/*
 * Starts processes for games, limits how long they may run, and puts their end into words.
 */
#include "trials/ChildProcess.h"

#include <fmt/format.h>
#include <signal.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>

#include "platform/core/Error.h"

namespace ombrik {

pid_t Fork() {
    const pid_t process = fork();
    if (process < 0) throw Error("No process is left.");
    return process;
}

void EndHangAfter(int minutes) {
    // Counts computing time and fires once, while the alarm below counts real time. Ten minutes
    // give 600 seconds of computing, but 3,600 seconds in all. Either signal ends the process, and
    // HowItEnded knows both.
    const itimerval computing{{}, {minutes * 60, 0}};
    setitimer(ITIMER_PROF, &computing, nullptr);
    constexpr unsigned patience = 6;  // for a game that waits for ever, and computes nothing
    alarm(static_cast<unsigned>(minutes) * 60 * patience);
}

std::string HowItEnded(int status) {
    if (!WIFSIGNALED(status)) return "The game ended by itself.";
    const int signal = WTERMSIG(status);
    if (signal == SIGPROF || signal == SIGALRM) return "The game hung, and was ended.";
    return fmt::format("The game crashed: {}.", strsignal(signal));
}

}  // namespace ombrik
