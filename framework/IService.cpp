/*
 * Describes the common service base, whose behaviour is inline.
 */
#include "framework/IService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Service)

}  // namespace ombrik
