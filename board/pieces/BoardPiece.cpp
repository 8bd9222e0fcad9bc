/*
 * Carries out the steps that pieces share: reading a cell's texts, putting a gear below, following
 * its size and noticing taps. ReadNumber and SpawnHeldGear end in Refuse when the texts don't fit,
 * and Refuse destroys the piece's object, so a caller has to stop at an empty result. TapDetector
 * keeps state between frames, from a press on its colliders to the next release.
 */
#include "board/pieces/BoardPiece.h"

#include <algorithm>
#include <utility>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "board/modules/GearVisualModule.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/data/Suggestion.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

void BoardPiece::Refuse(Component& piece, const std::vector<std::string>& information,
                        std::string_view message, std::string_view suggestion) {
    std::string text;
    for (const std::string& part : information) AddToList(text, part);
    Log::Error(Format(message, piece.Name(), PlayerLevel(), text) + std::string(suggestion), &piece);
    Destroy(piece.Owner());
}

// "12" alone gives 12, while no text, two texts or "x" lead to Refuse. The range isn't checked
// here: a caller that can't use a negative number has to refuse it itself.
std::optional<int> BoardPiece::ReadNumber(Component& piece, const std::vector<std::string>& information) {
    const auto number = information.size() == 1 ? ParseInt(information[0]) : std::nullopt;
    if (!number) Refuse(piece, information, ExpectedOneValue);
    return number;
}

Ref<GearController> BoardPiece::SpawnHeldGear(Component& piece, const std::string& gearId, GearPeg& peg,
                                              const std::vector<std::string>& information) {
    const auto& all = GetGearService()->GearSettings;
    const auto definition = std::ranges::find_if(all, [&](const auto& gear) { return gear->ID == gearId; });
    // A known id is not enough: a definition without a gear controller is refused in the same way.
    if (definition == all.end() || !(*definition)->HasGearController()) {
        std::vector<std::string> names;
        for (const auto& gear : all) names.push_back(gear->ID);
        Refuse(piece, information, "No gear found: {0} | {1} | {2} | Expected 1 Value!",
               DidYouMean(gearId, names));
        return nullptr;
    }
    AttachTo(piece, peg);
    PegGears held;  // as strong as all others that come with the board
    held.ScriptableGear = *definition;
    return GearGridController::Instance()->Place(held, &peg);
}

void BoardPiece::AttachTo(const Component& piece, const GearPeg& peg) {
    piece.Owner()->SetPosition(peg.RestingPosition());
    piece.Owner()->SetParent(peg.Owner());
}

void BoardPiece::FollowScale(const Ref<SceneObject>& root, const GearController& gear) {
    // Covers a share of the remaining way: with a frame of 0.05 s the share is 0.4, so a scale of
    // 1 heading for 0.5 becomes 0.8. The clamp keeps frames longer than 0.125 s from overshooting.
    const float target = gear.VisualModule().TargetScale(), scale = root->LocalScale().X;
    if (scale == target) return;
    const float next = scale + (target - scale) * Clamp01(8 * Clock::DeltaTime());
    root->SetLocalScale({next, next, next});
}

void TapDetector::Watch(const SceneObject& object) {
    // Gathered once: colliders added later count after another call, which replaces the list.
    _colliders = object.GetComponentsInChildren<Collider>(true);
}

void TapDetector::SetEnabled(bool enabled) {
    for (const auto& collider : _colliders) collider->SetEnabled(enabled);
}

bool TapDetector::IsHit() const {
    const auto camera = Camera::Main();
    if (!camera || EventSystem::IsPointerOverUI()) return false;
    const Vec2 point = Vec2::Of(camera->ScreenToWorld(Input::PointerPosition()));
    return std::ranges::any_of(_colliders, [&](const auto& collider) {
        return collider && collider->IsActiveAndEnabled() && collider->Contains(point);
    });
}

bool TapDetector::WasTapped(double longest) {
    if (Input::IsPointerPressed()) _hasBegun = IsHit();
    // The exchange comes before the checks of time and place, so a release that fails them still
    // forgets the press.
    return Input::IsPointerReleased() && std::exchange(_hasBegun, false) && Input::IsPointerTapped(longest) &&
           IsHit();
}

}  // namespace ombrik
