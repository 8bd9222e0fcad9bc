/*
 * Derives the price and the number of remaining revives from the fail count, shows or hides its
 * object accordingly, and hands price and callback to the button.
 */
#include "run/hud/BossReviveDiamondController.h"

#include "commerce/CurrencyTransactionButton.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/config/BossAndRevive.h"
#include "run/hud/ExtraRewards.h"

namespace ombrik {

DESCRIBE(BossReviveDiamondController, _currencyTransactionButton, _extraRewardPanel, _remainingText)

void BossReviveDiamondController::Initialize(std::function<void()> onPurchase) {
    const auto config = GetRemoteConfiguration<BossModeReviveConfig>();
    // Without a limit the count is fixed at 1, so each death asks for the first price.
    const int deaths = config->HasLimitedRevive ? GameProgressManager::Instance()->FailCount() : 1;
    // The revive on offer counts as remaining: with three costs, a fail count of 1 gives 3 - 1 + 1
    // = 3, and a count of 3 gives 1.
    const int left = static_cast<int>(config->ReviveGemsCosts.size()) - deaths + 1;
    _remainingText->Owner()->SetActive(config->HasLimitedRevive);
    _remainingText->SetText(Format("{0} {1}", Localization::GetTranslation("l_remaining"), left));
    const auto price = config->TryGetRevivePrice(deaths);
    Owner()->SetActive(price.has_value());
    if (!price) return;
    if (config->IsRevivingGiveGearsOrGold) {
        _extraRewardPanel->Initialize(config->ExtraGold, config->TryGetExtraItemName());
        _extraRewardPanel->Show();
    } else {
        _extraRewardPanel->Hide();
    }
    _currencyTransactionButton->Initialize(*price, std::move(onPurchase));
}

}  // namespace ombrik
