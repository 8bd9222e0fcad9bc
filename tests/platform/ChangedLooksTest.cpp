/*
 * Checks that a scene object changed after it was drawn looks the same, pixel for pixel, as one
 * made that way from the start. Each case renders fresh objects for two settings of one component,
 * then takes a living object from the first setting to the second and back, comparing a frame at
 * each stage. The engine and the headless display are shared by the whole process, so each object
 * is destroyed before the next is made, and the fixture resets both around the test.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <vector>

#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class FromAssets : public ReferenceResolver {
    // Lets the members of a case name assets by path, as "sprite": "ui/ButtonGold" does; a JSON
    // null clears the reference.
    Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) override {
        return json.IsNull() ? nullptr : TemplateReader::ResolveAsset(json.AsString(), type, reader);
    }
};

class ChangedLooksTest : public testing::Test {
protected:
    ChangedLooksTest() { Engine::Reset(); }
    ~ChangedLooksTest() override {
        Display::Close();
        Engine::Reset();
    }

    using Pixels = std::vector<std::uint8_t>;
    static Pixels Look() {
        for (int i = 0; i < 3; ++i) Engine::Step(0.02);
        const Bitmap frame = Display::LastFrame();
        // Copies the bytes from the start of the first row up to the row after the last, which
        // relies on the rows lying one after another in memory.
        return {frame.Row(0), frame.Row(frame.Height())};
    }
    static Pixels LookOfNew(std::string_view content) {
        const auto object = MakeObject(content);
        Pixels look = Look();
        DestroyNow(object);
        return look;
    }
    // Reads the members into each component of that type on the living object. Members that the
    // text doesn't mention keep their values, so a case's Always part needn't be repeated here.
    static void Change(SceneObject& object, std::string_view component, std::string_view members) {
        for (const auto& each : object.Components()) {
            if (each->GetType().Name() != component) continue;
            FromAssets references;
            JsonReader({.References = &references}).Read(*each, Json::Parse(members));
        }
    }
};

// Whatever keeps what it has drawn or measured has to notice each change, and each way back.
TEST_F(ChangedLooksTest, WhatIsChangedLooksAsIfItHadAlwaysBeenSo) {
    Display::Open({.Width = 160, .Height = 120, .IsHeadless = true});
    const struct {
        const char *Component, *One, *Other;
        const char* Always = "";  // its other members
    } cases[] = {
        {"Text", R"("text": "One")", R"("text": "Seven")"},
        {"Text", R"("color": "#FF0000")", R"("color": "#00FF00")", R"(, "text": "One")"},
        {"Text", R"("size": 20)", R"("size": 40)", R"(, "text": "One")"},
        {"Text", R"("align": "Left")", R"("align": "Right")", R"(, "text": "One")"},
        {"Image", R"("sprite": "ui/ButtonGold")", R"("sprite": "ui/ButtonDisabled")"},
        {"Image", R"("color": "#FF0000")", R"("color": "#FF000080")"},
        {"Image", R"("topColor": "#FF0000")", R"("topColor": null)"},
        {"Image", R"("fillAmount": 0.3)", R"("fillAmount": 0.7)", R"(, "fill": "FromLeft")"},
        {"CanvasGroup", R"("alpha": 0.3)", R"("alpha": 1)"},
        {"Button", R"("interactable": false)", R"("interactable": true)"},
        {"Button", R"("interactable": false)", R"("interactable": true)",
         R"(, "disabledSprite": "ui/ButtonDisabled")"},
        {"Button", R"("normalColor": "#FF0000")", R"("normalColor": "#00FF00")"},
    };
    for (const auto& [component, one, other, always] : cases) {
        SCOPED_TRACE(fmt::format("{} {}", component, one));
        // Finds the name inside "Text Image", so those two draw themselves, while CanvasGroup and
        // Button get an Image beside them to have something to show.
        const bool isGraphic = std::string_view("Text Image").find(component) != std::string_view::npos;
        const auto contentWith = [&](const char* members) {
            // Doubled braces come out as single ones. The third case gives Thing "Text": {"size":
            // 20, "text": "One"}.
            return fmt::format(
                R"({{"Canvas": {{}}, "children": [{{"HorizontalLayoutGroup": {{}}, "children": [
                {{"name": "Thing", "rect": "80x60", "{}": {{{}{}}}{}}},
                {{"rect": "30x30", "Image": {{"color": "#0000FF"}}}}]}}]}})",
                component, members, always, isGraphic ? "" : R"(, "Image": "ui/ButtonGold")");
        };
        const Pixels first = LookOfNew(contentWith(one)), second = LookOfNew(contentWith(other));
        // If both settings looked alike, the comparisons below would pass even when a change went
        // unnoticed.
        EXPECT_NE(first, second);
        const auto object = MakeObject(contentWith(one));
        EXPECT_TRUE(Look() == first);
        Change(*object->FindBelow("Thing"), component, fmt::format("{{{}}}", other));
        EXPECT_TRUE(Look() == second);
        Change(*object->FindBelow("Thing"), component, fmt::format("{{{}}}", one));
        EXPECT_TRUE(Look() == first);
        DestroyNow(object);
    }
}

}  // namespace
}  // namespace ombrik
