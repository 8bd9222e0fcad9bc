#include "platform/system/MainThread.h"

#include <unistd.h>

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <utility>
#include <vector>

#include "platform/core/Log.h"

namespace ombrik {

namespace {

struct Queue {
    std::mutex Mutex;
    std::condition_variable Posted;
    std::vector<std::function<void()>> Functions;
};

std::atomic<int> currentRound = 0;

// Never freed: other threads may post until the very end of the program.
Queue& TheQueue() {
    static Queue& queue = *new Queue;
    return queue;
}

}  // namespace

bool MainThread::IsCurrent() {
    thread_local const bool isMain = gettid() == getpid();
    return isMain;
}

void MainThread::Post(std::function<void()> code) {
    Queue& queue = TheQueue();
    {
        std::lock_guard lock(queue.Mutex);
        queue.Functions.push_back(std::move(code));
    }
    queue.Posted.notify_one();
}

void MainThread::RunPending() {
    std::vector<std::function<void()>> functions;
    {
        Queue& queue = TheQueue();
        std::lock_guard lock(queue.Mutex);
        functions.swap(queue.Functions);
    }
    for (auto& function : functions) {
        // Taken out, so that what the function holds is gone before the next one runs.
        const auto code = std::move(function);
        Guarded("a function posted to the main thread", code);
    }
}

int MainThread::Round() { return currentRound; }

void MainThread::Clear() {
    ++currentRound;
    std::vector<std::function<void()>> functions;  // ended outside the lock: they may hold anything
    Queue& queue = TheQueue();
    std::lock_guard lock(queue.Mutex);
    functions.swap(queue.Functions);
}

bool MainThread::WaitForPending(std::chrono::milliseconds atMost) {
    Queue& queue = TheQueue();
    std::unique_lock lock(queue.Mutex);
    return queue.Posted.wait_for(lock, atMost, [&] { return !queue.Functions.empty(); });
}

}  // namespace ombrik
