/*
 * Turns requests into open popups. A request waits in _pendingPopups until Update, which builds
 * the independent ones and moves the others to _pendingPriorityPopups, from where one opens when
 * no popup is active. Build can also be called directly and takes its request out of both lists.
 * _activePopups holds the open popups from the oldest to the newest, and SetupBackdrop derives the
 * backdrop and the shade from it. Closing comes back through PopupClosed, which lets the queue go
 * on.
 */
#include "framework/popups/PopupSystem.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "framework/popups/Popup.h"
#include "framework/screens/UIManager.h"
#include "framework/views/UIService.h"
#include "framework/widgets/LatePress.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(PopupSystem, _backdrop, _shade, _pane)

namespace {

bool Remove(auto& list, const auto& value) { return std::erase(list, value) > 0; }

// Taking the object out from below the popup moves the popup down by one, hence the two cases.
// With the popup at 5, an object from 2 goes to 4, and one from 7 goes to 5 and pushes the popup
// to 6.
void PlaceBehind(const Ref<SceneObject>& object, const Ref<SceneObject>& popup) {
    const int place = popup->SiblingIndex();
    object->SetSiblingIndex(object->SiblingIndex() < place ? place - 1 : place);
}

void CatchTouches(const Ref<SceneObject>& pane, float duration) {
    pane->SetActive(true);
    pane->SetAsLastSibling();
    // Ends the timer of an earlier call, which would otherwise switch the pane off too soon.
    Tween::KillAll(pane);
    Tween::DelayedCall(duration, [pane] { pane->SetActive(false); }).SetRealTime().SetId(pane).BindTo(pane);
}

}  // namespace

Ref<PopupSystem> PopupSystem::Current() {
    const auto manager = UIManager::Instance();
    return manager ? manager->PopupSystem() : nullptr;
}

std::shared_ptr<PopupData> PopupSystem::Request(Ref<Popup> popupTemplate, std::string_view className,
                                                std::string id, bool queuesItself) {
    static int lastNumber = 0;
    auto data = std::make_shared<PopupData>();
    data->Id = id.empty() ? "popup " + std::to_string(++lastNumber) : std::move(id);
    data->TemplatePath = "popups/" + std::string(className);
    data->Template = popupTemplate;
    // Noted now, because the click may be over when Update builds the request.
    data->IsAnswer = EventSystem::IsClicking();
    if (queuesItself) _pendingPopups.push_back(data);
    return data;
}

void PopupSystem::OnCreated() { SetupBackdrop(); }

// Handles the latest request first. Requests that are made meanwhile wait for the next frame.
void PopupSystem::Update() {
    if (std::exchange(_hasLostPopup, false)) {
        SetupBackdrop();
        OpenNextInQueue();
    }
    if (_pendingPopups.empty()) return;

    // A copy, since callbacks of the popups may add or cancel requests during the loop.
    const Requests requests(_pendingPopups.rbegin(), _pendingPopups.rend());
    for (const auto& data : requests) {
        if (!Remove(_pendingPopups, data)) continue;  // cancelled or opened by one of the others
        if (data->IsIndependent)
            Build(data);
        else
            _pendingPriorityPopups.push_back(data);
    }
    // Stable, so that equal priorities keep their order in the list: 2, 0, 2 becomes 0, 2, 2 with
    // the two equal ones as they were.
    std::ranges::stable_sort(_pendingPriorityPopups,
                             [](const auto& a, const auto& b) { return a->Priority < b->Priority; });
    OpenNextInQueue();
}

// Tries on until a popup stays open: a request that fails leaves the list and makes way for the
// next.
void PopupSystem::OpenNextInQueue() {
    while (_activePopups.empty() && !_pendingPriorityPopups.empty()) Build(_pendingPriorityPopups.front());
}

// The request is taken by value, because OpenNextInQueue passes an element of the very list that
// is erased from here.
Ref<Popup> PopupSystem::Build(std::shared_ptr<PopupData> data) {
    Remove(_pendingPopups, data);
    Remove(_pendingPriorityPopups, data);
    // A kept builder may build a request again that was given up before.
    data->IsGivenUp = false;
    // Whether the player expects the popup because of his tap. IsAnswer counts for one build only,
    // and a popup from the queue never counts, since it may open long after the tap.
    const bool isAwaited =
        (std::exchange(data->IsAnswer, false) || EventSystem::IsClicking()) && data->IsIndependent;
    Ref<Popup> popup;
    const bool isOpen = Guarded("PopupSystem.Build", [&] {
        popup = MakeOrReuse(*data);
        popup->_system = this;
        popup->_data = data;
        // Listed before Open, so that PopupClosed can take out a popup that closes itself while it
        // opens.
        _activePopups.push_back(popup);
        SetupBackdrop();
        popup->Open();
    });
    if (isOpen && !isAwaited && data->BackdropUsage != BackdropUsage::None) CatchEarlyTouches();
    if (isOpen) return popup;

    if (popup) {
        // Off the list before it is destroyed, or else HandleExternalDestroy would count it as
        // lost.
        Remove(_activePopups, popup);
        ForgetKept(*popup);
        Destroy(popup->Owner());
        SetupBackdrop();
    }
    data->GiveUp();
    return nullptr;
}

