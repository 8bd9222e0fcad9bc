/*
 * Leads the player through series of button presses: equipping cards, taking free blessings and
 * taking free gifts. A shared loop asks the step for its targets once, then gets the button of
 * each target at its turn, points at it, waits for the press and runs the hooks around it. A
 * target that has no button by then is skipped together with its hooks. The deck step makes two
 * presses out of one turn, first the card and then the Add button of the panel, and gathers the
 * outcomes in members for two funnel events at the end. Filling the rest of the deck works without
 * that loop: it checks the state once per frame and shows the finger only after a pause.
 */
#include <fmt/format.h>

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "commerce/CurrencyFreebieController.h"
#include "commerce/IAPCanvasController.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/gears/GearService.h"
#include "items/prices/Transactions.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/UntilDone.h"

namespace ombrik::FTUE {

using Gears = std::vector<std::shared_ptr<Gear>>;

// Finds the next button that the player has to press, when it is needed.
class ALoopThroughButton {
public:
    virtual ~ALoopThroughButton() = default;
    virtual Ref<Button> GetButton() = 0;  // null: there is none, the loop continues with the next
};

// For a button that is already known when the targets are gathered. DeckCardButton and
// FreebieButton look theirs up only when their turn comes.
class SimpleButton : public ALoopThroughButton {
public:
    explicit SimpleButton(Ref<Button> button) : _button(std::move(button)) {}
    Ref<Button> GetButton() override { return _button; }

private:
    Ref<Button> _button;
};

// Base of steps in which the player presses several buttons one after the other. `T` is an
// ALoopThroughButton. The loop waits until a hook has ended.
template <class T>
class ALoopThroughButtonsStep : public APointingStep {
public:
    // The order matters to subclasses: BeforeLoop has ended before GetTargets is called, so it can
    // prepare what GetTargets reads, as LoopThroughDeckCards does with `_deckScreen`.
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await BeforeLoop(system);
        // The returned vector lives until the loop ends, also while the coroutine is suspended, so
        // the reference stays valid across the waits.
        for (T& target : GetTargets()) {
            // Asked only now, because the presses before this one may have changed what is on the
            // screen.
            const auto button = target.GetButton();
            if (!button) continue;
            co_await BeforeIteration(system, target);
            co_await WaitForTargetClicked(system, button, AttachFingerToTarget());
            co_await AfterIteration(system, target);
        }
        co_await AfterLoop(system);
    }

protected:
    virtual bool AttachFingerToTarget() const = 0;
    virtual std::vector<T> GetTargets() = 0;  // called once
    virtual Routine BeforeLoop(Ref<TutorialSystem> system) {
        system->UI()->HideFinger();
        co_await wait::EndOfFrame();
    }
    // The hooks take the target by value, so a hook that is a coroutine keeps its own copy while
    // it is suspended.
    virtual Routine BeforeIteration(Ref<TutorialSystem> system, T target) { co_return; }
    // An override that doesn't call this one loses the wait and has to bring its own, as in
    // LoopThroughDeckCards.
    virtual Routine AfterIteration(Ref<TutorialSystem> system, T target) { co_await wait::EndOfFrame(); }
    virtual Routine AfterLoop(Ref<TutorialSystem> system) { co_return; }

    // Hands on the routine of PointAndWait without being a coroutine itself. If `result` is given,
    // it must outlive the wait, as the local `press` in LoopThroughDeckCards does.
    Routine WaitForTargetClicked(Ref<TutorialSystem> system, Ref<Button> button, bool isAttached,
                                 Press* result = nullptr) {
        return PointAndWait(system, button, Look(isAttached), result);
    }
};

// The card of a gear below the deck.
class DeckCardButton : public ALoopThroughButton {
public:
    DeckCardButton(Ref<DeckScreen> deckScreen, std::shared_ptr<ombrik::Gear> gear)
        : Gear(std::move(gear)), _deckScreen(std::move(deckScreen)) {}
    // Looks up the card at its turn. The result is null, with a warning, if the deck screen is
    // gone, if it has no card for the gear, or if the card is hidden, and the loop then skips this
    // gear.
    Ref<Button> GetButton() override {
        const auto card = _deckScreen ? _deckScreen->CardOf(Gear) : nullptr;
        if (card && card->Owner()->IsActiveInHierarchy()) return card->Button();
        ombrik::Log::Warning("Couldn't find gear view");
        return nullptr;
    }

    // Public because the step needs it to scroll, to report names and to compare kinds. It has the
    // same name as its type, so the type is written as ombrik::Gear within this class.
    std::shared_ptr<ombrik::Gear> Gear;

private:
    Ref<DeckScreen> _deckScreen;
};

