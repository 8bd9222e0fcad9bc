/*
 * Coroutine steps that lead the player through the shop between fights: moving gears, merging
 * them, buying and placing offers, rerolling, and filling the board. The three steps based on
 * AGuidedStep share a pattern: they lock board and shop, let a character speak, and then, for one
 * configured move after another, lock again, allow just the pegs and gears of that move, and show
 * a finger until it is done. The other steps watch the shop and the game's state without that
 * base. Some effects outlast Execute, through callbacks that OnceStateIs keeps until the state is
 * the awaited one.
 */
#include <algorithm>
#include <limits>
#include <set>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearPurchaseModule.h"
#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/firstlevel/LessonAids.h"
#include "tutorial/firstlevel/LessonShop.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik::FTUE {

// Steps that guide the player in the shops of the redesigned first level.

struct FtueBoardDrag {
    // The gear on peg From goes to peg To. GuidedRearrangeStep takes this as done when the gear of
    // To changes, while GuidedMergeStep needs a gear on both pegs and waits until From is empty.
    DESCRIBED_RECORD(FtueBoardDrag)
    Cell From, To;
};
DESCRIBE(FtueBoardDrag, From, To)

struct FtueShopDrag {
    DESCRIBED_RECORD(FtueShopDrag)
    int OfferIndex = 0;  // index of the slot
    Cell To;
};
DESCRIBE(FtueShopDrag, OfferIndex, To)

namespace {

RoutineWait StoreIsOpen() {
    return wait::Until([] { return PurchaseShopController::IsStoreFullyOpen(); });
}

GameState State() { return GameStateManager::Instance()->CurrentGameState(); }
int Coins() { return GameWorldStatsManager::Instance()->Coins(); }
Ref<GearPeg> PegAt(Cell cell) { return GearGridController::Instance()->TryGetPegFromIndex(cell); }
void Track(const char* step) { FunnelWrapper::TrackFunnel(OnboardFunnel::NAME, step); }

// Null for an index outside the slots, for an empty slot, and without a usable shop, when the list
// is empty. With three slots, 2 gives the last offer, and 3 or -1 gives null.
Ref<GearController> OfferIn(int slot) {
    const auto offers = LessonShop::Offers();
    return slot >= 0 && slot < std::ssize(offers) ? offers[static_cast<std::size_t>(slot)] : nullptr;
}

}  // namespace

// Base of steps that lock board and shop, except for what the lesson asks for.
class AGuidedStep : public ATutorialStep {
    DESCRIBED_CLASS(AGuidedStep, ATutorialStep)

public:
    // Doesn't depend on how far Execute came. It repeats releases that Execute may have done
    // already, because a step can also end in the middle of a move.
    void CleanUp(TutorialSystem& system) override {
        _board->ReleaseAll();
        LessonShop::Restore();
        ShowCoins(true);
        system.UI()->WorldFinger()->Hide();
        system.UI()->ToggleInteractionBlocker(false);
    }

protected:
    // Fills the shop with the offers of this lesson, while the player can't do anything yet.
    void BeginWithOffers(TutorialSystem& system, const std::vector<Ref<ScriptableGear>>& forcedOffers) {
        // Comes first, so that the player can't act on the shop while its offers are being
        // changed.
        system.UI()->ToggleInteractionBlocker(true);
        const auto shop = PurchaseShopController::OpenShop();
        if (!forcedOffers.empty()) {
            // The offers must be set before the reroll, which is what brings them into the slots.
            // With an empty list there is no reroll, and the shop keeps the gears it has.
            shop->SetForcedOffers(forcedOffers);
            shop->ForceReroll(true);
        }
        shop->SetOffersVisible(true);
        ShowCoins(true);
        shop->SetFightButtonVisible(false);
        if (shop->RerollButton()) shop->RerollButton()->SetLocked(true);
        // Comes after the reroll, because the locks go to the gears that are in the slots at this
        // moment.
        LockAll();
    }
    // Guide calls this before it allows the next move, so permissions must be given after it, not
    // before. The offers are fetched anew each time, since the slots change when the player buys.
    void LockAll() {
        _board->Relock();
        _board->LockGears(LessonShop::Offers());
    }
    // Does nothing if the key is empty.
    Routine Say(Ref<TutorialSystem> system, std::string key, const char* funnelStep) {
        if (key.empty()) co_return;
        co_await TutorialConfirmDialogue::ShowAndWaitForConfirm(system, _character, key, _buttonLocKey);
        // Reached only after the player has confirmed. An empty key therefore tracks nothing
        // either, and a null step shows the dialogue without tracking it.
        if (funnelStep) Track(funnelStep);
    }

