/*
 * Describes a blessing without its Timer pointer, so IsActive stays false until one is attached.
 */
#include "persistence/records/BlessingData.h"

#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BlessingData, Level, (_subLevel, "SubLevel"), TimerId)

bool BlessingData::IsActive() const { return Timer && !Timer->IsComplete(); }

void BlessingData::SetSubLevel(int subLevel) {
    _subLevel = subLevel;
    // Raised even if the value is unchanged.
    SubLevelChanged.Raise(subLevel);
}

}  // namespace ombrik
