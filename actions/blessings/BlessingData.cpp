/*
 * Stores a blessing's sublevel and raises SubLevelChanged on each set, even when the value stays
 * the same.
 */
#include "actions/blessings/BlessingData.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BlessingData, Level, (_subLevel, "SubLevel"), TimerId)

void BlessingData::SetSubLevel(int subLevel) {
    _subLevel = subLevel;
    SubLevelChanged.Raise(subLevel);
}

}  // namespace ombrik
