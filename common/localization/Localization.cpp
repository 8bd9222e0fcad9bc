/*
 * Loads the translation table on first use and answers lookups by key and language code. Nearly
 * everything goes through GetTable, which also chooses the current language as it loads, so a
 * caller that needs currentLanguage must call it first. A forced language takes precedence over
 * the current one, and a missing translation falls back to English. The state is shared by the
 * whole program and has no lock.
 */
#include "common/localization/Localization.h"

#include <algorithm>
#include <array>
#include <optional>
#include <unordered_map>

#include "common/localization/LocalizationData.h"
#include "common/localization/LocalizationParameter.h"
#include "framework/localization/Translator.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"

namespace ombrik {
namespace {

constexpr std::string_view English = "EN";
constexpr std::string_view LanguageNameKey = "langName";

// Languages that the display font shows itself.
constexpr std::array<std::string_view, 7> DisplayFontLanguages = {"EN", "FR", "ID", "DE", "ES", "IT", "PT"};

// Texts is arranged by column: position n in a list belongs to Codes[n]. ReadTable keeps every
// list as long as Codes.
struct Table {
    std::vector<std::string> Codes;
    std::vector<std::string> Keys;
    // The translations of each key, in the order of the language codes. Empty: not translated.
    std::unordered_map<std::string, std::vector<std::string>> Texts;

