#include <algorithm>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "common/GameState.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "lobby/PreGameRootCanvasController.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/quests/ActivityService.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

namespace {

// Also finds screens before the lobby has been opened for the first time.
template <class T>
Ref<T> FindInLobby() {
    const auto menu = GetMainMenuScreen();
    return menu ? menu->Owner()->GetComponentInChildren<T>(true) : nullptr;
}

template <class T>
bool IsOpen() {
    const auto screen = FindInLobby<T>();
    return screen && screen->Owner()->IsActiveInHierarchy();
}

}  // namespace

// Base of handlers that wait for two conditions: there is something to show, and the screen for it is open.
class AScreenHandler : public ATutorialHandler {
    DESCRIBED_CLASS(AScreenHandler, ATutorialHandler)

public:
    void Dispose() override {
        _more = {};
        _opened = {};
        _closed = {};
    }

protected:
    // Launches the lesson at once if both are true. If `screens` is null, later changes of the screen are ignored.
    void Follow(const Type& screen, bool isOpen, const Ref<ScreenSystem>& screens, bool hasMore) {
        _isScreenOpen = isOpen;
        _hasMore = hasMore;
        if (_hasMore && _isScreenOpen) return Launch();
        if (!screens) return;
        _opened = screens->OnScreenOpened.Add([this, &screen](const Ref<Screen>& opened) {
            if (!opened->GetType().Is(screen)) return;
            _isScreenOpen = true;
            if (_hasMore) Launch();
        });
        _closed = screens->OnScreenClosed.Add([this, &screen](const Ref<Screen>& closed) {
            if (closed->GetType().Is(screen)) _isScreenOpen = false;
        });
    }

    // Call it when there is something to show, even during a run.
    void OnMore() {
        _more = {};
        _hasMore = true;
        if (_isScreenOpen && GamePhase::Current() == GameState::Pregame) Launch();
    }

    bool HasMore() const { return _hasMore; }

    ScopedConnection _more;  // calls OnMore

private:
    void Launch() {
        Dispose();
        _launch();
    }

    bool _hasMore = false, _isScreenOpen = false;
    ScopedConnection _opened, _closed;
};
DESCRIBE(AScreenHandler)

// Begins on the lobby's home page, when the reward of a quest can be claimed.
class QuestHandler : public AScreenHandler {
    DESCRIBED_CLASS(QuestHandler, AScreenHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        AScreenHandler::Initialize(launch, cancel, dispose);
        const auto quests = GetActivityService();
        if (!quests) return _dispose();
        const auto menu = GetMainMenuScreen();
        Follow(PreGameRootCanvasController::StaticType(), IsOpen<PreGameRootCanvasController>(),
               menu ? menu->ScreenSystem() : nullptr, quests->HasPendingQuestsToClaim());
        if (HasMore()) return;
        _more = QuestEvents::OnQuestCompleted.Add([this](const QuestEvents::Quests& completed) {
            if (!completed.empty()) OnMore();
        });
    }
};
DESCRIBE(QuestHandler)

// Begins on the deck's page, when the player owns a dummy.
class TrainingDummyHandler : public AScreenHandler {
    DESCRIBED_CLASS(TrainingDummyHandler, AScreenHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        AScreenHandler::Initialize(launch, cancel, dispose);
        const auto gears = GetGearService();
        if (!gears) return _dispose();
        const auto page = FindInLobby<DeckBuildingScreen>();
        Follow(DeckScreen::StaticType(), IsOpen<DeckScreen>(), page ? page->ScreenSystem() : nullptr,
               std::ranges::any_of(gears->Inventory(), [](const auto& gear) { return gear->IsDummy(); }));
        if (HasMore()) return;
        _more = gears->Inventory().onAdd.Add([this](int, const std::shared_ptr<Gear>& gear) {
            if (gear->Id() == ItemNames::GearDummy) OnMore();
        });
    }
};
DESCRIBE(TrainingDummyHandler)

}  // namespace ombrik
