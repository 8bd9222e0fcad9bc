#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class Sprite;
class Text;

// The contents of a page in the SDK's debugger, in the order in which they are added.
class DebuggerScreen {
public:
    struct Widget {
        std::string Label;
        std::string Value;
        std::function<void()> Press;           // for buttons
        std::function<void(bool)> Switch;      // for toggles
        std::function<bool()> IsOn = nullptr;  // asked each time the toggle is shown
    };

    void Label(std::string text) { Widgets.push_back({.Label = std::move(text)}); }
    void Label(std::string text, std::string value) {
        Widgets.push_back({.Label = std::move(text), .Value = std::move(value)});
    }
    void Button(std::string label, std::function<void()> action) {
        Widgets.push_back({.Label = std::move(label), .Press = std::move(action)});
    }
    void Toggle(std::string label, std::function<void(bool)> changed, std::function<bool()> isOn) {
        Widgets.push_back({.Label = std::move(label), .Switch = std::move(changed), .IsOn = std::move(isOn)});
    }

    std::vector<Widget> Widgets;
    Ref<Sprite> Image;  // beside the title; may be null
};

// A page of the SDK's debugger. There is one for each class that derives from this and has a DESCRIBE line;
// it needn't be registered. In an unnamed namespace the compiler misses a forgotten line.
class CustomDebugger : public Described {
    DESCRIBED_CLASS(CustomDebugger, Described)

public:
    virtual bool ReSetupScreenOnShown() const { return false; }  // true: built anew each time it is shown
    virtual std::string GetTitle() const = 0;
    virtual int GetOrderIndex() const = 0;
    virtual void SetupScreen(DebuggerScreen& screen) = 0;
};

// The SDK's debugger for developers. Its pages cover the game.
class SdkDebugger : public Component {
    DESCRIBED_CLASS(SdkDebugger, Component)

public:
    // Opens the debugger. False without debug access, if it is open already, or if there is no page.
    static bool TryOpen();

    void ShowPage(int index);
    void Refresh() { ShowPage(_shown); }  // builds the shown page again
    void Close();

    void OnCreated() override;

private:
    struct Page {
        std::unique_ptr<CustomDebugger> Source;
        DebuggerScreen Screen;
        bool IsSetUp = false;
    };
    void Add(const DebuggerScreen::Widget& widget);

    std::vector<Page> _pages;
    int _shown = 0;
    Ref<Text> _title;
    Ref<ombrik::Image> _image;
    Ref<SceneObject> _tabs;
    Ref<SceneObject> _content;
    Ref<SceneObject> _buttonTemplate;
    Ref<SceneObject> _toggleTemplate;
    Ref<SceneObject> _labelTemplate;
};

}  // namespace ombrik