// Makes the player fill the free slots of the deck: he has to choose a card and equip it, again and again.
class LoopThroughDeckCards : public ALoopThroughButtonsStep<DeckCardButton> {
    DESCRIBED_CLASS(LoopThroughDeckCards, APointingStep)

protected:
    // Holds for the press on the card only; AfterIteration attaches the finger to the Add button
    // itself.
    bool AttachFingerToTarget() const override { return false; }

    Routine BeforeLoop(Ref<TutorialSystem> system) override {
        co_await ALoopThroughButtonsStep::BeforeLoop(system);
        _deckScreen = FindDeckScreen();
        // The lists are members, so without this a second run of the same step would report the
        // gears of the first one again.
        _equippedGearNamesForAnalytics.clear();
        _gearsEquipped.clear();
    }

    // Narrows the candidates down in order: dummies and kinds that the deck already has are
    // dropped, kinds in use may move to the end, and then the first gear of each kind is taken
    // until there are enough.
    std::vector<DeckCardButton> GetTargets() override {
        const GearDeckbuilding& decks = GetGearService()->Deckbuilding();
        Gears candidates = Candidates();
        std::erase_if(candidates, [&](const auto& gear) {
            return gear->IsDummy() || decks.GetSameGearEquiped(*gear) != nullptr;
        });
        if (_skipAlreadyEquippedGearTypes) {
            // Kinds that are equipped in any deck come last.
            const auto& owned = GetGearService()->Inventory();
            // The stable variant keeps the order within both groups, so a sorting by power
            // survives. If B is equipped somewhere, A, B, C becomes A, C, B.
            std::ranges::stable_partition(candidates, [&](const auto& gear) {
                return std::ranges::none_of(
                    owned, [&](const auto& other) { return other->IsEquipped && other->Id() == gear->Id(); });
            });
        }
        // Only one gear of each kind, because a deck can't have two.
        std::vector<DeckCardButton> cards;
        // Never more cards than free slots: a loop count of 4 with 2 empty slots gives 2 cards.
        // With no empty slot the list stays empty, and the step goes straight on to AfterLoop.
        const int count = std::min(_loopCount, decks.GetEmptySlotAmount());
        for (const auto& gear : candidates) {
            const bool isChosen = std::ranges::any_of(
                cards, [&](const DeckCardButton& card) { return card.Gear->Id() == gear->Id(); });
            // With a count of 2, the candidates A, A, B, C give A and B.
            if (!isChosen && std::ssize(cards) < count) cards.emplace_back(_deckScreen, gear);
        }
        return cards;
    }

    Routine BeforeIteration(Ref<TutorialSystem> system, DeckCardButton target) override {
        // Scrolls to the card and goes on when `arrive` is called, so the finger isn't shown while
        // the list is still on its way.
        co_await UntilDone(
            [&](const auto& arrive) { _deckScreen->ScrollToGear(target.Gear, arrive, false); });
        co_await wait::EndOfFrame();
    }

    Routine AfterIteration(Ref<TutorialSystem> system, DeckCardButton target) override {
        // Each turn adds one name here and one flag below, so the entries of both lists belong
        // together by their position.
        _equippedGearNamesForAnalytics.push_back(NameOf(target.Gear->Id()));
        Press press{};
        co_await WaitForTargetClicked(system, _deckScreen->ActionView()->Add->Button(), true, &press);
        // Any outcome other than Done is reported as not equipped.
        _gearsEquipped.push_back(press == Press::Done);
        // The lambda holds its own reference to the deck and also ends the wait when the deck is
        // gone, since it could never finish animating then.
        co_await wait::Until([deck = _deckScreen] { return !deck || !deck->IsAnimating(); });
        co_await wait::RealSeconds(0.25);
    }

    // Sends both events even if no card was offered; their lists are then empty texts. Two cards
    // of which only the first was equipped give two names and "True,False".
    Routine AfterLoop(Ref<TutorialSystem> system) override {
        std::vector<std::string> equipped;
        for (const bool isEquipped : _gearsEquipped) equipped.push_back(isEquipped ? "True" : "False");
        const std::string funnel = TutorialSystem::FunnelName();
        FunnelWrapper::TrackFunnel(
            funnel, _stepNameClickCollectionItem,
            Json::Members{{"gear_name", fmt::format("{}", fmt::join(_equippedGearNamesForAnalytics, ","))}});
        FunnelWrapper::TrackFunnel(
            funnel, _stepNameClickEquipButton,
            Json::Members{{"gear_equipped", fmt::format("{}", fmt::join(equipped, ","))}});
        co_await wait::Seconds(0.25);
        const auto& owned = GetGearService()->Inventory();
        // Brings the list back to the first gear of the inventory. No callback is passed, so the
        // step ends without waiting for the arrival.
        if (_deckScreen && owned.Count() > 0) _deckScreen->ScrollToGear(owned[0], nullptr, false);
    }

private:
    // Spare gears of the chosen kinds, or all spare gears if no kind is chosen.
    Gears Candidates() const {
        const Gears spare = GetGearService()->Unequipped();
        Gears candidates;
        // Keeps the order of the chosen kinds and takes the first spare gear of each. Empty
        // references and kinds without a spare gear add nothing.
        for (const auto& kind : _specificGearsToEquip) {
            const auto found =
                std::ranges::find_if(spare, [&](const auto& gear) { return kind && gear->Id() == kind->Id; });
            if (found != spare.end()) candidates.push_back(*found);
        }
        // Also applies if kinds are chosen but none of them is spare, so the player still gets
        // something to equip.
        if (candidates.empty()) candidates = spare;
        // The limit itself doesn't count: with 5, the list is sorted from level 6 on, and up to
        // level 5 it keeps its order. This reorders the chosen kinds too.
        if (PlayerLevel() > _equipMostPowerfulIfAboveLevel)
            GearSorting::SortDeckScreen(candidates, SortBehaviour::Power, true);
        return candidates;
    }

