/*
 * Returns plain text unchanged, and looks localized text up by its translation key.
 */
#include "tutorial/TutorialText.h"

#include "common/localization/Localization.h"

namespace ombrik {

std::string TutorialText::Resolve(TextType type, const std::string& text) {
    return type == TextType::Plain ? text : Localization::GetTranslation(text);
}

}  // namespace ombrik
