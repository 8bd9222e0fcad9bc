#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class CanvasGroup;
class Popup;
struct PopupData;

// Opens the game's popups. Most are independent: they appear in the frame after their request, over whatever
// is open. Those with a priority wait in a queue until no popup is open, and come one at a time.
//
// One backdrop lies right behind the topmost popup that wants one, and moves on when that closes. Popups know
// nothing of screens: those come and go below them.
//
// A popup that no tap has asked for ignores touches at first: the finger that is on its way means what lay there
// before, and may not buy anything else.
class PopupSystem : public Component {
    DESCRIBED_CLASS(PopupSystem, Component)

public:
    static Ref<PopupSystem> Current();  // the one of the UIManager; null when there is none

    // For Popup::New, which is the way to ask for a popup.
    std::shared_ptr<PopupData> Request(Ref<Popup> popupTemplate, std::string_view className, std::string id,
                                       bool queuesItself);
    // Opens it at once. Null, with an error in the log, when that fails; the next one in the queue follows.
    Ref<Popup> Build(std::shared_ptr<PopupData> data);

    // Each concerns the first with that id, and does nothing when there is none.
    void Close(std::string_view id);   // an open one
    void Cancel(std::string_view id);  // one that waits, or else an open one
    void Cancel(std::shared_ptr<PopupData> data);
    void DestroyKept(const std::string& id);  // a reusable one

    const std::vector<Ref<Popup>>& ActivePopups() const { return _activePopups; }  // the oldest first
    // No popup is open, and none is waiting. The pop-ups of the UIService count, too: whoever may only act while nothing
    // lies over the game asks here.
    bool IsEmpty() const;

    void OnCreated() override;
    void Update() override;

private:
    friend class Popup;
    using Requests = std::vector<std::shared_ptr<PopupData>>;

    void PopupClosed(Popup& popup);
    void HandleExternalDestroy(Popup& popup);
    void ForgetKept(Popup& popup);
    Ref<Popup> MakeOrReuse(PopupData& data);
    void OpenNextInQueue();
    void SetupBackdrop();
    void CatchEarlyTouches();

    // They lie among the popups.
    Ref<Button> _backdrop;            // catches taps beside a popup
    Ref<CanvasGroup> _shade;          // darkens what lies below
    Ref<SceneObject> _pane;           // lies over a new popup, and catches touches
    Requests _pendingPopups;          // not looked at yet
    Requests _pendingPriorityPopups;  // the queue
    std::vector<Ref<Popup>> _activePopups;
    std::unordered_map<std::string, Ref<Popup>> _reusablePopups;  // by id, open or hidden
    bool _hasLostPopup = false;                                   // one was destroyed without being closed
};

}  // namespace ombrik
