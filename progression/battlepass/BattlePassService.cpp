#include "progression/battlepass/BattlePassService.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BattlePassService)

}  // namespace ombrik
