#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Event.h"

namespace ombrik {

class LocalizationParameter;

// Every text that players read is looked up here by its key. The table lies in assets/LocData, see
// LocalizationData. It is loaded on first use. The language is the one of the preference "Language" if the
// table has it, else that of the device, else English.
class Localization {
public:
    // The text in that language, by default the current one. Languages that the game's display font cannot
    // show come wrapped in a font tag, with the font material that `parameter` names for them. An unknown key
    // is logged and returned as it is; a text that is not translated yet is English.
    static std::string GetTranslation(std::string_view key, std::string_view languageCode = {},
                                      Ref<LocalizationParameter> parameter = nullptr);
    // Without the font tag, for names that become part of another text.
    static std::string GetRawTranslation(std::string_view key, std::string_view languageCode = {});
    static bool KeyExist(std::string_view key);

    static std::string LanguageCode();    // "EN"
    static bool IsRightToLeftLanguage();  // only Hebrew: Arabic texts are laid out like the others
    // Changes the language until the end of the program, without a word to the texts on the screen (see
    // TranslateAll). Empty: back to the usual choice.
    static void ForceLanguage(std::string code);
    static const std::string& ForcedLanguage();
    // Changes the language and all texts on the screen.
    static void SetLanguage(std::string code);
    // Translates what Translators show anew, then raises LanguageChanged.
    static void TranslateAll();
    static Event<>& LanguageChanged();

    static const std::vector<std::string>& LanguageCodes();
    static const std::vector<std::string>& TranslationKeys();

    // For tests of layouts: shows each text in the language in which it is longest.
    static void ShowLongestStrings(bool show);
    static std::string GetLongestString(std::string_view key);
    static int GetRoughLength(std::string_view text);
};

}  // namespace ombrik
