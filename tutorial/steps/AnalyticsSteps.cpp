// Steps that only report how far new players have come. Each funnel step is sent once for each player.

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/reveal/GachaScreen.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/upgrade/ILevelupScreen.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

namespace {

// The names of the items, separated by commas.
std::string Names(const auto& items, auto idOf) {
    std::string names;
    for (const auto& item : items) AddToList(names, NameOf(idOf(item)));
    return names;
}

std::string GearNames(const std::vector<std::shared_ptr<Gear>>& gears) {
    return Names(gears, [](const auto& gear) { return gear->Id(); });
}

}  // namespace

// Base of the steps that report to a funnel. A subclass sends at once with Send, or leaves a
// listener behind with SendFirst, which can outlast the step.
class AFunnelStep : public ATutorialStep {
    DESCRIBED_CLASS(AFunnelStep, ATutorialStep)

protected:
    void Send(const std::string& property, Json value) const {
        Send(Json::Members{{property, std::move(value)}});
    }
    void Send(Json::Members properties) const {
        FunnelWrapper::TrackFunnel(_funnelName, _stepName, std::move(properties));
    }

    // Sends the funnel step at the first event for which `namesOf` returns names, even after the end of the lesson.
    void SendFirst(const Ref<TutorialSystem>& system, auto& event, auto namesOf) const {
        // The handler must disconnect itself, but its connection exists only after Add has
        // returned; the shared pointer lets it reach the value assigned later. The funnel and step
        // names are copied into the handler because the step may be gone when the event comes.
        const auto connection = std::make_shared<Connection>();
        *connection =
            event.Add(system.Get(), [=, funnel = _funnelName, step = _stepName](const auto&... args) {
                // An empty optional means that this event isn't the wanted one, so the listener
                // stays; the first event with names ends it.
                const std::optional<std::string> names = namesOf(args...);
                if (!names) return;
                connection->Disconnect();
                FunnelWrapper::TrackFunnel(funnel, step, Json::Members{{"gear_name", *names}});
            });
    }

private:
    std::string _funnelName, _stepName;
};
DESCRIBE(AFunnelStep, _funnelName, _stepName)

DESCRIBED_ENUM(ParameterType, None, String, Int, Bool)

class SendTrackAnalytic : public AFunnelStep {
    DESCRIBED_CLASS(SendTrackAnalytic, AFunnelStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // The type decides which of the value fields is read; the others are ignored, and None
        // sends no property, not even the parameter's name.
        switch (_parameterType) {
            case ParameterType::None:
                Send({});
                break;
            case ParameterType::String:
                Send(_parameterName, _stringValue);
                break;
            case ParameterType::Int:
                Send(_parameterName, _intValue);
                break;
            case ParameterType::Bool:
                Send(_parameterName, _boolValue);
                break;
        }
        // Also makes this function a coroutine: without any co_await it would have to return a
        // Routine itself. The step lasts until the next frame.
        co_await wait::NextFrame();
    }

private:
    std::string _parameterName;
    ParameterType _parameterType{};
    std::string _stringValue;
    int _intValue = 0;
    bool _boolValue = false;
};
DESCRIBE(SendTrackAnalytic, _parameterName, _parameterType, _stringValue, _intValue, _boolValue)

// Gears

// Sends the gears of the deck, or all others.
class SendDeckEquippedStatus : public AnInstantStep {
    // Do does the sending and asks the virtual Gears for what to send, so a subclass only swaps
    // the list. With no gears the event is still sent, with an empty list of names.
    DESCRIBED_CLASS(SendDeckEquippedStatus, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        FunnelWrapper::TrackFunnel(_funnelName, _eventName, Json::Members{{"gear_name", GearNames(Gears())}});
    }

protected:
    virtual std::vector<std::shared_ptr<Gear>> Gears() const {
        std::vector<std::shared_ptr<Gear>> gears;
        for (const auto& slot : GetGearService()->Deckbuilding().CurrentDeck()->Slots) {
            if (!slot.IsEmpty()) gears.push_back(slot.Content());
        }
        return gears;
    }

private:
    std::string _eventName, _funnelName;
};
DESCRIBE(SendDeckEquippedStatus, _eventName, _funnelName)

