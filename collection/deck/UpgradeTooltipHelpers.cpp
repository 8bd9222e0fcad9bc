/*
 * Compares the deck's total power with a configured percentage of the power required at the
 * campaign's current progression level.
 */
#include "collection/deck/UpgradeTooltipHelpers.h"

#include <cmath>

#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "platform/data/Numbers.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"
#include "run/rules/ModeDifficultySettings.h"

namespace ombrik {

bool UpgradeTooltipHelpers::ShouldShowUpgradeTooltipPopup(bool lowerThreshold) {
    const auto campaign = BaseGameContext::Get<GameplayService>()->GetMode(GameplayMode::Default);
    const int required =
        campaign->GetDifficultySettings().GetRequiredPlayerPower(campaign->GetProgressionLevel());
    const auto config = GetRemoteConfiguration<LowDeckPopupConfig>();
    return IsTooWeak(GetGearService()->GetTotalPower(), required,
                     lowerThreshold ? config->DeckPowerForceShowThreshold : config->DeckPowerThreshold);
}

bool UpgradeTooltipHelpers::IsTooWeak(double deckPower, int requiredPower, int percent) {
    // Percentages under 0 count as 0 and those over 100 as 100.
    const float part = Clamp01(static_cast<float>(percent) / 100);
    // The limit itself still counts as too weak. With 1000 required and 70 percent the limit is
    // 700: a deck of 700.9 is cut to 700 and passes the test, one of 701 doesn't.
    return std::trunc(deckPower) <= RoundToInt(part * static_cast<float>(requiredPower));
}

}  // namespace ombrik
