#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "common/names/ItemId.h"
#include "common/utility/Singleton.h"
#include "framework/widgets/Dialog.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/data/OrderedMap.h"
#include "platform/motion/Tween.h"
#include "platform/ui/RectTransform.h"
#include "tutorial/pointing/WrittenThings.h"

namespace ombrik {

class AudioSource;
class AudioSourceVariable;
class CanvasGroup;
class Image;
class Sprite;
class TutorialInstructionText;
class TutorialLetterboxView;
class TutorialReminder;
class TutorialWorldFinger;

DESCRIBED_ENUM(FingerType, Show, Click, Idle)

// The picture of the finger that points at something, and its place beside the target.
struct Finger {
    FingerType Type = FingerType::Show;
    Vec3 Position{};  // relative to the middle of the target, in units of the canvas
    Vec3 Rotation{};  // in degrees
    Vec3 Scale{1, 1, 1};
    bool IsAttached = false;  // moves and turns with the target; else it comes once the target stands still
};

// The tutorial's layer above the game's UI: fingers, highlighted elements in front of a dark screen, the
// blocker that prevents all touches, and the texts and pictures of lessons.
//
// While a popup is open that doesn't belong to the lesson, fingers, dark screen and blocker are hidden.
class TutorialUISystem : public Singleton<TutorialUISystem> {
    DESCRIBED_CLASS(TutorialUISystem, Singleton<TutorialUISystem>)

public:
    // Replaces the present finger. It is hidden while its target is.
    void ShowFinger(const Finger& finger, const Ref<SceneObject>& target);
    void HideFinger();
    // For whoever presses something else: the finger jumps, and a text beside that touch says why nothing happens.
    void Beckon(Vec2 touch);
    Ref<SceneObject> GetFinger(FingerType type) const;

    // Moves the elements in front of the dark screen, after 0.1 seconds. Elements of the call before are moved back.
    void Highlight(const std::vector<Ref<SceneObject>>& elements, bool withBackground = true);
    void Highlight(const std::vector<Ref<SceneObject>>& elements, float backgroundAlpha);
    // Without `resetElements` the elements stay in front.
    void HideHighlight(bool hideOverlay, bool resetElements);

    // While it is on, the player can only touch the gears of the board, which have their own locks.
    void ToggleInteractionBlocker(bool isOn);
    bool IsBlocking() const;  // whether it is on and not hidden because of a popup
    // Blocks input for a lesson in the lobby. If a run begins all the same, the blocker is removed.
    void BlockLobby();
    bool IsLobbyBlocked() const { return _isLobbyBlocked; }
    // Colours the blocker, and shows it.
    Tween FadeScreen(Color color, float seconds);
    Tween ClearScreenFade(float seconds);

    // Removes everything that could keep the player from playing, when a lesson is aborted.
    void Release();

    // Opens the speech box with the face of that gear's unit.
    void Say(ItemNames character, const std::string& text, const DialogOptions& options = {});
    // What its present text is about: the box lies beside that.
    void KeepInSight(std::vector<Ref<SceneObject>> elements) { _spokenOf = std::move(elements); }
    Ref<ombrik::Dialog> Dialog() const { return _dialog; }
    Ref<TutorialLetterboxView> Letterbox() const { return _letterbox; }
    Ref<TutorialWorldFinger> WorldFinger() const { return _worldFinger; }
    Ref<TutorialInstructionText> Instruction() const { return _instruction; }

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    // An element in front of the dark screen, and its original place.
    struct OverlayData {
        Ref<SceneObject> Object, Parent;
        Ref<SceneObject> Place;  // takes its place among its siblings meanwhile
        Vec3 Position, Scale;    // local ones
        Quaternion Rotation;
        RectShape Shape;
        Vec3 SeenPosition;  // where that place was on the screen when the element was moved
        Vec2 SeenSize;

        bool HasHome() const;  // whether the original place exists and is visible
        void Leave(const Ref<SceneObject>& overlay);
        void Return() const;
        void Follow();
    };

    void PutBack();
    void FollowHighlight();
    void FollowTarget();
    bool IsPopupForeign() const;
    void StepAside();
    void ReadScreen();
    std::function<float(const Rect&)> CostOfCovering() const;

    Ref<SceneObject> _root;
    Ref<Image> _interactionBlockerOverlay;
    Ref<Image> _overlay;
    Color _overlayColor{0, 0, 0, 0.7f};
    Ref<SceneObject> _clickFinger, _showFinger, _idleFinger;
    Ref<CanvasGroup> _guard;    // contains blocker and dark screen
    Ref<CanvasGroup> _fingers;  // contains the fingers
    Ref<CanvasGroup> _speech;   // contains the dialog
    Ref<ombrik::Dialog> _dialog;
    Ref<AudioSourceVariable> _voice;  // the voice of the speaking character
    Ref<AudioSource> _learned;        // played at the end of a lesson that has shown something
    bool _hasTaught = false;
    OrderedMap<ItemNames, Ref<Sprite>> _faces;  // gears without one show their icon
    Ref<TutorialLetterboxView> _letterbox;
    Ref<TutorialWorldFinger> _worldFinger;
    Ref<TutorialInstructionText> _instruction;
    Ref<TutorialReminder> _reminder;

    std::vector<OverlayData> _overlayDatas;
    std::vector<OverlayData> _leftOnOverlay;  // on purpose, until their original place is destroyed
    std::vector<Ref<SceneObject>> _comingElements;
    std::vector<Ref<SceneObject>> _spokenOf;
    Tween _comingHighlight, _fade;
    bool _isLobbyBlocked = false;
    std::optional<Color> _blockerRestColor;

    Ref<SceneObject> _currentFinger, _parent;  // the second is its target
    Finger _look;
    Vec2 _parentPlace;  // the target's place on the screen
    Quaternion _parentTurn;
    double _atRestSince = 0;
    Vec2 _screen;
    std::vector<WrittenThing> _written;  // texts and buttons on the screen, when it was last read
    double _readsAgainAt = 0;
    double _foreignSince = -1;
    std::string _textBefore;  // the dialog's text when the foreign popup opened
};

}  // namespace ombrik
