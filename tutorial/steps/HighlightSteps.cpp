// Steps that highlight elements in front of a dark screen.
#include <algorithm>
#include <string>
#include <vector>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearView.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

// Puts interface elements in front of the tutorial's overlay and takes that emphasis away again.
// Targets come either from the registry, by the ids that content lists, or from gear cards, which
// are looked up on the deck screen or popped from the data stack. The steps for cards first settle
// on a gear or card, scroll if needed and only then highlight the card's owner, because the
// scrolling moves it.
class Highlight : public AnInstantStep {
    DESCRIBED_CLASS(Highlight, ATutorialStep)

public:
    void Do(TutorialSystem& system) override {
        system.UI()->Highlight(TutorialTargetRegistry::Instance()->GetTargets(_targetIDs), _withBackground);
    }

private:
    std::vector<std::string> _targetIDs;
    bool _withBackground = true;
};
DESCRIBE(Highlight, _targetIDs, _withBackground)

class HideHighlight : public AnInstantStep {
    DESCRIBED_CLASS(HideHighlight, ATutorialStep)

public:
    void Do(TutorialSystem& system) override { system.UI()->HideHighlight(_hideOverlay, true); }

private:
    bool _hideOverlay = false;
};
DESCRIBE(HideHighlight, _hideOverlay)

// Cards of the deck

namespace {

// Gives null as soon as one level of the screens is absent, so it can be polled while the menu is
// still being built.
Ref<DeckScreen> DeckOnceThere() {
    const auto menu = GetMainMenuScreen();
    const auto page = menu ? menu->ScreenSystem()->TryGetScreen<DeckBuildingScreen>() : nullptr;
    return page && page->ScreenSystem() ? page->ScreenSystem()->TryGetScreen<DeckScreen>() : nullptr;
}

std::shared_ptr<Gear> FirstDummy(const auto& gears) {
    const auto found = std::ranges::find_if(gears, [](const auto& gear) { return gear->IsDummy(); });
    return found == gears.end() ? nullptr : *found;
}

}  // namespace

// Scrolls to the first dummy and highlights it. Does nothing if the player has none.
class ScrollToDummyAndHighlight : public ATutorialStep {
    DESCRIBED_CLASS(ScrollToDummyAndHighlight, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        // There is no timeout: the step waits for as long as the deck screen is absent.
        co_await wait::Until([] { return bool(DeckOnceThere()); });
        const auto deck = DeckOnceThere();
        // Only dummies outside the deck are considered, while HighlightGear searches the whole
        // inventory.
        const auto dummy = FirstDummy(GetGearService()->Unequipped());
        if (!dummy) co_return;
        if (GetRemoteConfiguration<ABTestingFTUE>()->Activate)
            FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), "popup_shown",
                                       Json::Members{{"gear_name", NameOf(dummy->Id())}});

        // Shared with the callback, which may still fire after the timeout, when this coroutine
        // and its locals are gone. It starts as false.
        const auto isScrolled = std::make_shared<bool>();
        deck->ScrollToGear(
            dummy, [isScrolled] { *isScrolled = true; }, true);
        float waited = 0;
        co_await wait::Until([&] {
            // Unscaled time goes on even while the game is paused by its time scale. After 1.5
            // seconds by default the step continues, whether or not the scroll has reported its
            // end.
            waited += Clock::UnscaledDeltaTime();
            return *isScrolled || waited >= _scrollTimeout;
        });
        co_await wait::Seconds(_timeToWaitBeforeComplete);
        // The screen is tested again, as it may have closed during the waits; without it or the
        // card, nothing is highlighted.
        if (const auto card = deck ? deck->GetGearView(dummy) : nullptr)
            system->UI()->Highlight({card->Owner()}, _withBackground);
    }

private:
    float _timeToWaitBeforeComplete = 0.5f;
    bool _withBackground = true;
    float _scrollTimeout = 1.5f;
};
DESCRIBE(ScrollToDummyAndHighlight, _timeToWaitBeforeComplete, _withBackground, _scrollTimeout)

// Highlights the card that an earlier step has pushed, or else that of the first dummy.
class HighlightGear : public ATutorialStep {
    DESCRIBED_CLASS(HighlightGear, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto dummy = _getFromStack ? nullptr : FirstDummy(GetGearService()->Inventory());
        if (!_getFromStack && !dummy) {
            co_await wait::NextFrame();
            co_return;
        }
        const auto deck = FindDeckScreen();
        // A card from the stack needs no deck screen; without one, only the scrolling is left out.
        if (!deck && !_getFromStack) {
            Log::Warning("DeckScreen not found. Make sure the screen is initialized.");
            co_return;
        }
        const auto card = _getFromStack ? system->PopData<Ref<GearView>>() : deck->GetGearView(dummy);
        if (_andScrollToIt && deck) {
            // No callback is passed, so the fixed half second below stands in for the end of the
            // scroll.
            deck->ScrollToGear(card, nullptr, false);
            co_await wait::Seconds(0.5);
        }
        // The type of the second argument picks the overload: a float sets the alpha, a bool the
        // background. With 0.6 `_withBackground` is ignored; with 0 or -1 it decides.
        if (card && _overrideAlpha > 0)
            system->UI()->Highlight({card->Owner()}, _overrideAlpha);
        else if (card)
            system->UI()->Highlight({card->Owner()}, _withBackground);
        co_await wait::NextFrame();
    }

private:
    bool _withBackground = true;
    float _overrideAlpha = -1;  // used if it is above 0
    bool _andScrollToIt = false;
    // An earlier step must have pushed a Ref<GearView>, as AddGearToStack does.
    bool _getFromStack = false;
};
DESCRIBE(HighlightGear, _withBackground, _overrideAlpha, _andScrollToIt, _getFromStack)

}  // namespace ombrik::FTUE