    ItemNames _character = ItemNames::GearCaveman;
    std::string _buttonLocKey = "l_confirm";
    // shared, because it may stay locked after the lesson, until the fight begins
    std::shared_ptr<TutorialBoardLock> _board = std::make_shared<TutorialBoardLock>();
};
DESCRIBE(AGuidedStep, _character, _buttonLocKey)

// The player has to move gears of the board to other pegs. Then the fight begins.
class GuidedRearrangeStep : public AGuidedStep {
    DESCRIBED_CLASS(GuidedRearrangeStep, AGuidedStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        system->UI()->ToggleInteractionBlocker(true);
        // Locks and moves work on the pegs of the grid, so it has to be initialized before the
        // lesson touches it.
        co_await wait::Until([] { return GearGridController::Instance()->DidInitialize(); });
        co_await StoreIsOpen();
        const auto shop = PurchaseShopController::OpenShop();
        shop->SetOffersVisible(false);
        shop->SetFightButtonVisible(false);
        // Execute doesn't unlock selling again. CleanUp does, through LessonShop::Restore.
        LessonShop::LockSelling(true);
        _board->LockAll();
        co_await Say(system, _localizationKey, OnboardFunnel::DIALOG_2);
        // Pegs and gears are looked up when the turn of a move comes, so a move may build on the
        // one before. With A to B and then B to C, the second one picks up the gear that the first
        // has brought to B.
        for (const FtueBoardDrag& move : _moves) co_await Guide(system, move);
        // Takes back the drag and drop of the last move, which leaves the player only the fight
        // button.
        _board->Relock();
        shop->SetFightButtonVisible(true);
        co_await PointAndWait(system, shop->ActiveFightButton(), _fightHint.Look());
        system->UI()->ToggleInteractionBlocker(false);
        Track(OnboardFunnel::PLACE_GEAR);
        _board->ReleaseAll();
        ShowCoins(true);
    }

private:
    Routine Guide(Ref<TutorialSystem> system, FtueBoardDrag move) {
        const auto from = PegAt(move.From), to = PegAt(move.To);
        // A move without its pegs or its gear is skipped, because the lesson would otherwise wait
        // for a drag that the player can't make.
        if (!from || !from->GearDisplay() || !to) co_return;
        _board->Relock();
        _board->AllowDragOf(from);
        _board->AllowDropOn(to);
        // Shared between the callback and the end condition of the hint. The connection is scoped,
        // so it ends with this routine, also if that is aborted.
        const auto hasChanged = std::make_shared<bool>();
        const ScopedConnection change =
            to->OnGearChanged.Add([hasChanged](const Ref<GearController>&) { *hasChanged = true; });
        TutorialDragHint hint;
        // The gear is taken from the peg now and kept in the lambda. Asking the peg later would
        // give nothing, or another gear, once the player has moved this one.
        co_await hint.Run(
            system, [gear = from->GearDisplay()] { return gear; }, to, [=] { return *hasChanged; });
    }

    std::vector<FtueBoardDrag> _moves;
    std::string _localizationKey;
    TutorialFingerHint _fightHint;
};
DESCRIBE(GuidedRearrangeStep, _moves, _localizationKey, _fightHint)

// The player has to merge gears of the board. Fight, reroll and selling stay locked, and the forced offers
// stay, for the next lesson.
class GuidedMergeStep : public AGuidedStep {
    DESCRIBED_CLASS(GuidedMergeStep, AGuidedStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await StoreIsOpen();
        BeginWithOffers(*system, _forcedOffers);
        LessonShop::LockSelling(true);
        co_await Say(system, _hintLocalizationKey, OnboardFunnel::DIALOG_3);
        for (const FtueBoardDrag& merge : _merges) co_await Guide(system, merge);
        _board->ReleaseAll();
        system->UI()->ToggleInteractionBlocker(false);
    }

private:
    Routine Guide(Ref<TutorialSystem> system, FtueBoardDrag merge) {
        const auto source = PegAt(merge.From), target = PegAt(merge.To);
        if (!source || !source->GearDisplay() || !target || !target->GearDisplay()) co_return;
        LockAll();
        _board->AllowDragOf(source);
        _board->AllowMergeOf(source);
        _board->AllowMergeOf(target);
        _board->AllowDropOn(target);
        // The source peg tells when the merge is done, because the target has a gear before and
        // after it. A source that no longer exists ends the wait too.
        co_await _hint.Run(
            system, [gear = source->GearDisplay()] { return gear; }, target,
            [source] { return !source || !source->GearDisplay(); });
    }

