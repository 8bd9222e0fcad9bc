/*
 * Places a lesson's finger, highlighted elements, input blocker and dialog over the game's screen
 * and keeps them right while that screen moves. Calls such as ShowFinger, Highlight and Say mostly
 * set state, which LateUpdate then works through once a frame: it reads the screen, follows
 * highlighted elements and the finger's target, moves the dialog and steps aside for foreign
 * popups. The texts and buttons in _written are shared by finger, dialog and reminder, so they are
 * read first. Highlighted elements really leave their parents; OverlayData remembers where each
 * came from, and a placeholder stands in for it.
 */
#include "tutorial/pointing/TutorialUISystem.h"

#include <algorithm>

#include "common/components/AudioSourceVariable.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/Popup.h"
#include "framework/views/TransitionPopUp.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/layout/Layout.h"
#include "platform/ui/layout/LayoutElement.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Fingertip.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialInstructionText.h"
#include "tutorial/pointing/TutorialLetterboxView.h"
#include "tutorial/pointing/TutorialReminder.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

DESCRIBE(TutorialUISystem, _root, _interactionBlockerOverlay, _overlay, _overlayColor, _clickFinger,
         _showFinger, _idleFinger, _guard, _fingers, _speech, _dialog, _voice, _learned, _faces, _letterbox,
         _worldFinger, _instruction, _reminder)

void TutorialUISystem::OnFirstFrame() {
    if (const auto system = Owner()->GetComponent<TutorialSystem>())
        system->TutorialCompleted.Add(this, [this](TutorialId) {
            // _hasTaught is set by ShowFinger and Say. Exchanging it for false plays the sound
            // once per such lesson, and a lesson that used neither ends silently.
            if (std::exchange(_hasTaught, false)) _learned->Play();
        });
}

// Fingers

Ref<SceneObject> TutorialUISystem::GetFinger(FingerType type) const {
    switch (type) {
        case FingerType::Click:
            return _clickFinger;
        case FingerType::Idle:
            return _idleFinger;
        case FingerType::Show:
            break;
    }
    return _showFinger;
}

void TutorialUISystem::ShowFinger(const Finger& finger, const Ref<SceneObject>& target) {
    // HideFinger comes first, since it clears _currentFinger. Restarting the rest time makes
    // FollowTarget lay the finger even if the target hasn't moved, and a _readsAgainAt of 0 makes
    // ReadScreen read at once. That has to happen before FollowTarget, which hands _written to
    // PointAtElement.
    HideFinger();
    _look = finger;
    _parent = target;
    _currentFinger = GetFinger(finger.Type);
    _currentFinger->SetLocalScale(finger.Scale);
    _atRestSince = Clock::UnscaledTime();
    _readsAgainAt = 0;
    _hasTaught = true;
    ReadScreen();
    FollowTarget();
}

void TutorialUISystem::HideFinger() {
    for (const auto& finger : {_clickFinger, _showFinger, _idleFinger}) finger->SetActive(false);
    _currentFinger = nullptr;
    _reminder->Hide();  // the player has followed it
}

void TutorialUISystem::Beckon(Vec2 touch) {
    if (!_currentFinger || !_currentFinger->IsActive()) return;
    constexpr float ofWords = 100;
    const Rect words = _dialog->Owner()->IsActive() ? _dialog->Extent() : Rect();
    _reminder->Show(touch, [words, cost = CostOfCovering()](const Rect& place) {
        return cost(place) + ofWords * CommonArea(words, place);
    });
    Tween::CompleteAll(_currentFinger);
    Tween::Scale(_currentFinger, 0.35f, 0.5f).AsPunch(2, 0.5f).SetRealTime();
}

