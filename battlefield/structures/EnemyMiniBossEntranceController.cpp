/*
 * Plays the opening of the ground as a row of phases, each showing its rocks and starting its
 * particles after a delay of its own. Initialize puts the object where the boss stands and returns
 * a task for the caller to wait on, while the cleanup runs on by itself.
 */
#include "battlefield/structures/EnemyMiniBossEntranceController.h"

#include "battlefield/structures/EnemyMiniBossController.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(EnemyMiniBossEntranceController::ActionPhase, Rocks, (FeedbackPlayer, Optional), ExplodeSystem,
         DelayBefore)
DESCRIBE(EnemyMiniBossEntranceController, _allPhases)

void EnemyMiniBossEntranceController::OnCreated() {
    for (const ActionPhase& phase : _allPhases) phase.Rocks->SetActive(false);
}

Task<> EnemyMiniBossEntranceController::Initialize(const EnemyMiniBossController& boss) {
    Owner()->SetPosition(boss.Owner()->Position());
    return StartRoutine(Play()).AsTask();
}

Routine EnemyMiniBossEntranceController::Play() {
    for (const ActionPhase& phase : _allPhases) {
        // The delays add up: 0, 0.5 and 0.3 start the phases at 0, 0.5 and 0.8 seconds.
        if (phase.DelayBefore > 0) co_await wait::Seconds(phase.DelayBefore);
        phase.Rocks->SetActive(true);
        phase.ExplodeSystem->Play();
        if (phase.FeedbackPlayer) phase.FeedbackPlayer->SetActive(true);
    }
    constexpr float stays = 2, fades = 0.5f;
    for (const auto& sprite : Owner()->GetComponentsInChildren<SpriteRenderer>()) {
        Tween::To(sprite, &SpriteRenderer::Color, &SpriteRenderer::SetColor, Color{0, 0, 0, 0}, fades)
            .SetDelay(stays);
    }
    // Nothing waits for the fade, so the task ends here. The sprites stay for 2 seconds, fade for
    // 0.5, and the object goes at 2.5.
    Destroy(Owner(), stays + fades);
}

}  // namespace ombrik
