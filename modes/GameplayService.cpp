/*
 * Describes GameplayService to the data platform without listing any fields.
 */
#include "modes/GameplayService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameplayService)

}  // namespace ombrik