// Targets may still move when screens slide in, layouts change or phones are turned. So even a finger that
// isn't attached follows its target until that stands still.
void TutorialUISystem::FollowTarget() {
    // Each move of the target restarts the settling time. If it slides until second 2.0, the
    // finger is laid anew until 2.3; then an unattached one stays, while an attached one is still
    // laid again whenever the place or rotation differs.
    constexpr double settling = 0.3;  // seconds
    if (!_currentFinger) return;
    _currentFinger->SetActive(_parent && _parent->IsActiveInHierarchy());
    if (!_currentFinger->IsActive()) return;

    const bool isAtRest = Clock::UnscaledTime() - _atRestSince > settling;
    const Vec2 place = PlaceOnScreen(*_parent);
    if (isAtRest && (!_look.IsAttached || (place == _parentPlace && _parent->Rotation() == _parentTurn)))
        return;
    if (!(place == _parentPlace)) _atRestSince = Clock::UnscaledTime();
    _parentPlace = place;
    _parentTurn = _parent->Rotation();
    const Quaternion own = Quaternion::FromEuler(_look.Rotation);
    const Quaternion rotation = _look.IsAttached ? _parent->Rotation() * own : own;
    // A Position of zero leaves the place to PointAtElement. Any other is an offset from the
    // target in canvas units: 50 at a scale factor of 2 are 100 pixels.
    if (_look.Position == Vec3{}) return PointAtElement(*_currentFinger, *_parent, rotation, _written);
    const float unit = _root->GetComponentInParent<Canvas>()->ScaleFactor();
    LayFinger(*_currentFinger, place + Vec2::Of(_look.Position) * unit, rotation);
}

// Highlighted elements

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};

RectShape ShapeOf(const RectTransform& rectangle) {
    return {rectangle.AnchorMin(), rectangle.AnchorMax(), rectangle.Pivot(), rectangle.AnchoredPosition(),
            rectangle.SizeDelta()};
}

// Puts a placeholder where the element was, so that its neighbours in a layout don't move.
Ref<SceneObject> HoldPlace(const SceneObject& element) {
    const auto place = SceneObject::Create(element.Name() + " (highlighted)", element.Parent());
    if (const auto rectangle = RectTransform::Of(element)) {
        place->AddComponent<RectTransform>()->SetShape(ShapeOf(*rectangle));
        // The placeholder has no content that could give it a size, so the sizes that
        // Layout::SizeOf gives for the element are fixed on it. An element that ignored its layout
        // gets a placeholder that does so too.
        const auto own = element.GetComponent<LayoutElement>();
        const auto layout = place->AddComponent<LayoutElement>();
        layout->SetIgnoresLayout(own && own->IsEnabled() && own->IgnoresLayout());
        for (const auto axis : {LayoutAxis::Horizontal, LayoutAxis::Vertical})
            layout->SetSize(axis, Layout::SizeOf(element, axis));
    } else {
        place->SetLocalPosition(element.LocalPosition());
    }
    place->SetSiblingIndex(element.SiblingIndex());
    return place;
}

Vec2 SizeOf(const SceneObject& element) {
    const auto rectangle = RectTransform::Of(element);
    return rectangle ? rectangle->Size() : Vec2();
}

}  // namespace

bool TutorialUISystem::OverlayData::HasHome() const { return Parent && !Parent->IsEnding(); }

void TutorialUISystem::OverlayData::Leave(const Ref<SceneObject>& overlay) {
    // Everything is recorded before SetParent, which would change the local values, and HoldPlace
    // still needs the old parent and sibling index. What Follow compares with is taken from the
    // placeholder, not from the element.
    Parent = Object->Parent();
    Position = Object->LocalPosition();
    Scale = Object->LocalScale();
    Rotation = Object->LocalRotation();
    const auto rectangle = RectTransform::Of(*Object);
    if (rectangle) Shape = ShapeOf(*rectangle);
    Place = HoldPlace(*Object);
    SeenPosition = Place->Position();
    SeenSize = SizeOf(*Place);
    Object->SetParent(overlay);
    if (!rectangle) return;
    // Stretched anchors would tie the size to the overlay instead of the old parent. So size and
    // position are read first, the anchors are brought together in the middle, and both are
    // written back.
    const Vec2 size = rectangle->Size();
    const Vec3 position = Object->Position();
    rectangle->SetAnchors(Middle, Middle);
    rectangle->SetSize(size);
    Object->SetPosition(position);
}

