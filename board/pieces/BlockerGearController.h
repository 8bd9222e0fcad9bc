#pragma once

#include "board/grid/GearGridController.h"
#include "board/grid/IWorn.h"

namespace ombrik {

DESCRIBED_ENUM(BlockerRotation, None, Clockwise, AntiClockwise)

// Holds a gear on its peg and keeps it from turning with its neighbour on one side. That side may change with each visit to
// the shop.
class BlockerGearController : public Component, public ICustomGearInformationReceiver, public IWorn {
    DESCRIBED_CLASS(BlockerGearController, Component)

public:
    using RotationType = BlockerRotation;

    // The id of a gear, a side and a way to turn.
    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    // Copies these three to the clipboard, written as in a cell's text.
    static void GenerateInformation(const ombrik::ScriptableGear& gear, MotionBlockDirection blockDirection,
                                    RotationType rotationType);
    void SetDirection(MotionBlockDirection direction, bool instant);
    int Wear() const override { return static_cast<int>(_currentDirection); }
    void SetWear(int wear) override { SetDirection(static_cast<MotionBlockDirection>(wear), true); }

    void LateUpdate() override;
    void OnDestroyed() override;

private:
    void StateChanged(GameState state);
    void GearChanged(Ref<GearController> gear);

    OrderedMap<MotionBlockDirection, float> _allDirectionAngles;  // in degrees
    Ref<SceneObject> _scalerRootTransform;
    Ref<GearController> _attachedGear;
    MotionBlockDirection _currentDirection{};
    float _rotationCurrent = 0, _rotationTarget = 0;
    int _quarterTurns = 0;  // at each visit; clockwise ones are positive
};

}  // namespace ombrik
