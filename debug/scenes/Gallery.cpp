#include <algorithm>
#include <memory>
#include <numeric>
#include <string>
#include <vector>

#include "battlefield/structures/MiniBossSpottedCanvasController.h"
#include "framework/popups/InfoPopup.h"
#include "framework/screens/Screen.h"
#include "framework/screens/ScreenSystem.h"
#include "framework/views/TransitionPopUp.h"
#include "framework/widgets/Dialog.h"
#include "framework/widgets/ScrollGrid.h"
#include "framework/widgets/UIProgressBar.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"
#include "run/hud/MiniBossCanvasController.h"
#include "start/update/AppUpdatePopup.h"

namespace ombrik {

namespace {

constexpr int GridSize = 1000;
constexpr float GlideTime = 0.3f;

PopupBuilder<InfoPopup> AskForInfo(const std::string& title, const std::string& description) {
    return Popup::New<InfoPopup>().OnOpen([=](InfoPopup& popup) { popup.SetTexts(title, description); });
}

}  // namespace

// Shows the theme, every widget and the popups that all features share: `ombrik --scene Gallery`. Its pages
// are the templates in assets/gallery.
class Gallery : public Component {
    DESCRIBED_CLASS(Gallery, Component)

public:
    void ShowPage(const std::string& name) {
        const bool isBattle = name == "Units" || name == "Spells" || name == "States";
        _wantedBattle = isBattle ? "Gallery" + name : "";
        _backdrop->SetActive(!isBattle);
        _screenSystem->Open(isBattle ? "Battle" : name);
    }

    void OnFirstFrame() override {
        std::vector<std::pair<std::string, Ref<Screen>>> pages;
        for (const std::string name :
             {"Theme", "Controls", "Widgets", "Lists", "Rewards", "Lessons", "Battle"})
            pages.emplace_back(name, Assets::Load<Screen>("gallery/" + name));
        _screenSystem->AddScreens(pages);
        ShowPage("Widgets");
    }

    // Only one battlefield can be loaded at a time.
    void Update() override {
        if (_shownBattle == _wantedBattle || (_change && !_change->IsDone())) return;
        if (_shownBattle.empty()) {
            _shownBattle = _wantedBattle;
            _change = Scenes::Load(_shownBattle);
        } else {
            Scenes::SetActive(Owner()->GetScene());
            _change = Scenes::Unload(Scenes::Find(std::exchange(_shownBattle, "")));
        }
    }

private:
    Ref<ScreenSystem> _screenSystem;
    Ref<SceneObject> _backdrop;
    std::string _wantedBattle, _shownBattle;  // the battle scenes behind the page
    std::shared_ptr<SceneOperation> _change;
};
DESCRIBE(Gallery, _screenSystem, _backdrop, ShowPage)

// What the buttons of the pages do.
class GalleryPage : public Screen {
    DESCRIBED_CLASS(GalleryPage, Screen)

public:
    void OpenInfo() {
        AskForInfo("Spinner gears", "They turn, and every gear that they touch turns with them.");
    }

    void OpenLong() {
        std::string text;
        for (int i = 1; i <= 60; ++i)
            text += Format("{0}. Each gear turns those beside it, and this text goes on.<br>", i);
        AskForInfo("All the rules", text);
    }

    // Three, one after the other.
    void OpenQueue() {
        for (const int number : {3, 1, 2})
            AskForInfo("Number " + std::to_string(number), "The next one comes when this one is closed.")
                .SetPriority(number);
    }

    // Three over each other; a tap beside the upper two closes them.
    void OpenStack() {
        AskForInfo("On top", "Tap beside it.").SetBackdrop(BackdropUsage::TriggerEvent);
        AskForInfo("In the middle", "Tap beside it.").SetBackdrop(BackdropUsage::TriggerEvent);
        AskForInfo("At the bottom", "This one has to be closed by its buttons, whatever lies beside it.");
    }

    void OpenUpdate() {
        const auto popup = Instantiate(Assets::Load<AppUpdatePopup>("popups/AppUpdatePopup"), Owner());
        popup->ButtonCancelClicked.Add([popup] { popup->Close(); });
        popup->Open(UpdateRequestType::FLEXIBLE_UPDATE);
    }

    // A mini-boss is spotted, and then beaten.
    void OpenMiniBoss() {
        const auto head = Assets::Load<Sprite>("battle/units/DemonKingHead");
        Popup::New<MiniBossSpottedCanvasController>()
            .OnOpen([head](auto& popup) { popup.Initialize(head); })
            .OnClose([head](auto&) {
                Popup::New<MiniBossCanvasController>().OnOpen(
                    [head](auto& popup) { popup.Initialize(head, false); });
            });
    }

    void Speak(const std::string& side) {
        _dialog->Set(Assets::Load<Sprite>("icons/Avatar"),
                     "Put a spinner beside the axe, and the vikings will come!",
                     {.Side = *EnumFromName<DialogSide>(side),
                      .HeightPercentage = 0.4f,
                      .Button = ButtonOption{"l_ok"}});
    }

    void PlayTransition() {
        const auto popup =
            Instantiate(Assets::Load<TransitionPopUp>("Views/PopUps/TransitionPopUp"), Owner());
        popup->Show(nullptr, {}, [popup] { popup->Hide({}, [popup] { Destroy(popup->Owner()); }); });
    }

    void FillBars() {
        for (const auto& bar : Owner()->GetComponentsInChildren<UIProgressBar>())
            bar->AnimateFillTo(0, bar->Progress());
    }

    void RemoveFirst() {
        if (_elements.empty()) return;
        _elements.erase(_elements.begin());
        _grid->RemoveElement(0, GlideTime, true);
    }

    void AddFirst() {
        _elements.insert(_elements.begin(), _elements.empty() ? 1 : _elements.front() - 1);
        _grid->AddElement(0, GlideTime, true);
    }

    void Reverse() {
        const int last = static_cast<int>(_elements.size()) - 1;
        std::vector<ScrollGrid::SortElement> sorted;
        for (int i = 0; i <= last; ++i) sorted.push_back({i, last - i});
        std::ranges::reverse(_elements);
        _grid->Sort(sorted, GlideTime);
    }

    void OnCreated() override {
        if (!_grid) return;
        _elements.resize(GridSize);
        std::iota(_elements.begin(), _elements.end(), 1);
        const auto cell = Assets::Load<SceneObject>("gallery/Cell");
        _grid->Initialize<RectTransform>(
            GridSize,
            [cell](Ref<SceneObject> parent) {
                return Instantiate(cell, parent)->GetComponent<RectTransform>();
            },
            [this](RectTransform& shown, int index) {
                shown.Owner()->GetComponentInChildren<Text>(true)->SetText(
                    std::to_string(_elements.at(index)));
            });
    }

private:
    Ref<Dialog> _dialog;
    Ref<ScrollGrid> _grid;
    std::vector<int> _elements;  // of the grid
};
DESCRIBE(GalleryPage, (_dialog, Optional), (_grid, Optional), OpenInfo, OpenLong, OpenQueue, OpenStack,
         OpenUpdate, OpenMiniBoss, Speak, PlayTransition, FillBars, RemoveFirst, AddFirst, Reverse)

}  // namespace ombrik