void TutorialUISystem::OverlayData::Return() const {
    if (!Object || !HasHome()) {
        for (const auto& rest : {Object, Place}) Destroy(rest);
        return;
    }
    Object->SetParent(Parent, false);
    if (const auto rectangle = RectTransform::Of(*Object))
        rectangle->SetShape(Shape);
    else
        Object->SetLocalPosition(Position);
    Object->SetLocalScale(Scale);
    Object->SetLocalRotation(Rotation);
    if (!Place) return;
    // The placeholder's present index is used, as siblings may have come or gone since. It is
    // destroyed at once, so that the layout doesn't reserve room for both.
    Object->SetSiblingIndex(Place->SiblingIndex());
    DestroyNow(Place);
}

// The original place may move, if its screen slides in or the device is turned.
void TutorialUISystem::OverlayData::Follow() {
    if (!Place || (Place->Position() == SeenPosition && SizeOf(*Place) == SeenSize)) return;
    SeenPosition = Place->Position();
    SeenSize = SizeOf(*Place);
    Object->SetPosition(SeenPosition);
    if (const auto rectangle = RectTransform::Of(*Object)) rectangle->SetSize(SeenSize);
}

void TutorialUISystem::Highlight(const std::vector<Ref<SceneObject>>& elements, bool withBackground) {
    Highlight(elements, withBackground ? _overlayColor.A : 0);
}

void TutorialUISystem::Highlight(const std::vector<Ref<SceneObject>>& elements, float backgroundAlpha) {
    constexpr float delay = 0.1f;
    // Completing the tweens lets Leave record final places rather than halfway ones. Killing the
    // waiting call means that of two calls within 0.1 seconds only the second takes effect. Until
    // then _comingElements lets CostOfCovering keep the dialog off the elements.
    for (const auto& element : elements) Tween::CompleteAll(element);
    _comingHighlight.Kill();
    _comingElements = elements;
    _comingHighlight = Tween::DelayedCall(delay, [this, elements, backgroundAlpha] {
        _comingElements.clear();
        _overlay->Owner()->SetActive(true);
        _overlay->SetColor(_overlayColor.WithAlpha(backgroundAlpha));
        // PutBack must come before Leave. An element that is highlighted twice in a row would
        // otherwise record the overlay as its parent and lose its real home.
        PutBack();
        for (const auto& element : elements) {
            if (!element || !element->Parent()) continue;
            _overlayDatas.emplace_back().Object = element;
            _overlayDatas.back().Leave(_overlay->Owner());
        }
    });
    _comingHighlight.SetRealTime().BindTo(Ref<Object>(this));
}

void TutorialUISystem::HideHighlight(bool hideOverlay, bool resetElements) {
    _comingHighlight.Kill();
    _comingElements.clear();
    if (resetElements) PutBack();
    // After PutBack the list is empty, so this loop only concerns elements that stay in front.
    // They lose their placeholder, so neighbours may close the gap, and FollowHighlight keeps
    // watching whether their old parent still exists.
    for (OverlayData& data : std::exchange(_overlayDatas, {})) {
        if (data.Place) DestroyNow(data.Place);
        _leftOnOverlay.push_back(data);
    }
    if (hideOverlay) _overlay->Owner()->SetActive(false);
}

void TutorialUISystem::PutBack() {
    for (const OverlayData& data : std::exchange(_overlayDatas, {})) data.Return();
}

// Handles highlighted elements whose popup or screen is closed.
void TutorialUISystem::FollowHighlight() {
    std::erase_if(_leftOnOverlay, [](const OverlayData& data) {
        if (data.Object && !data.HasHome()) Destroy(data.Object);
        return !data.Object || !data.HasHome();
    });
    // Without this return the last line would hide an overlay that holds only elements left there
    // on purpose.
    if (_overlayDatas.empty()) return;
    std::erase_if(_overlayDatas, [](const OverlayData& data) {
        if (data.Object && data.HasHome() && data.Parent->IsActiveInHierarchy()) return false;
        data.Return();
        return true;
    });
    for (OverlayData& data : _overlayDatas) data.Follow();
    if (_overlayDatas.empty()) _overlay->Owner()->SetActive(false);
}

// Blocking input

