#pragma once

#include <vector>

#include "common/utility/Singleton.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class Animator;
class GearController;
class WorldText;

// Where the player sells gears. It is only there while one of the board is in the player's hand.
class GearSellingController : public Singleton<GearSellingController> {
    DESCRIBED_CLASS(GearSellingController, Singleton<GearSellingController>)

public:
    void HeldGearChanged(const Ref<GearController>& gear);  // null for none
    void SetHoveringStatus(bool status);
    void OnSell();
    void Toggle(bool isOn);

    bool Locked() const { return _locked; }
    void SetLocked(bool isLocked);

    void OnFirstFrame() override { HeldGearChanged(nullptr); }

private:
    void StartHiding();
    void CompleteHide();

    Ref<WorldText> _displayCostText;
    Ref<Animator> _anim;
    Ref<SceneObject> _content;
    std::vector<Ref<SceneObject>> _contentToHide;  // gives it room
    float _hideDuration = 0.3f;
    Tween _hiding;
    bool _sellingStatus = false;
    bool _locked = false;
};

}  // namespace ombrik
