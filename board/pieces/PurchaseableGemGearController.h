#pragma once

#include "board/grid/GearGridController.h"
#include "board/input/GearInputController.h"

namespace ombrik {

class Animator;
class AudioSourceVariable;
class GemTransactionHelper;
class ParticleSystem;

// A cage around a gear, which diamonds open.
class PurchaseableGemGearController : public Component, public ICustomGearInformationReceiver {
    DESCRIBED_CLASS(PurchaseableGemGearController, Component)

public:
    static constexpr int gemCost = 10;
    // So that a tap tells about the gear that it has freed, not about the cage.
    static constexpr int Order = GearInputController::Order - 1;

    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    void FreezeGear(GearController& controller);
    void TryBuy();
    void Detach();
    bool HasPurchased() const { return _hasPurchased; }

    void OnFirstFrame() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroyed() override { Detach(); }

private:
    bool IsPointerNear() const;
    void SetGearFree();

    Ref<GemTransactionHelper> _transactionHelper;
    std::vector<Ref<SceneObject>> _gearGFX;  // turns with the gear
    Ref<Animator> _anim;
    Ref<ParticleSystem> _system;
    Ref<AudioSourceVariable> _source;
    Ref<SceneObject> _scalerTransform;
    Ref<SceneObject> _price;  // what a tap must meet; null: the cage itself
    float _tapRange = 1.5f;
    Ref<GearController> _attachedGear;
    bool _hasBegun = false;
    bool _hasPurchased = false;
    bool _isAttached = true;
};

}  // namespace ombrik
