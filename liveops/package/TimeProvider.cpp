/*
 * Holds the one clock that the offers ask for the time. If none was set, the first question
 * creates the game's clock, and a reset returns to that state.
 */
#include "liveops/package/TimeProvider.h"

#include "framework/Realtime.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

namespace ombrik::Tesker {

namespace {

std::shared_ptr<IDateTimeProvider> current;
const ResetHook reset([] { current.reset(); });

}  // namespace

DateTime OmbrikDateTimeProvider::Now() const { return Realtime::UtcNow(); }
DateTime DefaultDateTimeProvider::Now() const { return Clock::LocalNow(); }

const std::shared_ptr<IDateTimeProvider>& TimeProvider::Current() {
    if (!current) current = std::make_shared<OmbrikDateTimeProvider>();
    return current;
}

// Null is refused and logged, and the present clock stays, so `Current` never returns null.
void TimeProvider::SetCurrent(std::shared_ptr<IDateTimeProvider> provider) {
    if (provider)
        current = std::move(provider);
    else
        Log::Error("DateTime provider cannot be null.");
}

}  // namespace ombrik::Tesker
