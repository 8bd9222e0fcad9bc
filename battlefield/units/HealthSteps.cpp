#include "battlefield/units/HealthSteps.h"

#include <algorithm>

#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(HealthSteps, _steps)

void HealthSteps::OnCreated() {
    _unit = Owner()->GetComponent<TroopController>();
    Owner()->GetComponent<TroopHealthController>()->HealPassthroughOverride = [this](double increment) {
        return Hold(increment);
    };
}

double HealthSteps::Hold(double increment) {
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

}  // namespace ombrik
