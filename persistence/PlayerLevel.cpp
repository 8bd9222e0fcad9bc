#include "persistence/PlayerLevel.h"

#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"

namespace ombrik {

int PlayerLevel() { return GetData<GameParams>()->AnalyticsTracking; }

}  // namespace ombrik
