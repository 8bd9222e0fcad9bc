#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ombrik::Tesker {

// How an offer is displayed. Images are named by ids of the game.
struct FeatureVisual {
    bool ShowCountdown = false;
    std::string BadgeIcon;
    bool DisplayMenuBadge = false;
    std::string OfferImage;
    std::string Title;
    bool ShowBadgeCountdown = false;
    std::vector<std::string> HighlightTexts;  // each a key, a colon and a text

    // No value for a missing key; an empty text if there are no texts at all.
    std::optional<std::string> GetHighlightTextByKey(std::string_view key) const;
};

}  // namespace ombrik::Tesker
