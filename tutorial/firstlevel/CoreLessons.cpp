/*
 * Runs four guided lessons, each a step that narrows shop and board down to the move it teaches. A
 * lesson waits for the shop, calls Begin to set the offers and lock everything, checks the pegs it
 * needs, and then opens one move at a time. Moves count by their result on the board. The first
 * three lessons finish through Fight, the fourth after its reroll; both ways reach End, while an
 * unexpected board leads to GiveUp. Begin must come before Fight, because it sets `_shop`.
 */
#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearSellingController.h"
#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Describe.h"
#include "platform/data/Split.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"
#include "run/towers/SiegeTowers.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/firstlevel/LessonShop.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/firstlevel/TutorialHints.h"

namespace ombrik::FTUE {

// The classic first level: there is a lesson before each of its first four fights. A lesson sets the shop's
// offers, allows a single move on the board, waits for it, and releases everything at the end. Its panel has
// a page for each move.
//
// If the board isn't as the lesson expects, the lesson ends and the player plays on.
class ACoreLesson : public ATutorialStep {
    DESCRIBED_CLASS(ACoreLesson, ATutorialStep)

public:
    // What a cancelled lesson has locked stays locked until the end of the run.
    void CleanUp(TutorialSystem& system) override {
        if (system.IsTutorialRunning()) GiveUp();
        if (_rootTuto) _rootTuto->SetActive(false);
    }

protected:
    // Waits until a shop opens.
    Routine WaitForStore() {
        // A change of state must be seen first, so a shop that is already open when the wait
        // starts doesn't count. The flag stays set, and the wait then lasts until the state is
        // Store and a shop is there.
        const auto hasChanged = std::make_shared<bool>();
        const auto states = GameStateManager::Instance();
        const ScopedConnection change =
            states->OnStateChanged.Add([hasChanged](GameState) { *hasChanged = true; });
        co_await wait::Until([=] {
            return *hasChanged && states->CurrentGameState() == GameState::Store &&
                   PurchaseShopController::OpenShop();
        });
    }

    // Gives the player coins, and locks shop and board until the offers are there.
    Routine Begin(int coins) {
        if (coins > 0) GameWorldStatsManager::Instance()->IncrementCoins(coins);
        _shop = PurchaseShopController::OpenShop();
        _shop->SetForcedOffers(_forcedOffers);
        LessonShop::Close();
        // Shop and board are locked before the wait, so the player can't act while the store is
        // still opening.
        _board.LockAll();
        co_await wait::Until([] { return PurchaseShopController::IsStoreFullyOpen(); });
        // Only the first gear on offer is made affordable, as that is the one BuyFor asks for.
        // With no offers this is skipped.
        if (const auto offer = Offer()) LessonShop::MakeAffordable({offer});
    }

    void ShowPanel(Vec3 offsetAB) {
        _rootTuto->SetActive(true);
        PlacePanel(_rootTuto, offsetAB);
    }

    // `offsetAB` is for siege towers.
    static void PlacePanel(const Ref<SceneObject>& panel, Vec3 offsetAB) {
        // In other fights the panel keeps the position it has.
        if (DoSiegeTowersFight()) panel->SetLocalPosition(offsetAB);
    }

    // Moves the panel on by one page. Nothing checks which page is showing, so calls must match
    // the order of the moves.
    void NextPage() const { _animator->SetTrigger("Increment"); }

    // Shows a finger on the way from `gear` to the peg, until the peg's gear has changed and `isOver` is true.
    Routine Drag(Ref<TutorialSystem> system, std::function<Ref<GearController>()> gear, Ref<GearPeg> target,
                 std::function<bool()> isOver) {
        const auto hasChanged = std::make_shared<bool>();
        const ScopedConnection change =
            target->OnGearChanged.Add([hasChanged](const Ref<GearController>&) { *hasChanged = true; });
        // Both conditions are needed. The flag stays set after the first change, so if a peg first
        // loses one gear and then receives the right one, the first change doesn't end the hint,
        // because `isOver` is still false.
        co_await _hint.Run(system, std::move(gear), target, [=] { return *hasChanged && isOver(); });
    }

    // The gear in the first slot.
    Routine BuyFor(Ref<TutorialSystem> system, Ref<GearPeg> target) {
        // Offer is passed as a function, not called here, so the hint can ask for the gear that is
        // on offer at the time.
        return Drag(system, Offer, target, [=] { return bool(target->GearDisplay()); });
    }

    Routine Move(Ref<TutorialSystem> system, Ref<GearController> gear, Ref<GearPeg> target) {
        // Ends when this very gear sits on the target, not just any gear. It also accepts that the
        // gear no longer exists, so that the wait can't depend on a lost one.
        return Drag(
            system, [=] { return gear; }, target, [=] { return !gear || target->GearDisplay() == gear; });
    }

