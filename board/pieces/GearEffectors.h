#pragma once

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "board/grid/IWorn.h"

namespace ombrik {

class IceGearController;

// Does something to all gears of a row or a column in one phase
// of the game, and may move to another row or column in another.
class GearEffectorController : public Component, public ICustomGearInformationReceiver, public IWorn {
    DESCRIBED_CLASS(GearEffectorController, Component)

public:
    enum class EffectorDirection { Column, Row };
    enum class EffectorMotion { None, Random, Increment, Deincrement };

    // Direction, the phase of its effect, its motion, the phase in which it moves, and the row or column.
    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    static std::string GenerateCustomInformation(EffectorDirection direction, GameState application,
                                                 EffectorMotion motion, GameState motionApplication,
                                                 int index);
    std::vector<Ref<GearPeg>> GetCurrentPegs() const;
    int Wear() const override { return _attachmentIndex; }
    void SetWear(int wear) override;

protected:
    virtual void ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) = 0;
    virtual void RevertEffect(const std::vector<Ref<GearPeg>>& pegs) = 0;

private:
    void MovePosition();
    void WrapIndex();
    int NumberOfPlaces() const;

    EffectorDirection _effectorDirection{};
    GameState _effectorApplication{};
    EffectorMotion _effectorMotion{};
    GameState _effectorMotionApplication{};
    int _attachmentIndex = 0;
};

class GearEffectorBoostController : public GearEffectorController {
    DESCRIBED_CLASS(GearEffectorBoostController, GearEffectorController)

protected:
    void ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) override;
    void RevertEffect(const std::vector<Ref<GearPeg>>& pegs) override;

private:
    float _productionMultiplierAddition = 0.5f;
};

class GearEffectorFreezeController : public GearEffectorController {
    DESCRIBED_CLASS(GearEffectorFreezeController, GearEffectorController)

protected:
    void ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) override;
    void RevertEffect(const std::vector<Ref<GearPeg>>& pegs) override;

private:
    Ref<IceGearController> _iceGearPrefab;
    std::vector<Ref<IceGearController>> _allIceGears;
};

}  // namespace ombrik
