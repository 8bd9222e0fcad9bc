/*
 * Lets a collectable jump from the place of the defeat to a spot inside the view, and exchanges it
 * for the rewards popup. Initialize sets picture and callback and starts Jump, whose end calls
 * Land, which starts the countdown to CollectThis. A tap found by Update leads to CollectThis as
 * well, and _isCollected lets only the first call through.
 */
#include "run/hud/MiniBossCollectableHead.h"

#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/ShadowProjector.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/EventSystem.h"
#include "run/flow/RunRecorder.h"
#include "run/hud/MiniBossCanvasController.h"

namespace ombrik {

DESCRIBE(MiniBossCollectableHead, _shadowProjector, _displaySprite, _shineObject, _delayBeforeAutoCollect,
         _landingSource, _motionCurve, _jumpHeight, _jumpDuration, _tapRange)

void MiniBossCollectableHead::Initialize(const Ref<Sprite>& display, bool isChest,
                                         std::function<void()> onPopupOpen) {
    _onPopupOpenCallback = std::move(onPopupOpen);
    _isChest = isChest;
    if (const auto run = RunRecorder::Current(); run && isChest) run->AddChest();  // a head is owed already
    if (display) _displaySprite->SetSprite(display);
    Jump();
}

void MiniBossCollectableHead::Jump() {
    _jump.Kill();
    const Vec2 range = CharacterManagerContainer::Instance()->AllyManager->YSpawnRange();
    constexpr float beforeUnits = 0.6f, height = 0.9f;
    const auto camera = CameraManager2D::Instance()->Cam();
    const Vec3 view = camera->Owner()->Position();
    const float edge = view.Y - camera->OrthographicSize();  // low pictures end before the units
    // The higher of two heights wins. With the camera at 0, a half height of 4 and range.X at -2,
    // the candidates are -2.6 and -3.1, so it lands at -2.6. With a half height of 3 the second is
    // -2.1 and wins, which keeps the head above the lower edge.
    const Vec3 landing{view.X, std::max(range.X - beforeUnits, edge + height), 0};
    const float fall = Owner()->Position().Y - landing.Y;
    _shineObject->SetActive(false);
    // The head stays hidden while the boss falls, and then comes out of the dust.
    constexpr float untilSeen = 0.7f, grows = 0.2f, speck = 0.01f;
    // Must be read before the shrinking, because the tween grows the head back to this size.
    const Vec3 size = Owner()->LocalScale();
    Owner()->SetLocalScale(size * speck);
    Tween::Scale(Owner(), size, grows).SetDelay(untilSeen).SetEase(Ease::OutBack);
    // The arc rises with the drop: for a _jumpHeight of 1, a fall of 2 gives 3. If the landing
    // lies above the start, fall is negative and _jumpHeight alone counts.
    _jump = Tween::Move(Owner(), landing, _jumpDuration)
                .SetDelay(untilSeen)
                .AsJump(std::max(_jumpHeight, fall + _jumpHeight))
                .SetEase(_motionCurve)
                .OnComplete([this] { Land(); });
    _shadowProjector->SetYPosition(landing.Y);
    _shadowProjector->SetStartingScale(_shadowProjector->Owner()->LocalScale());
}

void MiniBossCollectableHead::Land() {
    _shineObject->SetActive(true);
    _landingSource->Play();
    // Bound to this component because the callback uses it, and a tap may destroy the object
    // before the delay is over.
    Tween::DelayedCall(_delayBeforeAutoCollect, [this] { CollectThis(); }).BindTo(this);
}

void MiniBossCollectableHead::Update() {
    if (!Input::IsPointerPressed() || EventSystem::IsPointerOverUI()) return;
    const Vec3 point = CameraManager2D::Instance()->Cam()->ScreenToWorld(Input::PointerPosition());
    // Only X and Y count, as the depth of the converted point says nothing about the tap. With a
    // range of 1.5, a tap 1 to the side and 1 above is 1.41 away and collects.
    if (Vec2::Of(point - Owner()->Position()).Length() <= _tapRange) CollectThis();
}

void MiniBossCollectableHead::CollectThis() {
    if (std::exchange(_isCollected, true)) return;
    // The callback takes its own copies of picture, flag and callback instead of this, since the
    // object is destroyed right below.
    Popup::New<MiniBossCanvasController>().OnOpen(
        [head = _displaySprite->Sprite(), isChest = _isChest,
         callback = std::exchange(_onPopupOpenCallback, nullptr)](MiniBossCanvasController& popup) {
            popup.Initialize(head, isChest);
            if (callback) callback();
        });
    Destroy(Owner());
}

}  // namespace ombrik