Ref<Popup> PopupSystem::MakeOrReuse(PopupData& data) {
    if (!data.Template) data.Template = Assets::Load<Popup>(data.TemplatePath);
    if (!data.IsReusable) return Instantiate(data.Template, Owner());

    const Ref<Popup> kept = _reusablePopups[data.Id];
    // An id has one kept popup. It is closed while it still holds its earlier request, whose
    // listeners are therefore told; Build attaches the new one afterwards.
    if (kept && kept->IsOpen()) kept->Close();
    if (!kept) return _reusablePopups[data.Id] = Instantiate(data.Template, Owner());
    kept->ResetState();
    // Above the popups that were opened since its last use.
    kept->Owner()->SetAsLastSibling();
    kept->Owner()->SetActive(true);
    return kept;
}

void PopupSystem::Close(std::string_view id) {
    const auto open = std::ranges::find_if(_activePopups,
                                           [id](const Ref<Popup>& popup) { return popup->Data()->Id == id; });
    // Closing erases the element that the iterator points to, so a Ref of its own keeps the popup.
    if (open != _activePopups.end()) Ref(*open)->Close();
}

void PopupSystem::Cancel(std::string_view id) {
    for (Requests* requests : {&_pendingPopups, &_pendingPriorityPopups}) {
        const auto found = std::ranges::find_if(*requests, [id](const auto& data) { return data->Id == id; });
        if (found != requests->end()) return Cancel(*found);
    }
    Close(id);
}

// By value for the same reason as in Build: the other Cancel passes an element of a list.
void PopupSystem::Cancel(std::shared_ptr<PopupData> data) {
    const bool wasPending = Remove(_pendingPopups, data);
    const bool wasQueued = Remove(_pendingPriorityPopups, data);
    if (wasPending || wasQueued)
        data->GiveUp();
    else
        Close(data->Id);
}

void PopupSystem::DestroyKept(const std::string& id) {
    const auto found = _reusablePopups.find(id);
    if (found == _reusablePopups.end()) return;
    const Ref<Popup> popup = found->second;
    if (popup && popup->IsOpen()) popup->Close();
    // Looked up again by id, since listeners of the closing may have changed the map.
    _reusablePopups.erase(id);
    if (popup) Destroy(popup->Owner());
}

// Requests that still wait count as well, so this is false before their popups appear.
bool PopupSystem::IsEmpty() const {
    const auto views = BaseGameContext::TryGet<UIService>();
    return _activePopups.empty() && _pendingPopups.empty() && _pendingPriorityPopups.empty() &&
           (!views || views->IsEmpty());
}

void PopupSystem::PopupClosed(Popup& popup) {
    Remove(_activePopups, Ref(&popup));
    popup.Owner()->SetActive(false);  // at once: it may be half empty already
    if (!popup._data->IsReusable) Destroy(popup.Owner());
    SetupBackdrop();
    // After a tap, unlike the back key or a tooltip's end, the second touch of a double tap presses nothing below.
    const bool isTap =
        EventSystem::IsClicking() && Input::IsPointerReleased() && !Ref(&popup).As<EmptyPopup>();
    // A pane that is already up keeps its own time, which this call would replace.
    if (isTap && !_pane->IsActive()) CatchTouches(_pane, 0.3f);
    OpenNextInQueue();
}

// For popups that are destroyed without being closed. The queue continues in the next frame, unless the scene
// is being unloaded.
void PopupSystem::HandleExternalDestroy(Popup& popup) {
    if (Remove(_activePopups, Ref(&popup))) {
        _hasLostPopup = true;
        // Whoever waits for this popup goes on, but not at the end of the game: what he needs may be destroyed already.
        if (!Engine::IsQuitting()) popup._data->GiveUp();
    }
    ForgetKept(popup);
}

void PopupSystem::ForgetKept(Popup& popup) {
    const auto kept = _reusablePopups.find(popup._data->Id);
    // The entry may belong to another popup with the same id, and then it stays.
    if (kept != _reusablePopups.end() && kept->second == &popup) _reusablePopups.erase(kept);
}

// For popups that no tap asked for: a touch meant for what was there before lands on the pane.
void PopupSystem::CatchEarlyTouches() { CatchTouches(_pane, LatePress::Moment); }

void PopupSystem::SetupBackdrop() {
    Ref<Popup> catching, darkening;  // the topmost popups that want a backdrop, and darkness below
    // The last match wins, and the two may differ: a newer popup without backdrop or darkness
    // leaves both with the older one.
    for (const Ref<Popup>& popup : _activePopups) {
        if (popup->_data->BackdropUsage != BackdropUsage::None) catching = popup;
        if (popup->_darkensScreen) darkening = popup;
    }

    // Drops the popup that was served before, so that a tap reaches only the present one.
    _backdrop->Clicked.RemoveAll();
    _backdrop->Owner()->SetActive(bool(catching));
    if (catching) {
        PlaceBehind(_backdrop->Owner(), catching->Owner());
        const bool isTappable = catching->_data->BackdropUsage == BackdropUsage::TriggerEvent;
        _backdrop->SetInteractable(isTappable);
        if (isTappable) _backdrop->Clicked.Add(catching.Get(), &Popup::OnBackdropClick);
    }

    // Placed after the backdrop, so that with one popup for both the order is backdrop, shade,
    // popup. With nothing to darken, it fades out where it stands.
    if (darkening) PlaceBehind(_shade->Owner(), darkening->Owner());
    Tween::KillAll(_shade);
    Tween::Fade(_shade, darkening ? 1 : 0, 0.15f).SetRealTime();
}

}  // namespace ombrik
