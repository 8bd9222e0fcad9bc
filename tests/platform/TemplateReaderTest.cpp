/*
 * Tests how JSON templates turn into trees of objects with components, references and events. Most
 * tests write a small template, let MakeObject read it and look at the resulting tree; Menu serves
 * as the component whose members and operations the templates refer to. One test goes through a
 * table of faulty templates and the errors expected for them. The last one loads the real content
 * of the game, copies it and draws its pictures.
 */
#include "platform/content/TemplateReader.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/layout/LayoutGroup.h"
#include "tests/Content.h"

namespace ombrik {

// Has one member for each kind of reference that the tests resolve. The operations only write down
// their calls, so a test can see who was called, in which order and with what argument.
class Menu : public Component {
    DESCRIBED_CLASS(Menu, Component)

public:
    void Select(int entry) { _selected.push_back(entry); }
    // -1 tells this call from a selected entry in the same list.
    void Close() { _selected.push_back(-1); }

    std::string Title;
    Ref<Button> _closeButton;
    Ref<SceneObject> _icon;
    Ref<Text> _label;
    Ref<Image> _image;
    Ref<Sprite> _sprite;
    Ref<Button> _template;
    std::vector<Ref<SceneObject>> _pages;
    AuthoredEvent<int> _changed;
    std::vector<int> _selected;
};
// Templates write these names without the underscore and with a small first letter, such as
// "closeButton" and "title". A reference marked Optional may stay empty, otherwise reading fails.
// Select and Close are listed so that events can name them.
DESCRIBE(Menu, Title, (_closeButton, Optional), (_icon, Optional), (_label, Optional), (_image, Optional),
         (_sprite, Optional), (_template, Optional), _pages, _changed, Select, Close)

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TemplateReaderTest : public testing::Test {
protected:
    // Resetting on both sides keeps objects that one test made out of the next.
    TemplateReaderTest() { Engine::Reset(); }
    ~TemplateReaderTest() override { Engine::Reset(); }
};

TEST_F(TemplateReaderTest, ANodeIsAnObjectWithItsComponentsAndChildren) {
    const auto object = MakeObject(R"({
        "name": "Root", "tag": "Player", "layer": 3, "position": [1, 2], "rotation": 90, "scale": 2,
        "Menu": "Main", "children": [{"name": "Child", "active": false, "position": [1, 0, 5]}]})");
    // Joins the three values so that one comparison checks them all.
    EXPECT_EQ(object->Name() + object->Tag() + std::to_string(object->Layer()), "RootPlayer3");
    // A plain text in place of the component's members has set Title.
    EXPECT_EQ(object->GetComponent<Menu>()->Title, "Main");
    EXPECT_FALSE(object->Child(0)->IsActive());
    // The child's (1, 0, 5) is scaled by 2 to (2, 0, 10), turned by 90 degrees to (0, 2, 10) and
    // moved by (1, 2) to (1, 4, 10).
    EXPECT_LT(Distance(object->Child(0)->Position(), {1, 4, 10}), 1e-4f);
}

TEST_F(TemplateReaderTest, ReferencesAreNamedOrFoundByTheirOwnName) {
    const auto object = MakeObject(R"({
        "Menu": {"label": "Title", "sprite": "icons/Coin", "template": "ui/Button", "pages": ["Second", "First"]},
        "Image": "icons/Coin",
        "children": [
            {"name": "First"}, {"name": "Second", "children": [{"name": "CloseButton", "Button": {}}]},
            {"name": "Title", "Text": "Hi"}, {"name": "Icon"}
        ]})");
    const auto menu = object->GetComponent<Menu>();
    EXPECT_EQ(menu->_label->GetText(), "Hi");
    // The template doesn't mention this member, so it was found by its own name, two levels down.
    // The icon was found in the same way.
    EXPECT_EQ(menu->_closeButton->Name(), "CloseButton");
    EXPECT_EQ(menu->_icon, object->Child(3));
    // No object is called Image; the component beside the menu is taken.
    EXPECT_EQ(menu->_image, object->GetComponent<Image>());
    // The order is that of the list in the template and not that of the children.
    EXPECT_THAT(menu->_pages, ElementsAre(object->Child(1), object->Child(0)));
    EXPECT_EQ(menu->_sprite, Assets::Load<Sprite>("icons/Coin"));
    // The reference leads to the loaded template itself, not to a copy of it.
    EXPECT_EQ(menu->_template->Owner(), Assets::Load<SceneObject>("ui/Button"));
}

