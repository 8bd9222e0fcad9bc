#pragma once

#include "board/grid/GearGridController.h"
#include "framework/notifications/NotificationEvent.h"

namespace ombrik {

class Animator;
class AudioSourceVariable;
class ParticleSystem;

// Ice around a gear, which doesn't work until it has turned often enough in combat to break it.
class IceGearController : public Component, public ICustomGearInformationReceiver {
    DESCRIBED_CLASS(IceGearController, Component)

public:
    // Puts ice from that template around a gear that stands on the board.
    static Ref<IceGearController> Freeze(const Ref<IceGearController>& iceTemplate, GearController& gear);

    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    void FreezeGear(GearController& controller);
    void FreezeGearFromCombat(GearController& controller);  // until the wave ends, at the latest
    void Break();

    void OnFirstFrame() override;
    void LateUpdate() override;
    void OnDestroyed() override;

private:
    void OnWaveFinished(NotificationEventData data);
    void GearRotated(GearController& gear);
    void ShowCrack(std::size_t stage);

    std::vector<Ref<SceneObject>> _allCrackImages;  // the first one is whole
    Ref<ParticleSystem> _breakSystem, _crackSystem;
    Ref<AudioSourceVariable> _crackSource, _rotateSource;
    Ref<Animator> _anim;
    Ref<SceneObject> _scalerTransform;
    int _rotationsNeeded = 60;
    Ref<GearController> _attachedGear;
    std::size_t _crackOn = 0;
    int _rotationCrack = 1;
    int _rotationCrackMax = 0;
};

}  // namespace ombrik
