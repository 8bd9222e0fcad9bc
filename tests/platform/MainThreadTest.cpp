/*
 * Posts functions from a second thread and checks that they wait for RunPending, which runs them
 * in order on the test's own thread and logs an exception instead of passing it on.
 */
#include "platform/system/MainThread.h"

#include <gmock/gmock.h>

#include <thread>

#include "platform/core/Error.h"
#include "platform/core/Log.h"

namespace ombrik {
namespace {

TEST(MainThreadTest, RunsPostedFunctionsInOrderAndGoesOnAfterAnException) {
    std::vector<int> calls;
    std::thread([&] {
        EXPECT_FALSE(MainThread::IsCurrent());
        MainThread::Post([&] {
            EXPECT_TRUE(MainThread::IsCurrent());
            calls.push_back(1);
        });
        MainThread::Post([] { throw Error("broken"); });
        MainThread::Post([&] {
            calls.push_back(2);
            // Posted while the queue is being run, so it waits for the next RunPending.
            MainThread::Post([&] { calls.push_back(3); });
        });
    }).join();
    EXPECT_THAT(calls, testing::IsEmpty());

    LogCapture log;
    MainThread::RunPending();
    EXPECT_THAT(calls, testing::ElementsAre(1, 2));
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "broken"));

    MainThread::RunPending();
    EXPECT_THAT(calls, testing::ElementsAre(1, 2, 3));
}

}  // namespace
}  // namespace ombrik
