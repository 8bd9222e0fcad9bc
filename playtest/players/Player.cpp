/*
 * Plays whole runs by repeated looks at the screen: PlayRun looks, does one thing that fits what
 * it sees, waits a Glance and looks again. A lesson that the pupil follows comes first, then the
 * topmost popup, then the phase of the game: a step towards a run in the lobby, a visit to the
 * shop, or a spell in combat. VisitShop leaves the building of the board to Trade of a derived
 * class, which acts through PutOn, MergeInto, Sell, Pay and Reroll. Apart from Reroll, these check
 * their outcome and throw an Error if the board doesn't show it.
 */
#include "playtest/players/Player.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "actions/perks/Perk.h"
#include "actions/perks/PerkView.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/production/GearTapSpawnerController.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "commerce/CurrencyTransactionButton.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "commerce/offers/OfferPackTabPopup.h"
#include "commerce/prices/GemTransactionHelper.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/BaseView.h"
#include "framework/views/UIService.h"
#include "items/gears/Gear.h"
#include "lobby/bosses/BossBattleDisplayController.h"
#include "lobby/bosses/BossModeChapterSelectionScreen.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "lobby/tower/TowerModeScreen.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/tower/TowerModeService.h"
#include "platform/core/Clock.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/Scene.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/GearInfoPopup.h"
#include "run/hud/InGamePausePopUp.h"
#include "run/hud/PerkSelectionPopup.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"

