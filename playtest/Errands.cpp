/*
 * Does at home what a player would do between runs: collects pay and gifts, opens chests, summons,
 * improves the deck and sets out for the boss or the tower. Each errand is a way of steps, and a
 * step is a function that looks for its control at the moment it is needed, or returns null. Run
 * tries the errands in the order of their list; Try goes home, follows the way by pressing each
 * control, and compares what the player has before and after. A way that can't be followed is
 * simply given up, but one that was followed to its end and changed nothing is an error. Lessons
 * and windows that come up in between go first.
 */
#include "playtest/Errands.h"

#include <fmt/format.h>

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/upgrade/LevelupPurchaseButton.h"
#include "commerce/CurrencyFreebieController.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/Scene.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/Button.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/ScrollRect.h"
#include "playtest/LessonSight.h"
#include "playtest/Possessions.h"
#include "progression/battlepass/views/BattlePassTrackView.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/chests/DailyChestSlotView.h"
#include "progression/chests/DailyChestView.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/views/MilestoneSlotView.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestScreen.h"

namespace ombrik {

namespace {

using Control = Ref<SceneObject>;
using Find = std::function<Control()>;

// Each of the three components may be missing and then doesn't matter; one that is there can
// refuse.
bool CanBePressed(const SceneObject& object) {
    const auto access = object.GetComponent<AccessControlButton>();
    const auto button = object.GetComponent<Button>();
    const auto price = object.GetComponent<PurchaseButton>();
    return object.IsActiveInHierarchy() && (!access || access->HasAccess()) &&
           (!button || button->IsInteractable()) && (!price || price->IsPurchasable());
}

// Goes depth first, in the order of the children. A match that can't be pressed doesn't end the
// search: it goes on below that object and then after it.
Control FindBelow(const SceneObject& root, std::string_view name) {
    for (const auto& child : root.Children()) {
        if (!child->IsActive()) continue;
        if (child->Name() == name && CanBePressed(*child)) return child.get();
        if (const Control found = FindBelow(*child, name)) return found;
    }
    return nullptr;
}

// In the window that is open, or on the page.
Find Named(const char* name) {
    return [name]() -> Control {
        // An open window hides the page from the search, even if the window has nothing of that
        // name.
        if (const Control popup = Player::TopPopup()) return FindBelow(*popup, name);
        const auto menu = GetOpenMainMenu();
        return menu ? FindBelow(*menu->Owner(), name) : nullptr;
    };
}

// The first component of that kind for which something holds.
template <class T>
Find Any(std::function<bool(const T&)> isWanted, std::function<Control(const T&)> button = {}) {
    // Copies both functions, since the result lives longer than this call. Without a button
    // function the component's own object is pressed. The first match decides: if its button is
    // null, no further one is tried.
    return [=]() -> Control {
        for (const auto& each : Scenes::FindAll<T>()) {
            if (isWanted(*each)) return button ? button(*each) : each->Owner();
        }
        return nullptr;
    };
}

Ref<QuestScreen> QuestPage(QuestGroupType type) {
    const auto page = Scenes::FindFirst<QuestScreen>();
    // The page may be open with the quests of the other type; that counts as not there.
    return page && page->QuestType == type ? page : nullptr;
}
Find QuestPay(QuestGroupType type) {
    return [type]() -> Control {
        const auto page = QuestPage(type);
        // Without the right page the list is empty, which gives null just as a page without
        // finished quests does.
        const auto quests = page ? page->GetClaimableQuests() : std::vector<Ref<QuestItem>>();
        return quests.empty() ? nullptr : quests.front()->ClaimObject();
    };
}
Find Milestone(QuestGroupType type) {
    return [type]() -> Control {
        const auto page = QuestPage(type);
        if (!page) return nullptr;
        for (const auto& slot : page->Owner()->GetComponentsInChildren<MilestoneSlotView>())
            if (slot->State() == MilestoneSlotState::Claimable) return slot->Owner()->FindBelow("Gift");
        return nullptr;
    };
}
// Only on the other page.
Find TabOf(QuestGroupType type) {
    // Null when the right page is open already. That is why this step is optional in the ways
    // below: there is nothing to press then.
    return [type] { return QuestPage(type) ? nullptr : Named("ChangeTabButton")(); };
}

// These are made when the program starts, but look into the scene only when called.
const Find openChest = Any<DailyChestPopup>([](const auto&) { return true; },
                                            [](const auto& popup) { return popup.OpenButton()->Owner(); });
const Find gift = Any<CurrencyFreebieController>(
    [](const auto& freebie) {
        // Random freebies have a component of their own and are left out here.
        return freebie.IsClaimable() && !freebie.Owner()->template GetComponent<RandomFreebieController>();
    },
    [](const auto& freebie) { return freebie.Claim()->Owner(); });
const Find skill = Any<SkillButtonController>([](const auto& node) {
    return node.ButtonStatus() == SkillButtonController::Status::Current && node.CanAfford();
});

Control ChestOfTheDay() {
    const auto service = GetDailyChestService();
    // A negative index means that there is no chest to open, and must be ruled out before it
    // serves as an index below.
    if (!service->IsUiEnabled() || service->GetFirstChest() < 0) return nullptr;
    const auto home = Scenes::FindFirst<DailyChestView>();
    return home ? home->SlotViews().at(static_cast<std::size_t>(service->GetFirstChest()))->Owner() : nullptr;
}

using GearPointer = std::shared_ptr<Gear>;

// A copy, so that the callers can erase from it without touching the deck.
std::vector<GearPointer> InDeck() { return GetGearService()->Deckbuilding().CurrentDeck()->GetDeck(); }
Control CardOf(const GearPointer& gear) {
    const auto page = Scenes::FindFirst<DeckScreen>();
    // Null goes in and comes out: without a gear, a page or a card there is nothing to press. So
    // the searches below can pass on their result unchecked.
    const auto card = page && gear ? page->CardOf(gear) : nullptr;
    return card ? card->Owner() : nullptr;
}
GearPointer WeakestOf(std::vector<GearPointer> gears) {
    // The minimum of an empty range isn't defined, hence the check. Among equals the first one
    // wins.
    return gears.empty() ? nullptr : std::ranges::min(gears, {}, &Gear::Power);
}

// The weakest of the deck that there is food for.
Control GearToFeed() {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const auto food = GetGearService()->Unequipped();
    auto hungry = InDeck();
    std::erase_if(hungry, [&](const GearPointer& gear) {
        // A gear stays only if it can level up and at least one spare gear will do as food. Food
        // has a rarity order of at most 1, is still at level 1, and has no faction or the same
        // one; the price of the level-up with its experience must be affordable too.
        return !upgrades.CanLevelUp(*gear) || std::ranges::none_of(food, [&](const GearPointer& other) {
            return other->Rarity()->Order <= 1 && other->ELevel == 1 &&
                   (!other->Faction() || other->Faction() == gear->Faction()) &&
                   upgrades.GetLevelupTransaction(*gear, upgrades.GetSacrificeExp(*gear, *other))
                       ->PurchasableChecker()
                       ->IsPurchasable();
        });
    });
    return CardOf(WeakestOf(hungry));
}

Control GearToRankUp() {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    auto ready = InDeck();
    std::erase_if(ready, [&](const GearPointer& gear) {
        // The conditions come first, so a transaction is only asked for where a rank can be had at
        // all.
        return !upgrades.HasRankUpConditions(*gear) ||
               !upgrades.GetRankupTransaction(*gear)->PurchasableChecker()->IsPurchasable();
    });
    return CardOf(WeakestOf(ready));
}

// A gear of a kind that the deck doesn't have, and the weaker one of its sort that makes room for it.
struct Exchange {
    // Without Better there is nothing to exchange; Better without Weaker means that a slot is
    // free.
    GearPointer Better, Weaker;
};
// Finds the strongest spare gear that would improve the deck. If the best so far has power 50, one
// with 40 is passed over; one with 60 takes its place if a slot is free or the weakest of its sort
// in the deck has less than 60.
Exchange FindExchange() {
    const auto isFighter = [](const Gear& gear) {
        return gear.GearSettings->AssociatedCharacter() != nullptr;
    };
    Exchange best;
    for (const GearPointer& gear : GetGearService()->Unequipped()) {
        const auto deck = InDeck();
        // Compares ids, not objects: a second piece of a kind that is in the deck doesn't count.
        if (gear->IsDummy() || std::ranges::find(deck, gear->Id(), &Gear::Id) != deck.end()) continue;
        if (best.Better && gear->Power <= best.Better->Power) continue;
        auto others = deck;
        // A gear with a character only replaces another with a character, and one without only
        // another without.
        std::erase_if(others,
                      [&](const GearPointer& other) { return isFighter(*other) != isFighter(*gear); });
        const GearPointer weakest = WeakestOf(others);
        // With a free slot nothing has to be weaker, so even a modest gear goes in.
        if (GetGearService()->Deckbuilding().CurrentDeck()->HasEmptySlot())
            best = {gear, nullptr};
        else if (weakest && weakest->Power < gear->Power)
            best = {gear, weakest};
    }
    return best;
}
Control BetterGear() { return CardOf(FindExchange().Better); }
Control WeakerGear() {
    const auto page = Scenes::FindFirst<DeckScreen>();
    // The choice of what to replace only comes up when the deck has no room. Otherwise this is
    // null, and its optional step is skipped.
    if (!page || !page->Owner()->FindBelow("Replacer")->IsActive()) return nullptr;
    // Searches anew and finds the same pair as BetterGear, as long as deck and spare gears haven't
    // changed between the two steps.
    return CardOf(FindExchange().Weaker);
}

const Find feed = Any<LevelupPurchaseButton>([](const auto& button) { return button.IsPurchasable(); });
const Find tier = Any<BattlePassTierView>(
    [](const auto& view) {
        return view.Owner()->FindBelow("Button")->template GetComponent<Button>()->IsInteractable();
    },
    [](const auto& view) { return view.Owner()->FindBelow("Button"); });

// The last one for whom he has tickets and a strong deck; null for none.
Ref<BossMissionSO> NextBoss() {
    const auto service = GetBossModeService();
    const auto& missions = service->GetBossMissions();
    // As long as this flag is false, the first boss is taken without asking about tickets.
    // TowerToClimb reads its own flag in the same way.
    if (!GetData<BossSave>()->FirstTimePlaying) return missions.front();  // where he gets his first tickets
    Ref<BossMissionSO> next;
    // No early end: each later match replaces the one before, so the last in the list remains.
    for (const auto& mission : missions)
        if (service->ShouldDisplayNotif(*mission)) next = mission;
    return next;
}
Control BossToMeet() { return NextBoss() ? Named("Bosses")() : nullptr; }
void FightBoss(Player& player) {
    // Relies on BossToMeet having found a boss, so NextBoss isn't null here. The choice is cleared
    // after the run, or the player's next one would go to the boss again.
    player.Boss = NextBoss()->LevelID;
    player.PlayRun();
    player.Boss.clear();
}
Control TowerToClimb() {
    const auto tower = GetTowerModeService();
    if (!tower->IsActive() || tower->IsFinish()) return nullptr;
    const bool hasTickets =
        GetWallet()->GetAmount(ItemNames::TowerModeTicket) >= tower->TicketSubService()->GetTicketCost();
    return hasTickets || !tower->Save().FirstTimePlaying() ? Named("Tower")() : nullptr;
}
void ClimbTower(Player& player) {
    // Holds for this run only, like the boss above.
    player.ClimbsTower = true;
    player.PlayRun();
    player.ClimbsTower = false;
}

// Changes with whatever he gains at home besides what he owns.
double Progress() {
    double experience = GetGearService()->GetTotalPower();
    // Also a quest of a track that is full.
    experience -= static_cast<double>(GetActivityService()->GetPendingQuestsToClaim().size());
    for (const auto& track : GetActivityService()->GetTracks()) experience += track->CurrentXP();
    return experience;
}

}  // namespace

const std::vector<Errands::Errand>& Errands::All() {
    using enum QuestGroupType;
    // The order matters: the better chest is tried first, and if its upgrade can't be bought, the
    // next errand opens the same chest as it is. A step with true may find nothing without ending
    // the way. A function at the end is played once the way has been followed.
    static const std::vector<Errand> all{
        {"pay of a quest of the day", {Named("Quests"), {TabOf(Daily), true}, QuestPay(Daily)}, 24},
        {"pay of a quest of the week", {Named("Quests"), {TabOf(Weekly), true}, QuestPay(Weekly)}, 7 * 24},
        {"gift of the daily track", {Named("Quests"), {TabOf(Daily), true}, Milestone(Daily)}, 24},
        {"gift of the weekly track", {Named("Quests"), {TabOf(Weekly), true}, Milestone(Weekly)}, 7 * 24},
        {"better chest of the day", {ChestOfTheDay, Named("BuyUpgrade")}, 24},
        {"chest of the day", {ChestOfTheDay, openChest}, 24},
        {"free gift", {Named("ShopTab"), gift}, 24},
        {"summon", {Named("SummonTab"), Named("SummonX1Button")}},
        {"summon of another banner", {Named("SummonTab"), Named("RightButton"), Named("SummonX1Button")}},
        {"better gear in the deck", {Named("GearsTab"), BetterGear, Named("Add"), {WeakerGear, true}}},
        {"meal of a gear",
         {Named("GearsTab"), GearToFeed, Named("Upgrade"), Named("LevelUpButton"), Named("AutoSelect"),
          feed}},
        {"rank of a gear",
         {Named("GearsTab"), GearToRankUp, Named("Upgrade"), Named("RankUpButton"), Named("PurchaseRankup")}},
        {"skill", {Named("SkillsTab"), skill}},
        {"gift of the season", {Named("SeasonPass"), tier}},
        {"boss", {BossToMeet}, 0, FightBoss},
        {"tower", {TowerToClimb}, 0, ClimbTower},
    };
    return all;
}

void Errands::Run(const std::function<void(const Errand&)>& isDone) {
    constexpr int most = 12;  // of the same in one visit
    Settle();
    for (const Errand& errand : All()) {
        // An errand that leads into a run is done once at most, others until Try finds nothing
        // more or twelve are done. Three finished quests of the day, for example, make three calls
        // of isDone, and the fourth try returns false.
        for (int i = 0; i < (errand.Play ? 1 : most) && IsHome() && Try(errand); ++i) isDone(errand);
    }
    if (IsHome()) GoHome();
}

bool Errands::Try(const Errand& errand) {
    GoHome();
    if (!Player::IsAtHome()) return false;  // a lesson has led him into a run
    // Taken after going home, so that what turns up on the way there isn't credited to the errand.
    const Possessions before = Possessions::Now();
    const double progress = Progress();
    Control window;  // in which he presses last
    for (const Step& step : errand.Way) {
        // Noted before the press, since the press may close the window or open another one over
        // it.
        window = Player::TopPopup();
        const Control control = step.Find();
        // Optional only excuses a control that isn't there. If it is there but Press refuses, the
        // way ends here too.
        if (control ? Press(control) : step.IsOptional) continue;
        if (window) Leave(window);
        return false;
    }
    if (errand.Play) {
        _game.Witness.ExpectRun();
        errand.Play(_player);
    }
    // Does nothing if the last press has closed the window or put another one on top.
    if (window) Leave(window);
    Settle();
    // Possessions and progress must both be unchanged. A lesson that has just begun excuses it,
    // since it may have kept the press from taking effect.
    if (Possessions::Now() == before && Progress() == progress && !LessonSight::Now().Lesson)
        throw Error(fmt::format("{}: a press brings nothing.", errand.Name));
    return true;
}

// Says only that the main menu is there and no run is on. A window may be open, and any page may
// show; Player::IsAtHome is asked separately.
bool Errands::IsHome() {
    const auto phase = GameStateManager::Instance();
    return phase && phase->CurrentGameState() == GameState::Pregame && GetOpenMainMenu();
}

void Errands::Settle() {
    if (!IsHome()) return;
    // Comes home at least once, even without a window, and again as long as one is left: closing
    // one may bring up the next.
    do _player.ComeHome();
    while (!PopupSystem::Current()->IsEmpty());
}

void Errands::GoHome() {
    Settle();
    // Three tries at most, so a page that can't be left doesn't hold him forever. Try checks
    // afterwards whether it has worked.
    for (int i = 0; i < 3 && IsHome() && !Player::IsAtHome(); ++i) _player.GoHome();
    Settle();
}

// Unless something lies over it.
void Errands::Leave(const Control& window) {
    const auto wayOut = window->GetComponentInChildren<BackKey>();
    // A window without a BackKey stays open, as does one that is covered or no longer on top.
    // During a lesson nothing is closed.
    if (!wayOut || Player::TopPopup() != window || LessonSight::Now().Lesson) return;
    _hand.Tap(*wayOut->Owner());
    _hand.Wait(1);
}

// False when a lesson has begun meanwhile: that goes first.
bool Errands::Press(const Control& control) {
    _game.Witness.HavePatience();
    const Control top = Player::TopPopup();
    // A control outside the window on top can't be reached. Returning false ends the way, and the
    // next GoHome deals with the window.
    if (LessonSight::Now().Lesson || (top && !control->IsBelow(*top))) return false;  // that goes first
    if (!BringIntoSight(control)) {
        // A lesson may have begun while the list was moving. Only without one is a control out of
        // reach an error.
        if (LessonSight::Now().Lesson) return false;
        const Vec2 middle = ElementFrame::Of(*control).Area.Size() * 0.5f;
        // Asks once more what lies at that place, so that the message can name what is in the way.
        const auto hits = EventSystem::RaycastAll(ElementFrame::ToScreen(*control).Apply(middle));
        throw Error(fmt::format("{} can't be tapped: {} lies there.", control->Name(),
                                hits.empty() ? "nothing" : hits.front()->Name()));
    }
    _hand.Tap(*control);
    _hand.Wait(1.5);
    return true;
}

// Lists are moved until it lies under the finger.
bool Errands::BringIntoSight(const Control& control) {
    constexpr int patience = 25;
    for (int i = 0; i < patience; ++i) {
        const Vec2 middle =
            ElementFrame::ToScreen(*control).Apply(ElementFrame::Of(*control).Area.Size() * 0.5f);
        // What counts is what a finger would hit at the middle of the control. Only the first hit
        // is looked at, so a control that is covered isn't in sight yet.
        const auto hits = EventSystem::RaycastAll(middle);
        if (!hits.empty() && hits.front()->IsBelow(*control)) return true;
        const auto list = control->GetComponentInParent<ScrollRect>();
        if (!list) {
            // Without a list only waiting helps: 25 rounds of half a second, 12.5 seconds in all.
            _hand.Wait(0.5);  // something may still be on its way
            continue;
        }
        const SceneObject& window = *list->Viewport()->Owner();
        const Vec2 size = ElementFrame::Of(window).Area.Size();
        const auto place = [&](float part) {
            return ElementFrame::ToScreen(window).Apply({size.X * 0.5f, size.Y * part});
        };
        const Vec2 centre = place(0.5f);
        const bool isBelow = middle.Y < centre.Y;
        // At most 60% of the view's height in one go, so that the finger stays within it. In a
        // view from 0 to 1000, a control at -500 is 1000 from the centre; the swipe goes from 200
        // to 800 and brings it to about 100. If it can't be hit there, the next one moves it by
        // the remaining 400.
        const float step = std::min(std::abs(middle.Y - centre.Y), place(0.8f).Y - place(0.2f).Y);
        const Vec2 from = place(isBelow ? 0.2f : 0.8f);
        // The list follows the finger, so a control below the centre needs a swipe upwards. The
        // list must then come to rest, or the next round would measure a place that is already out
        // of date.
        _hand.Swipe(from, from + Vec2{0, isBelow ? step : -step});
        while (std::abs(list->Velocity().Y) > 1) _hand.Wait(0.1);
    }
    return false;
}

}  // namespace ombrik
