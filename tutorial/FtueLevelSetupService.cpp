/*
 * Describes the service's type for the platform, listing none of its members.
 */
#include "tutorial/FtueLevelSetupService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FtueLevelSetupService)

}  // namespace ombrik