class SendDeckInventoryStatus : public SendDeckEquippedStatus {
    DESCRIBED_CLASS(SendDeckInventoryStatus, SendDeckEquippedStatus)

protected:
    std::vector<std::shared_ptr<Gear>> Gears() const override { return GetGearService()->Unequipped(); }
};
DESCRIBE(SendDeckInventoryStatus)

// Sends the level of the gear that the player is about to upgrade, if he opens that screen in time.
class SendGearUpgradeLevel : public AFunnelStep {
    DESCRIBED_CLASS(SendGearUpgradeLevel, AFunnelStep)

public:
    // Waits twice, first for the screen to be shown and then for a gear to be set on it. Each wait
    // has its own timeout, so with the default of 3 seconds the step can take about 6. If either
    // runs out, nothing is sent and the lesson goes on.
    Routine Execute(Ref<TutorialSystem>) override {
        const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
        const auto screen = page ? page->GetLevelupScreen() : nullptr;
        if (screen) {
            // The screen is taken as a component here to reach its scene object; a null result
            // counts as not shown.
            const Ref<Component> shown = screen.As<Component>();
            const auto isShown = [=] { return shown && shown->Owner()->IsActiveInHierarchy(); };
            co_await UntilOrTimeout(isShown);
            // The wait also ends on timeout, so the condition has to be tested again.
            if (isShown()) {
                const auto isFeeding = [=] { return screen && screen->LevelingUpGear(); };
                co_await UntilOrTimeout(isFeeding);
                if (isFeeding()) Send("gear_lvl", screen->LevelingUpGear()->Level());
            }
        }
        co_await wait::NextFrame();
    }

private:
    Routine UntilOrTimeout(std::function<bool()> condition) const {
        // The end is fixed once before waiting. The condition is taken by value, since a suspended
        // coroutine must own what it tests later.
        const double end = Clock::Time() + _timeout;
        co_await wait::Until([=] { return condition() || Clock::Time() > end; });
    }

    float _timeout = 3;  // seconds
};
DESCRIBE(SendGearUpgradeLevel, _timeout)

// Sends the level of the gear whose panel was opened last.
class SendGearUpgradeLevelV2 : public AFunnelStep {
    DESCRIBED_CLASS(SendGearUpgradeLevelV2, AFunnelStep)

public:
    // Doesn't wait: the gear must already be noted on the deck screen when the step runs, or else
    // nothing is sent.
    Routine Execute(Ref<TutorialSystem>) override {
        const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
        const auto deck = page ? page->ScreenSystem()->GetScreen<DeckScreen>() : nullptr;
        if (deck && deck->UpgradingGear) Send("gear_lvl", deck->UpgradingGear->Level());
        co_await wait::NextFrame();
    }
};
DESCRIBE(SendGearUpgradeLevelV2)

// The following steps end at once, but wait for their event even after the lesson.

class InitializeGachaRewardsAnalytics : public AFunnelStep {
    DESCRIBED_CLASS(InitializeGachaRewardsAnalytics, AFunnelStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto page = GetMainMenuSubScreen<GachaScreen>();
        if (page && page->CurrentScreen())
            SendFirst(system, page->CurrentScreen()->OnSummoned, [](const std::vector<RewardData>& rewards) {
                // This gives names for any summon, so the first one is reported, even if its list
                // of rewards is empty.
                return Names(rewards, [](const auto& reward) { return reward.Item->Id(); });
            });
        co_await wait::NextFrame();
    }
};
DESCRIBE(InitializeGachaRewardsAnalytics)

class SendTrackIfDummyUsage : public AFunnelStep {
    DESCRIBED_CLASS(SendTrackIfDummyUsage, AFunnelStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        SendFirst(system, GetGearService()->UpgradeSystem().onFeedGear,
                  [](const auto& gear, const auto& food) -> std::optional<std::string> {
                      // Feeding without a dummy is ignored and the wait goes on: two normal gears
                      // send nothing, while a later meal of one dummy and two others sends. The
                      // name reported is that of the gear being fed, not of the dummy.
                      if (std::ranges::none_of(food, [](const auto& each) { return each->IsDummy(); }))
                          return std::nullopt;
                      return NameOf(gear->Id());
                  });
        co_await wait::NextFrame();
    }
};
DESCRIBE(SendTrackIfDummyUsage)

}  // namespace ombrik::FTUE