TEST_F(TemplateReaderTest, ATemplateIsUsedWithChangesToWhatItExposesAndToItsParts) {
    const auto object = MakeObject(R"({
        "use": "ui/ScrollView", "name": "List", "rect": "300x200",
        "items": [{"name": "Coin", "use": "ui/Button", "text": "Buy", "sprite": "icons/Coin"}],
        "layout": {"spacing": 7},
        "parts": {"Scrollbar": {"active": false}, "Viewport/Content": {"tag": "Content"}}})");
    // Parts are addressed by their path within the template. The items have ended up here too,
    // below the content and not directly below the list.
    const auto content = object->Find("Viewport/Content");
    EXPECT_EQ(object->Name() + content->Tag(), "ListContent");
    EXPECT_FALSE(object->FindBelow("Scrollbar")->IsActive());
    EXPECT_EQ(object->GetComponent<RectTransform>()->Size(), (Vec2{300, 200}));
    const auto button = content->Child(0);
    // The text and the sprite were given to the button as a whole, and the template passes them on
    // to the Text below it and to its Image.
    EXPECT_EQ(button->GetComponentInChildren<Text>()->GetText(), "Buy");
    EXPECT_EQ(button->GetComponent<Image>()->Sprite(), Assets::Load<Sprite>("icons/Coin"));
    // The template itself hasn't changed.
    EXPECT_EQ(Assets::Load<SceneObject>("ui/ScrollView")->Find("Viewport/Content")->ChildCount(), 0);
}

TEST_F(TemplateReaderTest, EventsCallOperationsOfTheNearestThatHasThem) {
    const auto object = MakeObject(R"({
        "name": "Outer", "Menu": {},
        "children": [{
            "name": "Inner", "Menu": {"changed": "Outer.Select"},
            "children": [{"Button": {"click": ["Close", {"call": "Select", "argument": 4}, "Outer.Close"]}}]
        }]})");
    const auto outer = object->GetComponent<Menu>(), inner = object->Child(0)->GetComponent<Menu>();
    // Close and Select name no object and go to the nearest menu above the button, the inner one,
    // which notes -1 and 4 in the order of the list. Outer.Close goes to the named object, so the
    // outer menu notes -1.
    object->GetComponentInChildren<Button>()->Clicked.Raise();
    EXPECT_THAT(inner->_selected, ElementsAre(-1, 4));
    // The event's entry gives no argument of its own, so Select receives the raised 7.
    inner->_changed.Raise(7);
    EXPECT_THAT(outer->_selected, ElementsAre(-1, 7));

    // Events of a copy call the copy's own components.
    const auto copy = Instantiate(object);
    // Had the copy kept its link to the original, Outer.Close would have added a third entry
    // there.
    copy->GetComponentInChildren<Button>()->Clicked.Raise();
    EXPECT_EQ(outer->_selected.size(), 2u);
}

