#include "progression/quests/ActivityService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ActivityService)

}  // namespace ombrik
