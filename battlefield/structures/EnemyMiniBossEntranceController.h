#pragma once

#include <vector>

#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace ombrik {

class EnemyMiniBossController;
class ParticleSystem;

// The ground bursts open where a mini-boss comes out.
class EnemyMiniBossEntranceController : public Component {
    DESCRIBED_CLASS(EnemyMiniBossEntranceController, Component)

public:
    struct ActionPhase {
        DESCRIBED_RECORD(ActionPhase)
        Ref<SceneObject> Rocks;           // shown from the moment when the ground bursts
        Ref<SceneObject> FeedbackPlayer;  // plays when it is switched on
        Ref<ParticleSystem> ExplodeSystem;
        float DelayBefore = 0;
    };

    // Ends when all phases have played. The object destroys itself a little later.
    Task<> Initialize(const EnemyMiniBossController& boss);

    void OnCreated() override;

private:
    Routine Play();

    std::vector<ActionPhase> _allPhases;
};

}  // namespace ombrik
