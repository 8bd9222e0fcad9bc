/*
 * Keeps the free rerolls left and the coin price, worked out from the player's skill, the mode's
 * modules and the remote configs. RefreshInitialCost or Restore sets the price first;
 * ConsumeReroll then counts each reroll against these numbers. Taking the coins is left to others.
 */
#include "run/shop/ShopRerollController.h"

#include <algorithm>

#include "common/config/Difficulty.h"
#include "framework/RemoteConfigService.h"
#include "items/config/RunSettings.h"
#include "items/skills/CurrencyService.h"
#include "platform/scene/SceneObject.h"
#include "run/rules/IMode.h"
#include "run/rules/IModeModule.h"
#include "run/shop/RerollButton.h"
#include "run/shop/RerollVariants.h"

namespace ombrik {

namespace {

int FreeRerollsOfSkill() {
    return static_cast<int>(GetCurrencyService()->GetSkillPower(SkillID::FreeReroll));
}

Ref<IFreeRerollModeModule> FreeRerollModule(const IMode* mode) {
    return mode ? mode->TryGetModuleOfType<IFreeRerollModeModule>() : nullptr;
}

}  // namespace

Ref<RerollButton> ShopRerollController::ActiveButton() const {
    return _buttonAB && GetRemoteConfiguration<ABTestingRerollVisualsConfig>()->RerollButtonABEnabled
               ? _buttonAB
               : _button;
}

void ShopRerollController::SetupButtons(PurchaseShopController& shop) {
    for (const auto& button : {_button, _buttonAB}) {
        if (button) button->Owner()->SetActive(button == ActiveButton());
    }
    // The other button isn't initialized, so the shop's events don't reach it and can't show it.
    if (ActiveButton()) ActiveButton()->Initialize(shop);
}

// In a premium shop without the forcing module the count stays as it was; it isn't set to 0.
void ShopRerollController::GrantInitialFreeRerolls(bool isPremiumShop, const IMode* mode) {
    const auto module = FreeRerollModule(mode);
    if (!isPremiumShop || (module && module->ForceFreeRerollInPremiumShop()))
        _freeRerolls = FreeRerollsOfSkill();
}

// Replaces the count instead of adding to it: a skill of 1 and a mode count of 2 give 3, whatever
// was there before.
void ShopRerollController::AddModeFreeRerolls(const IMode* mode) {
    if (const auto module = FreeRerollModule(mode))
        _freeRerolls = FreeRerollsOfSkill() + module->GetFreeRerollsCount();
}

// A negative count takes rerolls away, but not below 0: 1 and -3 give 0.
void ShopRerollController::AddFreeRerolls(int count) { _freeRerolls = std::max(0, _freeRerolls + count); }

void ShopRerollController::Restore(int freeRerolls, int price) {
    _freeRerolls = freeRerolls;
    _price = price;
}

void ShopRerollController::RefreshInitialCost() {
    const auto config = GetRemoteConfiguration<ABTestingInGameShopRevamp>();
    _price = config->EnableIncrementalRerollPrice ? config->InitialRerollPrice
                                                  : GetRemoteConfiguration<ABDifficultyByLevel>()->RerollCost;
}

// A free reroll doesn't raise the price. With 1 free, a price of 10 and an increment of 5, the
// first reroll leaves 10 and the second makes it 15.
void ShopRerollController::ConsumeReroll() {
    const auto config = GetRemoteConfiguration<ABTestingInGameShopRevamp>();
    if (_freeRerolls > 0)
        --_freeRerolls;
    else if (config->EnableIncrementalRerollPrice)
        _price += config->RerollIncrement;
}

bool ShopRerollController::ShouldAutoReroll(const IMode* mode) {
    const auto module = mode ? mode->TryGetModuleOfType<IAutoRerollModeModule>() : nullptr;
    return module && module->ShouldAutoReroll();
}

}  // namespace ombrik