    std::vector<Ref<ScriptableGear>> _forcedOffers;
    std::vector<FtueBoardDrag> _merges;
    TutorialDragHint _hint;
    std::string _hintLocalizationKey;
};
DESCRIBE(GuidedMergeStep, _forcedOffers, _merges, _hint, _hintLocalizationKey)

// The player has to buy offers and place them as told. Unless he has a free choice, the board stays locked
// until the fight, for which the step doesn't wait.
class GuidedShopPlacementStep : public AGuidedStep {
    DESCRIBED_CLASS(GuidedShopPlacementStep, AGuidedStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await StoreIsOpen();
        BeginWithOffers(*system, _forcedOffers);
        co_await Say(system, _localizationKey, nullptr);
        Track(OnboardFunnel::MERGE);
        // Must come after BeginWithOffers, since the prices are those of the gears now in the
        // slots, and before the first drag, which the player has to be able to pay for.
        LessonShop::MakeAffordable(NamedOffers());
        for (const FtueShopDrag& placement : _placements) co_await Guide(system, placement);

        const auto shop = PurchaseShopController::OpenShop();
        // The forced gears have served their purpose here, so later rerolls bring the usual offers
        // again.
        shop->ClearForcedOffers();
        LockAll();
        shop->SetFightButtonVisible(true);
        if (_forceFight) {
            // Sends the player's input to the fight button alone. ReleaseShop clears this target,
            // in the callback below, when the fight begins.
            system->InputInterceptor()->SetTarget(shop->ActiveFightButton());
            _fightHint.Show(*system, ActiveFightButton());
        } else {
            ReleaseShop(*system, *_board);
        }
        // Runs after Execute has returned, so it captures no `this`. The copied pointer keeps the
        // board lock alive until then. States other than Combat return false, which leaves the
        // callback connected.
        OnceStateIs(system, [system, shop, board = _board](GameState state) {
            if (state != GameState::Combat) return false;
            Track(OnboardFunnel::PLACE_GEAR_2);
            ReleaseShop(*system, *board);
            if (shop && shop->RerollButton()) shop->RerollButton()->SetLocked(false);
            return true;
        });
        // This step doesn't lock selling itself, but GuidedMergeStep does and leaves it locked at
        // the end of its Execute.
        LessonShop::LockSelling(false);
    }

private:
    // Static, with all it needs as arguments, because the callback for the fight uses it when the
    // step may be gone.
    static void ReleaseShop(TutorialSystem& system, TutorialBoardLock& board) {
        board.ReleaseAll();
        system.InputInterceptor()->ClearTarget();
        system.UI()->ToggleInteractionBlocker(false);
        system.UI()->HideFinger();
    }

    // The gears of the offers that the lesson names, each only once.
    std::vector<Ref<GearController>> NamedOffers() const {
        // Two placements may name the same slot, and its price must count once. Slots 0, 0 and 2
        // at prices 3 and 4 make 7, not 10. Empty slots give null, which MakeAffordable skips.
        std::set<int> slots;
        for (const FtueShopDrag& placement : _placements) slots.insert(placement.OfferIndex);
        std::vector<Ref<GearController>> gears;
        for (const int slot : slots) gears.push_back(OfferIn(slot));
        return gears;
    }

    Routine Guide(Ref<TutorialSystem> system, FtueShopDrag placement) {
        const auto peg = PegAt(placement.To);
        const auto offer = OfferIn(placement.OfferIndex);
        if (!peg || !offer) co_return;
        LockAll();
        _board->AllowDragOf(offer);
        _board->AllowDropOn(peg);
        _board->AllowMergeOf(peg);
        // The drag is over when the offer has left the slots. The list is also empty when the shop
        // is no longer usable, so closing the shop ends the wait as well.
        co_await _hint.Run(
            system, [offer] { return offer; }, peg,
            [offer] {
                const auto offers = LessonShop::Offers();
                return !offer || std::ranges::find(offers, offer) == offers.end();
            });
    }

