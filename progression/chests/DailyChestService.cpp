#include "progression/chests/DailyChestService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(DailyChestService)

}  // namespace ombrik
