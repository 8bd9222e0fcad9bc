#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
class Text;

// A board to try, without a run around it: it sells whatever gears there are.
class Workshop : public Component {
    DESCRIBED_CLASS(Workshop, Component)

public:
    void Fight();
    void Shop();
    void Reroll();  // other offers, for nothing

    void OnFirstFrame() override;
    void Update() override;

private:
    void ShowCoins(float coins);

    void FitCameras();

    Ref<Text> _coinsText;
    Ref<Camera> _battleCamera;
    float _aspect = 0;  // of the screen, as the cameras were fitted to it
};

}  // namespace ombrik
