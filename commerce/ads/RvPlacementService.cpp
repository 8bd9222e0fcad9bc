#include "commerce/ads/RvPlacementService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RvPlacementService)

}  // namespace ombrik
