/*
 * Checks authored content as it is read: the durations of each feature first, then whatever a
 * check installed from elsewhere demands of it.
 */
#include "server_client/local/ServerContent.h"

#include <fmt/format.h>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ServerFeature, FeatureId, Name, FirstStart, PeriodDays, RunningDays, AnnouncedDays, Configuration)
DESCRIBE(OtherPlayer, Name, Avatar, Frame, Country, Chapter, DeckPower, Score)
DESCRIBE(ServerContent, ServerKey, SessionHours, Features, OtherPlayers)

void ServerFeature::OnRead() {
    // Running as long as the period is allowed, and such a feature has no pause between its runs.
    if (PeriodDays < 1 || RunningDays < 1 || RunningDays > PeriodDays || AnnouncedDays < 0) {
        throw Error("a feature runs for at least a day, and ends before it comes again");
    }
}

void ServerContent::OnLoaded() {
    for (std::size_t i = 0; i < Features.size(); ++i) {
        try {
            // Without an installed check, features are accepted as they are.
            if (ServerFeature::Check()) ServerFeature::Check()(Features[i]);
        } catch (const Error& error) {
            // The index tells which entry is wrong, as in "features[2].", followed by the check's
            // own message.
            throw JsonError(fmt::format("features[{}].{}", i, error.what()));
        }
    }
}

// Returns a reference, so that callers can install a check by assignment. The static is created at
// the first call, so this works even during static initialization.
std::function<void(const ServerFeature&)>& ServerFeature::Check() {
    static std::function<void(const ServerFeature&)> check;
    return check;
}

}  // namespace ombrik
