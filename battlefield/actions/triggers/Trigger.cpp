/*
 * Makes the two base classes of trigger data known to the description system.
 */
#include "battlefield/actions/triggers/Trigger.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ITriggerData)
DESCRIBE(ATriggerData)

}  // namespace ombrik
