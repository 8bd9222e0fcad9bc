#pragma once

namespace ombrik::UpgradeTooltipHelpers {

// Whether the deck is too weak for the next level of the campaign. The lower threshold is for players who have seen the
// hint already.
bool ShouldShowUpgradeTooltipPopup(bool lowerThreshold);
// Whether the deck has at most that many percent of the power that the level asks for.
bool IsTooWeak(double deckPower, int requiredPower, int percent);

}  // namespace ombrik::UpgradeTooltipHelpers
