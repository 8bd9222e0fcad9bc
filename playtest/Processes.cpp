/*
 * Runs games in forked children, while the parent starts them, waits and collects how they ended.
 * A child reports by its exit status, 0 for success and 1 for an exception; in PlayOn its text
 * also comes back through a pipe. Children leave with _exit, so that they never go on in the
 * parent's code.
 */
#include "playtest/Processes.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <map>
#include <thread>

#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"
#include "trials/ChildProcess.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

void ReadContent() {
    // Has to exist before anything is loaded: mistakes in content are logged, and are looked up
    // here after the loop.
    const LogCapture log;
    for (const std::string& path : Assets::List("")) {
        if (!path.starts_with("scenes/")) Assets::LoadObject(path, {});
    }
    const auto mistakes = log.Messages(LogLevel::Error);
    if (!mistakes.empty()) throw Error(mistakes.front());
    Preferences::Reload();  // each process has its own account, with its own preferences
}

void RunInProcesses(int count, const std::function<void(int job)>& run,
                    const std::function<bool(int job, bool hasSucceeded)>& ended) {
    // hardware_concurrency may return 0 if the number isn't known; one job at a time runs then.
    const std::size_t atOnce = std::max(1u, std::thread::hardware_concurrency());
    std::map<pid_t, int> running;
    // Content that is loaded before the forks is shared by all children. A single job has nobody
    // to share it with, and loads what it needs itself.
    if (count > 1) ReadContent();
    // A fork copies the buffer of stdout too. What still waits in it would be printed again by a
    // child that flushes.
    std::fflush(nullptr);
    // Each round either starts a job or waits for one to end. Five jobs on four processors: four
    // starts, a wait, the fifth start, four waits.
    for (int next = 0; next < count || !running.empty();) {
        if (next < count && running.size() < atOnce) {
            const pid_t process = Fork();
            if (process == 0) {
                try {
                    run(next);
                } catch (const std::exception& error) {
                    std::printf("%s\n", error.what());
                    // _exit doesn't flush, so without this the message could be lost.
                    std::fflush(stdout);
                    _exit(1);
                }
                _exit(0);
            }
            running[process] = next++;
            continue;
        }
        int status = 0;
        // Takes whichever child ends first. The process must have no other children meanwhile,
        // because `at` raises an exception for one that isn't in the map.
        const pid_t process = ::wait(&status);
        const int job = running.at(process);
        running.erase(process);
        if (WIFSIGNALED(status)) std::printf("%s\n", HowItEnded(status).c_str());
        if (ended(job, WIFEXITED(status) && WEXITSTATUS(status) == 0)) continue;
        // The killed children are also waited for, until wait finds none and returns -1. Otherwise
        // they would remain as zombies, and a later call would come across them.
        for (const auto& [other, otherJob] : running) kill(other, SIGKILL);
        while (::wait(nullptr) > 0) continue;
        return;
    }
}

bool RunInProcess(const std::function<void()>& run) {
    bool isDone = false;
    // The assignment is also the answer to RunInProcesses, and after a single job there is nothing
    // left to kill either way.
    RunInProcesses(
        1, [&](int) { run(); }, [&](int, bool hasSucceeded) { return isDone = hasSucceeded; });
    return isDone;
}

std::string PlayOn(const std::function<std::string()>& play) {
    int pipe[2];
    if (::pipe(pipe) != 0) throw Error("No pipe is left.");
    std::fflush(nullptr);
    const pid_t process = Fork();
    if (process == 0) {
        std::string told;
        int status = 0;
        try {
            // Lives inside the try block so that its destructor runs before _exit, which would
            // skip it.
            const TemporaryFolder data;  // what is saved here doesn't concern the others
            std::filesystem::copy(Files::DataFolder(), data / "", std::filesystem::copy_options::recursive);
            Files::SetDataFolder(data / "");
            told = play();
        } catch (const std::exception& error) {
            told = error.what();
            status = 1;
        }
        // A pipe may take only a part of a long text, so this goes on from where the last write
        // ended. A failed write counts as 0 bytes and is tried again.
        for (std::size_t sent = 0; sent < told.size();)
            sent += static_cast<std::size_t>(
                std::max<ssize_t>(0, write(pipe[1], &told[sent], told.size() - sent)));
        _exit(status);
    }
    // As long as the parent holds this end open, its reads below would never see the end of the
    // text.
    close(pipe[1]);
    std::string told;
    char part[4096];
    // Reads until the child has ended, and only then waits for it. The other way round, a child
    // with more text than the pipe holds would wait for a reader, and the parent for the child.
    for (ssize_t size = 0; (size = read(pipe[0], part, sizeof part)) > 0;)
        told.append(part, static_cast<std::size_t>(size));
    close(pipe[0]);
    int status = 0;
    waitpid(process, &status, 0);
    if (WIFSIGNALED(status)) throw Error(HowItEnded(status));
    // The text is the message of the exception here, not the answer of `play`; only the status
    // tells them apart.
    if (WEXITSTATUS(status) != 0) throw Error(told);
    return told;
}

}  // namespace ombrik
