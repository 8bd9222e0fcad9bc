#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

// Reports which one of many similar buttons was pressed.
class ButtonListener : public Component, public IPointerClickHandler {
    DESCRIBED_CLASS(ButtonListener, Component)

public:
    int ChapterIndex = 0;
    Event<int> OnChapterButtonPressed;

    void OnPointerClick(const PointerEvent&) override { OnChapterButtonPressed.Raise(ChapterIndex); }
};

// For developers: lists the chapters of the campaign, then the levels of one. The game goes on at the chosen
// level, in the first round of the campaign.
class EditorMenuChapterSelectionController : public Component {
    DESCRIBED_CLASS(EditorMenuChapterSelectionController, Component)

public:
    void SetTab(int index);  // a chapter; -1 shows them all
    void OnBackPressed();
    void OnChapterButtonPressed(int level);

    void OnFirstFrame() override { SetTab(-1); }

private:
    void AddButton(const std::string& text, int index,
                   void (EditorMenuChapterSelectionController::*pressed)(int));

    Ref<SceneObject> displayButton;  // copied for each entry
    Ref<SceneObject> spawnTransform;
    int currentIndex = -1;
};

}  // namespace ombrik
