#pragma once

namespace ombrik::UpgradeTooltipHelpers {

// Whether the deck is too weak for the next level of the campaign. The lower threshold is for players who have seen the
// hint already.
bool ShouldShowUpgradeTooltipPopup(bool lowerThreshold);
// Whether that is no more than so many percent of what the level asks for.
bool IsTooWeak(double deckPower, int requiredPower, int percent);

}  // namespace ombrik::UpgradeTooltipHelpers
