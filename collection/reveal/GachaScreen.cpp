#include "collection/reveal/GachaScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GachaScreen)

}  // namespace ombrik
