/*
 * Lists the described fields of the timer records, without further logic.
 */
#include "persistence/records/TimerSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SerializedTimer, EndTime, Duration)
DESCRIBE(TimerSave, LastConfirmedTime, AllTimers, NewTimers)

}  // namespace ombrik
