/*
 * Lists the described members of two reward tests, and registers IABTest, which has none.
 */
#include "common/config/EconomyVariants.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IABTest)
DESCRIBE(ABTestingMultiplyRewardRVDaily, Enable, MaxMultiplyRewardCount)
DESCRIBE(ABTestingSkillTreeImprovement, EnableUiImprovement, EnableLimitedRewards)

}  // namespace ombrik
