/*
 * Answers every attempt to initialise the service with an InvalidOperationError.
 */
#include "framework/spare/AnalyticsService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(AnalyticsService)

Task<> AnalyticsService::InitializeAsync() {
    throw InvalidOperationError("The framework has no analytics of its own.");
    // Never reached, but it makes the method a coroutine.
    co_return;
}

}  // namespace ombrik
