/*
 * Checks that a cancelled token ends only the wait that WithCancellation returned, while the task
 * behind it can still be completed, and that a result already present wins over the cancelled
 * token.
 */
#include "common/spare/TaskUtility.h"

#include <gtest/gtest.h>

#include "platform/scene/Engine.h"

namespace ombrik {
namespace {

void Step() {
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
}

TEST(TaskUtilityTest, GivesUpTheWaitButNotTheWork) {
    const TaskSource<int> work, other;
    CancellationSource source;
    const Task<int> waiting = TaskUtility::WithCancellation(work.Task(), source.Token());
    const Task<int> finishing = TaskUtility::WithCancellation(other.Task(), source.Token());
    other.TrySetResult(5);
    Step();
    EXPECT_EQ(finishing.Result(), 5);
    EXPECT_FALSE(waiting.IsDone());

    source.Cancel();
    Step();
    EXPECT_TRUE(waiting.IsCancelled());
    EXPECT_TRUE(work.TrySetResult(7)) << "still running";

    const Task<int> done = TaskUtility::WithCancellation(other.Task(), source.Token());
    // The source is already cancelled here, and the temporary TaskSource never sets a result, so
    // only the token can end this wait.
    const Task<int> late = TaskUtility::WithCancellation(TaskSource<int>().Task(), source.Token());
    Step();
    EXPECT_EQ(done.Result(), 5) << "what is there already is not given up";
    EXPECT_TRUE(late.IsCancelled());
}

}  // namespace
}  // namespace ombrik
