#pragma once

#include <optional>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class TroopController;

// The health of a boss, which ends in steps: no blow, however strong, takes it below the next one before he has answered
// there. He answers at once, whatever he was doing, by the skill that waits for this share of his health. So strong armies,
// too, meet all that he can do.
class HealthSteps : public Component {
    DESCRIBED_CLASS(HealthSteps, Component)

public:
    void OnCreated() override;

private:
    double Hold(double increment);

    std::vector<double> _steps;  // shares of his health, the highest first
    Ref<TroopController> _unit;
    std::size_t _next = 0;
    std::optional<double> _reachedAt;  // when he came to the next step
};

}  // namespace ombrik
