/*
 * Reads a cell's text to put a locked gear on a peg and keeps a side of it blocked.
 * InformationReceived checks the text before it changes anything, then listens to the peg, spawns
 * the gear and listens to the game state. The peg's event brings the gear to GearChanged, which
 * locks it. Each change to the Store state may move the blocked side through SetDirection, and
 * LateUpdate lets the picture follow.
 */
#include <algorithm>
#include <array>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/IWorn.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/pieces/BoardPiece.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Suggestion.h"
#include "platform/system/Device.h"

namespace ombrik {

namespace {

// The order matters: one step forward in this array is a clockwise quarter turn.
constexpr std::array Clockwise{MotionBlockDirection::Up, MotionBlockDirection::Right,
                               MotionBlockDirection::Down, MotionBlockDirection::Left};

}  // namespace

DESCRIBED_ENUM(BlockerRotation, None, Clockwise, AntiClockwise)

// Holds a gear on its peg and keeps it from turning with its neighbour on one side. That side may change with each visit to
// the shop.
class BlockerGearController : public Component, public ICustomGearInformationReceiver, public IWorn {
    DESCRIBED_CLASS(BlockerGearController, Component)

public:
    using RotationType = BlockerRotation;

    // The id of a gear, a side and a way to turn.
    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg, bool) override {
        // With any other number of parts both values below stay empty, and the text is refused
        // without a suggestion, as parts 1 and 2 may not exist.
        const bool isWhole = information.size() == 3;
        const auto direction =
            isWhole ? EnumFromName<MotionBlockDirection>(information[1], true) : std::nullopt;
        const auto rotation = isWhole ? EnumFromName<RotationType>(information[2], true) : std::nullopt;
        if (!direction || !rotation) {
            std::string suggestion;
            if (isWhole && !direction)
                suggestion = DidYouMean(information[1], EnumerationOf(MotionBlockDirection{}).Names());
            else if (isWhole)
                suggestion = DidYouMean(information[2], EnumerationOf(RotationType{}).Names());
            BoardPiece::Refuse(
                *this, information,
                "Information validation failed: {0} | {1} | {2} | Expected a gear, a side and a turn!",
                suggestion);
            return;
        }
        // Must come before the spawning: _attachedGear is set only in GearChanged, which would
        // otherwise miss the gear's arrival.
        targetPeg.OnGearChanged.Add(this, &BlockerGearController::GearChanged);
        if (!BoardPiece::SpawnHeldGear(*this, information[0], targetPeg, information)) return;
        _quarterTurns = *rotation == RotationType::None ? 0 : *rotation == RotationType::Clockwise ? 1 : -1;
        // If the gear has already arrived, GearChanged has blocked the default side; this takes
        // that off and blocks the one from the text.
        SetDirection(*direction, true);
        GameStateManager::Instance()->OnStateChanged.Add(this, &BlockerGearController::StateChanged);
    }
    // Copies these three to the clipboard, written as in a cell's text.
    static void GenerateInformation(const ScriptableGear& gear, MotionBlockDirection blockDirection,
                                    RotationType rotationType) {
        Device::SetClipboard(gear.ID + "," + NameOf(blockDirection) + "," + NameOf(rotationType));
    }
    void SetDirection(MotionBlockDirection direction, bool instant) {
        if (_attachedGear) {
            // _currentDirection must still hold the old side here. If the same side comes again,
            // it is removed and added, and so stays blocked.
            _attachedGear->LockModule().RemoveMovementBlocker(_currentDirection);
            _attachedGear->LockModule().AddMovementBlocker(direction);
        }
        _currentDirection = direction;
        const auto angle = _allDirectionAngles.find(direction);
        // A direction without an entry is shown at 0 degrees.
        _rotationTarget = angle == _allDirectionAngles.end() ? 0 : angle->second;
        // Only the picture can lag behind: the block itself has already moved, and LateUpdate
        // turns the picture to its target.
        if (instant) {
            _rotationCurrent = _rotationTarget;
            Owner()->SetRotation(Quaternion::FromEuler({0, 0, _rotationCurrent}));
        }
        GearGridController::Instance()->GearChanged(_attachedGear);
    }
    // The blocked side serves as the wear, so SetWear expects a number that Wear has returned.
    int Wear() const override { return static_cast<int>(_currentDirection); }
    void SetWear(int wear) override { SetDirection(static_cast<MotionBlockDirection>(wear), true); }

    void LateUpdate() override {
        if (!_attachedGear) return;
        BoardPiece::FollowScale(_scalerRootTransform, *_attachedGear);
        if (_rotationCurrent == _rotationTarget) return;
        const float way = _rotationTarget - _rotationCurrent;
        // At 0.025 seconds a frame covers a fifth of the way, so 90 degrees become 72. Below 0.1
        // degrees it snaps, and the comparison above ends the turning.
        _rotationCurrent =
            std::abs(way) < 0.1f ? _rotationTarget : _rotationCurrent + way * Clamp01(8 * Clock::DeltaTime());
        Owner()->SetRotation(Quaternion::FromEuler({0, 0, _rotationCurrent}));
    }
    void OnDestroyed() override {
        if (!_attachedGear) return;
        _attachedGear->OnBoardChanged();
        // Checked at once, without waiting for the gear's next late tick.
        _attachedGear->VariableStateModule().CheckVariableStates();
    }

private:
    void StateChanged(GameState state) {
        const auto side = std::ranges::find(Clockwise, _currentDirection);
        // Only a blocker with exactly one blocked side can be turned.
        if (state != GameState::Store || !_attachedGear || _quarterTurns == 0 || side == Clockwise.end())
            return;
        // The added 4 keeps the index from being negative: anticlockwise from Up gives (0 - 1 + 4)
        // % 4 = 3, which is Left, and clockwise from Left gives 8 % 4 = 0, which is Up.
        const auto next = (side - Clockwise.begin() + _quarterTurns + 4) % 4;
        SetDirection(Clockwise[static_cast<std::size_t>(next)], false);
    }
    void GearChanged(Ref<GearController> gear) {
        // Stored before the null check, so that a peg which loses its gear also clears it here,
        // and LateUpdate and StateChanged then do nothing.
        _attachedGear = gear;
        if (!gear) return;
        gear->LockModule().AddLock(this, LockType::PermanentLocked, true, true);
        SetDirection(_currentDirection, true);
    }

    OrderedMap<MotionBlockDirection, float> _allDirectionAngles;  // in degrees
    Ref<SceneObject> _scalerRootTransform;
    Ref<GearController> _attachedGear;
    MotionBlockDirection _currentDirection{};
    float _rotationCurrent = 0, _rotationTarget = 0;
    int _quarterTurns = 0;  // at each visit; clockwise ones are positive
};
DESCRIBE(BlockerGearController, _allDirectionAngles, _scalerRootTransform)

}  // namespace ombrik
