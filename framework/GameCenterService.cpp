/*
 * Describes the service class; its sign-in completes at once, inline.
 */
#include "framework/GameCenterService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameCenterService)

}  // namespace ombrik
