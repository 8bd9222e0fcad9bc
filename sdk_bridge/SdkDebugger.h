#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// What a page of the SDK's debugger shows, in the order in which it is added.
class DebuggerScreen {
public:
    struct Widget {
        std::string Label;
        std::string Value;
        std::function<void()> Press;           // of a button
        std::function<void(bool)> Switch;      // of a toggle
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
};

// A page of the SDK's debugger. There is one for each class that derives from this and has a DESCRIBE line; nobody
// has to register it.
class CustomDebugger : public Described {
    DESCRIBED_CLASS(CustomDebugger, Described)

public:
    virtual bool ReSetupScreenOnShown() const { return false; }  // built anew each time it is shown
    virtual std::string GetTitle() const = 0;
    virtual int GetOrderIndex() const = 0;
    virtual void SetupScreen(DebuggerScreen& screen) = 0;
};

// The SDK's debugger: covers the game with its pages, for developers.
class SdkDebugger : public Component {
    DESCRIBED_CLASS(SdkDebugger, Component)

public:
    // Only with debug access, once at a time, and when there is a page. Tells whether it opened.
    static bool TryOpen();

    void ShowPage(int index);
    void Refresh() { ShowPage(_shown); }  // the page that shows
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
    Ref<SceneObject> _tabs;
    Ref<SceneObject> _content;
    Ref<SceneObject> _buttonTemplate;
    Ref<SceneObject> _toggleTemplate;
    Ref<SceneObject> _labelTemplate;
};

}  // namespace ombrik
