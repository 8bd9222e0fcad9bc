/*
 * Sets up a small playground: coins, a shop with random gears, an optional board, and enemies on
 * demand. Prepare keeps its texts in file-level variables, which OnFirstFrame and Fight read
 * later. The first frame fills the purse, enters the store state and draws offers, then a routine
 * places the board once the grid is ready. From then on Fight and Shop switch the game state,
 * while Reroll replaces the offers without looking at it.
 */
#include "debug/Workshop.h"

#include "battlefield/units/TroopHelper.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "debug/BattleText.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/CharacterManager.h"
#include "run/flow/GameStateManager.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

DESCRIBE(Workshop, _coinsText, _spawner, Fight, Shop, Reroll)

namespace {

constexpr int StartCoins = 100;

std::string board;
std::string battle = "| 8 InfectedRat";

}  // namespace

void Workshop::Prepare(std::string newBoard, std::string newBattle) {
    board = std::move(newBoard);
    // An empty battle keeps the former one, at first the default above, whereas an empty board
    // does replace the old text.
    if (!newBattle.empty()) battle = std::move(newBattle);
}

void Workshop::OnFirstFrame() {
    const auto purse = GameWorldStatsManager::Instance();
    // Subscribed before the coins are collected, so that this first change already reaches the
    // label.
    purse->OnCoinsChanged.Add(this, &Workshop::ShowCoins);
    purse->CollectCoins({}, StartCoins, CoinSource::GENERIC);
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Reroll();
    if (!board.empty()) StartRoutine(PlaceBoard());
}

Routine Workshop::PlaceBoard() {
    const auto grid = GearGridController::Instance();
    co_await wait::Until([grid] { return grid->DidInitialize(); });
    co_await wait::NextFrame();
    BoardText::Place(*grid, board);
}

void Workshop::ShowCoins(float coins) { _coinsText->SetText(std::to_string(static_cast<int>(coins))); }

void Workshop::Fight() {
    const auto state = GameStateManager::Instance();
    // Without this, a second press during combat would spawn the whole battle again.
    if (state->CurrentGameState() == GameState::Combat) return;
    state->SetGameState(GameState::Combat);
    const auto side = TroopHelper::GetCharacterManager(false);
    for (const auto& units : BattleText::Parse(battle).Enemies) {
        for (int i = 0; i < units.Num; ++i)
            _spawner->Spawn(units, false, side->GetSpawnPositionAwayFromLast());
    }
}
void Workshop::Shop() { GameStateManager::Instance()->SetGameState(GameState::Store); }

void Workshop::Reroll() {
    auto gears = Assets::LoadAll<ScriptableGear>("items");
    std::erase_if(gears, [](const auto& gear) {
        const auto* numbers = GetDataProvider()->Gears().template TryGet<GearComponent>(gear->Id);
        return !gear->BoardTemplate() || !numbers || numbers->Cost == 0;  // some only stand on boards
    });
    for (const auto& slot : PurchaseShopController::OpenShop()->Slots()) {
        if (const auto old = slot->GearDisplay()) {
            // The old gear lets go of its slot before it is destroyed, since the new one takes
            // that slot below.
            old->SetCurrentGearHolder(nullptr);
            Destroy(old->Owner());
        }
        // Drawn anew for each slot from the full list, so the same gear can be offered twice.
        const int drawn = Random::Shared().Below(static_cast<int>(gears.size()));
        // Not made inside the slot: that is hidden while a gear is sold, and what is hidden isn't created yet.
        gears[static_cast<std::size_t>(drawn)]->InstantiateGear(nullptr)->SetCurrentGearHolder(slot);
    }
}

}  // namespace ombrik
