#include "progression/chests/ChipDropService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ChipDropService)

}  // namespace ombrik
