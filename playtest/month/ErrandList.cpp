// The list of errands.

#include <algorithm>

#include "actions/perks/PerkView.h"
#include "actions/perks/gear/GearPerkService.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/upgrade/LevelupPurchaseButton.h"
#include "commerce/CurrencyFreebieController.h"
#include "commerce/chains/ChainedOfferButton.h"
#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/chains/EventButton.h"
#include "commerce/deals/DailyDealsOverlay.h"
#include "commerce/offers/OfferPackButton.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/IAPTransaction.h"
#include "lobby/profile/PlayerProfilePopup.h"
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/Scene.h"
#include "platform/ui/controls/Button.h"
#include "playtest/month/Errands.h"
#include "progression/battlepass/views/BattlePassTrackView.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/chests/DailyChestSlotView.h"
#include "progression/chests/DailyChestView.h"
#include "progression/quests/views/MilestoneSlotView.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestScreen.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"

namespace ombrik {

namespace {

using Control = Ref<SceneObject>;
using Find = std::function<Control()>;

// A component that the object lacks raises no objection: an object with a Button but no
// AccessControlButton or PurchaseButton needs only to be active and interactable. Each component
// that is there has to agree.
bool CanBePressed(const SceneObject& object) {
    const auto access = object.GetComponent<AccessControlButton>();
    const auto button = object.GetComponent<Button>();
    const auto price = object.GetComponent<PurchaseButton>();
    return object.IsActiveInHierarchy() && (!access || access->HasAccess()) &&
           (!button || button->IsInteractable()) && (!price || price->IsPurchasable());
}

// Searches depth first and leaves out inactive children with everything below them. A child that
// has the name but can't be pressed doesn't end the search: it goes on below that child and then
// among its siblings, so a second control of the same name can still be found. The root itself is
// not tested.
Control FindBelow(const SceneObject& root, std::string_view name) {
    for (const auto& child : root.Children()) {
        if (!child->IsActive()) continue;
        if (child->Name() == name && CanBePressed(*child)) return child.get();
        if (const Control found = FindBelow(*child, name)) return found;
    }
    return nullptr;
}

// Finds a control by its name: in the open popup, or else on the page.
Find Named(const char* name) {
    // The lookup happens at each call, not when the list is built, so one Find serves for the
    // whole playtest. The lambda keeps only the pointer, so the name has to outlive it, as string
    // literals do.
    return [name]() -> Control {
        // An open popup hides the page: if the control isn't in the popup, the result is null,
        // even if the page has one of that name.
        if (const Control popup = Player::TopPopup()) return FindBelow(*popup, name);
        const auto menu = GetOpenMainMenu();
        return menu ? FindBelow(*menu->Owner(), name) : nullptr;
    };
}

// Finds the first component of that class which is wanted, or the control in it that `button` returns.
template <class T>
Find Any(std::function<bool(const T&)> isWanted, std::function<Control(const T&)> button = {}) {
    // Both functions are captured by value, because the parameters are gone when the lambda is
    // called. CanBePressed isn't asked here, so `isWanted` has to rule out whatever can't be used.
    return [=]() -> Control {
        for (const auto& each : Scenes::FindAll<T>()) {
            // The first wanted component decides: if `button` returns null for it, no later one is
            // tried.
            if (isWanted(*each)) return button ? button(*each) : each->Owner();
        }
        return nullptr;
    };
}

// Looks at the first QuestScreen alone, and gives null if there is none or if it shows the other
// type of quests. The finders below rely on this to leave the wrong page untouched.
Ref<QuestScreen> QuestPage(QuestGroupType type) {
    const auto page = Scenes::FindFirst<QuestScreen>();
    return page && page->QuestType == type ? page : nullptr;
}
Find QuestPay(QuestGroupType type) {
    return [type]() -> Control {
        const auto page = QuestPage(type);
        const auto quests = page ? page->GetClaimableQuests() : std::vector<Ref<QuestItem>>();
        // Takes one quest at a time; the next call finds the next one, once this one is no longer
        // claimable.
        return quests.empty() ? nullptr : quests.front()->ClaimObject();
    };
}
Find Milestone(QuestGroupType type) {
    return [type]() -> Control {
        const auto page = QuestPage(type);
        if (!page) return nullptr;
        // Slots that aren't claimable are passed over, and the first claimable one gives its
        // "Gift" as the control to press.
        for (const auto& slot : page->Owner()->GetComponentsInChildren<MilestoneSlotView>())
            if (slot->State() == MilestoneSlotState::Claimable) return slot->Owner()->FindBelow("Gift");
        return nullptr;
    };
}
// The tab of those quests; null while their page is open.
Find TabOf(QuestGroupType type) {
    // The button has the same name for both types of quests, so it would lead away from a page
    // that is already the right one. The list marks this step with true, because null is a normal
    // result here.
    return [type] { return QuestPage(type) ? nullptr : Named("ChangeTabButton")(); };
}

// Like the other constants of this kind, it is built with the program's globals, before there is a
// scene to search. That works because Any only stores the functions and searches when it is
// called.
const Find ChestToOpen = Any<DailyChestPopup>([](const auto&) { return true; },
                                              [](const auto& popup) { return popup.OpenButton()->Owner(); });
const Find FreeGift = Any<CurrencyFreebieController>(
    [](const auto& freebie) {
        // Freebies with a RandomFreebieController on the same object are left to GiftForVideo, so
        // that the errand of the free gift doesn't start a video.
        return freebie.IsClaimable() && !freebie.Owner()->template GetComponent<RandomFreebieController>();
    },
    [](const auto& freebie) { return freebie.Claim()->Owner(); });
// Both conditions count: a node whose turn has come but that costs too much is passed over, and so
// is an affordable one whose turn hasn't come.
const Find SkillToBuy = Any<SkillButtonController>([](const auto& node) {
    return node.ButtonStatus() == SkillButtonController::Status::Current && node.CanAfford();
});

Control ChestOfTheDay() {
    const auto service = GetDailyChestService();
    // A negative index means that no chest is left. It has to be ruled out before the cast below,
    // which would turn -1 into the largest std::size_t.
    if (!service->IsUiEnabled() || service->GetFirstChest() < 0) return nullptr;
    const auto home = Scenes::FindFirst<DailyChestView>();
    return home ? home->SlotViews().at(static_cast<std::size_t>(service->GetFirstChest()))->Owner() : nullptr;
}

using GearPointer = std::shared_ptr<Gear>;

// Returns a vector of its own, so callers can erase from it without changing the deck. The gears
// themselves are shared.
std::vector<GearPointer> InDeck() { return GetGearService()->Deckbuilding().CurrentDeck()->GetDeck(); }
// Null without a gear or while no DeckScreen is there, so the errands that use it open "GearsTab"
// first.
Control CardOf(const GearPointer& gear) {
    const auto page = Scenes::FindFirst<DeckScreen>();
    const auto card = page && gear ? page->CardOf(gear) : nullptr;
    return card ? card->Owner() : nullptr;
}
// std::ranges::min must not get an empty range, hence the test. Among gears of equal power the
// first one is taken.
GearPointer WeakestOf(std::vector<GearPointer> gears) {
    return gears.empty() ? nullptr : std::ranges::min(gears, {}, &Gear::Power);
}

// The weakest gear of the deck for which the player has food.
Control GearToFeed() {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const auto food = GetGearService()->Unequipped();
    auto hungry = InDeck();
    // Drops each gear that can't level up or that finds no food. CanLevelUp comes first, so no
    // prices are worked out for gears that can't use them.
    std::erase_if(hungry, [&](const GearPointer& gear) {
        return !upgrades.CanLevelUp(*gear) || std::ranges::none_of(food, [&](const GearPointer& other) {
            // Food is a spare gear of a rarity up to order 1, still at level 1, and of the same
            // faction or none. The price depends on the experience that this very gear would give,
            // so it is checked for each pair.
            return other->Rarity()->Order <= 1 && other->ELevel == 1 &&
                   (!other->Faction() || other->Faction() == gear->Faction()) &&
                   upgrades.GetLevelupTransaction(*gear, upgrades.GetSacrificeExp(*gear, *other))
                       ->PurchasableChecker()
                       ->IsPurchasable();
        });
    });
    // If the deck has powers 10, 20 and 30 and nothing suits the 10, the 20 is fed. With no hungry
    // gear left, WeakestOf and then CardOf pass on null.
    return CardOf(WeakestOf(hungry));
}

Control GearToRankUp() {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    auto ready = InDeck();
    // The conditions are tested before the price, so a rank-up transaction is only asked for where
    // a rank-up is possible.
    std::erase_if(ready, [&](const GearPointer& gear) {
        return !upgrades.HasRankUpConditions(*gear) ||
               !upgrades.GetRankupTransaction(*gear)->PurchasableChecker()->IsPurchasable();
    });
    return CardOf(WeakestOf(ready));
}

// A stronger gear of a kind that isn't in the deck, and the weaker one in the deck that it can replace.
struct Exchange {
    // Better is null if there is nothing to exchange. Weaker alone is null if the deck has an
    // empty slot, as nothing has to leave it then.
    GearPointer Better, Weaker;
};
Exchange FindExchange() {
    // Gears with a character and gears without one are kept apart, so that an exchange doesn't
    // change how many of each the deck has.
    const auto isFighter = [](const Gear& gear) {
        return gear.GearSettings->AssociatedCharacter() != nullptr;
    };
    Exchange best;
    for (const GearPointer& gear : GetGearService()->Unequipped()) {
        const auto deck = InDeck();
        // Compares ids rather than pointers, so a second copy of a gear that is already in the
        // deck is no candidate, however strong it is.
        if (gear->IsDummy() || std::ranges::find(deck, gear->Id(), &Gear::Id) != deck.end()) continue;
        // Keeps the strongest candidate. Say the weakest gear of the same kind in the deck has 42,
        // and the spare ones have 40, 50 and 45: 40 fails against 42, 50 becomes the best, and 45
        // is dropped here.
        if (best.Better && gear->Power <= best.Better->Power) continue;
        auto others = deck;
        std::erase_if(others,
                      [&](const GearPointer& other) { return isFighter(*other) != isFighter(*gear); });
        const GearPointer weakest = WeakestOf(others);
        // With an empty slot a candidate needs no weaker partner and may be of either kind.
        if (GetGearService()->Deckbuilding().CurrentDeck()->HasEmptySlot())
            best = {gear, nullptr};
        else if (weakest && weakest->Power < gear->Power)
            best = {gear, weakest};
    }
    return best;
}
// This and WeakerGear each work out the exchange afresh. They belong together as long as neither
// the deck nor the spare gears change between the two steps.
Control BetterGear() { return CardOf(FindExchange().Better); }
Control WeakerGear() {
    const auto page = Scenes::FindFirst<DeckScreen>();
    // While "Replacer" is inactive, no gear has to be given up, and null lets the errand go on
    // without this step. The object must exist below the page even then, as its state is read
    // directly.
    if (!page || !page->Owner()->FindBelow("Replacer")->IsActive()) return nullptr;
    return CardOf(FindExchange().Weaker);
}

const Find FeedButton = Any<LevelupPurchaseButton>([](const auto& button) { return button.IsPurchasable(); });
// Serves the pass of the season and the tower's pass alike, because it asks only for a tier whose
// button is interactable. Each tier view must have a "Button" below it.
const Find TierToClaim = Any<BattlePassTierView>(
    [](const auto& view) {
        return view.Owner()->FindBelow("Button")->template GetComponent<Button>()->IsInteractable();
    },
    [](const auto& view) { return view.Owner()->FindBelow("Button"); });

// The last boss for whom the player has tickets and a deck of the required power; null if there is none.
Ref<BossMissionSO> NextBoss() {
    const auto service = GetBossModeService();
    const auto& missions = service->GetBossMissions();
    // The first boss gives the first tickets, also to whoever is still too weak for him.
    if (service->AB_BossTicketSystemActivated() && !GetData<BossSave>()->FirstTimePlaying &&
        GetGearService()->GetTotalPower() >= service->GetRequiredPlayerPower(*missions.front()))
        return missions.front();
    // Each mission that fits replaces the one before, so the last one remains: if the first and
    // the third of four fit, it is the third.
    Ref<BossMissionSO> next;
    for (const auto& mission : missions)
        if (service->ShouldDisplayNotif(*mission)) next = mission;
    return next;
}
// Looks for the button only if there is a boss to fight, so the errand isn't begun in vain.
Control BossToMeet() { return NextBoss() ? Named("Bosses")() : nullptr; }
void FightBoss(Player& player) {
    // NextBoss must not be null here, which BossToMeet has made sure of just before. The id is set
    // before the run and cleared after it, so that the player's next run is no boss fight.
    player.Boss = NextBoss()->LevelID;
    player.PlayRun();
    player.Boss.clear();
}
// Null for a tower that is inactive or finished. The tickets are enough when they equal the cost:
// with a cost of 2, a player with 2 of them can climb.
Control TowerToClimb() {
    const auto tower = GetTowerModeService();
    if (!tower->IsActive() || tower->IsFinish()) return nullptr;
    const bool hasTickets =
        GetWallet()->GetAmount(ItemNames::TowerModeTicket) >= tower->TicketSubService()->GetTicketCost();
    return hasTickets || !tower->Save().FirstTimePlaying() ? Named("Tower")() : nullptr;
}
void ClimbTower(Player& player) {
    // Holds for this one run and is taken back after it, as the boss is in FightBoss.
    player.ClimbsTower = true;
    player.PlayRun();
    player.ClimbsTower = false;
}

// Errands that only --month knows

const Find GiftForVideo =
    Any<RandomFreebieController>([](const auto& freebie) { return freebie.IsClaimable(); },
                                 [](const auto& freebie) { return freebie.Claim()->Owner(); });
// Any advert on the screen will do, since its cross is all that matters.
const Find CrossOfVideo = Any<LocalAdvert>(
    [](const auto&) { return true; }, [](const auto& video) { return video.Owner()->FindBelow("Close"); });

// The settings are tested for null before their path is read. A button that matches but can't be
// purchased now is passed over.
Find Offered(const char* path) {
    return Any<PurchaseButton>([path](const auto& button) {
        return button.Settings() && button.Settings()->Path() == path && button.IsPurchasable();
    });
}
// A card may have several price buttons; the first that can be pressed is taken. CanBePressed also
// asks the PurchaseButton whether it is purchasable.
Control PriceOf(const SceneObject& card) {
    for (const auto& button : card.GetComponentsInChildren<PurchaseButton>())
        if (CanBePressed(*button->Owner())) return button->Owner();
    return nullptr;
}

Control Offers() {
    for (const auto& offers : Scenes::FindAll<OfferPackButton>()) {
        const Control root = offers->Owner()->FindBelow("Root");
        // The button is searched below the active "Root", so a pack that is hidden at the moment
        // is passed over.
        if (root->IsActiveInHierarchy()) return root->GetComponentInChildren<Button>()->Owner();
    }
    return nullptr;
}
// Whether the player can pay that price, and it isn't real money.
bool IsForHim(const std::shared_ptr<ITransaction>& price) {
    // A missing price counts as one that can't be paid, so callers may pass null. Real money is
    // ruled out before the wallet is asked.
    return price && !std::dynamic_pointer_cast<IAPTransaction>(price) &&
           price->PurchasableChecker()->IsPurchasable();
}
// The next step of the chain of offers behind a badge.
struct NextStep {
    // For a badge that is hidden or has another kind of feature, the price stays null and
    // IsGrandPrize false. IsForHim then refuses it, and SavesForGrandPrize ignores it.
    explicit NextStep(const EventButton& badge) {
        const auto way = std::dynamic_pointer_cast<Tesker::NPO>(badge.Feature());
        if (!way || !badge.Owner()->IsActiveInHierarchy()) return;
        const auto save = SaveHandler::TryGetSave<ChainedOfferSave>(LiveFeatureDefinition(*way));
        // A chain without a save hasn't been started, so its next step is the first, with index 0.
        const int index = save ? save->CurrentStepIndex : 0;
        Price = ChainedOfferUtility::ToITransaction(*way->Features.at(index));
        // Steps count from 0: in a chain of 5, index 4 is the grand prize.
        IsGrandPrize = index + 1 == way->TotalChainSteps();
    }
    std::shared_ptr<ITransaction> Price;
    bool IsGrandPrize = false;
};
// Judges by the next step alone, so a chain is opened only when that step can be paid right away.
const Find ChainForHim = Any<EventButton>([](const auto& badge) { return IsForHim(NextStep(badge).Price); });
// Whether the next step of a chain is the grand prize, and only gems are missing.
bool SavesForGrandPrize() {
    return std::ranges::any_of(Scenes::FindAll<EventButton>(), [](const auto& badge) {
        const NextStep next(*badge);
        return next.IsGrandPrize && !IsForHim(next.Price);
    });
}
Control ChainStepForHim() {
    for (const auto& step : Scenes::FindAll<ChainedOfferButton>()) {
        const Control price = PriceOf(*step->Owner());
        // A button that can be pressed may still ask for real money, hence the second test on its
        // transaction.
        if (price && IsForHim(price->GetComponent<PurchaseButton>()->Transaction())) return price;
    }
    return nullptr;
}

Control DealOfTheDay() {
    // A deal bought now would use up what the player is saving for the grand prize, so deals wait
    // until no chain needs it.
    if (SavesForGrandPrize()) return nullptr;
    for (const auto& deal : Scenes::FindAll<DailyDealButton>())
        if (const Control price = PriceOf(*deal->Owner())) return price;
    return nullptr;
}

// A gear of the deck with an ability and an open slot for it.
Control GearWithAbility() {
    const auto service = GetGearPerkService();
    auto gears = InDeck();
    std::erase_if(gears, [&](const GearPointer& gear) {
        // Keeps a gear only if it has at least one unlocked slot and some ability is meant for it;
        // otherwise the last step of the errand would find no card to press.
        return service->GetUnlockedSlotAmount(*gear) < 1 ||
               std::ranges::none_of(service->GetAllPerks(),
                                    [&](const auto& ability) { return service->IsFor(*ability, *gear); });
    });
    return CardOf(WeakestOf(gears));
}
// puts an ability into a slot, or takes it out
const Find AbilityForGear =
    Any<PerkSelectionView>([](const auto& card) { return card.Owner()->IsActiveInHierarchy(); });

const Find ProfileButton =
    Any<PlayerProfilePopupOpener>([](const auto& opener) { return opener.Owner()->IsActiveInHierarchy(); });
const Find OtherAvatar = Any<PlayerProfileItemButton>([](const auto& avatar) {
    // Leaves out the avatar in use and the locked ones. Both markers must exist below each avatar,
    // active or not, as their state is read directly.
    return !avatar.Owner()->FindBelow("Selected")->IsActive() &&
           !avatar.Owner()->FindBelow("LockedIndicator")->IsActive();
});
// The button of the account from the other device. Whoever has won no level yet doesn't have to choose.
Control OldAccount() {
    const auto choice = Popup::TryGetActive<CloudSaveAccountResolutionPopup>();
    // "Keep" is searched below "Other", so that a button of the same name elsewhere in the popup
    // isn't taken by mistake. Null without the popup, which is why the list marks this step with
    // true.
    return choice ? choice->Owner()->FindBelow("Other")->FindBelow("Keep") : nullptr;
}
// Asks for no tickets, unlike TowerToClimb, because these errands only go to the tower's pass and
// start no run.
Control TowerToVisit() { return GetTowerModeService()->IsActive() ? Named("Tower")() : nullptr; }

}  // namespace

// Each errand has a name, the steps that lead to its goal, and its terms. A step is a Find that
// looks for its control when it is called; a text beside it is typed into that control, and true
// marks a step whose control may rightly be missing. Errands with a Play function end in a run.
// The list is built at the first call and lives until the program ends, so the reference stays
// valid.
const std::vector<Errands::Errand>& Errands::All() {
    // Puts the login in front of the given steps: with none the way has 5 steps, with OldAccount
    // 6. "Email" occurs twice, first to be pressed and then as the field to type into.
    const auto logInAnd = [](std::vector<Step> then) {
        std::vector<Step> way{Named("Settings"),
                              Named("Email"),
                              {Named("Email"), "ada@example.com"},
                              {Named("Password"), "turns and turns"},
                              Named("ConfirmButton")};
        way.insert(way.end(), then.begin(), then.end());
        return way;
    };
    using enum QuestGroupType;
    // Terms that aren't named keep their defaults, and C++20 wants the named ones in the order of
    // their declaration. Some errands share their steps and differ only in their terms: the three
    // purchases press the same offer, but two set another Store, and the refused one is expected
    // to be in vain. Those with empty steps hold no more than a name from Player.
    static const std::vector<Errand> all{
        {"pay of a quest of the day",
         {Named("Quests"), {TabOf(Daily), true}, QuestPay(Daily)},
         {.Hours = 24}},
        {"pay of a quest of the week",
         {Named("Quests"), {TabOf(Weekly), true}, QuestPay(Weekly)},
         {.Hours = 7 * 24}},
        {"gift of the daily track", {Named("Quests"), {TabOf(Daily), true}, Milestone(Daily)}, {.Hours = 24}},
        {"gift of the weekly track",
         {Named("Quests"), {TabOf(Weekly), true}, Milestone(Weekly)},
         {.Hours = 7 * 24}},
        {"better chest of the day", {ChestOfTheDay, Named("BuyUpgrade")}},
        {"chest of the day", {ChestOfTheDay, ChestToOpen}, {.Hours = 24}},
        {"free gift", {Named("ShopTab"), FreeGift}, {.Hours = 24}},
        {"video broken off", {Named("ShopTab"), GiftForVideo, CrossOfVideo}, {.Most = 1, .IsInVain = true}},
        {"gift for a video", {Named("ShopTab"), GiftForVideo}, {.Hours = 24}},
        {"summon for a video", {Named("SummonTab"), Named("Video")}},
        {"blessing", {Named("Blessings"), Named("RvButton")}, {.Most = 3}},
        {"step of a chain of offers", {ChainForHim, ChainStepForHim, {Named("ConfirmButton"), true}}},
        {"deal of the day", {Named("ShopTab"), DealOfTheDay, Named("ConfirmButton")}},
        {"purchase", {Named("ShopTab"), Offered("shop/GemPacks/Gems80")}, {.Most = 1}},
        {"late purchase",
         {Named("ShopTab"), Offered("shop/GemPacks/Gems80")},
         {.Most = 1, .Store = "Deferred"}},
        {"refused purchase",
         {Named("ShopTab"), Offered("shop/GemPacks/Gems80")},
         {.Most = 1, .Store = "PaymentDeclined", .IsInVain = true}},
        {"offer of some days", {Offers, Named("PurchaseButton")}, {.Most = 1}},
        {Player::OfferDay, {}},
        {"summon", {Named("SummonTab"), Named("SummonX1Button")}},
        {"summon of another banner", {Named("SummonTab"), Named("RightButton"), Named("SummonX1Button")}},
        {"better gear in the deck", {Named("GearsTab"), BetterGear, Named("Add"), {WeakerGear, true}}},
        {"meal of a gear",
         {Named("GearsTab"), GearToFeed, Named("Upgrade"), Named("LevelUpButton"), Named("AutoSelect"),
          FeedButton}},
        {"rank of a gear",
         {Named("GearsTab"), GearToRankUp, Named("Upgrade"), Named("RankUpButton"), Named("PurchaseRankup")}},
        {"ability of a gear",
         {Named("GearsTab"), GearWithAbility, Named("Upgrade"), Named("LevelUpButton"), Named("AbilitiesTab"),
          AbilityForGear},
         {.Most = 2}},
        {"skill", {Named("SkillsTab"), SkillToBuy}},
        {"gift of the season", {Named("SeasonPass"), TierToClaim}},
        {"name", {ProfileButton, {Named("NameField"), "Ada"}, Named("Ok")}, {.Most = 1}},
        {"avatar", {ProfileButton, OtherAvatar}, {.Most = 1}},
        {Mail, logInAnd({}), {.Most = 1, .AsksServer = true}},
        {OtherDevice, logInAnd({Step{OldAccount, true}}), {.AsksServer = true}},
        {"boss", {BossToMeet}, {.Play = FightBoss}},
        {"tower", {TowerToClimb}, {.Play = ClimbTower}},
        {Player::Perk, {}},
        {"tower's pass", {TowerToVisit, Named("FundButton"), Named("PremiumPurchaseButton")}, {.Most = 1}},
        {"gift of the tower's pass", {TowerToVisit, Named("FundButton"), TierToClaim}},
    };
    return all;
}

}  // namespace ombrik
