/*
 * Shows a boss's finished tiers as skulls and presents a newly won one in a popup. Initialize
 * clears the old skulls, chooses between single skulls and a count, and leaves out the newest
 * skull if it was just won. After a delay that skull is added at scale zero and a popup opens; a
 * tap there flies a picture to its place, raises the completion event and plays the skull's own
 * animation.
 */
#include "lobby/bosses/BossHardModeSkullContainer.h"

#include "common/components/UIAnimation.h"
#include "framework/localization/Translator.h"
#include "modes/boss/BossModeService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(BossHardModeSkull, _animation, _particle)
DESCRIBE(BossHardModeSkullSequencePopup, _skullRect, _tapButton, _objToHide, _info, _moveDuration)
DESCRIBE(BossHardModeSkullContainer, _skullPrefab, _container, _extraSkulls, (_skullCountText, Optional),
         _forceOnlyCount, _maxSkullCount, _delayedAnimationDuration)

void BossHardModeSkull::PlaySkullAnimation() const {
    _animation->TriggerAnimation();
    _particle->SetActive(true);
}

// The popup

void BossHardModeSkullSequencePopup::Initialize(Ref<BossHardModeSkull> target) {
    _skull = std::move(target);
    _tapButton->Clicked.Add(this, &BossHardModeSkullSequencePopup::StartSequence);
}

void BossHardModeSkullSequencePopup::TellThatItWasTheLast() { _info->Key = "l_boss_beaten"; }

// If the skull's place has been destroyed meanwhile, it vanishes where it is.
void BossHardModeSkullSequencePopup::StartSequence() {
    // Only the first tap gets through. Another would start the tweens again and complete the
    // sequence twice.
    if (std::exchange(_isRunning, true)) return;
    Tween::Fade(_objToHide, 0, 0.2f).SetEase(Ease::OutSine);
    if (_skull) Tween::Move(_skullRect, _skull->Owner()->Position(), _moveDuration).SetEase(Ease::InOutSine);
    // Takes as long as the move, so the picture has shrunk to nothing when it arrives. The event
    // comes before the skull's animation, so the count is already up to date when that plays.
    Tween::Scale(_skullRect, 0, _moveDuration).SetEase(Ease::InBack).OnComplete([this] {
        SkullSequenceCompleted.Raise();
        if (_skull) _skull->PlaySkullAnimation();
        Close();
    });
}

// The container

void BossHardModeSkullContainer::Initialize(const BossMissionSO& mission) {
    Release();
    auto& progression = GetBossModeService()->ProgressionSubService();
    const int tier = progression.GetFinishedTiers(mission);
    // With a maximum of 3, tier 3 still shows three skulls, and tier 4 shows one with a number.
    const bool onlyCounts = tier > _maxSkullCount || _forceOnlyCount;
    for (const auto& extra : _extraSkulls) extra->SetActive(!onlyCounts);
    if (_skullCountText) _skullCountText->Owner()->SetActive(onlyCounts);
    // Hidden only when counting with nothing to count. With single skulls it stays visible at tier
    // 0, for the sake of the extra skulls.
    Owner()->SetActive(!onlyCounts || tier > 0);
    if (!Owner()->IsActive()) return;
    const bool isNew = progression.GetHardModeRecentlyUnlocked(mission);
    if (onlyCounts) ShowCount(isNew ? tier - 1 : tier);
    // A new skull is left for the animation. Tier 3 adds two skulls now if the third is new,
    // otherwise three. When only counting, a new tier 5 adds none and shows 4 until the popup is
    // done.
    for (int skulls = onlyCounts ? 1 : tier; skulls > (isNew ? 1 : 0); --skulls) AddSkull();
    if (isNew) PlayLastSkullAnimation(tier, progression.IsMaxLevel(mission));
}

void BossHardModeSkullContainer::Release() {
    // Stops the delayed call that carries this ID, which would otherwise add its skull to a newly
    // filled container.
    Tween::KillAll(this);
    for (const auto& skull : std::exchange(_skulls, {})) {
        // A skull may have been destroyed already, and its reference is then null.
        if (skull) Destroy(skull->Owner());
    }
}

Ref<BossHardModeSkull> BossHardModeSkullContainer::AddSkull() {
    _skulls.push_back(Instantiate(_skullPrefab, _container));
    return _skulls.back();
}

void BossHardModeSkullContainer::ShowCount(int tier) const {
    if (_skullCountText) _skullCountText->SetText(Format("<size=80%>X</size>{0}", tier));
}

void BossHardModeSkullContainer::PlayLastSkullAnimation(int tier, bool isBossBeaten) {
    Tween::DelayedCall(_delayedAnimationDuration,
                       [this, tier, isBossBeaten] {
                           const auto skull = AddSkull();
                           // The skull occupies its place unseen, so the popup has a position to
                           // fly to.
                           skull->Owner()->SetLocalScale({});
                           Popup::New<BossHardModeSkullSequencePopup>().OnOpen(
                               [=, self = Ref(this)](BossHardModeSkullSequencePopup& popup) {
                                   popup.Initialize(skull);
                                   if (isBossBeaten) popup.TellThatItWasTheLast();
                                   popup.SkullSequenceCompleted.Add([=] {
                                       // The container may be gone before the player taps.
                                       // Otherwise the count now rises from the previous tier to
                                       // this one.
                                       if (self) self->ShowCount(tier);
                                   });
                               });
                       })
        .SetId(this)
        .BindTo(this);
}

}  // namespace ombrik