TEST_F(TemplateReaderTest, MistakesAreNamedWithTheirPlace) {
    // A template with one mistake and the part of the message that must appear, beginning with the
    // place of the mistake.
    struct Case {
        const char* Content;
        const char* Message;
    };
    // The type of the list is deduced from the first entry, which therefore spells out Case; the
    // others get by with braces.
    for (const auto& [content, message] : {
             Case{R"({"children": [{}, {"Buton": {}}]})",
                  "children[1].Buton: neither a component nor anything else that an object has; did you mean "
                  "\"Button\"?"},
             {R"({"Menu": {"titel": "x"}})", "Menu.titel: Menu has no such member; did you mean \"title\"?"},
             {R"({"Menu": {"Title": "x"}})", "Menu.Title: Menu has no such member; did you mean \"title\"?"},
             {R"({"AppUpdatePopup": {}})", "AppUpdatePopup.okButton: AppUpdatePopup needs a Button here"},
             {R"({"Menu": {"title": 5}})", "Menu.title: expected"},
             {R"({"Menu": {"closeButton": "Nobody"}})",
              "Menu.closeButton: there is no Button \"Nobody\" here"},
             {R"({"Menu": {"sprite": "icons/Nothing"}})",
              "Menu.sprite: there is no Sprite \"icons/Nothing\""},
             {R"({"Menu": {"template": "ui/Window"}})", "Menu.template: \"ui/Window\" is no Button"},
             {R"({"Menu": {"changed": "Vanish"}})",
              "Menu.changed: there is no component with the operation Vanish here"},
             {R"({"Menu": {}, "Button": {"click": "Select"}})", "Button.click: Select needs an argument"},
             {R"({"use": "ui/Nothing"})", "use: there is no template \"ui/Nothing\""},
             {R"({"use": "ui/Button", "parts": {"Labell": {}}})",
              "parts.Labell: the template has no such object"},
             {R"({"position": [1, 2], "Image": {}})", "position: the place of a UI element is a part of its"},
             {R"({"rect": "top 4"})", "rect: \"4\" is no part of a rectangle"},
             {R"({"Image": {"color": "rde"}})", "Image.color: \"rde\" is no colour"},
             {R"({"WideShape": "top 4"})", "WideShape: \"4\" is no part of a rectangle"},
             {R"({"Text": {"role": "titel"}})", "Text: the theme has no text role \"titel\""},
         }) {
        try {
            MakeObject(content);
            // Reached only if the faulty template was accepted.
            ADD_FAILURE() << content;
        } catch (const JsonError& error) {
            // Only a part has to match, so an entry may stop before wording that doesn't matter
            // here, as "Menu.title: expected" does.
            EXPECT_THAT(error.what(), HasSubstr(message));
        }
    }
}

// Reads and copies all content of the game, and draws every picture.
TEST_F(TemplateReaderTest, AllContentOfTheGameIsSound) {
    const auto stage = SceneObject::Create("Stage");
    stage->SetActive(false);  // what the content does is tested elsewhere
    for (const std::string& path : Assets::List("")) {
        try {
            if (path.starts_with("scenes/")) {
                // Scenes are loaded by their name without the folder; "scenes/" has 7 characters.
                const auto loading = Scenes::Load(path.substr(7));
                // The scene is read but not entered, so a sound one may still be waiting after the
                // three steps, which let no game time pass. If the loading is over, Result throws
                // its error, if there was one, into the handler below.
                loading->AllowActivation(false);
                for (int i = 0; i < 3; ++i) Engine::Step(0);
                if (loading->IsDone()) loading->Done().Result();
            } else if (const auto tree = Assets::LoadObject(path, "SceneObject").As<SceneObject>()) {
                // The copy goes below the inactive stage.
                const auto copy = Instantiate(tree, stage);
                // The size itself is not needed; measuring makes each text go through its font and
                // layout once.
                for (const auto& text : copy->GetComponentsInChildren<Text>(true)) text->PreferredSize();
                for (const auto& group : copy->GetComponentsInChildren<LayoutGroup>(true)) {
                    // A child needs a placement of its own as soon as it or something below it is
                    // a UI element. Children without UI elements are left out of this.
                    for (const auto& child : group->Owner()->Children())
                        EXPECT_TRUE(child->Placement() || !child->GetComponentInChildren<RectTransform>(true))
                            << path << ": " << child->Name() << " gets no room without a \"rect\"";
                }
            }
        } catch (const std::exception& error) {
            // Notes the failure and goes on, so one run names all the content that is broken.
            ADD_FAILURE() << path << ": " << error.what();
        }
    }
    // Walks the folder itself, so each drawing is tried, whether or not a template uses it.
    for (const auto& file : std::filesystem::recursive_directory_iterator(Assets::Folder() + "/art")) {
        if (file.path().extension() != ".svg") continue;
        // Turns the file into the name of its asset: art/icons/Coin.svg becomes icons/Coin.
        // generic_string keeps the slashes forward on Windows too.
        const auto path =
            std::filesystem::relative(file.path(), Assets::Folder() + "/art").replace_extension();
        // The pixels are thrown away; what counts is that the drawing can be read and rendered
        // without an error.
        EXPECT_NO_THROW(Assets::Load<Sprite>(path.generic_string())->Rasterize(32, 32)) << path;
    }
}

}  // namespace
}  // namespace ombrik
