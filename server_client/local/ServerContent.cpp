#include "server_client/local/ServerContent.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ServerFeature, FeatureId, Name, FirstStart, PeriodDays, RunningDays, AnnouncedDays, Configuration)
DESCRIBE(OtherPlayer, Name, Avatar, Frame, Country, Chapter, DeckPower, Score)
DESCRIBE(ServerContent, ServerKey, SessionHours, Features, OtherPlayers)

void ServerFeature::OnRead() {
    if (PeriodDays < 1 || RunningDays < 1 || RunningDays > PeriodDays || AnnouncedDays < 0) {
        throw Error("a feature runs for at least a day, and ends before it comes again");
    }
    if (Check()) Check()(*this);
}

std::function<void(const ServerFeature&)>& ServerFeature::Check() {
    static std::function<void(const ServerFeature&)> check;
    return check;
}

}  // namespace ombrik
