#include "server_client/local/ServerContent.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ServerFeature, FeatureId, Name, FirstStart, PeriodDays, RunningDays, AnnouncedDays, Configuration)
DESCRIBE(OtherPlayer, Name, Avatar, Frame, Country, Chapter, DeckPower, Score)
DESCRIBE(ServerContent, ServerKey, SessionHours, Features, OtherPlayers)

}  // namespace ombrik
