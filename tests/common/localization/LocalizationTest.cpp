/*
 * Checks the lookup of texts and the components that show them, then the shipped content itself.
 * The first tests choose a language through the preferences, the locale or a call and compare the
 * strings that come out. The last four read the assets and the translation table, so they can fail
 * after a change of content without any change of code. They use EXPECT and go on after a failure,
 * so one run lists the problems together.
 */
#include "common/localization/Localization.h"

#include <gmock/gmock.h>
#include <unicode/locid.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "common/localization/LocalizationData.h"
#include "framework/localization/LocalizationService.h"
#include "framework/localization/Translator.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Suggestion.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"
#include "run/generation/ChapterSettings.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        // The reset comes before the preference is written, so each test starts with German and
        // with nothing left from the test before.
        Engine::Reset();
        Preferences::SetText("Language", "DE");
    }
    ~LocalizationTest() override { Engine::Reset(); }
};

TEST_F(LocalizationTest, TranslatesIntoTheChosenLanguage) {
    EXPECT_EQ(Localization::GetTranslation("l_close"), "Schließen");
    EXPECT_EQ(Localization::GetTranslation("l_close", "FR"), "Fermer");
    Localization::ForceLanguage("ES");
    EXPECT_EQ(Localization::GetTranslation("l_close"), "Cerrar");
    // An empty code ends the forcing. Without this the language set below would stay hidden behind
    // the forced one.
    Localization::ForceLanguage("");

    int changes = 0;
    Localization::LanguageChanged().Add([&] { ++changes; });
    Localization::SetLanguage("EN");
    EXPECT_EQ(Localization::GetTranslation("l_close"), "Close");
    EXPECT_EQ(changes, 1);
}

TEST_F(LocalizationTest, ALanguageThatTheTableLacksGivesWayToTheOneOfTheDevice) {
    Preferences::SetText("Language", "de");
    // Codes are compared with their case, so "de" is not the "DE" of the table. The test needs a
    // default locale that leads to EN.
    EXPECT_EQ(Localization::LanguageCode(), "EN");
}

TEST_F(LocalizationTest, NewPlayersReadTheLanguageOfTheirDevice) {
    // The default locale belongs to the whole process, so it is kept here and put back after the
    // loop for the tests that follow.
    const icu::Locale before = icu::Locale::getDefault();
    UErrorCode status = U_ZERO_ERROR;
    for (const auto& [locale, code] : {std::pair("de_AT", "DE"), {"ja", "JA"}, {"zh_TW", "EN"}}) {
        // The language is worked out anew after a reset. With the preference deleted as well, only
        // the locale is left to decide: de_AT gives DE by its language part, while zh_TW finds no
        // match and ends at EN.
        Engine::Reset();
        Preferences::Delete("Language");
        icu::Locale::setDefault(icu::Locale(locale), status);
        EXPECT_EQ(Localization::LanguageCode(), code) << locale;
    }
    icu::Locale::setDefault(before, status);
}

TEST_F(LocalizationTest, WrapsTextsThatTheDisplayFontCannotShow) {
    EXPECT_EQ(Localization::GetTranslation("l_close", "JA"),
              R"(<font="NotoSans" material="NotoSans-Outline">閉じる</font>)");
    // The raw text comes without the font tag, for callers that need the bare words.
    EXPECT_EQ(Localization::GetRawTranslation("l_close", "JA"), "閉じる");

    const auto parameter = Assets::Create<LocalizationParameter>();
    // The parameter replaces the material for the language it lists, while the font stays the
    // same.
    parameter->Parameters = {{"JA", "Plain"}};
    EXPECT_EQ(Localization::GetTranslation("l_close", "JA", parameter),
              R"(<font="NotoSans" material="Plain">閉じる</font>)");
    Assets::Destroy(parameter);
}

