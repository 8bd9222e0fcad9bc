#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class SceneObject;

// A gift of gems for players whose progress comes from the game's earlier version.
class CompensationService {
public:
    static constexpr double WelcomeAmount = 300;
    static constexpr double PackCompensation = 750;  // for each of two packs
    static constexpr int GemsPerMiniGear = 2;

    static bool CanCompensate();
    static double GetCompensationAmount();
    // Gives it once. The gems fly from the target, or from the middle of the screen.
    static void Compensate(Ref<SceneObject> target = nullptr);
};

}  // namespace ombrik
