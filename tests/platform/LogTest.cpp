/*
 * Logs an error while standard error points at /dev/full, where writes fail for lack of space,
 * then restores the descriptor.
 */
#include "platform/core/Log.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace ombrik {
namespace {

TEST(LogTest, GoesOnWhenTheDiskIsFull) {
    const int kept = dup(STDERR_FILENO), full = open("/dev/full", O_WRONLY);
    dup2(full, STDERR_FILENO);
    EXPECT_NO_THROW(Log::Error("lost"));
    dup2(kept, STDERR_FILENO);
    close(full);
    close(kept);
}

}  // namespace
}  // namespace ombrik