    const std::vector<std::string>* Find(std::string_view key) const {
        const auto found = Texts.find(std::string(key));
        return found == Texts.end() ? nullptr : &found->second;
    }
    bool Has(std::string_view code) const { return std::ranges::find(Codes, code) != Codes.end(); }
    // An unknown code gets the column Codes.size(), which fails the bounds test and so leads to
    // English, just as an empty text does. The last line relies on English being among the codes,
    // which ReadTable ensures before it stores any key.
    const std::string& Text(const std::vector<std::string>& texts, std::string_view code) const {
        const std::size_t column = std::ranges::find(Codes, code) - Codes.begin();
        if (column < texts.size() && !texts[column].empty()) return texts[column];
        return texts[std::ranges::find(Codes, English) - Codes.begin()];
    }
};

std::optional<Table> table;
std::string currentLanguage;
std::string forcedLanguage;
bool showsLongestStrings = false;
Event<> languageChanged;

// currentLanguage needs no reset, because the next GetTable loads the table and chooses it anew.
const ResetHook reset([] {
    table.reset();
    forcedLanguage.clear();
    showsLongestStrings = false;
    languageChanged.RemoveAll();
});

Table ReadTable() {
    const auto files = Assets::LoadAll<LocalizationData>("LocData");
    Table read;
    // The codes are collected in a pass of their own, since the file with the language names may
    // come after others whose texts already need the full list of columns.
    for (const auto& file : files) {
        const auto names = file->Texts.find(LanguageNameKey);
        if (names == file->Texts.end()) continue;
        for (const auto& [code, name] : names->second) read.Codes.push_back(code);
    }
    if (!read.Has(English)) {
        Log::Error("No valid Localization dataset could be load.");
        return {};
    }
    for (const auto& file : files) {
        for (const auto& [key, translations] : file->Texts) {
            const auto [entry, isNew] = read.Texts.try_emplace(key);
            if (!isNew) {
                // The first file that has a key wins; the later one is logged and its text
                // ignored.
                Log::Error(Format("assets/{0}.json: another file has the text {1}, too", file->Path(), key));
                continue;
            }
            read.Keys.push_back(key);
            for (const std::string& code : read.Codes) {
                const auto text = translations.find(code);
                // A missing translation still takes up its place as an empty text. Without it the
                // following languages would move one column to the left.
                entry->second.push_back(text == translations.end() ? "" : text->second);
            }
        }
    }
    return read;
}

std::string SystemLanguageToLanguageCode() {
    std::string language = Device::Language();
    const std::string region = Device::Region();
    // Chinese is told apart by region, as the language alone doesn't say which script is wanted:
    // "zh" with "HK" gives "ZH-TW", with "CN" or no region "ZH-CN". Other languages are just put
    // in capitals, so "de" becomes "DE".
    if (language == "zh") return region == "TW" || region == "HK" || region == "MO" ? "ZH-TW" : "ZH-CN";
    std::ranges::transform(language, language.begin(), ::toupper);
    return language;
}

// A stored choice counts only if the table has that language, so a preference for a language that
// was removed falls through to the device's.
std::string ChooseLanguage(const Table& from) {
    const std::string chosen = Preferences::GetText("Language");
    if (from.Has(chosen)) return chosen;
    const std::string ofSystem = SystemLanguageToLanguageCode();
    if (from.Has(ofSystem)) return ofSystem;
    Log::Information(Format(
        "{0} is not defined in the localization registry. Switching to English as default.", ofSystem));
    return std::string(English);
}

const Table& GetTable() {
    // A table without keys counts as not loaded, so the files are read again on the next call.
    if (!table || table->Keys.empty()) {
        table = ReadTable();
        currentLanguage = table->Keys.empty() ? std::string(English) : ChooseLanguage(*table);
    }
    return *table;
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == std::string_view::npos; }

}  // namespace

std::string Localization::GetTranslation(std::string_view key, std::string_view languageCode,
                                         Ref<LocalizationParameter> parameter) {
    if (IsBlank(key)) {
        Log::Warning("Translation key is empty");
        return {};
    }
    if (!KeyExist(key)) {
        Log::Error(Format("Key: <color=cyan>{0}</color> doesn't exist.", key));
        return std::string(key);
    }
    // Comes before the choice of language, so in this mode languageCode and parameter have no
    // effect and no font tag is added.
    if (showsLongestStrings) return GetLongestString(key);

    const std::string code = languageCode.empty() ? LanguageCode() : std::string(languageCode);
    std::string text = GetRawTranslation(key, code);
    if (std::ranges::find(DisplayFontLanguages, code) != DisplayFontLanguages.end()) return text;
    // Without a parameter, or when it has no entry for this language, the outlined material is
    // used.
    const auto* ofLanguage = parameter ? parameter->TryGetParameter(code) : nullptr;
    return Format(R"(<font="NotoSans" material="{0}">{1}</font>)",
                  ofLanguage ? ofLanguage->FallbackMaterial : "NotoSans-Outline", text);
}

std::string Localization::GetRawTranslation(std::string_view key, std::string_view languageCode) {
    if (IsBlank(key)) return {};
    const Table& from = GetTable();
    const auto* texts = from.Find(key);
    if (!texts) return std::string(key);
    return from.Text(*texts, languageCode.empty() ? LanguageCode() : std::string(languageCode));
}

bool Localization::KeyExist(std::string_view key) { return GetTable().Find(key) != nullptr; }

std::string Localization::LanguageCode() {
    if (!forcedLanguage.empty()) return forcedLanguage;
    // Called for its side effect: loading the table sets currentLanguage.
    GetTable();
    return currentLanguage;
}

bool Localization::IsRightToLeftLanguage() { return LanguageCode() == "HE"; }

// The code isn't compared with the table. For one that the table lacks, lookups give the English
// texts.
void Localization::ForceLanguage(std::string code) { forcedLanguage = std::move(code); }

const std::string& Localization::ForcedLanguage() { return forcedLanguage; }

void Localization::SetLanguage(std::string code) {
    // The table must be loaded before the assignment; otherwise the first lookup would load it and
    // overwrite the new language with the usual choice. The preference isn't written here, and a
    // forced language still takes precedence.
    GetTable();
    currentLanguage = std::move(code);
    TranslateAll();
}

void Localization::TranslateAll() {
    for (const auto& text : Scenes::FindAll<ATranslator>(true)) {
        if (text) text->Translate();
    }
    languageChanged.Raise();
}

Event<>& Localization::LanguageChanged() { return languageChanged; }

const std::vector<std::string>& Localization::LanguageCodes() { return GetTable().Codes; }

const std::vector<std::string>& Localization::TranslationKeys() { return GetTable().Keys; }

void Localization::ShowLongestStrings(bool show) { showsLongestStrings = show; }

std::string Localization::GetLongestString(std::string_view key) {
    const auto* texts = GetTable().Find(key);
    if (!texts) return {};
    // Each list has at least the English column, so there is a maximum to point to. Among equally
    // long texts the first in the order of the codes is taken.
    return *std::ranges::max_element(*texts, {}, &GetRoughLength);
}

// Estimates width rather than counting letters: wide letters count 4, narrow ones 1, all others 2.
// "Will" gives 4 + 1 + 1 + 1 = 7.
int Localization::GetRoughLength(std::string_view text) {
    int length = 0;
    for (const char c : text) {
        // In UTF-8 the bytes after the first one of a character have the form 10xxxxxx. Skipping
        // them makes "ß", which has two bytes, count once.
        const bool continuesCharacter = (c & 0xC0) == 0x80;
        if (continuesCharacter) continue;
        if (std::string_view("MWmw").find(c) != std::string_view::npos)
            length += 4;
        else if (std::string_view("Iil").find(c) != std::string_view::npos)
            length += 1;
        else
            length += 2;
    }
    return length;
}

}  // namespace ombrik
