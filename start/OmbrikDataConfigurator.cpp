/*
 * Declares which save records the game registers, settles a conflict between two accounts, and
 * restarts dependent services after a reload. On a conflict, the other account arrives as a list
 * of records. Progress and purses are pulled out of it by type, compared with the device's own
 * data to find a recommendation, and turned into rows that a popup shows side by side. The choice
 * goes back through the `decide` callback, without a popup when the device holds only an empty
 * account.
 */
#include "start/OmbrikDataConfigurator.h"

#include <tuple>

#include "actions/blessings/BlessingsService.h"
#include "framework/BaseGameContext.h"
#include "items/currencies/CurrencySO.h"
#include "items/rewards/RewardsSave.h"
#include "liveops/LiveFeatureSave.h"
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"
#include "lobby/settings/UISettingsMenuController.h"
#include "modes/boss/BossSave.h"
#include "persistence/DataManager.h"
#include "persistence/PlayerLevel.h"
#include "persistence/WorldMetaLockService.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/PerkData.h"
#include "persistence/records/PlayerProfileSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/TimerSave.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "progression/chests/ChipDropSave.h"
#include "progression/chests/DailyChestSave.h"

namespace ombrik {

namespace {

// Expands to one AddDataToSystem call per record type, in the order of the list. A new record has
// to be added to the list in InstallData to be registered.
template <class... Records>
void Install(DataManager& data) {
    (data.AddDataToSystem<Records>(), ...);
}

// Looks under `Id` in Currencies first and falls back to ScriptableCurrency, which is keyed by the
// different field `ID`. An entry in the first map wins even if its amount is 0. A missing save or
// currency counts as 0.
double AmountIn(const CurrencySave* save, const CurrencySO& currency) {
    if (!save) return 0;
    if (const auto found = save->Currencies.find(currency.Id); found != save->Currencies.end())
        return found->second.Amount;
    const auto older = save->ScriptableCurrency.find(currency.ID);
    return older == save->ScriptableCurrency.end() ? 0 : older->second.Value;
}

CloudSaveAccountResolutionPopup::Rows RowsOf(const CurrencySave* save) {
    CloudSaveAccountResolutionPopup::Rows rows;
    // Both accounts get their rows from this list, so the rows line up by position: diamonds
    // first, then blue coins.
    for (const char* path : {"items/Diamonds", "items/BlueCoins"}) {
        const auto currency = Assets::Load<CurrencySO>(path);
        rows.push_back({currency->Icon, Format("{0}", AmountIn(save, *currency))});
    }
    return rows;
}

// The account of whoever has come further; of two equal ones the richer one, and then that of this device.
AccountMergeOption BetterAccount(const GameParams* otherProgress, const CurrencySave* otherPurse) {
    const auto worth = [](const GameParams* progress, const CurrencySave* purse) {
        const auto gems = Assets::Load<CurrencySO>("items/Diamonds"),
                   coins = Assets::Load<CurrencySO>("items/BlueCoins");
        // Tuples compare from left to right, so a purse counts only when progress is equal: (13,
        // 0, 0) beats (12, 500, 900), and (12, 50, 900) beats (12, 50, 800). Missing progress
        // counts as 0.
        return std::tuple(progress ? progress->AnalyticsTracking : 0, AmountIn(purse, *gems),
                          AmountIn(purse, *coins));
    };
    const auto own = worth(GetData<GameParams>().Get(), GetData<CurrencySave>().Get());
    return worth(otherProgress, otherPurse) > own ? AccountMergeOption::KeepOther
                                                  : AccountMergeOption::KeepCurrent;
}

// Returns the first record of the wanted type, or null if there is none. The pointer belongs to
// `records` and is valid only as long as they are.
template <class Record>
const Record* Find(const ServerRecords& records) {
    for (const auto& record : records) {
        if (const auto* found = dynamic_cast<const Record*>(record.get())) return found;
    }
    return nullptr;
}

}  // namespace

void OmbrikDataConfigurator::InstallData(DataManager& data) const {
    Install<RollbackSave, GameParams, GameVariables, CurrencySave, GearData, PacksSave, UnlockableUpgradables,
            BlessingsData, ChapterSave, MetaSave, UIUnlockSave, MiniBossSave, TimerSave, TutorialData,
            BulkOfferingsSave, MigrationData, RewardsSave, SummonSave, SkillTreeSave, IapOfferSave, BossSave,
            LiveOpsSave, FirstTopOpOfferSave, DailyChestSave, LastConnectionSave, RvPlacementsSaveData,
            FullScreenInterstitialSaveData, DailyDealsSaveData, PlayerProfileSave, SharedData, PerkData,
            ChipDropSave>(data);
}

void OmbrikDataConfigurator::OpenCloudSaveSelectAccountPopUp(
    const ServerRecords& otherRecords, std::function<void(AccountMergeOption)> decide) const {
    // After a logout the device has an empty account. Nobody is asked whether he wants to keep that instead of his own.
    if (GetData<GameParams>() && PlayerLevel() == 0) return decide(AccountMergeOption::KeepOther);
    if (!PopupSystem::Current()) return;
    if (const auto menu = Popup::TryGetActive<UISettingsMenuController>()) menu->Close();
    const auto* other = Find<CurrencySave>(otherRecords);
    const auto best = BetterAccount(Find<GameParams>(otherRecords), other);
    const auto giveUp = [decide](CloudSaveAccountResolutionPopup&) { decide(AccountMergeOption::Cancel); };
    // The rows are built now and captured by value, because `other` points into records that the
    // caller owns and the popup may open later.
    Popup::New<CloudSaveAccountResolutionPopup>()
        .OnOpen([decide, best, current = RowsOf(GetData<CurrencySave>().Get()), others = RowsOf(other)](
                    CloudSaveAccountResolutionPopup& popup) { popup.Show(current, others, best, decide); })
        .OnClose(giveUp)
        .OnDestroyed(giveUp);
}

// Does nothing on the first load or without a context. After a reload the timers are loaded before
// the blessings start, since those look their timers up. Neither InitializeAsync is awaited here.
void OmbrikDataConfigurator::OnDataLoaded(bool isReloading) const {
    if (!isReloading || !BaseGameContext::Instance()) return;
    BaseGameContext::Get<WorldMetaLockService>()->InitializeAsync().Forget();
    BaseGameContext::Get<TimerManager>()->LoadTimers();
    BaseGameContext::Get<BlessingsService>()->InitializeAsync().Forget();  // looks up its timers again
}

}  // namespace ombrik
