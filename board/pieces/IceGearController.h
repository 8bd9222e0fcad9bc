#pragma once

#include "board/grid/GearGridController.h"
#include "board/grid/IWorn.h"
#include "framework/notifications/NotificationEvent.h"

namespace ombrik {

class Animator;
class AudioSourceVariable;
class ParticleSystem;

// Ice around a gear, which doesn't work until it has turned often enough in combat to break it.
class IceGearController : public Component, public ICustomGearInformationReceiver, public IWorn {
    DESCRIBED_CLASS(IceGearController, Component)

public:
    // Puts ice from that template around a gear that stands on the board.
    static Ref<IceGearController> Freeze(const Ref<IceGearController>& iceTemplate, GearController& gear);

    void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                             bool allowMovement) override;
    void FreezeGear(GearController& controller);
    void FreezeGearFromCombat(GearController& controller);  // until the wave ends, at the latest
    void Break();
    int Wear() const override { return _rotations; }  // turns in combat
    void SetWear(int wear) override;

    void OnFirstFrame() override;
    void LateUpdate() override;
    void OnDestroyed() override;

private:
    void OnWaveFinished(NotificationEventData data);
    void GearRotated(GearController& gear);
    std::size_t Stage() const;  // the index of the picture that shows how far it is
    void ShowCracks();

    std::vector<Ref<SceneObject>> _allCrackImages;  // the first one is whole
    Ref<ParticleSystem> _breakSystem, _crackSystem;
    Ref<AudioSourceVariable> _crackSource, _rotateSource;
    Ref<Animator> _anim;
    Ref<SceneObject> _scalerTransform;
    int _rotationsNeeded = 60;
    Ref<GearController> _attachedGear;
    int _rotations = 0;  // so far
};

}  // namespace ombrik
