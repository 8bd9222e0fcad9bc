#include "tutorial/handlers/ScreenHandlers.h"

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

namespace ombrik {

DESCRIBE(AScreenHandler)
DESCRIBE(QuestHandler)
DESCRIBE(TrainingDummyHandler)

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

void AScreenHandler::Follow(const Type& screen, bool isOpen, const Ref<ScreenSystem>& screens, bool hasMore) {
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

void AScreenHandler::OnMore() {
    _more = {};
    _hasMore = true;
    if (_isScreenOpen && GamePhase::Current() == GameState::Pregame) Launch();
}

void AScreenHandler::Launch() {
    Dispose();
    _launch();
}

void AScreenHandler::Dispose() {
    _more = {};
    _opened = {};
    _closed = {};
}

void QuestHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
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

void TrainingDummyHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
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

}  // namespace ombrik