    // Locks everything but the fight button, and waits until the player has pressed it.
    Routine Fight(Ref<TutorialSystem> system, std::string step, std::string property) {
        _board.Relock();
        _board.LockGears(LessonShop::Offers());
        _shop->SetFightButtonVisible(true);
        _buttonHint.Show(*system, _shop->ActiveFightButton()->Owner());
        const auto hasChanged = std::make_shared<bool>();
        // There is no co_await between showing the button and this connection, so a press can't go
        // unnoticed. Keep it that way.
        const ScopedConnection change =
            GameStateManager::Instance()->OnStateChanged.Add([hasChanged](GameState) { *hasChanged = true; });
        // Whichever state comes next counts as the press; the handler doesn't look at it.
        co_await wait::Until([=] { return *hasChanged; });
        system->UI()->HideFinger();
        Track(step, Json::Members{{property, true}});
        End();
    }

    void End() {
        _board.ReleaseAll();
        LessonShop::Reopen();
        // After a fight has begun, or if Begin was never reached, there may be no usable shop,
        // hence the test.
        if (LessonShop::IsUsable(_shop)) _shop->ClearForcedOffers();
        if (_rootTuto) _rootTuto->SetActive(false);
    }

    // Unlocks everything, including the shop.
    void GiveUp() {
        End();
        LessonShop::Restore();
    }

    static Ref<GearPeg> PegAt(Cell cell) { return GearGridController::Instance()->TryGetPegFromIndex(cell); }

    // The gear in the first slot.
    static Ref<GearController> Offer() {
        // Empty slots are passed over: with the slots {none, B, C} this returns B. After a
        // purchase it can therefore name a different gear than before.
        for (const auto& gear : LessonShop::Offers()) {
            if (gear) return gear;
        }
        return nullptr;
    }

    // Gives an empty string if the peg is missing or bare, so tracking needs no test of its own.
    static std::string NameOn(const Ref<GearPeg>& peg) {
        const auto gear = peg ? peg->GearDisplay() : nullptr;
        return gear ? std::string(NameOf(gear->gearName)) : std::string();
    }

    static void Track(const std::string& step, const Json& properties) {
        FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), step, properties);
    }

    static void TrackWave(const std::string& step) {
        Track(step, Json::Members{{"wave_number", GameProgressManager::Instance()->FightIndex()}});
    }

    Ref<SceneObject> _rootTuto;
    Ref<Animator> _animator;
    std::vector<Ref<ScriptableGear>> _forcedOffers;
    TutorialDragHint _hint;
    TutorialFingerHint _buttonHint;
    TutorialBoardLock _board;
    // Null until Begin has run.
    Ref<PurchaseShopController> _shop;
};
DESCRIBE(ACoreLesson, _rootTuto, _animator, _forcedOffers, _hint, _buttonHint)

// The player places a gear, and fights.
class CoreFirstStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreFirstStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        _rootTuto->SetActive(true);
        _root->SetParent(GameProgressManager::Instance()->CameraTracking(), false);
        // Set after the parent, since a local position is measured from it.
        _root->SetLocalPosition(DoSiegeTowersFight() ? _offsetAB : _offset);
        // Unlike WaitForStore, this asks for no change of state, so the shop that is open at the
        // start of the level will do.
        co_await wait::Until([] {
            return GearGridController::Instance()->DidInitialize() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Store &&
                   PurchaseShopController::OpenShop();
        });
        co_await Begin(0);

        const auto target = PegAt(_targetPegIndex);
        // The target must be free, as BuyFor takes a gear on it as the sign of success.
        if (!target || target->GearDisplay()) co_return GiveUp();
        _board.AllowDropOn(target);
        co_await BuyFor(system, target);
        Track("caveman_placed", Json::Members{{"gear_name", NameOn(target)}});
        NextPage();
        co_await Fight(system, "fight_pressed_c1m1w1", "clicked_fight_button");
    }

private:
    Ref<SceneObject> _root;  // moves with the board
    Vec3 _offset{}, _offsetAB{};
    Cell _targetPegIndex;
};
DESCRIBE(CoreFirstStep, _root, _offset, _offsetAB, _targetPegIndex)

// The player places a gear, which changes places with the old one.
class CoreSecondStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreSecondStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await WaitForStore();
        ShowPanel(_offsetAB);
        TrackWave("wave_completed_c1m1w1");
        co_await Begin(10);

        const auto target = PegAt(_targetPegIndex), old = PegAt(_swapPegIndex);
        if (!target || target->GearDisplay() || !old || !old->GearDisplay()) co_return GiveUp();
        _board.AllowDropOn(target);
        co_await BuyFor(system, target);
        Track("gear1_placed_c1m1w1", Json::Members{{"gear_name", NameOn(target)}});

        // Kept before the swap, because afterwards `old` shows another gear.
        const auto startingGear = old->GearDisplay();
        // There is no Relock here: `target` must stay open for drops, as the old gear is to be
        // dragged there.
        _board.LockGears(LessonShop::Offers());
        _board.AllowDragOf(old);
        _board.AllowDropOn(old);
        NextPage();
        co_await Move(system, startingGear, target);
        // If A stood on `old` and the bought B on `target`, the names are read after the swap and
        // give "B, A".
        Track("gears_swapped", Json::Members{{"gear_name", NameOn(old) + ", " + NameOn(target)}});
        NextPage();
        co_await wait::NextFrame();
        co_await Fight(system, "fight_pressed_c1m1w2", "click_fight_button");
    }

