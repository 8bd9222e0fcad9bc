#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

// Tells which of many equal buttons was pressed.
class ButtonListener : public Component, public IPointerClickHandler {
    DESCRIBED_CLASS(ButtonListener, Component)

public:
    int ChapterIndex = 0;
    Event<int> OnChapterButtonPressed;

    void OnPointerClick(const PointerEvent&) override { OnChapterButtonPressed.Raise(ChapterIndex); }
};

// For developers: the chapters of the campaign, then the levels of one. The game goes on at the chosen one, in the first
// round of the campaign.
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

    Ref<SceneObject> displayButton;  // of which there are copies
    Ref<SceneObject> spawnTransform;
    int currentIndex = -1;
};

}  // namespace ombrik
