#include "playtest/players/RunLedger.h"

#include <fmt/format.h>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/StableHash.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/RunRecorder.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

namespace {

std::string StateNow() {
    const auto stats = GameWorldStatsManager::Instance();
    const auto progress = GameProgressManager::Instance();
    std::string text = BoardText::Write(*GearGridController::Instance());
    GearGridController::Instance()->ForEachGear(
        [&](const GearController& gear) { text += fmt::format("{} ", static_cast<int>(gear.Power())); });
    return fmt::format("fight{}:coins{}:hearts{}:defeats{}:board{}=1", progress->FightIndex(), stats->Coins(),
                       stats->CurrentHealth(), progress->FailCount(), StableHash(text));
}

// One that is only paid begins anew, and one whose fights are all won can only be won.
bool IsThereARun(GameState state) {
    const ResumeRunSave& kept = GetSaveGameService()->ResumeRunSave;
    return state != GameState::PregameLoading && !GameStateManager::IsLevelEnd(state) &&
           RunRecorder::Current() && kept.GridGears && !kept.IsWon();
}

// The lobby may be about to ask for it. For a tower it opens first if the server takes long to tell whether there is one.
bool MayGoOn(GameState state) {
    const ResumeRunSave& kept = GetSaveGameService()->ResumeRunSave;
    return state == GameState::PregameLoading ||
           (state == GameState::Pregame && kept.HasPendingMatch && kept.GridGears);
}

}  // namespace

// During a fight the state in which it began counts.
void RunLedger::Tell() {
    const GameState state = GameStateManager::Instance()->CurrentGameState();
    if (state == GameState::Combat || (!_hasLoaded && MayGoOn(state))) return;
    std::string now = IsThereARun(state) ? StateNow() : "";
    const bool isNew = !_hasLoaded || now != _state;
    if (isNew) _report.Write(std::exchange(_hasLoaded, true) ? "owns" : "loaded", now);
    _state = std::move(now);
}

void RunLedger::Watch() {
    Tell();
    // Now and then the disk has this state for certain.
    constexpr int framesBetween = 240;
    const bool isNoted = GameStateManager::Instance()->CurrentGameState() == GameState::Combat ||
                         PurchaseShopController::IsStoreFullyOpen();
    if (_hasLoaded && isNoted && Clock::FrameCount() % framesBetween == 0 &&
        NakamaManager::Instance()->SavePendingDataNow())
        _report.Write("saved");
}

}  // namespace ombrik