void TutorialUISystem::ToggleInteractionBlocker(bool isOn) {
    _interactionBlockerOverlay->Owner()->SetActive(isOn);
    _isLobbyBlocked = false;
}

void TutorialUISystem::BlockLobby() {
    ToggleInteractionBlocker(true);
    _isLobbyBlocked = true;
}

bool TutorialUISystem::IsBlocking() const {
    return _guard->BlocksRaycasts() && _interactionBlockerOverlay->Owner()->IsActive();
}

Tween TutorialUISystem::FadeScreen(Color color, float seconds) {
    // Only the first fade stores the colour at rest; a later one might catch the blocker in the
    // middle of a fade.
    if (!_blockerRestColor) _blockerRestColor = _interactionBlockerOverlay->Color();
    ToggleInteractionBlocker(true);
    _fade.Kill();
    return _fade = Tween::To(_interactionBlockerOverlay, &Image::Color, &Image::SetColor, color, seconds);
}

Tween TutorialUISystem::ClearScreenFade(float seconds) {
    _fade.Kill();
    return _fade = Tween::To(_interactionBlockerOverlay, &Image::Color, &Image::SetColor,
                             _blockerRestColor.value_or(_interactionBlockerOverlay->Color()), seconds);
}

void TutorialUISystem::Release() {
    HideFinger();
    HideHighlight(true, true);
    // The fade has to end first, or it would go on to overwrite the colour set here.
    _fade.Kill();
    if (_blockerRestColor) _interactionBlockerOverlay->SetColor(*_blockerRestColor);
    ToggleInteractionBlocker(false);
    _dialog->Close();
    _letterbox->HideImmediate();
    _worldFinger->Hide();
    _instruction->Hide();
}

void TutorialUISystem::Say(ItemNames character, const std::string& text, const DialogOptions& options) {
    const auto face = _faces.find(character);
    const auto item = face == _faces.end() ? GetItemService()->TryGet(character) : nullptr;
    _dialog->Set(item ? item->Icon : face == _faces.end() ? nullptr : face->second, text, options);
    // Clearing _spokenOf means that KeepInSight has to be called after Say, not before.
    _spokenOf.clear();
    _readsAgainAt = 0;
    _voice->Play();
    _hasTaught = true;
}

// Popups

namespace {

Ref<SceneObject> TopmostPopup() {
    const auto views = BaseGameContext::TryGet<UIService>();
    if (const auto view = views ? views->LastShown() : nullptr) return view->Owner();
    const auto popups = PopupSystem::Current();
    return popups && !popups->ActivePopups().empty() ? popups->ActivePopups().back()->Owner() : nullptr;
}

bool IsSceneChanging() {
    const auto views = BaseGameContext::TryGet<UIService>();
    return views && views->LastShown().As<TransitionPopUp>();
}

}  // namespace

bool TutorialUISystem::IsPopupForeign() const {
    const Ref<SceneObject> top = TopmostPopup();
    if (!top) return false;
    const SceneObject& popup = *top;
    // A popup belongs to the lesson if it contains the interceptor's current target or the old
    // parent of a highlighted element. The parent is asked because the element itself lies on the
    // overlay meanwhile. With neither, any open popup is foreign.
    const auto interceptor = Owner()->GetComponent<TutorialInputInterceptor>();
    const auto armed = interceptor ? interceptor->GetCurrentTarget() : nullptr;
    if (armed && armed->Owner()->IsBelow(popup)) return false;
    return std::ranges::none_of(
        _overlayDatas, [&](const OverlayData& data) { return data.Parent && data.Parent->IsBelow(popup); });
}

