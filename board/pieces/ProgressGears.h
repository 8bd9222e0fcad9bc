#pragma once

#include "board/gear/GearController.h"
#include "board/grid/GearChains.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/IWorn.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

class WorldText;

// A bar with a number that shows a progress.
class GearProgressBar {
public:
    void Follow(float target01, const Ref<SceneObject>& bar, const Ref<WorldText>& text, bool roundsDown);

private:
    float _value = 0;
};

// Breaks after a certain number of turns in combat.
class GearBreakableController : public GearController, public IWorn {
    DESCRIBED_CLASS(GearBreakableController, GearController)

public:
    ombrik::GearType GearType() const override { return GearType::Producer; }
    bool CanBeFrozen() const override { return true; }
    std::string Peculiarity() const override;
    void PlayBreakSound() const;
    void CountRotation();
    int Wear() const override { return _numberRotations; }
    void SetWear(int wear) override { _numberRotations = wear; }

    void OnFirstFrame() override;
    void Update() override;

protected:
    std::unique_ptr<GearRotationModule> CreateRotationModule() override;
    std::unique_ptr<GearVisualModule> CreateVisualModule() override;
    void StateChanged(GameState state) override;

private:
    Ref<SceneObject> _fillSlider;
    Ref<AudioSourceVariable> _breakSource;
    Ref<WorldText> _fillPercentText;
    Ref<ombrik::Animator> _displayAnim;
    int _numberRotationsRequired = 30;
    int _numberRotations = 0;
    GearProgressBar _progress;
};

// Turns only when spinners with enough power push its chain.
class GearHeavyController : public GearController, public IGearProductionUpdater {
    DESCRIBED_CLASS(GearHeavyController, GearController)

public:
    static constexpr int Order = -10;  // after the spinners, and before the spawners that depend on it

    ombrik::GearType GearType() const override { return GearType::Producer; }
    bool CanBeFrozen() const override { return true; }
    void TriggerPendingValueUpdate() override { _pendingValueUpdate = true; }
    void OnBoardChanged() override { TriggerPendingValueUpdate(); }
    void Check();
    void LetTurn(bool turns);

    struct Standing {
        GearHeavyController* Gear;
        Cell Place;
        bool Turned;  // before
    };
    // Lets those turn for which that layout is strong enough. Some are strong enough only together: they turn, whatever they
    // did before.
    static std::vector<Standing> Settle(const BoardLayout& layout);

    void OnFirstFrame() override;
    void Update() override;
    void LateUpdate() override;

protected:
    std::unique_ptr<GearVariableStateModule> CreateVariableStateModule() override;

private:
    float Weight(const GearChain& chain) const;
    Routine DelayCheck();

    float _requiredWeight = 5;
    Ref<SceneObject> _fillSlider;
    Ref<WorldText> _fillPercentText;
    Ref<SceneObject> _activeObject;
    float _targetProgress01 = 0;
    bool _pendingValueUpdate = true;
    GearProgressBar _progress;
};

// Pays coins at each visit to the shop, once it has been freed from its ice.
class GearSpecialIncomeControlller : public GearController, public IWorn {
    DESCRIBED_CLASS(GearSpecialIncomeControlller, GearController)

public:
    ombrik::GearType GearType() const override { return GearType::Spell; }
    bool CanBeFrozen() const override { return true; }
    void OnPayout();  // called by its animation
    int Wear() const override { return _hasUnfrozen; }
    void SetWear(int wear) override;

    void OnFirstFrame() override;

protected:
    std::unique_ptr<GearVariableStateModule> CreateVariableStateModule() override;
    void StateChanged(GameState state) override;

private:
    void FrozenStatusChanged(bool isFrozen);
    void PayIfDue();

    Ref<SceneObject> _descriptionPopup;
    bool _hasUnfrozen = false;
    int _payout = 0;
};

}  // namespace ombrik