    int _loopCount = 4;
    std::string _stepNameClickCollectionItem = "click_collection_item";
    std::string _stepNameClickEquipButton = "new_gears_equipped";
    std::vector<Ref<ScriptableGear>> _specificGearsToEquip;
    bool _skipAlreadyEquippedGearTypes = false;
    int _equipMostPowerfulIfAboveLevel = 0;

    // State of a single run, filled by the hooks. It isn't among the described fields below.
    Ref<DeckScreen> _deckScreen;
    std::vector<std::string> _equippedGearNamesForAnalytics;
    std::vector<bool> _gearsEquipped;
};
DESCRIBE(LoopThroughDeckCards, _loopCount, _stepNameClickCollectionItem, _stepNameClickEquipButton,
         _specificGearsToEquip, _skipAlreadyEquippedGearTypes, _equipMostPowerfulIfAboveLevel)

// Leaves the rest of the deck to the player, until it is full or he leaves its page. Only if he rests for a while, the
// finger shows him how to go on.
class LetPlayerFillDeck : public APointingStep {
    DESCRIBED_CLASS(LetPlayerFillDeck, APointingStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        constexpr double rest = 2.5;  // seconds
        double lastTouch = Clock::UnscaledTime();
        Ref<Button> shown;
        // WhatItTakes uses the deck screen without a check, so it may only be called while the
        // page is open.
        if (IsPageOpen()) system->UI()->KeepInSight(WhatItTakes());
        // Evaluated again after each frame, before the body uses the deck screen. IsPageOpen is
        // false when there is no deck screen, which is why the body needs no check of its own.
        while (GetGearService()->Deckbuilding().IsDeckNotCompleted() && IsPageOpen()) {
            // A touch or a running animation starts the rest anew. After a last touch at 10.0
            // seconds, the finger appears in the first frame later than 12.5.
            if (!Input::Touches().empty() || FindDeckScreen()->IsAnimating()) {
                lastTouch = Clock::UnscaledTime();
                system->UI()->HideFinger();
                shown = nullptr;
            } else if (!shown && Clock::UnscaledTime() - lastTouch > rest) {
                // If there is no button to show, `shown` stays null and the search is repeated in
                // the next frame. Once it is set, the finger stays where it is until the next
                // touch or animation.
                shown = NextButton();
                if (shown) system->UI()->ShowFinger(Look(), shown->Owner());
            }
            co_await wait::NextFrame();
        }
        system->UI()->HideFinger();
    }

private:
    static bool IsPageOpen() {
        const auto menu = GetOpenMainMenu();
        return menu && menu->CurrentTab() == TabId::Deck && FindDeckScreen();
    }

    // The free slots, and the lowest button of the panel that opens below the card of each tap: so the speech box has its
    // place beside that already, and doesn't jump.
    static std::vector<Ref<SceneObject>> WhatItTakes() {
        const auto deck = FindDeckScreen();
        std::vector<Ref<SceneObject>> things{deck->ActionView()->Upgrade->Owner()};
        for (const auto& slot : deck->Slots())
            if (slot->IsEmpty()) things.push_back(slot->Owner());
        return things;
    }

    // That of the open panel, or the next card that the deck can take.
    static Ref<Button> NextButton() {
        const auto deck = FindDeckScreen();
        const auto add = deck->ActionView()->Add->Button();
        // An open panel goes first, because the player has already chosen a card and only has to
        // confirm it.
        if (deck->ActionView()->IsOpen() && add->Owner()->IsActiveInHierarchy()) return add;
        for (const auto& gear : GetGearService()->Unequipped()) {
            const bool fits = !gear->IsDummy() && !GetGearService()->Deckbuilding().GetSameGearEquiped(*gear);
            // A gear that doesn't fit or has no card gives null here, and the search goes on with
            // the next one.
            if (const auto card = fits ? deck->CardOf(gear) : nullptr) return card->Button();
        }
        return nullptr;
    }
};
DESCRIBE(LetPlayerFillDeck)

