#include "board/pieces/PassingHint.h"

#include <utility>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/SceneObject.h"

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
}

void PassingHint::OnEnabled() {
    _isQuestion = false;
    const auto before = std::exchange(latest, Ref(this));
    if (before && before != latest) before->Owner()->SetActive(false);
    const auto object = Owner();
    // Pieces of a large board are smaller, but not what they say.
    if (const float scale = object->Parent() ? object->Parent()->Scale().X : 1; scale > 0)
        object->SetLocalScale(Vec3{1, 1, 1} / scale);
    TakePlace();  // it may be drawn in this frame
    _end.Kill();
    _end = Tween::DelayedCall(_seconds, [object] { object->SetActive(false); });
    _end.BindTo(this);
    if (!_about) return;
    Tween::CompleteAll(_about);  // or it would keep a size from the middle of the last one
    Tween::Scale(_about, {0.2f, 0.2f, 0}, 2).AsPunch(4, 1);
}

void PassingHint::TakePlace() {
    constexpr float toFrame = 3.47f, halfHeight = 0.5f, belowShop = 0.93f;
    const Vec3 board = GearGridController::Instance()->Owner()->Position();
    Vec3 place{board.X, board.Y - toFrame, 0};
    // On wide screens the board reaches down to the lower edge, and the shop stands beside it.
    const Rect seen = Camera::Main()->Bounds();
    if (place.Y - halfHeight < seen.Y) place = {2 * seen.Center().X - board.X, board.Y - belowShop, 0};
    Owner()->SetPosition(place);
}

// The board moves its pieces to the middle when it is complete.
void PassingHint::LateUpdate() {
    TakePlace();
    const auto states = GameStateManager::Instance();
    if (states && states->CurrentGameState() == GameState::Combat) Owner()->SetActive(false);
}

}  // namespace ombrik
