/*
 * Holds a full charge until the player taps the gear. DoSpawn releases nothing: it marks the
 * launch as pending and shows the prompt. Update then looks for a tap while the gear is on a peg
 * in combat, and TryLaunch spends the charge, restarts the energy and makes the spells. Wear and
 * SetWear turn the same state into one number and back.
 */
#include "board/production/GearTapSpawnerController.h"

#include <algorithm>

#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearMergeModule.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

DESCRIBE(GearTapSpawnerController, _instantiationType, _tapToActivateObject)

namespace {
constexpr float Thousandths = 1000;
}

void GearTapSpawnerController::OnFirstFrame() {
    GearSpawnerController::OnFirstFrame();
    // Set after the base class has run its first frame, so that gathered energy outlasts a change
    // of phase.
    ResetProgressBetweenFights = false;
}

// A quarter full gives -250, an empty gear 0 and a pending launch 1. The sign alone tells a
// waiting gear from one that is still filling.
int GearTapSpawnerController::Wear() const {
    return PendingLaunch() ? 1 : -RoundToInt(Gathered01() * Thousandths);
}

// The inverse of Wear: -250 becomes 0.25 again, exact to a thousandth. Any positive number means
// pending, with nothing gathered towards the next charge.
void GearTapSpawnerController::SetWear(int wear) {
    SetPendingLaunch(wear > 0);
    SetGathered01(wear > 0 ? 0 : static_cast<float>(-wear) / Thousandths);
}

void GearTapSpawnerController::DoSpawn(int) {
    if (IsLocked()) return;
    SetPendingLaunch(true);
    _tapToActivateObject->SetActive(true);
}

void GearTapSpawnerController::Update() {
    GearSpawnerController::Update();
    // The search through the colliders comes last, so it runs only in a frame with a press on a
    // gear that could launch.
    if (IsReady() && !IsLocked() && Input::IsPointerPressed() && IsTapped()) TryLaunch();
}

// It may have been put aside in the shop.
bool GearTapSpawnerController::IsReady() const { return PendingLaunch() && IsInCombat() && CurrentPeg(); }

bool GearTapSpawnerController::IsTapped() const {
    const auto camera = Camera::Main();
    // A press on the interface must not also launch the gear behind it.
    if (!camera || EventSystem::IsPointerOverUI()) return false;
    const Vec2 point = Vec2::Of(camera->ScreenToWorld(Input::PointerPosition()));
    return std::ranges::any_of(Physics::FindAllAt(point, 1 << GearPlacementModule::DropLayer),
                               [this](const auto& collider) { return collider->Owner()->IsBelow(*Owner()); });
}

// The charge is spent before anything is made. One tap counts as one release, even if the output
// count makes it bring three objects.
void GearTapSpawnerController::TryLaunch() {
    SetPendingLaunch(false);
    StartCooldown();
    RestartRequirement();
    _tapToActivateObject->SetActive(false);
    CountRelease();
    for (int i = MergeModule().OutputCount(); i > 0; --i) {
        const auto object = SpawnObject(false);
        // ObjectSpawned is empty in this class, so the spell gets its data here.
        PrepareSpell(object, {.Power = Power() * MergeModule().PowerMultiplier(),
                              .Size = MergeModule().SizeMultiplier(),
                              .Caster = Caster(),
                              .Sender = Owner()});
        Vec3 place = object->Position();
        // Only the horizontal place follows the camera; the other coordinates stay as SpawnObject
        // left them.
        place.X = CameraManager2D::Instance()->Owner()->Position().X;
        object->SetPosition(place);
    }
}

void GearTapSpawnerController::RestartProduction(GameState state) {
    GearSpawnerController::RestartProduction(state);
    // Comes after the base class, so the prompt shows the state that the restart leaves behind. A
    // charge that waits through the shop has its prompt hidden there.
    _tapToActivateObject->SetActive(IsReady());
}

}  // namespace ombrik
