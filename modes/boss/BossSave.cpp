#include "modes/boss/BossSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BossSave, BossProgress, BossHardModeLevel, BossUnlockShown, LastTimeBossWon, TicketsBoughtToday,
         FirstTimePlaying, LastPlayedBoss, LastTimeTicketClaimed)

}  // namespace ombrik