    std::vector<Ref<ScriptableGear>> _forcedOffers;
    std::vector<FtueShopDrag> _placements;
    TutorialDragHint _hint;
    std::string _localizationKey;
    bool _forceFight = true;
    TutorialFingerHint _fightHint;
};
DESCRIBE(GuidedShopPlacementStep, _forcedOffers, _placements, _hint, _localizationKey, _forceFight,
         _fightHint)

// Teaches the reroll when everything in the shop has been bought.
class GuidedRerollStep : public ATutorialStep {
    DESCRIBED_CLASS(GuidedRerollStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        // Without _currentShopOnly this waits through later fights and shops until a lesson is
        // possible or the level ends. With it, leaving the present shop is enough to give up.
        co_await wait::Until([this] {
            return GameStateManager::IsLevelEnd(State()) || CanTeach() ||
                   (_currentShopOnly && State() != GameState::Store);
        });
        // The wait can end for any of its three reasons, so the lesson's conditions are tested
        // again.
        if (!GameStateManager::IsLevelEnd(State()) && CanTeach())
            co_await TutorialRerollLesson::Run(system, _rerollHint);
    }
    void CleanUp(TutorialSystem& system) override { system.UI()->ToggleInteractionBlocker(false); }

private:
    static bool CanTeach() {
        if (!PurchaseShopController::IsStoreFullyOpen()) return false;
        const auto shop = PurchaseShopController::OpenShop();
        // The player must be able to pay for the reroll, or the lesson would lock him in with a
        // button he can't use. With no free reroll and a price of 5, 4 coins aren't enough.
        return shop->RerollButton() && (shop->FreeRerolls() > 0 || Coins() >= shop->RerollPrice()) &&
               shop->IsSoldOut();
    }

    TutorialFingerHint _rerollHint;
    bool _currentShopOnly = false;
};
DESCRIBE(GuidedRerollStep, _rerollHint, _currentShopOnly)

// Locks the fight until there are enough gears on the board. Meanwhile rerolls are free. Players who can't
// place any more gears may fight as well.
class LockFightUntilBoardFilledStep : public ATutorialStep {
    DESCRIBED_CLASS(LockFightUntilBoardFilledStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await StoreIsOpen();
        _shop = PurchaseShopController::OpenShop();
        const auto isDragging = std::make_shared<bool>();
        const ScopedConnection drag = GearGridController::Instance()->OnAnyGearDragStateChanged.Add(
            [isDragging](GearController&, bool isDragged) { *isDragging = isDragged; });
        _shop->SetFightButtonVisible(true);
        _shop->LockFight(_fightLockedSprite);
        co_await KeepLocked(system, isDragging);
        Unlock();
        // KeepLocked also returns when the shop has closed, and then there is no button to point
        // out.
        if (IsOpen()) PulseFight(system);
    }
    void CleanUp(TutorialSystem&) override { Unlock(); }

private:
    bool IsOpen() const {
        return PurchaseShopController::IsStoreFullyOpen() && PurchaseShopController::OpenShop() == _shop;
    }

    Routine KeepLocked(Ref<TutorialSystem> system, std::shared_ptr<bool> isDragging) {
        // Until this time no coins are added, and a lack of coins doesn't count as being unable to
        // build. Unscaled time keeps the wait independent of the game's speed.
        const double settleTime = Clock::UnscaledTime() + _coinsSettleSeconds;
        bool isToppedUp = false, isStocked = !_shop->IsSoldOut();
        while (IsOpen()) {
            const bool isSettled = Clock::UnscaledTime() >= settleTime;
            // isSettled is tested first, so the flag is set only in the first pass after the wait,
            // and the coins are filled up once. With _coinsAtLeast at 30 and 12 coins, the player
            // gets 18.
            if (isSettled && !std::exchange(isToppedUp, true) && _coinsAtLeast > Coins())
                GameWorldStatsManager::Instance()->IncrementCoins(_coinsAtLeast - Coins());
            // Comes after the coins, so that MayGo judges by the new amount. A gear in the
            // player's hand puts the decision off until he has dropped it.
            if (!*isDragging && MayGo(isSettled)) co_return;
            // Replaces a used free reroll in the next pass. Players who have free rerolls of their
            // own get none, and the flag stays false, so Unlock takes nothing from them.
            if (_shop->RerollButton() && _shop->FreeRerolls() < 1) {
                _shop->AddFreeRerolls(1);
                _grantedFreeReroll = true;
            }
            if (!_shop->IsSoldOut()) {
                isStocked = true;
            } else if (isStocked && !*isDragging && _shop->RerollButton()) {
                // Makes the lesson run once for each time the shop sells out. It can come again
                // only after a pass has seen gears in the slots.
                isStocked = false;
                co_await TutorialRerollLesson::Run(system, _rerollHint);
            }
            co_await wait::NextFrame();
        }
    }

