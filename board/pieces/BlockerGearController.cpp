#include "board/pieces/BlockerGearController.h"

#include <algorithm>
#include <array>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearPeg.h"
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

DESCRIBE(BlockerGearController, _allDirectionAngles, _scalerRootTransform)

namespace {

constexpr std::array Clockwise{MotionBlockDirection::Up, MotionBlockDirection::Right,
                               MotionBlockDirection::Down, MotionBlockDirection::Left};

}  // namespace

void BlockerGearController::InformationReceived(const std::vector<std::string>& information,
                                                GearPeg& targetPeg, bool) {
    const bool isWhole = information.size() == 3;
    const auto direction = isWhole ? EnumFromName<MotionBlockDirection>(information[1], true) : std::nullopt;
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
    targetPeg.OnGearChanged.Add(this, &BlockerGearController::GearChanged);
    if (!BoardPiece::SpawnHeldGear(*this, information[0], targetPeg, information)) return;
    _quarterTurns = *rotation == RotationType::None ? 0 : *rotation == RotationType::Clockwise ? 1 : -1;
    SetDirection(*direction, true);
    GameStateManager::Instance()->OnStateChanged.Add(this, &BlockerGearController::StateChanged);
}

void BlockerGearController::GenerateInformation(const ScriptableGear& gear,
                                                MotionBlockDirection blockDirection,
                                                RotationType rotationType) {
    Device::SetClipboard(gear.ID + "," + NameOf(blockDirection) + "," + NameOf(rotationType));
}

void BlockerGearController::GearChanged(Ref<GearController> gear) {
    _attachedGear = gear;
    if (!gear) return;
    gear->LockModule().AddLock(this, LockType::PermanentLocked, true, true);
    SetDirection(_currentDirection, true);
}

void BlockerGearController::SetDirection(MotionBlockDirection direction, bool instant) {
    if (_attachedGear) {
        _attachedGear->LockModule().RemoveMovementBlocker(_currentDirection);
        _attachedGear->LockModule().AddMovementBlocker(direction);
    }
    _currentDirection = direction;
    const auto angle = _allDirectionAngles.find(direction);
    _rotationTarget = angle == _allDirectionAngles.end() ? 0 : angle->second;
    if (instant) {
        _rotationCurrent = _rotationTarget;
        Owner()->SetRotation(Quaternion::FromEuler({0, 0, _rotationCurrent}));
    }
    GearGridController::Instance()->GearChanged(_attachedGear);
}

void BlockerGearController::StateChanged(GameState state) {
    const auto side = std::ranges::find(Clockwise, _currentDirection);
    // Only a blocker with exactly one blocked side can be turned.
    if (state != GameState::Store || !_attachedGear || _quarterTurns == 0 || side == Clockwise.end()) return;
    const auto next = (side - Clockwise.begin() + _quarterTurns + 4) % 4;
    SetDirection(Clockwise[static_cast<std::size_t>(next)], false);
}

void BlockerGearController::LateUpdate() {
    if (!_attachedGear) return;
    BoardPiece::FollowScale(_scalerRootTransform, *_attachedGear);
    if (_rotationCurrent == _rotationTarget) return;
    const float way = _rotationTarget - _rotationCurrent;
    _rotationCurrent =
        std::abs(way) < 0.1f ? _rotationTarget : _rotationCurrent + way * Clamp01(8 * Clock::DeltaTime());
    Owner()->SetRotation(Quaternion::FromEuler({0, 0, _rotationCurrent}));
}

void BlockerGearController::OnDestroyed() {
    if (!_attachedGear) return;
    _attachedGear->OnBoardChanged();
    _attachedGear->VariableStateModule().CheckVariableStates();
}

}  // namespace ombrik
