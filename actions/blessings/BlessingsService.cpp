#include "actions/blessings/BlessingsService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BlessingsService)

}  // namespace ombrik