    bool MayGo(bool isSettled) const {
        const auto gears = GearGridController::Instance()->GetAllGearsOnBoard();
        // Spinners stand on the board as gears but don't count. Eight gears with one spinner among
        // them make seven, which is enough by default.
        const auto count = std::ranges::count_if(
            gears, [](const auto& gear) { return !gear->template As<GearSpinnerController>(); });
        return count >= _gearsNeeded || (isSettled && !CanBuild());
    }

    bool CanBuild() const {
        if (GearGridController::Instance()->GetFreeSpaceCount() == 0) return false;
        // A sold-out shop isn't the end, as KeepLocked keeps a free reroll ready, provided there
        // is a button for it.
        if (_shop->IsSoldOut()) return bool(_shop->RerollButton());
        // If no slot has a gear, this value stays, and the comparison below says that the player
        // can't afford anything.
        int cheapest = std::numeric_limits<int>::max();
        for (const auto& gear : _shop->GetCurrentGearsInSlots()) {
            if (gear) cheapest = std::min(cheapest, gear->PurchaseModule().CurrentCost());
        }
        return Coins() >= cheapest;
    }

    void Unlock() {
        // Also covers a CleanUp that comes before Execute has found a shop, when _shop is still
        // null.
        if (!LessonShop::IsUsable(_shop)) return;
        // Execute and CleanUp both get here, and the exchange makes sure that the free reroll is
        // taken back once. If it has been used already, there is nothing to take.
        if (std::exchange(_grantedFreeReroll, false) && _shop->FreeRerolls() > 0) _shop->AddFreeRerolls(-1);
        _shop->UnlockFight();
    }

    void PulseFight(const Ref<TutorialSystem>& system) const {
        const auto button = ActiveFightButton();
        // Killing the tween can leave the button at any size of the pulse, so the size at rest is
        // kept to be put back.
        const Vec3 rest = button->LocalScale();
        const Tween pulse = Tween::Scale(button, rest * _fightPulseScale, _fightPulseSeconds);
        pulse.SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo).SetRealTime().BindTo(button);
        OnceStateIs(system, [=](GameState state) {
            if (state == GameState::Store) return false;
            pulse.Kill();
            if (button) button->SetLocalScale(rest);
            return true;
        });
    }

    int _gearsNeeded = 7;
    int _coinsAtLeast = 0;
    float _coinsSettleSeconds = 1.5f;
    Ref<Sprite> _fightLockedSprite;
    float _fightPulseScale = 1.1f;
    float _fightPulseSeconds = 0.5f;
    TutorialFingerHint _rerollHint;

    // State of the running step, not settings, and therefore not listed in DESCRIBE.
    Ref<PurchaseShopController> _shop;
    bool _grantedFreeReroll = false;
};
DESCRIBE(LockFightUntilBoardFilledStep, _gearsNeeded, _coinsAtLeast, _coinsSettleSeconds, _fightLockedSprite,
         _fightPulseScale, _fightPulseSeconds, _rerollHint)

// Waits for the next shop, or only until the present one has closed.
class WaitForShopStep : public ATutorialStep {
    DESCRIBED_CLASS(WaitForShopStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // The shop that is open now must close first, or the second wait would take it for the
        // next one.
        co_await wait::Until([] { return State() != GameState::Store; });
        if (!_untilFightStarts) co_await StoreIsOpen();
    }

private:
    bool _untilFightStarts = false;
};
DESCRIBE(WaitForShopStep, _untilFightStarts)

}  // namespace ombrik::FTUE
