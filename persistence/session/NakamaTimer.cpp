/*
 * Keeps a list of callbacks and, in each Update, runs those whose time has come; periodic ones
 * stay in the list until they are cancelled.
 */
#include "persistence/session/NakamaTimer.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(NakamaTimer)

void NakamaTimer::Add(NakamaDelayedCallback callback) {
    if (!callback.Periodic) callback.CallbackTime += Clock::UnscaledTime();
    _callbacks.push_back(std::make_shared<NakamaDelayedCallback>(std::move(callback)));
}

void NakamaTimer::Update() {
    const double now = Clock::UnscaledTime();
    // Walks a copy, since a callback may add or cancel others; the search below skips one that was
    // cancelled earlier in this pass.
    for (const auto& callback : std::vector(_callbacks)) {
        if (callback->CallbackTime > now || std::ranges::find(_callbacks, callback) == _callbacks.end())
            continue;
        if (!callback->Periodic) std::erase(_callbacks, callback);
        if (callback->Target) Guarded("NakamaTimer", callback->Callback);
    }
}

}  // namespace ombrik
