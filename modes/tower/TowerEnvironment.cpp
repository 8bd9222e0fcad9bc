/*
 * Builds the tower's backdrop floor by floor and moves it between fights. The handler puts up the
 * floor for fight 0 on its first frame; each transition then adds another on top, slides the
 * common parent down and destroys the floor left behind. The running height of the stack and the
 * current floor carry over from one transition to the next.
 */
#include "modes/tower/TowerEnvironment.h"

#include <utility>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "board/grid/GearGridController.h"
#include "common/utility/UsefulExtensions.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Scene.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/ChapterSetupController.h"

namespace ombrik {

DESCRIBE(FloorEnvironment, _offset, _animator)
DESCRIBE(TowerEnvironmentHandler, _floorParent, _offset, _startAnimDuration, _animDuration, _moveRange,
         _moveDuration, _moveEase)

void FloorEnvironment::IncreaseOrderInLayer(int amount) {
    // Adds to each order instead of setting it, so the pictures of a floor keep their order among
    // themselves.
    for (const auto& picture : Owner()->GetComponentsInChildren<SpriteRenderer>(true))
        picture->SetSortingOrder(picture->SortingOrder() + amount);
}

Ref<TowerEnvironmentHandler> TowerEnvironmentHandler::Current() {
    const auto chapter = ChapterSetupController::Instance();
    const auto scenery = chapter ? chapter->EnvironmentThemeContainer() : nullptr;
    return scenery ? scenery->GetComponentInChildren<TowerEnvironmentHandler>(true) : nullptr;
}

Ref<FloorEnvironment> TowerEnvironmentHandler::CreateFloor(int index) {
    // The index is the fight's place in the run, not a floor number. Past the end of the list, or
    // with no active event, the floor counts as no checkpoint and gets an ordinary prefab.
    const auto service = GetTowerModeService();
    const auto floors = service->IsActive() ? service->GetNextFloorIndexes() : std::vector<int>();
    const bool isCheckpoint = index < std::ssize(floors) && service->GetFloorData(floors[index]).IsCheckpoint;
    const auto& settings = service->Settings();
    const auto floor = Instantiate(
        isCheckpoint ? settings.CheckpointPrefab : UsefulExtensions::GetClamped(settings.FloorPrefabs, index),
        _floorParent);
    // Grows before the floor is placed and is never reset: offsets of 10 and 12 put two floors at
    // heights 10 and 22.
    _stackedYOffset += floor->Offset();
    floor->Owner()->SetLocalPosition({0, _stackedYOffset, static_cast<float>(index)});
    return floor;
}

void TowerEnvironmentHandler::LateUpdate() {
    const auto camera = CameraManager2D::Instance();  // the table's camera moves aside for the shop
    if (!camera) return;
    const Vec3 target{camera->Owner()->Position().X + _offset.X, _offset.Y, _offset.Z};
    const Vec3 position = Owner()->Position();
    // Covers a fifth of the remaining way each frame, so a gap of 10 shrinks to 8, then 6.4. Only
    // X depends on the camera.
    Owner()->SetPosition(position + (target - position) * 0.2f);
}

void TowerEnvironmentHandler::FadeBoard(float alpha) {
    constexpr float seconds = 0.2f;
    const auto board = GearGridController::Instance();
    if (!board) return;
    board->FadeGrid(alpha, seconds);
    board->TweenBeltAlpha(alpha, seconds);
}

Task<> TowerEnvironmentHandler::PlayTransitionAsync() {
    // Becomes null when the handler is destroyed, so it is tested after each wait before members
    // are touched.
    const Ref self(this);  // the player may leave meanwhile
    // Read before the waits, so a counter that moves on meanwhile can't change which floor is
    // built.
    const int fight = GameProgressManager::Instance()->FightIndex();
    co_await tasks::Delay(_startAnimDuration);
    if (!self) co_return;
    _currentFloor->Animator()->SetTrigger("Play");
    FadeBoard(0.35f);  // an empty board would look lost
    co_await tasks::Delay(_animDuration);
    if (!self) co_return;
    // The old floor is kept until the slide ends, as it is still in view and carries the remains,
    // which are destroyed with it.
    const auto old = std::exchange(_currentFloor, CreateFloor(fight));
    for (const auto& remains : Scenes::FindAll<Remains>())  // what has fallen stays behind on its floor
        remains->Owner()->SetParent(old->Owner());
    _currentFloor->IncreaseOrderInLayer(1);
    // Relative, so the slides add up: with a range of 25 the parent goes from 0 to -25, then to
    // -50.
    co_await Tween::LocalMove(_floorParent, Axis::Y, -_moveRange, _moveDuration)
        .SetRelative()
        .SetEase(_moveEase);
    if (!self) co_return;
    Destroy(old->Owner());
    FadeBoard(1);
}

Task<> TowerEnvironmentTransition::PlayTransitionAsync() {
    if (const auto tower = TowerEnvironmentHandler::Current()) co_await tower->PlayTransitionAsync();
}

}  // namespace ombrik
