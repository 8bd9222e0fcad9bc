// Steps that let the player choose a gear, and others to feed it.
#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/ILevelupScreen.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/UntilDone.h"

namespace ombrik::FTUE {

// Points a finger at gear cards, waits for the taps and reports the chosen gears to the funnel.
// The first step settles on one card, taken from the data stack, a deck slot or the inventory, and
// points at it once. The second needs an open upgrade screen: it works out a list of candidates
// and a number of taps, then finds, scrolls to and points at one card after another. In both,
// PointAndWait writes the outcome of a tap into a Press, which decides whether the gear is
// reported.
DESCRIBED_ENUM(GearSelectionMode, SpecificGear, MostPowerfulGear, DataStack)

namespace {

// `gears` is a single name for a selected card, but a comma-separated list for sacrifices.
void Track(const char* step, const std::string& gears) {
    FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), step, Json::Members{{"gear_name", gears}});
}

using Gears = std::vector<std::shared_ptr<Gear>>;

}  // namespace

// Waits until the player has tapped a certain card of the deck screen.
class FocusAndWaitSelectGear : public APointingStep {
    DESCRIBED_CLASS(FocusAndWaitSelectGear, APointingStep)

public:
    FocusAndWaitSelectGear() { FingerType = FingerType::Click; }

    Routine Execute(Ref<TutorialSystem> system) override {
        // Cleared because the member outlives a run, and FindMostPowerfulGear can end without
        // setting it.
        _card = nullptr;
        if (_selectionMode == GearSelectionMode::DataStack)
            _card = system->PopData<Ref<GearView>>();
        else if (_selectionMode == GearSelectionMode::SpecificGear)
            _card = FindTargetGear();
        else
            co_await FindMostPowerfulGear();
        // Without a card the step ends here, with no tap to wait for and no funnel event.
        if (!_card) co_return;

        // Read before the wait, so that the event names the gear that was pointed at, whatever the
        // card shows after the tap.
        const std::string name = NameOf(_card->GearName());
        Press press{};
        co_await PointAndWait(system, _card->Button(), Look(true), &press);
        if (press == Press::Done) Track("card_selected", name);
    }

private:
    Ref<GearView> FindTargetGear() const {
        const int slot = GetGearService()->Deckbuilding().FindEquipedIndexById(_targetGear->Id);
        const auto deck = FindDeckScreen();
        // The warning below covers three cases: the gear isn't equipped, there is no deck screen,
        // or the slot lies beyond the views, such as slot 5 where there are five (0 to 4).
        if (slot >= 0 && deck && slot < std::ssize(deck->Slots()))
            return deck->Slots()[static_cast<std::size_t>(slot)]->View;
        ombrik::Log::Warning("Gear " + _targetGear->Name() + " not found in equipped deck");
        return nullptr;
    }

    // Leaves its result in `_card`, as this Routine returns no value to Execute; the member stays
    // null if there is no gear or no deck.
    Routine FindMostPowerfulGear() {
        const auto gears = GetGearService();
        std::shared_ptr<Gear> best;
        for (const auto& gear : gears->Inventory()) {
            // The strict comparison keeps the first of equals: with powers 10, 30 and 30, the
            // second gear wins.
            if (!gear->IsDummy() && gears->UpgradeSystem().CanLevelUp(*gear) &&
                (!best || gear->Power > best->Power))
                best = gear;
        }
        if (!best) {
            ombrik::Log::Warning("No upgradeable non-dummy gears found in inventory");
            co_return;
        }
        const auto deck = FindDeckScreen();
        if (!deck) co_return;
        // A duration of 0 or less skips the scrolling. Above that, the value sets the speed only
        // for equipped gears; for the others it merely switches the scrolling on.
        if (_scrollDuration > 0) {
            co_await UntilDone([&](const auto& arrive) {
                if (best->IsEquipped)
                    deck->ScrollToVerticalNormalizedPosition(1, _scrollDuration, Ease::OutQuad, arrive);
                else
                    deck->ScrollToGear(best, arrive, true);
            });
        }
        _card = deck->CardOf(best);
    }

    GearSelectionMode _selectionMode{};
    Ref<ScriptableGear> _targetGear;
    float _scrollDuration = 0.5f;
    Ref<GearView> _card;
};
DESCRIBE(FocusAndWaitSelectGear, _selectionMode, _targetGear, _scrollDuration)

// Makes the player choose the gears that are fed to the one whose upgrade screen is open: the weakest, unless
// content names others.
class LoopThroughSacrificeGears : public APointingStep {
    DESCRIBED_CLASS(LoopThroughSacrificeGears, APointingStep)

public:
    LoopThroughSacrificeGears() { FingerType = FingerType::Click; }

