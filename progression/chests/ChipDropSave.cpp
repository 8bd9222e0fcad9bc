/*
 * Lists the described fields of the boss gem counters.
 */
#include "progression/chests/ChipDropSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ChipDropSave, ChipPityCounter, ChipFtueDone, ChipDropLevelIndex, ChipDropLevelCount)

}  // namespace ombrik
