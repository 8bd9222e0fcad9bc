#include "persistence/PlayerLevel.h"

#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"

namespace ombrik {

int PlayerLevel() {
    const auto params = GetData<GameParams>();  // none while the records are loaded anew
    return params ? params->AnalyticsTracking : 0;
}

}  // namespace ombrik
