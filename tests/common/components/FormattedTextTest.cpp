/*
 * Sets numbers on a FormattedText and reads the resulting string from WorldText. An added value
 * goes behind the main one in the same text, or into a second text if modifierTxt names one.
 */
#include "common/components/FormattedText.h"

#include <gtest/gtest.h>

#include "platform/draw/WorldText.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class FormattedTextTest : public testing::Test {
protected:
    ~FormattedTextTest() override { Engine::Reset(); }
};

TEST_F(FormattedTextTest, ShowsWhatIsAddedBehindTheValue) {
    const auto object = MakeObject(R"({
        "WorldText": "",
        "FormattedText": {"baseTemplate": "Power {0}", "useBrackets": true, "valueTxt": "WorldText"}
    })");
    const auto text = object->GetComponent<FormattedText>();
    text->SetMainValue(120);
    EXPECT_EQ(object->GetComponent<WorldText>()->GetText(), "Power 120");
    text->SetModifierValue(12.5, true, OperatorSign::Plus);
    // The brackets come from useBrackets and the sign from OperatorSign. Colour and size tags
    // enclose the addition alone, with no space before it.
    EXPECT_EQ(object->GetComponent<WorldText>()->GetText(),
              "Power 120<color=#6FCE3FFF><size=100%>(+12.5)</size></color>");
    text->SetModifierValue(0, false);
    // The addition goes together with its tags, and the main value set earlier is kept.
    EXPECT_EQ(object->GetComponent<WorldText>()->GetText(), "Power 120");
}

TEST_F(FormattedTextTest, ShowsWhatIsAddedInATextOfItsOwn) {
    const auto object = MakeObject(R"({
        "FormattedText": {"valueTxt": "value", "modifierTxt": "added"},
        "children": [{"name": "value", "WorldText": ""}, {"name": "added", "WorldText": "old"}]
    })");
    object->GetComponent<FormattedText>()->SetMainValue(7);
    EXPECT_EQ(object->Child(0)->GetComponent<WorldText>()->GetText(), "7");
    // Setting the main value alone also clears the second text, so the "old" from the content does
    // not stay on the screen.
    EXPECT_EQ(object->Child(1)->GetComponent<WorldText>()->GetText(), "");
}

}  // namespace
}  // namespace ombrik
