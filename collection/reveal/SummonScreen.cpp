#include "collection/reveal/SummonScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SummonScreen)

}  // namespace ombrik
