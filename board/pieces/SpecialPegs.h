#pragma once

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/IWorn.h"
#include "board/pieces/BoardPiece.h"

namespace ombrik {

class BoostController;
class IceGearController;
class ParticleSystem;
class PowerBuffController;
class Rigidbody;
class SpriteRenderer;

// The explanation of a special peg, which a tap opens.
class PegWarningController : public Component {
    DESCRIBED_CLASS(PegWarningController, Component)

public:
    void OnCreated() override { _taps.Watch(*Owner()); }
    void Update() override;

private:
    Ref<SceneObject> _pegWarningObject;
    TapDetector _taps;
};

// A peg that does something special from a given fight on, and warns of it.
class SpecialPegController : public GearPeg, public ICustomGearInformationReceiver, public IWorn {
    DESCRIBED_CLASS(SpecialPegController, GearPeg)

public:
    // The text holds the number of that fight, counted from 0.
    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    int Wear() const override { return _isActive; }
    void SetWear(int wear) override { SetStatus(wear != 0); }

    void OnCreated() override;
    void OnFirstFrame() override;
    bool IsActive() const { return _isActive; }

    int WaveToActivate = 0;

protected:
    virtual void StateChanged(GameState state) = 0;
    static int CurrentFight();
    virtual void SetStatus(bool isActive);

    bool ValidatePegGlow(const Ref<GearController>& gear) const override;
    void SelectionChanged(GearController& gear, bool status) override;

private:
    bool IsExplained() const;  // because another peg of its kind was explained

    Ref<SceneObject> _activeObject;  // shown in place of the usual peg
    Ref<SpriteRenderer> _rendererForBasePeg;
    Ref<PegWarningController> _pegWarningObject;
    Ref<SceneObject> _warningObject;  // shown once
    bool _isActive = false;
};

// Falls away at the next visit to the shop, and its gear with it.
class FallingPegController : public SpecialPegController {
    DESCRIBED_CLASS(FallingPegController, SpecialPegController)

public:
    void KillThis();

protected:
    void StateChanged(GameState state) override;

private:
    Ref<Rigidbody> _rb;  // the part that is seen falling
};

// Freezes its gear at the start of each fight.
class FrostyPegController : public SpecialPegController {
    DESCRIBED_CLASS(FrostyPegController, SpecialPegController)

public:
    void FreezeThis();

protected:
    void StateChanged(GameState state) override;

private:
    Ref<IceGearController> _iceGearPrefab;
    Ref<ParticleSystem> _snowBurstSystem;
};

// Lets its gear produce more.
class PowerPegController : public SpecialPegController {
    DESCRIBED_CLASS(PowerPegController, SpecialPegController)

public:
    float ProductionBoost() const override;
    void OnCreated() override;

protected:
    void StateChanged(GameState state) override;
    void SetStatus(bool isActive) override;

private:
    void OnOnGearChanged(Ref<GearController> gear);

    Ref<PowerBuffController> _powerBuffController;
    Ref<BoostController> _activeBuffController;
    Ref<GearController> _previousGearController;
};

}  // namespace ombrik
