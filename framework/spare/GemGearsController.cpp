#include "framework/spare/GemGearsController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GemGearsController)

}  // namespace ombrik
