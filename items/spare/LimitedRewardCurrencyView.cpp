#include "common/config/EconomyVariants.h"
#include "framework/RemoteConfigService.h"
#include "items/views/CurrencyViews.h"
#include "platform/data/Describe.h"

namespace ombrik {

// Changes a currency's counter for players who get less for lost runs.
class ABLimitedRewardCurrencyViewComponent : public Component {
    DESCRIBED_CLASS(ABLimitedRewardCurrencyViewComponent, Component)

public:
    void OnCreated() override {
        if (!_shortcut) return;
        _shortcut->ShopChecked.Add(this, [this] {
            if (GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards) _event.Raise();
        });
    }

private:
    AuthoredEvent<> _event;
    Ref<CurrencyShopShortcut> _shortcut;  // may be null
};
DESCRIBE(ABLimitedRewardCurrencyViewComponent, _event, (_shortcut, Optional))

}  // namespace ombrik
