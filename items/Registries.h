/*
 * Gives the registry template a named type for currencies, popups, rewards and screens, so that
 * each can be described. They name Asset as their described parent, not the template in between,
 * and add no fields.
 */
#pragma once

#include "framework/AssetRegistry.h"
#include "framework/popups/Popup.h"
#include "framework/screens/Screen.h"
#include "items/currencies/CurrencySO.h"
#include "items/rewards/RewardSO.h"

namespace ombrik {

class CurrencyRegistry : public AssetRegistry<CurrencySO> {
    DESCRIBED_CLASS(CurrencyRegistry, Asset)
};
class PopupRegistry : public AssetRegistry<Popup> {
    DESCRIBED_CLASS(PopupRegistry, Asset)
};
class RewardRegistry : public AssetRegistry<RewardSO> {
    DESCRIBED_CLASS(RewardRegistry, Asset)
};
class ScreenRegistry : public AssetRegistry<Screen> {
    DESCRIBED_CLASS(ScreenRegistry, Asset)
};

}  // namespace ombrik