    Routine Execute(Ref<TutorialSystem> system) override {
        const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
        const auto screen = page ? page->GetLevelupScreen() : nullptr;
        if (!screen) {
            ombrik::Log::Warning(
                "[LoopThroughSacrificeGears] GearLevelupScreen not found. Make sure the screen is "
                "initialized.");
            co_return;
        }
        co_await wait::EndOfFrame();

        int count = 0;
        const Gears candidates = FindCandidates(*screen, count);
        std::vector<std::string> chosen;
        for (const auto& gear : candidates) {
            // At least one gear is asked for, even if the preview is at its maximum from the
            // start; after that, reaching the maximum ends the loop early.
            if (std::ssize(chosen) >= count || (!chosen.empty() && screen->IsPreviewMaxLevel())) break;
            const auto card = FindCard(*screen, gear->Id());
            // A gear without a usable card doesn't count as chosen, so a later candidate takes its
            // place. With a count of 2 and five candidates, a miss on the first leads to the
            // second and third.
            if (!card) continue;
            co_await wait::EndOfFrame();
            co_await UntilDone(
                [&](const auto& arrive) { screen->ScrollToGear(card, arrive, _scrollDuration); });
            Press press{};
            co_await PointAndWait(system, card->Button(), Look(), &press);
            // The gears chosen before this point are still reported below.
            if (press == Press::Gone) break;
            chosen.push_back(NameOf(gear->Id()));
            co_await wait::EndOfFrame();
        }
        Track("sacrifices_selected", fmt::format("{}", fmt::join(chosen, ",")));
        system->UI()->HideFinger();
    }

private:
    // Compares the gear object and not its kind, so a second copy of a selected gear is still
    // spare.
    static bool IsSpare(const ILevelupScreen& screen, const std::shared_ptr<Gear>& gear) {
        return !gear->IsEquipped && std::ranges::count(screen.SelectedGears(), gear) == 0;
    }

    // The gears to choose from, in the order of the screen. `count` becomes the number of those that the
    // player has to choose.
    Gears FindCandidates(const ILevelupScreen& screen, int& count) const {
        const auto& owned = GetGearService()->Inventory();
        Gears candidates;
        if (_setSpecificGears) {
            for (const auto& kind : _specificGearsToSacrifice) {
                // Takes a different gear for each entry: a kind that is listed twice needs two
                // spare copies, and with one copy it yields one candidate.
                const auto found = std::ranges::find_if(owned, [&](const auto& gear) {
                    return kind && gear->Id() == kind->Id && IsSpare(screen, gear) &&
                           std::ranges::count(candidates, gear) == 0;
                });
                if (found != owned.end()) candidates.push_back(*found);
            }
        }
        count = static_cast<int>(candidates.size());
        if (candidates.empty()) {
            std::ranges::copy_if(owned, std::back_inserter(candidates),
                                 [&](const auto& gear) { return IsSpare(screen, gear); });
            GearSorting::SortDeckScreen(candidates, SortBehaviour::Power, false);
        }
        if (!_setSpecificGears) {
            // The list itself isn't cut, only the number of taps. With five spare gears, a maximum
            // of 3 gives 3, and a maximum of 0 or -1 gives 5.
            count = static_cast<int>(candidates.size());
            if (_maxGearCount > 0) count = std::min(count, _maxGearCount);
        }

        const auto cards = screen.GetViews();
        if (_setFirstGearViews) {
            const auto last = std::ranges::find_if(cards.rbegin(), cards.rend(), [](const auto& card) {
                const auto& gear = card->AssociatedGear();
                return gear && !gear->IsDummy() && !gear->IsEquipped;
            });
            // Clamped because a negative number of copies, such as the default -1, would turn into
            // a huge unsigned one. The number of taps is already settled, so these entries don't
            // raise it.
            if (last != cards.rend())
                candidates.insert(candidates.end(), std::max(_maxGearCount, 0), (*last)->AssociatedGear());
        }
        // The key is the position of the gear's card. Gears without a card get the position after
        // the last one and end up at the back in their previous order: with cards A, B, C, the
        // candidates C, X, A have the keys 2, 3, 0 and become A, C, X.
        std::ranges::stable_sort(candidates, {}, [&](const auto& gear) {
            return std::ranges::find(cards, gear, [](const auto& card) { return card->AssociatedGear(); }) -
                   cards.begin();
        });
        return candidates;
    }

    // Finds a card for that kind of gear; any gear of the kind will do.
    static Ref<GearView> FindCard(const ILevelupScreen& screen, ItemNames kind) {
        for (const auto& card : screen.GetViews()) {
            // Leaving out selected gears makes a repeated kind lead to its next card, not to the
            // one that was just tapped.
            if (card->Owner()->IsActiveInHierarchy() && card->GearName() == kind &&
                std::ranges::count(screen.SelectedGears(), card->AssociatedGear()) == 0)
                return card;
        }
        return nullptr;
    }

    int _maxGearCount = -1;
    float _scrollDuration = 0.5f;
    bool _setSpecificGears = false;
    std::vector<Ref<ScriptableGear>> _specificGearsToSacrifice;
    bool _setFirstGearViews = false;
};
DESCRIBE(LoopThroughSacrificeGears, _maxGearCount, _scrollDuration, _setSpecificGears,
         _specificGearsToSacrifice, _setFirstGearViews)

}  // namespace ombrik::FTUE
