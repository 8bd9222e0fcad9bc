/*
 * Leads a mini-boss from a hidden start to his end. OnCreated hides him, and the first frame
 * starts Enter, which waits, lets the entrance play, and only then begins his music, shows him and
 * announces him. EndMusic undoes the change of music and is reached both from his death and from
 * the destruction of his object. Two static flags carry what happened beyond the life of a single
 * boss.
 */
#include "battlefield/structures/EnemyMiniBossController.h"

#include "battlefield/effects/Players.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/GameplayMusicController.h"
#include "battlefield/structures/EnemyMiniBossEntranceController.h"
#include "battlefield/structures/MiniBossSpottedCanvasController.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopHealthController.h"
#include "battlefield/units/TroopMovementController.h"
#include "framework/popups/Popup.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(EnemyMiniBossController, _headSprite, _headSpottedSprite, _headSpawnTransform, _startingDelay,
         _entranceController, _rootDisplayObject, _rootShadowObject, _bossMusic, _dieSoundEffect)

bool EnemyMiniBossController::MiniBossThisWave = true;
bool EnemyMiniBossController::MiniBossDefeatedThisWave = false;

namespace {

const ResetHook reset([] {
    EnemyMiniBossController::MiniBossThisWave = true;
    EnemyMiniBossController::MiniBossDefeatedThisWave = false;
});

}  // namespace

void EnemyMiniBossController::OnCreated() {
    EnemyStructureController::OnCreated();
    MiniBossDefeatedThisWave = false;
    Show(false);
    GameStateManager::Instance()->OnStateChanged.Add(this, &EnemyMiniBossController::OnGameStateChanged);
}

void EnemyMiniBossController::OnGameStateChanged(GameState state) {
    if (state != GameState::Store) return;
    // Listens only until the first change to Store, so a boss sets the flag once at most.
    GameStateManager::Instance()->OnStateChanged.Remove(this, &EnemyMiniBossController::OnGameStateChanged);
    MiniBossThisWave = true;
}

void EnemyMiniBossController::Show(bool isVisible) {
    _rootDisplayObject->SetActive(isVisible);
    _rootShadowObject->SetActive(isVisible);
}

void EnemyMiniBossController::OnFirstFrame() {
    EnemyStructureController::OnFirstFrame();
    StartRoutine(Enter());
}

Routine EnemyMiniBossController::Enter() {
    const auto movement = Owner()->GetComponent<TroopMovementController>();
    // Set before the first wait, so that he doesn't walk while nobody can see him. The same key,
    // this, lifts it after he is shown.
    if (movement) movement->AddMovementBlocker(this);
    co_await wait::Seconds(_startingDelay);
    // Goes on only when all phases of the entrance have played, so he appears out of ground that
    // is already open.
    co_await Instantiate(_entranceController)->Initialize(*this);
    GameplayMusicController::Instance()->Mute();
    // Without a parent the music doesn't go down with the boss, which leaves it time to fade out.
    _bossMusic->Owner()->SetParent(nullptr);
    _bossMusic->Play();
    Show(true);
    if (movement) movement->RemoveMovementBlocker(this);
    Popup::New<MiniBossSpottedCanvasController>().OnOpen(
        [head = _headSpottedSprite](auto& popup) { popup.Initialize(head); });
    Owner()->GetComponent<TroopAnimationController>()->Hit();
}

void EnemyMiniBossController::OnKilled(TroopHealthController& health) {
    EnemyStructureController::OnKilled(health);
    // Read again after the base class has run: with health above zero the fight isn't over, and
    // the music goes on.
    if (health.Health() > 0) return;
    LeaveBehind(_dieSoundEffect);
    EndMusic();
}

void EnemyMiniBossController::EndMusic() {
    constexpr float seconds = 0.3f;
    if (!_bossMusic || !_bossMusic->IsPlaying()) return;  // a picture of him in a list never began it
    if (const auto music = GameplayMusicController::Instance()) music->Unmute();
    Tween::To(_bossMusic, &AudioSource::Volume, &AudioSource::SetVolume, 0, seconds);
    // The exchange empties the field, so the call from OnDestroyed after a death finds nothing to
    // end. The object lives exactly as long as its fade, 0.3 seconds.
    Destroy(std::exchange(_bossMusic, nullptr)->Owner(), seconds);
}

void EnemyMiniBossController::OnDestroyed() {
    EndMusic();  // also if it was never beaten
}

}  // namespace ombrik
