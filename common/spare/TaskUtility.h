#pragma once

#include "platform/core/Task.h"

namespace ombrik {

class TaskUtility {
public:
    // Waits for a task, but no longer than until the token is cancelled. Then the wait ends with a
    // CancelledError, and the task goes on by itself.
    template <class T>
    static Task<T> WithCancellation(Task<T> task, CancellationToken token) {
        TaskSource<bool> isGivenUp;
        task.WhenDone([isGivenUp] { isGivenUp.TrySetResult(false); });
        const auto registration = token.Register([isGivenUp] { isGivenUp.TrySetResult(true); });
        if (co_await isGivenUp.Task()) throw CancelledError();
        co_return co_await task;
    }
};

}  // namespace ombrik
