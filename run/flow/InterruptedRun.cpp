/*
 * Brings an interrupted run back into the game from its saved record. Choose raises a flag, and
 * the next TakeUp lowers it and copies the record into a new object, so that later writes to the
 * save don't change what is being restored. RestoreFights then puts the progress and the
 * structures back, RestoreState the board, coins, shop and perks, and EnterShop the wear of the
 * gears if the run was left in the shop.
 */
#include "run/flow/InterruptedRun.h"

#include <algorithm>
#include <utility>

#include "actions/perks/PerkService.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearDeadzone.h"
#include "board/pieces/GearBoostController.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "progression/chests/DailyChestService.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/RunFacts.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/PlayerLoadoutService.h"

namespace ombrik {

namespace {

// Lasts from Choose to the next TakeUp, so one choice brings back one run at most.
bool isChosen = false;
const ResetHook reset([] { isChosen = false; });

// The name must belong to an enumerator and that item must also have a definition. One unknown
// gear is enough for Fits to refuse the run.
bool IsKnown(const SerializedGridGear& gear) {
    const auto id = EnumFromName<ItemNames>(gear.GearName.value_or(""));
    return id && GetItemService()->TryGet(*id);
}

}  // namespace

// If either account is empty, the run counts as the player's own. Two accounts that are both known
// and differ make it another's.
bool InterruptedRun::IsOwn(const ResumeRunSave& run) {
    const std::string account = NakamaManager::Instance()->UserId();
    return run.Account.empty() || account.empty() || run.Account == account;
}

// FightIndex counts the fights won, so it may equal TotalWaves: with 10 fights, 0 to 10 pass. The
// number of fights comes from GameProgressManager and not from the mode, so that manager must hold
// the fights of this mode by then.
bool InterruptedRun::Fits(const ResumeRunSave& run, const IMode& mode) {
    return run.HasPendingMatch && IsOwn(run) && run.BossMissionLevelID.value_or("") == mode.GetMission() &&
           run.ProgressionLevel == mode.GetProgressionLevel() && run.TotalWaves > 0 &&
           run.TotalWaves == GameProgressManager::Instance()->FightCount() && run.FightIndex >= 0 &&
           run.FightIndex <= run.TotalWaves &&
           (!run.GridGears || std::ranges::all_of(*run.GridGears, IsKnown));
}

void InterruptedRun::Choose() { isChosen = true; }

// The flag is lowered even if this returns null, so a failed attempt doesn't carry over to a later
// run. A record that Announce wrote has no board yet, and such a run begins anew.
std::shared_ptr<InterruptedRun> InterruptedRun::TakeUp() {
    if (!std::exchange(isChosen, false)) return nullptr;
    const ResumeRunSave& run = GetSaveGameService()->ResumeRunSave;
    return run.GridGears ? std::make_shared<InterruptedRun>(run) : nullptr;
}

void InterruptedRun::RestoreFights() const {
    GameProgressManager::Instance()->Recall(_run.FightIndex, _run.Defeats);
    const auto& fights = GameProgressManager::Instance()->AllFights();
    // Fights and structures are matched by index, and the shorter list sets the end.
    for (std::size_t i = 0; i < std::min(fights.size(), _run.Structures.size()); ++i) {
        const std::string& path = _run.Structures[i];
        // An empty path was recorded for a fight without a structure, so any that was generated
        // since is taken away.
        if (path.empty())
            fights[i]->Structure = nullptr;
        else if (Assets::Exists(path))  // otherwise the fight keeps the one that this version gives it
            Guarded("the interrupted run",
                    [&] { fights[i]->Structure = Assets::Load<ScriptableTroop>(path); });
    }
    for (std::size_t i = 0; i < std::min(fights.size(), _run.StructureHealth.size()); ++i)
        fights[i]->SetStructureHealthMultiplier(_run.StructureHealth[i]);
}

// Works once; a further call, such as the one from EnterShop, changes nothing.
void InterruptedRun::RestoreState() {
    if (std::exchange(_hasState, true)) return;
    const auto mode = CurrentMode();
    RestoreBoard();
    GameWorldStatsManager::Instance()->Recall(_run.Coins, _run.CurrentHealth, _run.HeartsLost);
    GetSiegeTowerService()->Recall(_run.SiegeTower);
    GetGameplayAnalyticsService()->Counters = _run.Counters;
    GetPlayerLoadoutService()->Recall(_run.Shop);
    if (_run.ChestGems > 0) GetDailyChestService()->SetOverrideGemDrops(_run.ChestGems);
    // Zero is a real amount of progress here; a negative number means that there is none to
    // recall.
    if (_run.ChestProgressBefore >= 0)
        GetDailyChestService()->RecallProgressBeforeRun(_run.ChestProgressBefore);
    mode->GetAllGearsRVConfig().UpdateLastClaimAll(_run.Shop.LastOfferOfAll);
    mode->GetAllGearsRVConfig().AddPity(_run.Shop.Pity);
    mode->GetBestGeasRVConfig().UpdateLastShownPremiumGear(_run.Shop.LastOfferOfTheBest);
    if (const auto perks = mode->TryGetModuleOfType<IPerkModeModule>())
        perks->PerkService().Restore(_run.Perks);
    // Without offerings the shop wasn't open when the record was written, so no visit will follow
    // that changes the wear.
    if (!_run.ShopOfferings) RestoreWear();  // otherwise the visit of the shop changes it first
}

// Needs GridGears, which TakeUp has checked. The index of the grid is set before Initialize.
void InterruptedRun::RestoreBoard() const {
    const auto board = GearGridController::Instance();
    board->SetResumeGridIndex(_run.CustomGridIndex);
    board->Initialize();
    const auto drawing = board->FirstDrawing();
    // The pegs come before the gears, since a saved gear names its place by the coordinates of a
    // peg.
    BoardText::Place(*board, _run.Pegs, "the board of the interrupted run",
                     drawing ? drawing->OwnWords() : CellWords());
    board->RestoreGearsFromSnapshot(*_run.GridGears);
    // A helper lies beside the board, but the gears it helps may lie there or on the board. So all
    // are collected first and linked once every gear is back.
    Ref<GearBoostController> helper;
    std::vector<Ref<GearController>> helped;
    if (const auto aside = Scenes::FindFirst<GearDeadzone>()) {
        for (const SerializedGridGear& entry : _run.PutAside) {
            const auto gear = board->Restore(entry, aside);
            if (const auto other = gear.As<GearBoostController>()) helper = other;
            if (gear && entry.IsHelped) helped.push_back(gear);
        }
    }
    std::vector<BoardGearFacts> authored;
    for (const SerializedGridGear& gear : *_run.GridGears) {
        const auto peg = board->TryGetPegFromIndex({gear.PegX, gear.PegY});
        if (!peg || !peg->GearDisplay()) continue;
        // The record marks authored gears by their place, while analytics know them by instance
        // number, so the numbers are read from the restored gears.
        if (gear.IsAuthored) authored.push_back({.Number = peg->GearDisplay()->InstanceId()});
        if (gear.IsHelped) helped.push_back(peg->GearDisplay());
    }
    if (helper)
        for (const auto& gear : helped) helper->Help(*gear);
    GetGameplayAnalyticsService()->RegisterStaticGears(authored);
}

// The wear of gears put aside is matched by position. If three were recorded and two are there,
// the wear could land on the wrong gear, so then none of them gets any.
void InterruptedRun::RestoreWear() const {
    GearGridController::Instance()->SetWear(_run.Wear);
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    if (!aside || aside->Gears().size() != _run.PutAside.size()) return;  // an update has removed a gear
    for (std::size_t i = 0; i < _run.PutAside.size(); ++i)
        GearGridController::SetWear(*aside->Gears()[i], _run.PutAside[i]);
}

// RestoreState leaves the wear out if there are offerings, and here it goes on last, over what the
// visit of the shop has changed.
void InterruptedRun::EnterShop() {
    RestoreState();
    if (_run.ShopOfferings) RestoreWear();
}

}  // namespace ombrik