TEST_F(LocalizationTest, KeepsTextsOnTheScreenInThePlayersLanguage) {
    const auto object = MakeObject(R"({
        "children": [
            {"WorldText": "", "Translator": "l_close"},
            {"WorldText": "", "FormattedTranslator": {"format": "{1} / {0}", "keys": ["l_ok", "l_cancel"]}},
            {"WorldText": "kept", "Translator": {"key": "l_close", "translateOnFirstFrame": false}}]
    })");
    const auto texts = [&] {
        std::vector<std::string> shown;
        for (const auto& text : object->GetComponentsInChildren<WorldText>())
            shown.push_back(text->GetText());
        return shown;
    };
    Engine::Step(0.1);
    // The keys fill the places by index: {1} is l_cancel and comes first. The third text has
    // translateOnFirstFrame off and keeps what the content gave it.
    EXPECT_THAT(texts(), ElementsAre("Schließen", "Zurück / OK", "kept"));
    object->SetActive(false);  // as if its screen was closed meanwhile
    Localization::SetLanguage("FR");
    object->SetActive(true);
    // No frame has passed since the object was activated, so the texts are renewed on enabling.
    // This includes the third, which was left alone on the first frame.
    EXPECT_THAT(texts(), ElementsAre("Fermer", "Annuler / OK", "Fermer"));
}

TEST_F(LocalizationTest, OnlyHebrewIsLaidOutFromTheRight) {
    const auto object = MakeObject(R"({"WorldText": "", "Translator": "l_close"})");
    // Hebrew comes first on purpose: the same text object is used throughout, so the later
    // languages also show that the flag is taken back.
    for (const auto& [code, isRightToLeft] : {std::pair("HE", true), {"AR", false}, {"EN", false}}) {
        Localization::ForceLanguage(code);
        Localization::TranslateAll();
        EXPECT_EQ(object->GetComponent<WorldText>()->IsRightToLeft, isRightToLeft) << code;
    }
}

TEST_F(LocalizationTest, ReportsWhatItCannotTranslate) {
    LogCapture log;
    EXPECT_EQ(Localization::GetTranslation(" "), "");
    EXPECT_EQ(Localization::GetTranslation("no such key"), "no such key");
    EXPECT_EQ(Localization::GetRawTranslation("no such key"), "no such key");
    EXPECT_THAT(log.Messages(LogLevel::Warning), ElementsAre("Translation key is empty"));
    // An unknown key is returned as its own text. Both lookups above failed, yet the log holds a
    // single error for them.
    EXPECT_THAT(log.Messages(LogLevel::Error),
                ElementsAre("Key: <color=cyan>no such key</color> doesn't exist."));
}

TEST_F(LocalizationTest, ShowsTheLongestTextForTestsOfLayouts) {
    EXPECT_EQ(Localization::GetRoughLength("Will"), 7);
    // The measure is neither characters nor bytes: four Latin letters give 7 and three Japanese
    // ones 6, though those take nine bytes in UTF-8.
    EXPECT_EQ(Localization::GetRoughLength("閉じる"), 6);
    Localization::ShowLongestStrings(true);
    // The player's language is still German, but the French text is shown in its place.
    EXPECT_EQ(Localization::GetTranslation("l_tap_to_close"), "Toucher pour fermer");
}

TEST_F(LocalizationTest, HandsOutFontMaterialsByName) {
    const LocalizationService service;
    const auto plain = service.GetLocalizationParameter(LocalizationParameterName::NO_OUTLINE);
    // The closing quote and bracket are part of the check. Without them "NotoSans" would also be
    // found at the beginning of "NotoSans-Outline".
    EXPECT_THAT(Localization::GetTranslation("l_close", "JA", plain),
                testing::HasSubstr(R"(material="NotoSans">)"));
    const auto outlined = service.GetLocalizationParameter(LocalizationParameterName::OUTLINE);
    EXPECT_THAT(Localization::GetTranslation("l_close", "JA", outlined),
                testing::HasSubstr(R"(material="NotoSans-Outline">)"));
}

