#include "battlefield/effects/GiantFall.h"

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Remains)
DESCRIBE(GiantFall, _impact)

void Remains::OnFirstFrame() {
    if (const auto states = GameStateManager::Instance())
        states->OnStateChanged.Add(this, &Remains::OnStateChanged);
}

void Remains::OnStateChanged(GameState state) {
    constexpr double untilOutOfSight = 1;
    if (state != GameState::Combat && state != GameState::Transition && state != GameState::WinGame)
        Destroy(Owner(), untilOutOfSight);
}

void GiantFall::Begin(const Ref<SceneObject>& body) {
    if (const auto group = Owner()->GetComponent<SortingGroup>())
        group->SetSortingOrder(RoundToInt(-1000 * Owner()->Position().Y));
    body->SetParent(Owner());
    for (const auto& part : body->GetComponentsInChildren<SpriteRenderer>()) {  // the last hit still shone
        MaterialProperties properties = part->Properties();
        properties.SetFloat("_FlashAmount", 0);
        part->SetProperties(std::move(properties));
    }
    StartRoutine(Fall(body));
}

// Who is taller than wide falls on his back; a beast rolls over, with its legs in the air.
Routine GiantFall::Fall(Ref<SceneObject> body) {
    constexpr float staggers = 0.2f, falls = 0.35f;
    const auto picture = body->GetComponentInChildren<SpriteRenderer>();
    const Rect area = picture ? picture->Bounds() : Rect{};
    const bool isBeast = area.Width > 1.1f * area.Height;
    const float lean = isBeast ? -12.0f : -9.0f, lying = isBeast ? 180.0f : 84.0f;
    const auto shake = [](float strength, float seconds) {
        if (const auto view = CameraManager2D::Instance()) view->Cam()->Shake(strength, seconds);
    };
    shake(0.12f, 0.3f);
    Tween::LocalRotate(body, {0, 0, lean}, staggers).SetEase(Ease::OutQuad);
    co_await wait::Seconds(staggers);
    Tween::LocalRotate(body, {0, 0, lying}, falls).SetEase(Ease::InQuad);
    if (isBeast) {
        const Vec3 place = body->LocalPosition() + Vec3{0, 0.62f * area.Height, 0};
        Tween::LocalMove(body, place, falls).SetEase(Ease::OutBack);
        _impact->SetLocalPosition({});
    }
    co_await wait::Seconds(falls);
    _impact->SetActive(true);
    shake(0.3f, 0.4f);
    Tween::LocalRotate(body, {0, 0, lying - 7}, 0.1f).SetEase(Ease::OutQuad);
    co_await wait::Seconds(0.1f);
    Tween::LocalRotate(body, {0, 0, lying}, 0.12f).SetEase(Ease::InQuad);
}

}  // namespace ombrik
