#include "board/pieces/BoardPiece.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "board/modules/GearVisualModule.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Suggestion.h"
#include "platform/draw/Camera.h"
#include "platform/draw/WorldText.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

DESCRIBE(PassingHint, _seconds, (_about, Optional))

namespace {

Ref<PassingHint> latest;
Ref<PassingHint> note;  // shows what `Say` is told

}  // namespace

void PassingHint::Say(const std::string& text) {
    if (text.empty()) return;
    if (!note) note = Instantiate(Assets::Load<PassingHint>("board/Note"));
    note->Owner()->SetActive(false);  // begins anew if it is still shown
    note->Owner()->SetActive(true);
    note->Owner()->GetComponentInChildren<WorldText>()->SetText(text);
}

void PassingHint::Withdraw(const std::string& text) {
    if (note && note->Owner()->GetComponentInChildren<WorldText>(true)->GetText() == text)
        note->Owner()->SetActive(false);
}

bool PassingHint::IsAnyShown() {
    return latest && latest->Owner()->IsActiveInHierarchy() && !latest->_isQuestion;
}

void PassingHint::Ask(const std::string& question) {
    const bool isAsking = latest && latest->Owner()->IsActiveInHierarchy() && latest->_isQuestion;
    if (isAsking && question.empty()) latest->Owner()->SetActive(false);
    if (isAsking || question.empty() || IsAnyShown()) return;
    Say(question);
    note->_isQuestion = true;
    note->_end.Kill();
    note->LateUpdate();  // it may be drawn in this frame
}

void PassingHint::OnEnabled() {
    _isQuestion = false;
    const auto before = std::exchange(latest, Ref(this));
    if (before && before != latest) before->Owner()->SetActive(false);
    const auto object = Owner();
    // Pieces of a large board are smaller, but not what they say.
    if (const float scale = object->Parent() ? object->Parent()->Scale().X : 1; scale > 0)
        object->SetLocalScale(Vec3{1, 1, 1} / scale);
    _end.Kill();
    _end = Tween::DelayedCall(_seconds, [object] { object->SetActive(false); });
    _end.BindTo(this);
    if (_about) Tween::Scale(_about, {0.2f, 0.2f, 0}, 2).AsPunch(4, 1);
}

// Called in each frame, since the board moves its pieces to the middle when it is complete.
void PassingHint::LateUpdate() {
    constexpr float toFrame = 3.47f, halfHeight = 0.5f, belowShop = 0.93f;
    const Vec3 board = GearGridController::Instance()->Owner()->Position();
    Vec3 place{board.X, board.Y - toFrame, 0};
    // On wide screens the board reaches down to the lower edge, and the shop stands beside it.
    const Rect seen = Camera::Main()->Bounds();
    if (place.Y - halfHeight < seen.Y) place = {2 * seen.Center().X - board.X, board.Y - belowShop, 0};
    Owner()->SetPosition(place);
    const auto states = GameStateManager::Instance();
    if (states && states->CurrentGameState() == GameState::Combat) Owner()->SetActive(false);
}

void BoardPiece::Refuse(Component& piece, const std::vector<std::string>& information,
                        std::string_view message, std::string_view suggestion) {
    std::string text;
    for (const std::string& part : information) text += (text.empty() ? "" : ",") + part;
    const auto params = GetData<GameParams>();
    Log::Error(
        Format(message, piece.Name(), params ? params->AnalyticsTracking : 0, text) + std::string(suggestion),
        &piece);
    Destroy(piece.Owner());
}

std::optional<int> BoardPiece::ReadNumber(Component& piece, const std::vector<std::string>& information) {
    const auto number = information.size() == 1 ? ParseInt(information[0]) : std::nullopt;
    if (!number) Refuse(piece, information, ExpectedOneValue);
    return number;
}

Ref<GearController> BoardPiece::SpawnHeldGear(Component& piece, const std::string& gearId, GearPeg& peg,
                                              const std::vector<std::string>& information) {
    const auto& all = GetGearService()->GearSettings;
    const auto definition = std::ranges::find_if(all, [&](const auto& gear) { return gear->ID == gearId; });
    if (definition == all.end() || !(*definition)->BoardTemplate()) {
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
    const float target = gear.VisualModule().TargetScale(), scale = root->LocalScale().X;
    if (scale == target) return;
    const float next = scale + (target - scale) * Clamp01(8 * Clock::DeltaTime());
    root->SetLocalScale({next, next, next});
}

void TapDetector::Watch(const SceneObject& object) {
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

bool TapDetector::WasTapped() {
    if (Input::IsPointerPressed()) _hasBegun = IsHit();
    return Input::IsPointerReleased() && std::exchange(_hasBegun, false) && Input::IsPointerTapped(Longest) &&
           IsHit();
}

}  // namespace ombrik