namespace ombrik {

namespace {

constexpr double Glance = 0.25;  // seconds between two looks at the screen

struct LessonBegins {};  // interrupts what the player is doing

bool CostsSomething(const Button& button) {
    const auto object = button.Owner();
    return object->GetComponentInParent<RewardedADButtonController>() ||
           object->GetComponentInParent<CurrencyTransactionButton>() ||
           object->GetComponentInParent<PurchaseButton>() ||
           object->GetComponentInParent<GemTransactionHelper>();
}

// The largest button without a price; null if there is none.
Ref<Button> MainButton(const SceneObject& popup) {
    const auto area = [](const Ref<Button>& button) {
        const Vec2 size = RectTransform::Of(*button->Owner())->Size();
        return size.X * size.Y;
    };
    auto buttons = popup.GetComponentsInChildren<Button>();
    std::erase_if(buttons,
                  [](const auto& button) { return !button->IsInteractable() || CostsSomething(*button); });
    const auto largest = std::ranges::max_element(buttons, {}, area);
    return largest == buttons.end() ? nullptr : *largest;
}

Vec2 PlaceOf(const SceneObject& object) {
    const Vec3 place = object.Position();
    return {place.X, place.Y};
}

}  // namespace

// The flags hold what has been seen since the call. The first open shop sets hasPlayed, and from
// then on the lobby means that the run is over.
void Player::PlayRun() {
    bool hasPlayed = false, hasHadABreak = false, hasLost = false;
    while (true) {
        const auto phase = GameStateManager::Instance();  // null while a scene is being loaded
        const auto popup = TopPopup();
        const bool isShopping = !popup && phase && PurchaseShopController::IsStoreFullyOpen();
        if (isShopping && hasLost) return;  // a lost first level begins again at once, without the lobby
        // exchange sets hasPlayed at the first open shop even without a callback, because it
        // stands before RunBegins in the condition; later shops find it true and don't call again.
        if (isShopping && !std::exchange(hasPlayed, true) && RunBegins) RunBegins();
        // After a step of a lesson the phase and the popup read above may be outdated, so the loop
        // reads them again before anything else is done.
        if (_pupil.Follow()) continue;
        if (popup) {
            // Has to be noted before the answer, which may close the popup. It tells a shop that
            // opens after a defeat from the next shop of the same run.
            hasLost = hasLost || popup->GetComponent<FailGameCanvasController>();
            Answer(*popup);
        } else if (phase && phase->CurrentGameState() == GameState::Pregame) {
            if (hasPlayed) return _hand.Wait(1.5);
            if (_pupil.IsFree()) BeginRun();
        } else if (isShopping) {
            VisitShop();
        } else if (phase && phase->CurrentGameState() == GameState::Combat) {
            if (!std::exchange(hasHadABreak, true)) TakeABreak();
            ThrowWhatWaits();
        }
        _hand.Wait(Glance);
    }
}

// One step on the way into a run: opens the tower's page, the list of bosses, or the page of one.
void Player::BeginRun() const {
    // PlayRun calls this again after each Glance until a run begins, so it needs no loop and
    // remembers nothing: what is on the screen decides the next tap.
    if (!GetOpenMainMenu()) return;
    const auto home = GetOpenMainMenu()->Owner();
    const auto event = GetTowerModeService();
    if (ClimbsTower && !event->IsActive())  // the server hasn't announced the event yet
        return std::this_thread::sleep_for(std::chrono::milliseconds(20));
    // Once the event is finished, the tower's page is closed below and the player goes on with the
    // boss or the campaign.
    if (ClimbsTower && !event->IsFinish()) {
        const auto tower = Scenes::FindFirst<TowerModeScreen>();
        return _hand.Tap(tower ? *tower->Owner()->FindBelow("PlayButton") : *home->FindBelow("Tower"));
    }
    if (const auto tower = Scenes::FindFirst<TowerModeScreen>())
        return _hand.Tap(*tower->Owner()->FindBelow("BackButton"));
    if (Boss.empty()) return IsAtHome() ? _hand.Tap(*home->FindBelow("PlayButton")) : TurnTowardsHome();
    const auto page = Scenes::FindFirst<BossBattleDisplayController>();
    if (page) {
        WaitForStart();
        const auto price = page->Owner()->FindBelow("PlayButtonTicket");
        return _hand.Tap(price->IsActive() ? *price : *page->Owner()->FindBelow("PlayButton"));
    }
    if (!Scenes::FindFirst<BossModeChapterSelectionScreen>()) return _hand.Tap(*home->FindBelow("Bosses"));
    for (const auto& boss : Scenes::FindAll<BossModeChapterSelectionButton>())
        if (boss->Mission()->LevelID == Boss) _hand.Tap(*boss->Owner());
}

// The time at which a run begins rounds its cooldowns. So the first one always begins at the same time: other news in
// the lobby don't change the battles of a seed.
void Player::WaitForStart() const {
    constexpr int firstFrame = 6000;
    // At frame 5400, for example, 600 frames are left and he waits 600 times Hand::Frame. From
    // frame 6000 on nothing is left, and later runs begin without a delay.
    const auto left = firstFrame - Clock::FrameCount();
    if (left > 0) _hand.Wait(static_cast<double>(left) * Hand::Frame);
}

// Popups come from two places: the views of the UI service and the stack of the popup system. A
// ray through the middle of the screen decides whether the view lies on top. If not, the stack is
// searched from its top, and a visible view is the last resort.
Ref<SceneObject> Player::TopPopup() {
    const auto views = GetUIService();
    const auto view = views && views->LastShown() ? Scenes::FindFirst<BasePopUp>() : nullptr;
    const auto system = PopupSystem::Current();
    if (view && view->IsVisible()) {
        const auto hits = EventSystem::RaycastAll(Display::Size() * 0.5f);
        if (!hits.empty() && hits.front()->IsBelow(*view->Owner())) return view->Owner();
    }
    // The size is cast before 1 is subtracted, as an unsigned 0 would wrap around. An empty stack
    // or no system gives -1 and skips the loop.
    for (int i = system ? static_cast<int>(system->ActivePopups().size()) - 1 : -1; i >= 0; --i) {
        const auto& popup = system->ActivePopups()[i];
        // GearInfoPopup only describes the gear that is being dragged, and needs no answer
        if (!popup.As<GearInfoPopup>()) return popup->Owner();
    }
    return view && view->IsVisible() ? view->Owner() : nullptr;
}

bool Player::IsAtHome() {
    const auto menu = GetOpenMainMenu();  // null while a run begins
    return menu && menu->Owner()->FindBelow("Home")->IsActive();
}

bool Player::IsInLobby() {
    const auto phase = GameStateManager::Instance();
    return phase && phase->CurrentGameState() == GameState::Pregame && GetOpenMainMenu();
}

void Player::Settle() {
    if (!IsInLobby()) return;
    ComeHome();
    // ComeHome goes by what TopPopup reports, but the system may already hold a popup that isn't
    // reported. So the system has to be empty too, and each round gives the popup time to appear.
    while (!PopupSystem::Current()->IsEmpty()) {
        _hand.Wait(Glance);  // it isn't to be seen yet
        ComeHome();
    }
}

void Player::GoHome() {
    // The limit keeps a page that doesn't lead home from holding him forever. Popups are settled
    // first because they could take the taps.
    constexpr int mostPages = 3;
    Settle();
    for (int i = 0; i < mostPages && IsInLobby() && !IsAtHome(); ++i) TurnTowardsHome();
    Settle();
}

// Goes one page back. Those outside of the tabs have a button for it.
void Player::TurnTowardsHome() const {
    const auto menu = GetOpenMainMenu();
    if (!menu) return;
    const auto ways = menu->Owner()->GetComponentsInChildren<BackKey>();
    const auto back = std::ranges::find_if_not(ways, [](const auto& way) { return way->IsLast(); });
    _hand.Tap(back != ways.end() ? *(*back)->Owner() : *menu->Owner()->FindBelow("HomeTab"));
    _hand.Wait(1);
}

// Returns in the lobby when no popup and no lesson is left, or in an open shop. During combat it
// goes on looking until one of the two is reached.
void Player::ComeHome() {
    while (true) {
        const auto phase = GameStateManager::Instance();
        const auto popup = TopPopup();
        if (_pupil.Follow()) continue;
        if (popup)
            Answer(*popup);
        else if (phase && phase->CurrentGameState() == GameState::Pregame && _pupil.IsFree())
            return;
        else if (PurchaseShopController::IsStoreFullyOpen())
            return;  // a lesson has begun a run
        _hand.Wait(Glance);
    }
}

// Closes popups that ask for a video, and all that are still open after some answers.
void Player::Answer(const SceneObject& popup) {
    constexpr int patience = 3;
    // The popup may be gone after the wait. The Ref turns null then, while the plain reference
    // would dangle.
    const Ref<const SceneObject> self(&popup);
    _hand.Wait(2.5);  // time to read it
    if (!self) return;
    // Counts the earlier answers to this very popup, so the first time gives 0. The number picks
    // the way to answer further down, and a popup that stays open meets another one.
    const int answers = _answers[popup.InstanceId()]++;
    if (popup.GetComponent<PerkSelectionPopup>()) {
        std::vector<std::shared_ptr<IPerk>> perks;
        const auto cards = popup.GetComponentsInChildren<PerkSelectionView>();
        for (const auto& card : cards) perks.push_back(card->Perk());
        if (cards.empty()) return;
        const auto isFavourite = [this](const auto& perk) {
            return !Favourite.empty() && NameOf(perk->Id()).starts_with(Favourite);
        };
        const auto favourite = std::ranges::find_if(perks, isFavourite);
        const auto choice = favourite == perks.end() ? ChoosePerk(perks)
                                                     : static_cast<std::size_t>(favourite - perks.begin());
        _hand.Tap(*cards.at(choice)->Owner());
        if (Takes) Takes(Perk);
        return;
    }
    if (popup.GetComponent<ResumeRunPopup>()) return _hand.Tap(*popup.FindBelow("ResumeButton"));
    // A run in the tower that waits for a connection: else he would press "Play" in vain.
    if (popup.GetComponent<ConfirmationPopup>() &&
        popup.FindBelow("Message")->GetComponent<Text>()->GetText() ==
            Localization::GetTranslation("l_tower_offline"))
        return _hand.Tap(*popup.FindBelow("ConfirmButton"));
    if (popup.GetComponent<SummonAnimationPopup>()) return _hand.Tap(*popup.FindBelow("BottomText"));
    // After that it tries the way out, two places that only a "Tap to close" covers, and the button again, in turn.
    const int attempt = answers < patience ? 3 : (answers - patience) % 4;
    // A popup that isn't a BasePopUp gets its main button for answers 0 to 2, then the way out at
    // 3, the place near the edge at 4 and 5, and the button again at 6. If the wanted control is
    // missing, the place near the edge is tapped instead.
    const auto wayOut = popup.GetComponentInChildren<BackKey>();
    const auto button = MainButton(popup);
    // A view with a way out is never confirmed by its main button: answers 0, 2, 3 and 4 take the
    // way out, 1 and 5 the place near the edge.
    const bool isView = popup.GetComponent<BasePopUp>() != nullptr;
    if (wayOut && (attempt == 0 || (isView && answers % 2 == 0)))
        _hand.Tap(*wayOut->Owner());
    else if (button && attempt == 3 && !(isView && wayOut)) {
        // Reported before the tap, because the tap may remove the button and the parents that are
        // asked here.
        if (Takes && button->Owner()->GetComponentInParent<IapOfferView>()) Takes(OfferDay);
        _hand.Tap(*button->Owner());
    } else
        _hand.TapAt({Display::Size().X * 0.5f, Display::Size().Y * 0.04f});
}

void Player::TakeABreak() {
    _hand.Wait(2);
    const auto button = Scenes::FindFirst<PauseButton>();
    if (!button) return;
    _hand.Tap(*button->Owner());
    _hand.Wait(1.5);
    if (const auto popup = Scenes::FindFirst<InGamePausePopUp>()) Answer(*popup->Owner());
}

// Taps a spell that is full and waits for it, once enough enemies are there.
void Player::ThrowWhatWaits() const {
    const auto sides = CharacterManagerContainer::Instance();
    if (!IsInCombat() || std::ssize(sides->EnemyManager->AllCharacters()) < EnemiesForASpell()) return;
    for (const auto& gear : Board().GetAllGearsOnBoard()) {
        const auto spell = gear.As<GearTapSpawnerController>();
        if (spell && spell->PendingLaunch())
            return _hand.TapAt(Vec2::Of(Camera::Main()->WorldToScreen(gear->Owner()->Position())));
    }
}

void Player::VisitShop() {
    for (double time = 0; time < SecondsToThink(); time += Glance) {
        _hand.Wait(Glance);
        if (LessonSight::Now().TellsSomething()) return;
    }
    if (TopPopup()) return;  // a popup has opened meanwhile, and covers the shop
    if (!Shop().ActiveFightButton()->Owner()->IsActiveInHierarchy()) return;  // a lesson hides the button
    try {
        Trade();
    } catch (const LessonBegins&) {
        return;
    }
    // Pay and Reroll don't look for a lesson, so one may be showing now. The fight must not begin
    // then; PlayRun lets the pupil follow it first.
    if (!LessonSight::Now().TellsSomething()) _hand.Tap(*Shop().ActiveFightButton()->Owner());
}

// What the player sees

GearGridController& Player::Board() { return *GearGridController::Instance(); }
PurchaseShopController& Player::Shop() { return *PurchaseShopController::OpenShop(); }
int Player::Coins() { return GameWorldStatsManager::Instance()->Coins(); }

std::vector<Player::Gear> Player::Affordable() {
    auto offers = Shop().GetCurrentGearsInSlots();
    // Each offer is compared with the coins on its own: with 10 coins, offers for 6 and 7 both
    // stay, though not both can be bought. After a purchase the list has to be asked for again.
    std::erase_if(offers, [](const Gear& gear) {
        if (!gear) return true;
        const GearPurchaseModule& purchase = gear->PurchaseModule();
        return purchase.RewardedADButtonForPurchase || purchase.IsRVGear || purchase.GemCost > 0 ||
               purchase.CurrentCost() > Coins();
    });
    return offers;
}

std::vector<Ref<GearPeg>> Player::FreePegs() {
    auto pegs = Board().GetAllPegs();
    std::erase_if(pegs, [](const auto& peg) { return peg->Locked() || peg->GearDisplay(); });
    return pegs;
}

// What the player does

void Player::PutOn(const Gear& gear, const GearPeg& peg) const {
    const std::string name = NameOf(gear->Data->Id());
    _hand.Carry(PlaceOf(*gear->Owner()), PlaceOf(*peg.Owner()));
    // A lesson may take the drag over, so it is looked for before the outcome is judged; otherwise
    // its doing would count as a failure of the move. The exception leaves Trade from any depth
    // and ends in VisitShop.
    if (LessonSight::Now().TellsSomething()) throw LessonBegins();
    if (peg.GearDisplay() != gear)
        throw Error(Format("{0} doesn't stay on the peg {1}, {2}.", name, peg.Cell.X, peg.Cell.Y));
}

void Player::MergeInto(const Gear& gear, const Gear& target) const {
    const std::string name = NameOf(gear->Data->Id());
    _hand.Carry(PlaceOf(*gear->Owner()), PlaceOf(*target->Owner()));
    if (LessonSight::Now().TellsSomething()) throw LessonBegins();
    // A merge uses up the dragged gear, so its Ref is null after success. That is also why the
    // name is read before the drag.
    if (gear) throw Error(name + " doesn't merge.");
}

void Player::Sell(const Gear& gear) const {
    const std::string name = NameOf(gear->Data->Id());
    _hand.Carry(PlaceOf(*gear->Owner()), PlaceOf(*GearSellingController::Instance()->Owner()));
    if (LessonSight::Now().TellsSomething()) throw LessonBegins();
    if (gear) throw Error(name + " isn't sold.");
}

void Player::Pay(const CoinBlockerController& barrier) const {
    _hand.TapAt(Vec2::Of(Camera::Main()->WorldToScreen(barrier.PricePosition())));
    _hand.Wait(0.5);
    // A cost of 0 means that the barrier is paid. The half second before gives the game time to
    // take the coins.
    if (barrier.Cost() > 0) throw Error("A barrier stays closed.");
}

void Player::Reroll() const {
    _hand.Tap(*Shop().RerollButton()->Owner());
    _hand.Wait(0.5);
}

}  // namespace ombrik
