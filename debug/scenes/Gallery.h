#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/screens/Screen.h"

namespace ombrik {

class Dialog;
class SceneOperation;
class ScreenSystem;
class ScrollGrid;

// Shows the theme, every widget and the popups that all features share: `ombrik --scene Gallery`. Its pages
// are the templates in assets/gallery.
class Gallery : public Component {
    DESCRIBED_CLASS(Gallery, Component)

public:
    void ShowPage(const std::string& name);

    void OnFirstFrame() override;
    void Update() override;

private:
    Ref<ScreenSystem> _screenSystem;
    Ref<SceneObject> _backdrop;
    std::string _wantedBattle, _shownBattle;  // the battle scenes behind the page
    std::shared_ptr<SceneOperation> _change;
};

// What the buttons of the pages do.
class GalleryPage : public Screen {
    DESCRIBED_CLASS(GalleryPage, Screen)

public:
    void OpenInfo();
    void OpenLong();
    void OpenQueue();  // three, one after the other
    void OpenStack();  // three over each other; a tap beside the upper two closes them
    void OpenUpdate();
    void OpenMiniBoss();  // a mini-boss is spotted, and then beaten
    void Speak(const std::string& side);
    void PlayTransition();
    void FillBars();
    void RemoveFirst();
    void AddFirst();
    void Reverse();

    void OnCreated() override;

private:
    Ref<Dialog> _dialog;
    Ref<ScrollGrid> _grid;
    std::vector<int> _elements;  // of the grid
};

}  // namespace ombrik
