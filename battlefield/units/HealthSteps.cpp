#include <algorithm>
#include <optional>
#include <vector>

#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The health of a boss, which ends in steps: no blow, however strong, takes it below the next one before he has answered
// there. He answers at once, whatever he was doing, by the skill that waits for this share of his health. So strong armies,
// too, meet all that he can do.
class HealthSteps : public Component {
    DESCRIBED_CLASS(HealthSteps, Component)

public:
    void OnCreated() override {
        _unit = Owner()->GetComponent<TroopController>();
        Owner()->GetComponent<TroopHealthController>()->HealPassthroughOverride = [this](double increment) {
            return Hold(increment);
        };
    }

private:
    double Hold(double increment) {
        constexpr double patience = 3;  // seconds; whoever is stunned for longer misses his moment
        const auto& health = *_unit->HealthController;
        for (; _next < _steps.size(); ++_next, _reachedAt.reset()) {
            const double room = health.Health() - _steps[_next] * health.MaxHealth();
            if (room + increment > 0) return increment;
            if (!_reachedAt) {
                _reachedAt = Clock::Time();
                _unit->CancelSkill();
                _unit->WakeAIModule();
            }
            if (Clock::Time() - *_reachedAt < patience) return -std::max(room, 0.0);
        }
        return increment;
    }

    std::vector<double> _steps;  // shares of his health, the highest first
    Ref<TroopController> _unit;
    std::size_t _next = 0;
    std::optional<double> _reachedAt;  // when he came to the next step
};
DESCRIBE(HealthSteps, _steps)

}  // namespace ombrik
