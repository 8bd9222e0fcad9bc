/*
 * Looks up a highlight text by its key, ignoring case and outer spaces.
 */
#include "liveops/offers/FeatureVisual.h"

#include "platform/core/Log.h"
#include "platform/data/Split.h"
#include "platform/data/TextCase.h"

namespace ombrik::Tesker {

std::optional<std::string> FeatureVisual::GetHighlightTextByKey(std::string_view key) const {
    if (HighlightTexts.empty()) return "";
    const std::string wanted = ToLower(TrimView(key));
    for (const auto& text : HighlightTexts) {
        const auto parts = Split(text, ':');
        // "Sale: -50%" gives "-50%" for the key "sale", but "Ends: 10:30" splits into three parts
        // and is skipped with a warning.
        if (parts.size() != 2)
            Log::Warning("Invalid highlight text format: " + text + ". Expecting only one ':' character.");
        else if (ToLower(TrimView(parts[0])) == wanted)
            return Trim(parts[1]);
    }
    return std::nullopt;
}

}  // namespace ombrik::Tesker
