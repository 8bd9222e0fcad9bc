#pragma once

#include "items/views/CurrencyViews.h"

namespace ombrik {

// Changes a currency's counter for players who get less for lost runs.
class ABLimitedRewardCurrencyViewComponent : public Component {
    DESCRIBED_CLASS(ABLimitedRewardCurrencyViewComponent, Component)

public:
    void OnCreated() override;

private:
    AuthoredEvent<> _event;
    Ref<CurrencyShopShortcut> _shortcut;  // may be null
};

}  // namespace ombrik
