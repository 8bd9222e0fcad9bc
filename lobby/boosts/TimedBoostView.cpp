/*
 * Lists the boosts, each with either a button to watch a video or the time it has left. The panel
 * makes one view per boost; a view changes nothing itself when a video is earned, but activates
 * the boost in the service, whose event then leads back to Refresh.
 */
#include "lobby/boosts/TimedBoostView.h"

#include "common/localization/Localization.h"
#include "lobby/boosts/TimedGlobalGameplayBoostService.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(TimedBoostView, _icon, _description, _timeLeft, _watch, WatchVideo)
DESCRIBE(TimedBoostsPanel, _viewPrefab)

void TimedBoostsPanel::OnFirstFrame() {
    for (const auto& boost : GetTimedGlobalGameplayBoostService()->AllBoosts())
        Instantiate(_viewPrefab, Owner())->Initialize(boost);
}

void TimedBoostView::Initialize(Ref<ScriptableGlobalGameplayBoostData> boost) {
    _boost = boost;
    _icon->SetSprite(boost->DisplaySprite);
    _description->SetText(Localization::GetTranslation(boost->DescriptionLocalizationShortKey));
    // The event reports changes of all boosts. Which one changed is ignored, since Refresh looks
    // up the timer of its own boost.
    GetTimedGlobalGameplayBoostService()->OnActivationStatusChanged.Add(
        this, [this](const auto&, bool, std::optional<Vec2>) { Refresh(); });
    Refresh();
}

void TimedBoostView::Refresh() {
    const auto timer = GetTimedGlobalGameplayBoostService()->TryGetTimer(_boost);
    _watch->SetActive(!timer);
    _timeLeft->Owner()->SetActive(bool(timer));
    // Lets go of the previous countdown before a possible early return, so none is kept once the
    // boost has ended.
    _countdown = {};
    if (!timer) return;
    const auto show = [this](Timer& timer) { _timeLeft->SetText(TimerExtension::Format(timer)); };
    // Shows the time at once instead of leaving the old text until the next update of the timer.
    show(*timer);
    _countdown = timer->OnUpdate.Add(this, show);
}

void TimedBoostView::WatchVideo() {
    GrindleHelper::WatchVideo("timed_boost",
                              [boost = _boost, place = Vec2::Of(Owner()->Position())](bool isEarned) {
                                  if (isEarned)
                                      GetTimedGlobalGameplayBoostService()->ActivateBoost(boost, place);
                              });
}

}  // namespace ombrik
