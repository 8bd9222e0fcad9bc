#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/names/ItemNames.h"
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
class TutorialWorldFinger;

DESCRIBED_ENUM(FingerType, Show, Click, Idle)

// Which finger points, and how it lies beside its target.
struct Finger {
    FingerType Type = FingerType::Show;
    Vec3 Position{};  // from the middle of the target, in units of the canvas
    Vec3 Rotation{};  // in degrees
    Vec3 Scale{1, 1, 1};
    bool IsAttached = false;  // moves and turns with the target; otherwise it stays where that came to rest
};

// The tutorial's layer above the game's own UI: fingers, highlighted elements before a dark screen, the blocker that keeps the
// player from touching anything, and what lessons say and show.
//
// While a popup is open with which the lesson has nothing to do, fingers, dark screen and blocker step aside.
class TutorialUISystem : public Singleton<TutorialUISystem> {
    DESCRIBED_CLASS(TutorialUISystem, Singleton<TutorialUISystem>)

public:
    // Replaces the finger that is shown. It can't be seen while its target can't.
    void ShowFinger(const Finger& finger, const Ref<SceneObject>& target);
    void HideFinger();
    Ref<SceneObject> GetFinger(FingerType type) const;

    // The elements come before the dark screen, 0.1 seconds later, and those of the call before go back.
    void Highlight(const std::vector<Ref<SceneObject>>& elements, bool withBackground = true);
    void Highlight(const std::vector<Ref<SceneObject>>& elements, float backgroundAlpha);
    // Without `resetElements` they stay where they are.
    void HideHighlight(bool hideOverlay, bool resetElements);

    // While it is on, nothing below can be touched but the gears of the board, which have locks of their own.
    void ToggleInteractionBlocker(bool isOn);
    bool IsBlocking() const;  // now: it may have stepped aside
    // The blocker of a lesson that belongs into the lobby: a run that begins all the same ends it.
    void BlockLobby();
    bool IsLobbyBlocked() const { return _isLobbyBlocked; }
    // Colours the blocker, and shows it.
    Tween FadeScreen(Color color, float seconds);
    Tween ClearScreenFade(float seconds);

    // Takes away all that could keep the player from playing on, when a lesson is broken off.
    void Release();

    // Opens the speech box, with the face of that gear.
    void Say(ItemNames character, const std::string& text, const DialogOptions& options = {});
    Ref<ombrik::Dialog> Dialog() const { return _dialog; }
    Ref<TutorialLetterboxView> Letterbox() const { return _letterbox; }
    Ref<TutorialWorldFinger> WorldFinger() const { return _worldFinger; }
    Ref<TutorialInstructionText> Instruction() const { return _instruction; }

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    // An element before the dark screen, and where it belongs.
    struct OverlayData {
        Ref<SceneObject> Object, Parent;
        Ref<SceneObject> Place;  // keeps its place among its siblings
        Vec3 Position, Scale;    // local ones
        Quaternion Rotation;
        RectShape Shape;
        Vec3 SeenPosition;  // of the place, when the element was put there
        Vec2 SeenSize;

        bool HasHome() const;  // which can be seen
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
    void KeepDialogClear();

    Ref<SceneObject> _root;
    Ref<Image> _interactionBlockerOverlay;
    Ref<Image> _overlay;
    Color _overlayColor{0, 0, 0, 0.7f};
    Ref<SceneObject> _clickFinger, _showFinger, _idleFinger;
    Ref<CanvasGroup> _guard;    // around blocker and dark screen
    Ref<CanvasGroup> _fingers;  // around those
    Ref<CanvasGroup> _speech;   // around the dialog
    Ref<ombrik::Dialog> _dialog;
    Ref<AudioSourceVariable> _voice;            // of whoever speaks there
    Ref<AudioSource> _learned;                  // at the end of a lesson
    OrderedMap<ItemNames, Ref<Sprite>> _faces;  // others show their icon
    Ref<TutorialLetterboxView> _letterbox;
    Ref<TutorialWorldFinger> _worldFinger;
    Ref<TutorialInstructionText> _instruction;

    std::vector<OverlayData> _overlayDatas;
    std::vector<OverlayData> _leftOnOverlay;  // for good, as long as their home is there
    Tween _comingHighlight, _fade;
    bool _isLobbyBlocked = false;
    std::optional<Color> _blockerRestColor;

    Ref<SceneObject> _currentFinger, _parent;  // which it points at
    Finger _look;
    Vec2 _parentPlace;  // on the screen
    Quaternion _parentTurn;
    double _atRestSince = 0;
    Vec2 _screen;
    std::vector<WrittenThing> _written;  // on the screen, when it was read last
    double _readsAgainAt = 0;
    double _foreignSince = -1;
    std::string _textBefore;  // the dialog's, when that popup came
};

}  // namespace ombrik
