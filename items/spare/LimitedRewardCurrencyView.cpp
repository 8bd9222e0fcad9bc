#include "items/spare/LimitedRewardCurrencyView.h"

#include "common/config/EconomyVariants.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABLimitedRewardCurrencyViewComponent, _event, (_shortcut, Optional))

void ABLimitedRewardCurrencyViewComponent::OnCreated() {
    if (!_shortcut) return;
    _shortcut->ShopChecked.Add(this, [this] {
        if (GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards) _event.Raise();
    });
}

}  // namespace ombrik
