#pragma once

#include <vector>

#include "board/gear/IFadable.h"
#include "board/gear/IGearHolder.h"
#include "board/grid/Cell.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class FadeGroup;

// Which gears light the glow of their peg.
DESCRIBED_ENUM(PegActivatorType, None, Producer, All)

// One place of the board. It holds a gear, or none.
class GearPeg : public Component, public IGearHolder, public IFadable {
    DESCRIBED_CLASS(GearPeg, Component)

public:
    Announcement<Ref<GearController>> OnGearChanged;  // with the new gear, or null

    Ref<GearController> GearDisplay() const { return _gearDisplay; }
    bool Locked() const { return !_allLockers.empty(); }
    bool IsLockedByOthersThan(const Ref<Object>& owner) const;
    bool IsBehindGate() const;  // and so is its gear, which nobody can reach
    // Each owner counts only once.
    void AddPegLock(const Ref<Object>& owner);
    void RemovePegLock(const Ref<Object>& owner);
    const std::vector<Ref<Object>>& Lockers() const { return _allLockers; }

    Vec3 RestingPosition() const;
    bool IsProductionMultiplierGear() const { return AdditionalProductionMultiplier > 0; }
    // What this place adds to the production of a spawner on it, as a part of the usual one.
    virtual float ProductionBoost() const {
        return AdditionalProductionMultiplier == 1 ? 0 : AdditionalProductionMultiplier;
    }
    void SetHighlightStatus(bool status);
    void RecheckGlow();
    // The gear in the player's hand would come here, or change places with the one that is here.
    void ShowDrop(bool takes, bool swaps);

    Ref<SceneObject> HolderObject() const override { return Owner(); }
    float DefaultRotation() const override { return _defaultRotation; }
    void SetDefaultRotation(float degrees) { _defaultRotation = degrees; }
    float ScaleMultiplier() const override { return _scaleMultiplier; }
    void SetScaleMultiplier(float multiplier) { _scaleMultiplier = multiplier; }
    bool CanBeUsedInSwaps() const override { return true; }
    void RemoveGear(GearController& gear) override;
    void AddGear(GearController& gear) override;
    void Fade(float alpha, float duration) override;

    void OnCreated() override;
    void LateUpdate() override;

    ombrik::Cell Cell;
    bool CanSpawnSpinner = false;
    int Index = 0;
    float AdditionalProductionMultiplier = 1;

    // What the drawing of the board has here besides gears. BoardText writes it again.
    struct Drawing {
        std::string PegWord, PieceWord;
        Ref<SceneObject> Piece;
        Ref<GearController> PieceGear;  // came with the piece
    } Drawn;

protected:
    virtual bool ValidatePegGlow(const Ref<GearController>& gear) const;
    virtual void SelectionChanged(GearController& gear, bool status);

private:
    void SetGlow(bool on);

    Ref<GearController> _gearDisplay;
    float _scaleMultiplier = 1;
    float _defaultRotation = 0;
    std::vector<Ref<Object>> _allLockers;
    Ref<SceneObject> _targetRestingPosition;
    Ref<Animator> _anim;
    std::vector<Ref<SceneObject>> _rotateWithGear;
    Ref<Animator> _hasActiveGearAnimator;
    PegActivatorType _activatorType{};
    Ref<FadeGroup> _fadeGroup;
    Ref<SceneObject> _dropMark, _swapMark;
    bool _gearActive = false;
    Connection _selection;
};

}  // namespace ombrik