// Makes the player take the free blessings, row by row.
class LoopThroughFreeBlessingsStep : public ALoopThroughButtonsStep<SimpleButton> {
    DESCRIBED_CLASS(LoopThroughFreeBlessingsStep, APointingStep)

protected:
    bool AttachFingerToTarget() const override { return true; }

    std::vector<SimpleButton> GetTargets() override {
        std::vector<Ref<Button>> free;
        for (const std::string& id : GetRemoteConfiguration<ABTestingFTUE>()->ComputeFreeBlessingsId()) {
            const auto button = TutorialTargetRegistry::Instance()->GetTarget<PurchaseButton>(id);
            // A button is offered only if it is visible, costs nothing at the moment and its
            // blessing can still be claimed. The cast tells free buttons from those with a price.
            if (button && button->Owner()->IsActiveInHierarchy() &&
                std::dynamic_pointer_cast<FreeTransaction>(button->Transaction()) &&
                GetBlessingsService()->IsBlessingClaimable(BlessingOf(id)))
                free.push_back(button->Button());
        }
        // Sorts by X first and, where X is equal, by falling Y. Buttons at (0, 5), (1, 5) and (0,
        // 2) come out as (0, 5), (0, 2), (1, 5).
        std::ranges::stable_sort(free, {}, [](const auto& button) {
            const Vec3 place = button->Owner()->Position();
            return std::pair(place.X, -place.Y);
        });
        // The range constructor of the vector wraps each button in a SimpleButton.
        return {free.begin(), free.end()};
    }

private:
    // The table leads from blessings to target IDs, so the way back needs a search.
    static BlessingType BlessingOf(const std::string& id) {
        for (const auto& [blessing, target] : ABTestingFTUE::BlessingsTargetId) {
            if (target == id) return blessing;
        }
        return BlessingType::Speed;
    }
};
DESCRIBE(LoopThroughFreeBlessingsStep)

class FreebieButton : public ALoopThroughButton {
public:
    FreebieButton(Ref<CurrencyFreebieController> freebie, std::string funnelStep)
        : Freebie(std::move(freebie)), FunnelStep(std::move(funnelStep)) {}
    // Null if the gift is gone by its turn, which makes the loop skip it.
    Ref<Button> GetButton() override { return Freebie ? Freebie->Claim() : nullptr; }

    Ref<CurrencyFreebieController> Freebie;
    std::string FunnelStep;
};

// Makes the player take the free gifts of the shop, except for the one that costs a video.
class LoopThroughFreebies : public ALoopThroughButtonsStep<FreebieButton> {
    DESCRIBED_CLASS(LoopThroughFreebies, APointingStep)

protected:
    bool AttachFingerToTarget() const override { return true; }

    std::vector<FreebieButton> GetTargets() override {
        std::vector<FreebieButton> freebies;
        const auto shop = GetMainMenuSubScreen<IAPCanvasController>();
        // Without an open shop there are no targets, and the step ends without a press or an
        // event.
        if (!shop) return freebies;
        for (const auto& freebie : shop->Owner()->GetComponentsInChildren<CurrencyFreebieController>()) {
            // The gift to leave out is recognised by the RandomFreebieController on the same
            // object. The funnel step is chosen here, while the gift certainly exists.
            if (freebie->IsClaimable() && !freebie->Owner()->GetComponent<RandomFreebieController>())
                freebies.emplace_back(freebie, StepOf(freebie->Item()));
        }
        return freebies;
    }

    Routine AfterIteration(Ref<TutorialSystem> system, FreebieButton target) override {
        co_await ALoopThroughButtonsStep::AfterIteration(system, target);
        // The gift may have disappeared after the press, and it is needed for the text of the
        // event.
        if (!target.Freebie || !GetRemoteConfiguration<ABTestingFTUE>()->Activate) co_return;
        const std::string gift = NameOf(target.Freebie->Item()) + "_" + target.Freebie->GetRewardValueText();
        FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), target.FunnelStep,
                                   Json::Members{{"item_id", gift}});
    }

private:
    static const char* StepOf(ItemNames gift) {
        return gift == ItemNames::BlueCoins    ? "blue_freebie_claimed"
               : gift == ItemNames::GreenCoins ? "green_freebie_claimed"
               : gift == ItemNames::Diamonds   ? "gem_freebie_claimed"
                                               : "undefined";
    }
};
DESCRIBE(LoopThroughFreebies)

}  // namespace ombrik::FTUE
