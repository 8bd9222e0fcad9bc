#include "board/spare/GridData.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GridData, PegObject, GearObject, CustomGearInformation, CustomPegInformation)

}  // namespace ombrik