TEST_F(LocalizationTest, ContentShowsOnlyTextsOfTheTable) {
    for (const std::string& path : Assets::List("")) {
        if (path.starts_with("scenes/")) continue;
        const auto tree = Assets::LoadObject(path, "SceneObject").As<SceneObject>();
        // Files that do not hold a SceneObject leave the reference empty and are passed over.
        if (!tree) continue;
        for (const auto& text : tree->GetComponentsInChildren<Translator>(true)) {
            EXPECT_TRUE(Localization::KeyExist(text->Key)) << path << ": " << text->Key;
        }
    }
    for (const auto& chapter : Assets::LoadAll<ChapterSettings>("campaign")) {
        const std::string& name = chapter->DisplayNameLocalizationKey;  // those of bosses have none
        EXPECT_TRUE(name.empty() || Localization::KeyExist(name)) << chapter->ID << ": " << name;
    }
}

// Names, descriptions and skills are looked up only when a player sees them.
TEST_F(LocalizationTest, ContentNamesOnlyTextsOfTheTable) {
    // Finds quoted words that begin with l_ or Q_, unless a colon follows, since those are names
    // of JSON properties. In {"l_title": "l_close"} it takes l_close and skips l_title.
    static const std::regex name(R"~("([lQ]_\w+)"(?!\s*:))~");
    for (const auto& file : std::filesystem::recursive_directory_iterator(Assets::Folder())) {
        const auto type = file.path().extension();
        if (type != ".json" && type != ".txt" && type != ".csv") continue;
        std::ifstream lines(file.path());
        int number = 0;
        // Reading line by line gives the failure a line number. It also means that a colon on the
        // next line is not seen.
        for (std::string line; std::getline(lines, line);) {
            ++number;
            for (std::sregex_iterator match(line.begin(), line.end(), name), end; match != end; ++match) {
                const std::string key = (*match)[1];
                EXPECT_TRUE(Localization::KeyExist(key))
                    << file.path().string() << ", line " << number << ": there is no text \"" << key << '"'
                    << DidYouMean(key, Localization::TranslationKeys());
            }
        }
    }
}

TEST_F(LocalizationTest, EveryTextIsTranslatedIntoEveryLanguage) {
    // Gathered by language, so that a new language yields one failure with a count and an example
    // instead of one for each text.
    std::map<std::string, std::vector<std::string>> missing;  // by language
    for (const auto& file : Assets::LoadAll<LocalizationData>("LocData")) {
        for (const auto& [key, translations] : file->Texts) {
            for (const std::string& code : Localization::LanguageCodes())
                if (!translations.contains(code)) missing[code].push_back(key);
            // Together with the check above this proves that the codes match exactly. A text with
            // one code missing and an unknown one in its place has the right size, but is already
            // noted as missing.
            EXPECT_LE(translations.size(), Localization::LanguageCodes().size())
                << key << " has one too many";
        }
    }
    for (const auto& [code, keys] : missing)
        ADD_FAILURE() << code << " lacks " << keys.size() << " texts, such as " << keys.front();
}

// A translation that lacks the place of a value, or has one too many, would only show to players of that
// language.
TEST_F(LocalizationTest, AllTranslationsOfATextTakeTheSameValues) {
    const auto valuesOf = [](const std::string& text) {
        // Takes the number of a place and ignores a format behind it, so "{0:0.0}" counts as 0.
        // The set leaves out order and repetition: "{1} / {0}" and "{0} {1} {0}" both give 0 and
        // 1, as translations may arrange values differently.
        static const std::regex place(R"(\{(\d+)[^}]*\})");
        std::set<std::string> values;
        for (std::sregex_iterator match(text.begin(), text.end(), place), end; match != end; ++match) {
            values.insert((*match)[1]);
        }
        return values;
    };
    for (const std::string& key : Localization::TranslationKeys()) {
        // English sets the measure. The raw texts are compared, so font tags do not come into it.
        const auto expected = valuesOf(Localization::GetRawTranslation(key, "EN"));
        for (const std::string& code : Localization::LanguageCodes()) {
            EXPECT_EQ(valuesOf(Localization::GetRawTranslation(key, code)), expected)
                << key << " in " << code;
        }
    }
}

}  // namespace
}  // namespace ombrik
