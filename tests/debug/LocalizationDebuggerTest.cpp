/*
 * Presses keys in a running game and checks what the text system answers: L steps through the
 * languages once access is trusted and changes nothing before, and O turns translations into their
 * longest versions.
 */
#include "common/localization/Localization.h"
#include "platform/input/Input.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class LocalizationDebuggerTest : public GameTest {
protected:
    static std::string After(KeyCode key) {
        Input::PressKey(key);
        Input::ReleaseKey(key);
        for (int frame = 0; frame < 3; ++frame) Engine::Step(0.1);
        return Localization::LanguageCode();
    }
};

TEST_F(LocalizationDebuggerTest, GoesThroughAllLanguagesForDevelopersOnly) {
    const std::string usual = Localization::LanguageCode();
    EXPECT_EQ(After(KeyCode::L), usual);
    EXPECT_TRUE(Localization::ForcedLanguage().empty());
    AccessProcess::Trust();
    // Stepping is expected to begin at the first code, and one press past the last wraps round to
    // the front.
    for (const std::string& code : Localization::LanguageCodes()) EXPECT_EQ(After(KeyCode::L), code);
    EXPECT_EQ(After(KeyCode::L), Localization::LanguageCodes().front());
    After(KeyCode::O);
    EXPECT_EQ(Localization::GetTranslation("l_ok"), Localization::GetLongestString("l_ok"));
}

}  // namespace
}  // namespace ombrik
