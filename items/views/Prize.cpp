/*
 * Shows a victory's picture and bursts it open, a chest only after it has rattled and changed to
 * its open sprite.
 */
#include "items/views/Prize.h"

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(Prize, _picture, _openChest, _burst, _sparks)

void Prize::Initialize(const Ref<Sprite>& picture, bool isChest) {
    _isChest = isChest;
    _burst->SetActive(false);
    _picture->SetSprite(picture);
}

Routine Prize::Open() {
    constexpr float rattles = 0.5f, springs = 0.35f;
    const Ref<SceneObject> prize = _picture->Owner();
    if (_isChest) {
        Tween::LocalRotate(prize, {0, 0, 9}, rattles).AsShake(14, 0, false);
        co_await wait::Seconds(rattles);
        // The shake may leave the chest tilted, so it is set upright before the sprite changes.
        prize->SetLocalRotation({});
        _picture->SetSprite(_openChest);
    }
    _burst->SetActive(true);
    _sparks->Play();
    // Nobody waits for this punch: the routine ends while the picture still springs.
    Tween::Scale(prize, {0.25f, 0.25f, 0}, springs).AsPunch(2, 0.5f);
}

}  // namespace ombrik
