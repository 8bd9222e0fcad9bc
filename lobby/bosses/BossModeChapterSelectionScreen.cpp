/*
 * Builds the page on which the player chooses a boss, with one button per mission. Each opening
 * discards the old buttons and creates new ones, and each button fills itself from the boss's
 * progress, then follows the ticket balance and, where it applies, the boss's timer. A click
 * travels from the button through its event to the screen, which passes the mission to the boss
 * canvas and opens that.
 */
#include "lobby/bosses/BossModeChapterSelectionScreen.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "lobby/bosses/BossBattleCanvasController.h"
#include "lobby/bosses/BossHardModeSkullContainer.h"
#include "modes/boss/BossChestMenuRewardView.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Material.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/generation/ChapterSettings.h"
#include "tutorial/pointing/TutorialTarget.h"

namespace ombrik {

DESCRIBE(BossModeChapterSelectionButton, _button, _chapterName, _missionText, _bossImage, _background,
         _lockedRoot, _lastPlayedVignette, _warning, _rewardView, _powerText, _ticketPrice, _timerText,
         _normalColor, _weakColor, _disableTicketInUI, _lockedMaterial, _bossSkullContainer)
DESCRIBE(BossModeChapterSelectionScreen, _chapterPanelContainer, _topCurrencySection)

namespace {

BossModeProgressionSubService& Progression() { return GetBossModeService()->ProgressionSubService(); }

}  // namespace

// A boss

void BossModeChapterSelectionButton::OnCreated() {
    // Connected once, on creation. The mission is read at the time of the click, so it may be set
    // later by Initialize.
    _button->Clicked.Add(this, [this] { ChapterButtonClicked.Raise(_bossMission); });
}

void BossModeChapterSelectionButton::Initialize(const Ref<BossMissionSO>& mission) {
    _bossMission = mission;
    const bool isLocked = Progression().IsLock(*mission), isMaxed = Progression().IsMaxLevel(*mission);
    // The names of bosses that can't be played yet are secret.
    _chapterName->SetText(mission->IsForeshadowed ? "???" : mission->GetLocalizedDisplayName());
    _bossImage->SetSprite(mission->SmallTroopDisplaySprite);
    _background->SetSprite(mission->BackgroundDisplaySprite);
    for (const auto& picture : {_bossImage, _background})
        picture->SetMaterial(isLocked ? _lockedMaterial : nullptr);
    _lockedRoot->SetActive(isLocked);
    RefreshMissionText();
    _rewardView->Owner()->SetActive(!isMaxed && !mission->IsForeshadowed);
    _rewardView->SetRewards(Progression().GetNextRewards(*mission));
    _rewardView->Initialize();

    const auto& all = GetBossModeService()->GetBossMissions();
    const auto locked =
        std::ranges::count_if(all, [](const auto& each) { return Progression().IsLock(*each); });
    // The boss played last is marked only while at least two bosses are locked. With one or none
    // locked, no button has the mark.
    _lastPlayedVignette->SetActive(locked > 1 && GetData<BossSave>()->LastPlayedBoss == mission->LevelID);
    _bossSkullContainer->Initialize(*mission);
    RefreshPower();
    FollowTimer();
    // Fills in the price and the warning for the first time, as the subscription below reports
    // only later changes. The amount passed is ignored.
    TicketsChanged(0);
    _tickets = GetWallet()->Get(ItemNames::BossModeTicket)->onAmountChanged().Add([this](double change) {
        TicketsChanged(change);
    });
}

void BossModeChapterSelectionButton::ReleaseSkulls() const { _bossSkullContainer->Release(); }

void BossModeChapterSelectionButton::RefreshMissionText() const {
    const auto& mission = *_bossMission;
    // The lock is tested first, so the level is read only for a boss who is neither locked nor at
    // his maximum. Levels count from zero: level 0 is shown as 1.
    if (Progression().IsLock(mission))
        _missionText->SetText(
            Localization::GetTranslation(mission.IsForeshadowed ? "l_boss_soon" : "l_boss_locked"));
    else if (Progression().IsMaxLevel(mission))
        _missionText->SetText(Localization::GetTranslation("l_boss_won"));
    else
        _missionText->SetText(Format(Localization::GetTranslation("l_mission"),
                                     Progression().GetCurrentLevel(mission) + 1,
                                     Progression().GetBossInfo(mission).NbLevelsPerHardcoreMode));
}

void BossModeChapterSelectionButton::RefreshPower() const {
    const auto& mission = *_bossMission;
    // Switching the parent hides everything beneath it along with the number.
    _powerText->Owner()->Parent()->SetActive(!mission.IsForeshadowed && !Progression().IsMaxLevel(mission));
    const double required = GetBossModeService()->GetRequiredPlayerPower(mission);
    const bool isLocked = Progression().IsLock(mission);
    const bool isTooWeak = NumberExtension::ReadsLess(GetGearService()->GetTotalPower(), required);
    // A locked boss shows question marks instead of his required power, in the weak colour however
    // strong the player is.
    _powerText->SetText(isLocked ? "??" : NumberExtension::Format(required));
    _powerText->SetColor(isLocked || isTooWeak ? _weakColor : _normalColor);
}

void BossModeChapterSelectionButton::RefreshTicketPrice() const {
    const auto& mission = *_bossMission;
    // The price can be turned off for a button on its own, even while fights cost tickets.
    const bool costsTickets = !_disableTicketInUI && GetBossModeService()->AB_BossTicketSystemActivated();
    const bool canBePlayed = !mission.IsForeshadowed && !Progression().IsMaxLevel(mission);
    _ticketPrice->Owner()->Parent()->SetActive(costsTickets && canBePlayed);
    const int price = GetBossModeService()->TicketSubService().GetBossLevelCost(mission);
    const bool isLocked = Progression().IsLock(mission);
    // A balance equal to the price is enough. A locked boss counts as not payable, so his question
    // marks get the weak colour.
    const bool canPay = !isLocked && GetWallet()->GetAmount(ItemNames::BossModeTicket) >= price;
    _ticketPrice->SetText(isLocked ? "??" : NumberExtension::Format(price));
    _ticketPrice->SetColor(canPay ? _normalColor : _weakColor);
}

void BossModeChapterSelectionButton::RefreshWarning() const {
    _warning->SetActive(GetBossModeService()->ShouldDisplayNotif(*_bossMission));
}

void BossModeChapterSelectionButton::TicketsChanged(double) const {
    // Both depend on the boss as he is now, so the change itself isn't needed.
    RefreshTicketPrice();
    RefreshWarning();
}

// If fights cost no tickets, a beaten boss is locked for a while.
void BossModeChapterSelectionButton::FollowTimer() {
    // A boss at his maximum level shows no time even if a timer still runs. This agrees with the
    // boss's own page, where Maxed comes before LockedTimer.
    const bool mayRest = !GetBossModeService()->AB_BossTicketSystemActivated() &&
                         !_bossMission->IsForeshadowed && !Progression().IsMaxLevel(*_bossMission);
    const auto timer = mayRest ? Timer::TryGet(_bossMission->ChapterSettings->ID) : nullptr;
    const auto root = _timerText->Owner()->Parent();
    // Set before the early return, so that a boss without a timer has the time display hidden.
    root->SetActive(timer != nullptr);
    if (!timer) return;
    const auto show = [this](Timer& running) {
        _timerText->SetText(TimerExtension::GetConciseDisplayString(running, Timer::Display::Short, 2, 80));
    };
    // Shows the time at once instead of waiting for the first update.
    show(*timer);
    _lockUpdate = timer->OnUpdate.Add(show);
    _lockEnd = timer->OnComplete.Add([this, root](Timer&) {
        // The end of the timer changes only the time display and the warning; the rest of the
        // button doesn't depend on it.
        root->SetActive(false);
        RefreshWarning();
    });
}

// The page

void BossModeChapterSelectionScreen::OnOpen() {
    const auto service = GetBossModeService();
    const bool hasTickets = service->AB_BossTicketSystemActivated();
    _topCurrencySection->SetActive(hasTickets);
    // Comes before the buttons are built, so their first look at the balance already follows this
    // call.
    if (hasTickets) service->TicketSubService().SetInitialAmountOfTicket(Vec2::Of(Owner()->Position()), true);
    // OnClose leaves the buttons in the list, so those of the previous opening are still here and
    // would otherwise appear twice.
    Discard(_bossModeChapterSelectionButtons);
    for (const auto& mission : service->GetBossMissions()) {
        const auto button = Instantiate(mission->ChapterSelectionButtonPrefab, _chapterPanelContainer)
                                ->GetComponent<BossModeChapterSelectionButton>();
        button->Initialize(mission);
        button->ChapterButtonClicked.Add(this, &BossModeChapterSelectionScreen::OnBossChapterSelected);
        _bossModeChapterSelectionButtons.push_back(button);
        // The size is 1 only right after the first button was added, so the tutorial has a single
        // target on this page, the first boss.
        button->Owner()->GetComponent<TutorialTarget>()->SetEnabled(_bossModeChapterSelectionButtons.size() ==
                                                                    1);
    }
}

void BossModeChapterSelectionScreen::OnClose() {
    // Also stops a skull animation that is still waiting for its delay, so that its popup doesn't
    // open over another screen.
    for (const auto& button : _bossModeChapterSelectionButtons) button->ReleaseSkulls();
}

void BossModeChapterSelectionScreen::OnBossChapterSelected(Ref<BossMissionSO> mission) {
    const auto pages = GetMainMenuScreen()->ScreenSystem();
    // The mission has to be set before opening, because the canvas shows the boss at its stored
    // index as soon as it opens.
    pages->GetScreen<BossBattleCanvasController>()->SetBossMission(*mission);
    pages->Open<BossBattleCanvasController>();
}

}  // namespace ombrik
