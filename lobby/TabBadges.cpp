/*
 * Switches the badges of the lobby's tabs on and off. Each controller asks the service behind its
 * page in an evaluation of its own and passes the answer to SetActive. Most of them repeat this
 * when an event reports a change, while the one for summons also polls from Update. The badges for
 * gears, the shop and skills stay off until the main tutorials are completed.
 */
#include "lobby/TabBadges.h"

#include <algorithm>

#include "collection/deck/UpgradeTooltip.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/CurrencyFreebieController.h"
#include "common/config/EconomyVariants.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "modes/boss/BossModeService.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestEvents.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(DeckTabController, (_upgradeTooltip, Optional))
DESCRIBE(QuestsTabController)
DESCRIBE(ShopTabController)
DESCRIBE(SkillsTabController, _currency)
DESCRIBE(BossTabController)
DESCRIBE(GachaTabController)

// Gears

void DeckTabController::OnFirstFrame() {
    // A click only hides the badge and leaves the tags of the gears alone, so the next Evaluate
    // can bring it back.
    Owner()->GetComponent<Button>()->Clicked.Add(this, &DeckTabController::Hide);
    GetGearService()->onNotifUpdate.Add(this, &DeckTabController::Evaluate);
    GetNotificationService()->Subscribe(NotificationMeta::GearSummoned, this,
                                        &DeckTabController::GearSummoned);
    Evaluate();
}

void DeckTabController::Evaluate() {
    const bool isHintShown = _upgradeTooltip && _upgradeTooltip->CoversDeckBadge();
    // The tutorial system must be initialized before it is asked about completed tutorials; the
    // order of the && operands ensures this.
    SetActive(TutorialHelpers::IsTutorialSystemInitialized() && !isHintShown &&
              TutorialHelpers::AreMainTutorialsCompleted() &&
              std::ranges::any_of(GetGearService()->Inventory(),
                                  [](const auto& gear) { return gear->NotifTag != GearNotifTag::None; }));
}

// Quests

void QuestsTabController::OnFirstFrame() {
    QuestEvents::OnQuestUpdate.Add(this, [this](const auto&, double) { Evaluate(); });
    QuestEvents::OnQuestClaimed.Add(this, [this](Vec3, const auto&) { Evaluate(); });
    // A quest that was just completed switches the badge on directly, without asking
    // ActivityService. The other events can also take the last reward away, so they evaluate anew.
    QuestEvents::OnQuestCompleted.Add(this, [this](const auto&) { SetActive(true); });
    QuestEvents::OnMilestoneClaimed.Add(this, [this](const auto&, int) { Evaluate(); });
    Evaluate();
}

void QuestsTabController::Evaluate() {
    // TryGet allows for the service not being there, in which case the badge is off.
    const auto quests = BaseGameContext::TryGet<ActivityService>();
    SetActive(quests && quests->HasRewardsToClaim());
}

// Shop

void ShopTabController::OnCreated() {
    GetNotificationService()->Subscribe(NotificationMeta::FreebieClaimed, this,
                                        &ShopTabController::FreebieClaimed);
    Evaluate();
}

void ShopTabController::Evaluate() {
    SetActive(TutorialHelpers::AreMainTutorialsCompleted() && DoesHaveFreebie());
    for (const auto& [item, tag] : CurrencyFreebieController::TypeTimerKeys) {
        const auto timer = Timer::TryGet(tag);
        // No timer means that this freebie isn't waiting for its return, so there is nothing to
        // listen to.
        if (!timer) continue;
        // Evaluate runs many times over the life of a timer. Removing the listener first keeps it
        // at one subscription, and a timer started since the last call gets its first one.
        timer->OnComplete.Remove(this, &ShopTabController::GiftIsBack);
        timer->OnComplete.Add(this, &ShopTabController::GiftIsBack);
    }
}

bool ShopTabController::DoesHaveFreebie() {
    const bool isLimited = GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards;
    return std::ranges::any_of(CurrencyFreebieController::TypeTimerKeys, [&](const auto& freebie) {
        // A freebie counts if its currency is in use and no timer runs for it. Green coins are
        // left out while limited rewards are enabled, even if their timer is gone.
        return !(isLimited && freebie.first == ItemNames::GreenCoins) && GetWallet()->HasUse(freebie.first) &&
               !Timer::TryGet(freebie.second);
    });
}

// Skills

void SkillsTabController::OnEnabled() {
    // The connections are kept in members so that OnDisabled can drop them; enabling the tab again
    // makes new ones.
    _amount = _currency->onAmountChanged().Add([this](double) { Evaluate(); });
    _upgrades = GetNotificationService()->Subscribe(NotificationMeta::BoughtSkillTreeUpgrade,
                                                    [this](const auto&) { Evaluate(); });
}

void SkillsTabController::Evaluate() {
    if (!TutorialHelpers::AreMainTutorialsCompleted()) return SetActive(false);
    // Without a SkillTreeManager the badge keeps its last state.
    if (const auto skills = SkillTreeManager::Instance()) SetActive(skills->HasAvailableUpgrade());
}

// Bosses

void BossTabController::OnEnabled() {
    // The amount is ignored; the parameter only fits the event's signature, which is why the first
    // call can pass 0.
    const auto evaluate = [this](double) { SetActive(GetBossModeService()->ShouldDisplayNotif()); };
    evaluate(0);
    _tickets = GetWallet()->Get(ItemNames::BossModeTicket)->onAmountChanged().Add(evaluate);
}

// Summons

void GachaTabController::Update() {
    // After an evaluation in frame 120 the next poll is due in frame 180. The initial value lies
    // so far below zero that the first poll never has to wait.
    if (NakamaManager::ReloadingGame() || Clock::FrameCount() < _lastFrameUpdated + UpdateIntervalFrames)
        return;
    Evaluate();
}

void GachaTabController::Evaluate() {
    // Noted here rather than in Update, so that evaluations from OnFirstFrame and OnAmountChanged
    // also put off the next poll.
    _lastFrameUpdated = Clock::FrameCount();
    const auto summons = SummonManager::Instance();
    // A free summon switches this badge off, even if a banner would ask for it.
    SetActive(summons && !summons->HasFreeSummonUp() &&
              std::ranges::any_of(summons->GetCurrentBanners(), [](const auto& banner) {
                  return BannerUtility::ShouldShowNotifForBanner(*banner);
              }));
}

}  // namespace ombrik
