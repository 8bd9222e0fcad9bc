#include "battlefield/effects/SimpleDOTController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SimpleDOTController)

}  // namespace ombrik
