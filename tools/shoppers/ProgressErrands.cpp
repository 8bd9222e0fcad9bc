// Errands with rewards for playing: pay, quests, chests, and the passes of season and tower.

#include <fmt/format.h>

#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "lobby/tower/TowerPopups.h"
#include "modes/boss/BossTicketViews.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/chests/RvDailyChest.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "run/bookkeeping/ChapterRewardsManager.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"
#include "sdk_bridge/GrindleHelper.h"
#include "tools/shoppers/Shopper.h"

namespace ombrik {

// Pays through the reward module of the current mode, so a mode that has one must be running.
void WinLevel(Shopper& shopper) {
    shopper.Begin("winning a level");
    CurrentMode()->OnWinFight();
    CurrentMode()->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(1);
}

// Reaches the next checkpoint of the tower. The tower's fund then owes its reward at once, but the store
// delivers a fund to whichever tower is open. So the player doesn't climb while a fund is being delivered,
// nor in a tower to which he may return.
void Climb(Shopper& shopper) {
    shopper.Begin("a checkpoint of the tower");
    const auto tower = GetTowerModeService();
    const auto pass = GetBattlePassService()->Get(BattlePassService::TOWER_BP_ID);
    // The fund's product is looked up by the tower's pass, so without a pass there is no climbing
    // either. BuyPass keeps the other half of this rule: it orders the fund only while its
    // progress is 0.
    if (!tower->IsActive() || !pass || !shopper.Clock().IsRight() ||
        GrindleHelper::IsPurchaseWaiting(pass->PremiumIapProductId()))
        return;
    for (const int floor : tower->GetAllCheckpoints()) {
        // Takes the first checkpoint above the current floor, which is the next one only if the
        // list ascends. With checkpoints 10, 20 and 30 and the player on 20, he goes to 30.
        if (floor <= tower->Save().CurrentFloor) continue;
        tower->Save().CurrentFloor = floor;
        tower->Save().Save();
        // Raised after the floor is stored, so that listeners who read the save find the new one.
        // The return ends the loop: one errand is one checkpoint.
        return tower->OnProgressChanged.Raise();
    }
}

namespace {

// Pay

void ClaimChapter(Shopper& shopper) {
    shopper.Begin("the gift of a chapter");
    if (GetData<ChapterSave>()->ChapterRewardsPending > 0) ChapterRewardsManager::Instance()->PayOut();
}

// Rewards are only noted as pending here, and ClaimPay collects them in an errand of its own.
// Other errands can come between the two, or the end of a life, while the player is owed something
// that he doesn't have yet.
void EarnPay(Shopper& shopper) {
    shopper.Begin("earning rewards");
    auto& rewards = GetItemService()->Reward();
    rewards.AddPending(ItemNames::GreenCoins, 10, TransactionLocation::LevelWinningRewards);
    rewards.AddPending(ItemNames::RankToken, 3, TransactionLocation::LevelWinningRewards);
}

void ClaimPay(Shopper& shopper) {
    shopper.Begin("claiming rewards");
    GetItemService()->Reward().ClaimPendingRewards(true);
}

void TakeGift(Shopper& shopper) {
    shopper.Begin("a gift");
    GetItemService()->Reward().Claim({{ItemNames::Diamonds, 60, {}, {}},
                                      {ItemNames::Gxp, 500, {}, {}},
                                      {ItemNames::GreenCoins, 2000, {}, {}},
                                      {ItemNames::SpecialSummonToken, 6, {}, {}},
                                      {ItemNames::BossGem, 2, {}, {}}},
                                     TransactionLocation::Freebies);
}

// Quests

void ClaimQuest(Shopper& shopper) {
    shopper.Begin("a quest");
    const auto quests = shopper.Any(GetActivityService()->GetTracks())->ActiveQuestGroup();
    const auto quest = quests ? shopper.Any(quests->Quests) : nullptr;  // a new account has none
    if (!quest || quest->HasBeenClaimed()) return;
    // Adds the whole goal whatever was reached before, so the quest is complete when it is
    // claimed. With a goal of 5 and 3 done, 5 more are added.
    quest->AddProgression(quest->GoalAmount);
    GetActivityService()->ClaimQuestRewards(shopper.ButtonOwner(), quest);
}

void ClaimMilestone(Shopper& shopper) {
    shopper.Begin("a milestone");
    const auto track = shopper.Any(GetActivityService()->GetTracks());
    const auto milestones = track->GetUnclaimedMilestones();
    if (!milestones.empty())
        GetActivityService()->TryClaimMilestone(track->TrackId(), shopper.Any(milestones), {});
}

// The chests of the day

void WinChest(Shopper& shopper) {
    shopper.Begin("a chest for a run");
    // Gives 4 to 10 of progress, which is claimed at once.
    GetDailyChestService()->EarnChestProgress(4 + shopper.Below(7), true);
    GetDailyChestService()->ClaimChestProgress();
}

void FindChest(Shopper& shopper) {
    shopper.Begin("a found chest");
    if (GetDailyChestService()->HasAvailableSlot())
        GetItemService()->Reward().Claim(ItemNames::ChestWood, 1, TransactionLocation::LevelWinningRewards);
}

// Opens the popup for the first chest and takes one improvement from it, the first that can be
// used. A negative slot means that there is no chest.
void ImproveChest(Shopper& shopper) {
    const int slot = GetDailyChestService()->GetFirstChest();
    if (slot < 0) return;
    const auto popup = Popup::New<DailyChestPopup>({}, false).Build();
    popup->Initialize(slot);
    shopper.Begin("a better chest");
    for (const auto& view : popup->UpgradeViews()) {
        if (view->Video->IsShown()) {
            // Begins anew under another name, so the story tells a video from a purchase.
            shopper.Begin("a better chest for a video");
            Shopper::Watch([&] { view->Video->WatchVideo(); });
            break;
        }
        const auto button = view->Owner()->GetComponentInChildren<PurchaseButton>();
        // An upgrade may have no purchase button or a hidden one. The search then goes on with the
        // next, and if none is left, the popup is closed without a purchase.
        if (!button || !button->Owner()->IsActiveInHierarchy()) continue;
        Shopper::Press(*button);
        break;
    }
    if (popup) popup->Close();  // the popup may already have been closed by a new day
}

void OpenChest(Shopper& shopper) {
    shopper.Begin("opening a chest of the day");
    GetDailyChestService()->OpenChest(GetDailyChestService()->GetFirstChest(),
                                      TransactionLocation::DailyChestOpen);
}

// Passes

void PlaySeason(Shopper& shopper) {
    shopper.Begin("experience for the season");
    // Between 5 and 64.
    GetBattlePassService()->AddMainProgress(5 + shopper.Below(60));
}

void ClaimTiers(Shopper& shopper) {
    const char* id = shopper.Below(2) == 0 ? BattlePassService::MAIN_BP_ID : BattlePassService::TOWER_BP_ID;
    shopper.Begin(fmt::format("the tiers of the {} pass", id));
    // There may be no pass under this id, and then nothing is claimed.
    if (const auto pass = GetBattlePassService()->Get(id)) pass->ClaimAllAvailableRewards();
}

// Orders one of the two passes from the store, unless an order for it is still open. For the
// tower's fund, progress must be 0 and the clock right, so that what it owes doesn't change
// between order and delivery. Climb stands still during that time for the same reason.
void BuyPass(Shopper& shopper) {
    const char* id = shopper.Below(2) == 0 ? BattlePassService::MAIN_BP_ID : BattlePassService::TOWER_BP_ID;
    const auto pass = GetBattlePassService()->Get(id);
    // Compares addresses and not letters. That works because id was set from one of these two
    // constants just above; an id from elsewhere would have to be compared as text.
    const bool isFund = id == BattlePassService::TOWER_BP_ID;
    if (!pass || GrindleHelper::IsPurchaseWaiting(pass->PremiumIapProductId()) ||
        (isFund && (pass->GetProgress() > 0 || !shopper.Clock().IsRight())))
        return;
    // Without a transaction there is nothing to order, and the errand ends before it gets a name.
    const auto price = pass->GetIAPTransaction();
    if (!price) return;
    shopper.Begin(fmt::format("the {} pass", id));
    shopper.Order(pass->PremiumIapProductId(), price);
}

// The number of tickets that can be bought in a day is limited, and counted in the records.

template <class TicketPopup>
void BuyTickets(Shopper& shopper) {
    // Presses any one of the popup's purchase buttons, so it needs at least one. Callers name the
    // errand first, as this is shared by both kinds of tickets.
    const auto popup = Popup::New<TicketPopup>({}, false).Build();
    // The word template is needed because the popup's type depends on TicketPopup; without it, the
    // angle bracket would be read as "less than".
    Shopper::Press(*shopper.Any(popup->Owner()->template GetComponentsInChildren<PurchaseButton>()));
    popup->Close();
}

void BuyBossTickets(Shopper& shopper) {
    shopper.Begin("boss tickets");
    BuyTickets<OutOfBossTicketsPopup>(shopper);
}

void BuyTowerTickets(Shopper& shopper) {
    shopper.Begin("tower tickets");
    if (GetTowerModeService()->IsActive()) BuyTickets<OutOfTowerTicketPopup>(shopper);
}

// Developers' tools that let time pass

void MeetMidnight(Shopper& shopper) {
    // The shopper forgets his waits before the day moves on, since they were measured against the
    // time before the jump. EndWaits keeps the same order.
    shopper.Begin("midnight");
    shopper.ForgetWaits();
    GetActivityService()->AdvanceOneDay();
}

void EndWaits(Shopper& shopper) {
    shopper.Begin("the end of a wait");
    shopper.ForgetWaits();
    // These must be the very tags under which the timers run. A timer that isn't running gives
    // null and is skipped, so the errand may end one wait, several or none.
    for (const char* tag : {"basic_free:anchored", "basic_summon:Visible", "epic_summon:Visible"}) {
        if (const auto timer = Timer::TryGet(tag)) timer->Complete();
    }
}

}  // namespace

// TakeGift stands twice among eighteen entries, so an even draw picks it in 2 of 18 cases. Its
// gift brings in currencies, while errands for tickets and chests may spend some.
const std::vector<Errand> ProgressErrands{WinLevel,     ClaimChapter,   EarnPay,        ClaimPay,   TakeGift,
                                          TakeGift,     ClaimQuest,     ClaimMilestone, WinChest,   FindChest,
                                          ImproveChest, OpenChest,      PlaySeason,     ClaimTiers, Climb,
                                          BuyPass,      BuyBossTickets, BuyTowerTickets};
// A list of its own, so that a caller can leave out the errands that shift time.
const std::vector<Errand> TimeErrands{MeetMidnight, EndWaits};

}  // namespace ombrik