// Hides fingers and blocker while a popup is open that doesn't belong to the lesson. It waits a moment, since
// between two steps there is no target either.
void TutorialUISystem::StepAside() {
    // A foreign popup first seen at second 10 makes the layer step aside from 10.25 on. When it
    // closes, _foreignSince returns to -1, which means none, and the layer is back in the same
    // call.
    constexpr double patience = 0.25;  // seconds
    if (!IsPopupForeign()) {
        _foreignSince = -1;
    } else if (_foreignSince < 0) {
        _foreignSince = Clock::UnscaledTime();
        _textBefore = _dialog->GetText();
    }
    const bool isAside = _foreignSince >= 0 && Clock::UnscaledTime() - _foreignSince >= patience;
    // The dialog stays if it has a new text, which may be about the popup, or if it waits for an answer.
    const bool isDialogAside = isAside && _dialog->GetText() == _textBefore && !_dialog->HasButton();
    for (const auto& group : {_guard, _fingers}) group->SetAlpha(isAside ? 0 : 1);
    _guard->SetBlocksRaycasts(!isAside || IsSceneChanging());  // its cover has no buttons, and gives way soon
    _speech->SetAlpha(isDialogAside ? 0 : 1);
    _speech->SetBlocksRaycasts(!isDialogAside);
}

// Finds texts and pictures of the whole screen, except for this layer.
void TutorialUISystem::ReadScreen() {
    constexpr double readsAgainAfter = 0.5;  // seconds
    // Searching all canvases normally happens at most twice a second, and only while a finger or
    // the dialog needs places. Whoever needs fresh ones sooner sets _readsAgainAt to 0.
    if (Clock::UnscaledTime() < _readsAgainAt || !(_currentFinger || _dialog->Owner()->IsActive())) return;
    _readsAgainAt = Clock::UnscaledTime() + readsAgainAfter;
    _written.clear();
    for (const auto& canvas : Scenes::FindAll<Canvas>()) {
        if (canvas->Owner() != Owner()) CollectWrittenThings(*canvas->Owner(), _written);
    }
}

// What it costs to cover a part of the screen: most of all a target of the lesson.
std::function<float(const Rect&)> TutorialUISystem::CostOfCovering() const {
    std::vector<Rect> targets;
    if (_currentFinger && _currentFinger->IsActive()) {
        for (const auto& object : {_parent, _currentFinger})
            if (const auto rectangle = RectTransform::Of(*object)) targets.push_back(rectangle->WorldRect());
    }
    auto highlighted = _comingElements;  // or the dialog lay on them at first
    for (const OverlayData& data : _overlayDatas) highlighted.push_back(data.Object);
    highlighted.insert(highlighted.end(), _spokenOf.begin(), _spokenOf.end());
    for (const auto& element : highlighted) {
        const auto rectangle = element ? RectTransform::Of(*element) : nullptr;
        if (rectangle) targets.push_back(rectangle->WorldRect());
    }
    if (_worldFinger->IsShown()) {
        const Vec2 start = _worldFinger->Start(), end = _worldFinger->End();
        // A finger that points at one place has the same start and end, which alone would give an
        // area of 0 and cost nothing. With room added, a point at 500, 300 and a scale factor of 1
        // gives 420 to 580 in X and 220 to 380 in Y.
        const float room = _root->GetComponentInParent<Canvas>()->ScaleFactor() * 80;  // for a gear
        targets.push_back(Rect::Between({std::min(start.X, end.X) - room, std::min(start.Y, end.Y) - room},
                                        {std::max(start.X, end.X) + room, std::max(start.Y, end.Y) + room}));
    }
    // The targets are fixed now, but _written is read through `this` whenever the function is
    // called, so it must not outlive this object. Covering 10 by 10 pixels of a target costs
    // 10000, the same part of a button 25.
    return [this, targets = std::move(targets)](const Rect& place) {
        constexpr float ofTarget = 100;
        float cost = WrittenThing::Cost(_written, place);
        for (const Rect& target : targets) cost += ofTarget * CommonArea(target, place);
        return cost;
    };
}

void TutorialUISystem::LateUpdate() {
    if (const Vec2 screen = Display::Size(); !(screen == _screen)) {
        _screen = screen;
        _atRestSince = Clock::UnscaledTime();
        _readsAgainAt = 0;
    }
    // FollowHighlight comes before FollowTarget because the finger's target may be a highlighted
    // element that it moves. StepAside comes after it as well, since it judges popups by the
    // elements that are still highlighted.
    ReadScreen();
    FollowHighlight();
    FollowTarget();
    if (_dialog->Owner()->IsActive()) _dialog->MoveToCheapest(CostOfCovering());
    StepAside();
}

}  // namespace ombrik