private:
    Vec3 _offsetAB{};
    Cell _targetPegIndex, _swapPegIndex;
};
DESCRIBE(CoreSecondStep, _offsetAB, _targetPegIndex, _swapPegIndex)

// The player places a gear, and moves the caveman next to it.
class CoreThirdStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreThirdStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await WaitForStore();
        TrackWave("wave_completed_c1m1w2");
        ShowPanel(_offsetAB);
        co_await Begin(10);

        const auto target = PegAt(_targetPegIndex), old = PegAt(_swapPegIndex);
        const auto ending = PegAt(_endingPositionPegIndex);
        // `ending` only has to exist; unlike `target`, it isn't required to be free.
        if (!target || target->GearDisplay() || !old || !old->GearDisplay() || !ending) co_return GiveUp();
        _board.AllowDropOn(target);
        co_await BuyFor(system, target);
        Track("gear1_placed_c1m1w3", Json::Members{{"gear_name", NameOn(target)}});

        // The first move is over, so its permission is withdrawn before the second move gets its
        // own.
        _board.Relock();
        _board.LockGears(LessonShop::Offers());
        const auto caveman = old->GearDisplay();
        _board.AllowDragOf(old);
        // The caveman may be put back on his old peg too. That doesn't end Move, which waits for
        // him on `ending`.
        _board.AllowDropOn(old);
        _board.AllowDropOn(ending);
        NextPage();
        // The second page has its own position, used only with siege towers.
        PlacePanel(_rootTuto, _offsetABMove);
        co_await Move(system, caveman, ending);
        Track("caveman_moved", Json::Members{{"gear_name", NameOn(ending)}});
        NextPage();
        co_await Fight(system, "fight_pressed_c1m1w3", "click_fight_button");
    }

private:
    Vec3 _offsetAB{}, _offsetABMove{};
    Cell _targetPegIndex, _swapPegIndex, _endingPositionPegIndex;
};
DESCRIBE(CoreThirdStep, _offsetAB, _offsetABMove, _targetPegIndex, _swapPegIndex, _endingPositionPegIndex)

// The player merges two gears, and rerolls the shop.
class CoreFourthStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreFourthStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await WaitForStore();
        TrackWave("wave_completed_c1m1w3");
        ShowPanel(_offsetAB);
        co_await Begin(50);

        const auto target = PegAt(_mergePegIndex);
        const auto partner = target ? target->GearDisplay() : nullptr;
        // The gear on the peg and the one on offer must be of the same kind to merge. Offer is
        // tested for null before its kind is read.
        if (!partner || !Offer() || partner->ScriptableGear != Offer()->ScriptableGear) co_return GiveUp();
        // Read before the merge, which may change the gear on the peg. Both partners are of one
        // kind, so the name is reported twice, as in "A, A".
        const std::string merged = NameOn(target);
        _board.AllowMergeOf(target);
        // The captured reference stays with the gear now on offer and turns false when that gear
        // is gone, which is the sign of the merge. A changed peg isn't the test here, so Drag
        // isn't used.
        co_await _hint.Run(system, Offer, target, [offer = Offer()] { return !offer; });
        Track("gear2_combined", Json::Members{{"gear_name", merged + ", " + merged}});

        _board.Relock();
        _board.LockGears(LessonShop::Offers());
        NextPage();
        // Cleared before the reroll is unlocked, so that the forced offers don't decide what it
        // brings.
        _shop->ClearForcedOffers();
        _shop->MergeIncrement = true;
        LessonShop::UnlockReroll();
        const auto reroll = _shop->RerollButton();
        const auto hasRerolled = std::make_shared<bool>();
        const ScopedConnection click = reroll->OnClickEvent.Add([hasRerolled] { *hasRerolled = true; });
        _buttonHint.Show(*system, reroll->Owner());
        // A shop that closes also ends the wait, or the lesson would hang on a button that is
        // gone.
        co_await wait::Until([=] { return *hasRerolled || !PurchaseShopController::OpenShop(); });
        system->UI()->HideFinger();
        reroll->SetVisible(false);
        End();
        std::string offers;
        for (const auto& gear : LessonShop::Offers()) {
            // Empty slots are left out of the list.
            if (gear) AddToList(offers, NameOf(gear->ScriptableGear->Id));
        }
        Track("reroll_pressed", Json::Members{{"reroll_result", offers}});
    }

private:
    Vec3 _offsetAB{};
    Cell _mergePegIndex;
};
DESCRIBE(CoreFourthStep, _offsetAB, _mergePegIndex)

}  // namespace ombrik::FTUE
