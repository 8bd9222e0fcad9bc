/*
 * Turns the device's own save into a JSON text and back, and drives the saving of the records that
 * go with it. A load starts from the defaults, takes over each member that can be read, and writes
 * a repaired save if anything was wrong. Everything goes through the data of the NakamaManager,
 * which are null while an account is being replaced, so nothing is written then and the change of
 * player saves again. The end of a fight updates the game parameters, saves them, and announces
 * the result.
 */
#include "persistence/local/SaveGameService.h"

#include <limits>

#include "battlefield/stage/GameStateManager.h"
#include "common/config/EconomyVariants.h"
#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardsSave.h"
#include "liveops/LiveFeatureSave.h"
#include "persistence/PlayerLevel.h"
#include "persistence/local/GameSaveConverter.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/RecordBounds.h"
#include "persistence/records/TimerSave.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(SaveGameService, _gearService, _remoteConfigService, _nakamaManager)

namespace {

// The name of the one member at the top of the file; the whole save lies below it.
constexpr const char* LocalKey = "LocalGameSave";
constexpr const char* MissionResultPrefix = "LastMissionResult_";

void SaveIfThere(const Ref<ServerBaseData>& record) {
    if (record) record->Save();  // null while the account is being replaced
}

// The fold over the comma operator saves the records one by one, in the order of the template
// arguments.
template <class... Records>
void SaveEach() {
    (SaveIfThere(GetData<Records>()), ...);
}

}  // namespace

Task<> SaveGameService::InitializeAsync() {
    // Load resets all members before it reads, so loading a second time would drop changes that
    // were not saved yet.
    if (!_isInitialized) Load();
    return Service::InitializeAsync();
}

Task<> SaveGameService::PostInitializeAsync() {
    GetData<SummonSave>()->PostInit();
    ResetMultiplyRewardRVDailyCount();
    NakamaManager::OnPlayerChanged().Add(this, &SaveGameService::OnPlayerChanged);
    return Task<>::Completed();
}

// Saves again, because nothing could be written while the account was replaced. A new account also has to get
// its first gears.
void SaveGameService::OnPlayerChanged() {
    SaveLocalData();
    GetData<SummonSave>()->PostInit();
}

void SaveGameService::Load() {
    // Only the LocalGameSave part of this object is reset and filled; the injected services stay
    // as they are.
    LocalGameSave& local = *this;
    local = {};
    const auto& data = _nakamaManager->Data();
    const auto text = data ? data->LocalFile() : std::nullopt;
    if (!text) return;
    std::vector<std::string> problems;
    try {
        const Json file = Json::Parse(*text);
        // A text without this member leaves the defaults in place and isn't set aside, unlike one
        // that raises an error.
        if (!file.Find(LocalKey)) return;
        Json saved = file.At(LocalKey);
        saved.At("RvValues");  // raises an error for a file of another kind
        // The limits are applied to the JSON before any member is read. Such corrections are
        // logged but don't count as problems, so they alone don't cause the file to be set aside.
        if (const std::string changes = KeepWithinBounds(LocalKey, saved); !changes.empty())
            Log::Warning(Format("{0}: {1}", LocalKey, changes));
        JsonReader reader({.Problems = &problems}, LocalKey);
        for (const auto& [name, value] : saved.AsObject()) {
            // A member that a later version writes differently must not cost the others, such as purchases.
            LocalGameSave with = local;
            // Each member is read into a copy, so one that fails halfway leaves no partial values
            // in `local`. With three members of which the second fails, the first and the third
            // are kept, and the second has its default.
            try {
                reader.Read(with, Json::Members{{name, value}});
                local = std::move(with);
            } catch (const Error& error) {
                problems.push_back(error.what());
            }
        }
    } catch (const Error& error) {
        local = {};
        problems.push_back(error.what());
    }
    if (problems.empty()) return;
    // The file must be set aside before the next line writes the repaired save in its place. Only
    // the first problem is passed along.
    data->SetLocalFileAside(problems.front());
    SaveLocalData();
}

void SaveGameService::SaveLocalData() {
    const LocalGameSave& local = *this;
    // Enums are written as numbers, so renaming an enumerator does no harm to a save, but changing
    // its value does.
    const Json file = Json::Members{{LocalKey, JsonWriter({.EnumsAsNames = false}).Write(local)}};
    if (const auto& data = _nakamaManager->Data()) data->SaveLocalFile(file.ToText());
}

void SaveGameService::SaveAllData() {
    // The local data go first, then the records in the listed order. A record type that isn't in
    // this list is not saved here.
    SaveLocalData();
    SaveEach<GameParams, TutorialData, GameVariables, CurrencySave, GearData, PacksSave,
             UnlockableUpgradables, BlessingsData, ChapterSave, MetaSave, UIUnlockSave, MiniBossSave,
             TimerSave, BulkOfferingsSave, RewardsSave, IapOfferSave, SummonSave, LiveOpsSave,
             FirstTopOpOfferSave, SharedData>();
}

void SaveGameService::TrackEndGame(bool isWin, bool shouldSetMissionFlag) {
    const double investment = _gearService->GetTotalPower();
    const auto params = GetData<GameParams>();
    if (isWin) {
        const double bonus = GetData<CurrencySave>()->GetCurrencyValue("BonusBlueCoins");
        // Moves the trailing value halfway to the present bonus: from 40 with a bonus of 100 it
        // becomes 70, and with another 100 it becomes 85.
        params->TrailingBonusBlueCoins = MiscUtility::Lerp(params->TrailingBonusBlueCoins, bonus, 0.5);
        params->RunningLevelClock = 0;
    } else {
        // The count starts again at 0 after the largest int, because overflow of a signed number
        // is undefined.
        params->Loses = params->Loses == std::numeric_limits<int>::max() ? 0 : params->Loses + 1;
        const auto state = GameStateManager::Instance();
        // After a defeat the clock keeps the time spent in the mission, or 0 if there is no game
        // state; a win sets it to 0.
        params->RunningLevelClock = state ? state->TimeSpentInMission() : 0;
    }
    // Saved before the announcement, so that listeners find the new values. The mission's flag
    // follows after it, so during the announcement they still see the flag of an earlier mission.
    params->Save();
    FightTracked.Raise(isWin, investment);
    if (shouldSetMissionFlag) SetMissionResultFlags(isWin);
}

// Only the flag of the latest mission is kept.
void SaveGameService::SetMissionResultFlags(bool isWin) {
    const auto tutorials = GetData<TutorialData>();
    auto& results = tutorials->MissionResults;
    // Erasing returns the iterator behind the erased entry, so the loop must not advance again in
    // that case.
    for (auto result = results.begin(); result != results.end();)
        result = result->first.starts_with(MissionResultPrefix) ? results.erase(result) : std::next(result);
    const int level = PlayerLevel();
    // At level 12 the key is "LastMissionResult_12".
    results[MissionResultPrefix + std::to_string(level)] = isWin;
    tutorials->Save();
}

void SaveGameService::ResetMultiplyRewardRVDailyCount() {
    const auto variant = _remoteConfigService->GetRemoteConfiguration<ABTestingMultiplyRewardRVDaily>();
    // Without an enabled variant neither the count nor the time is touched.
    if (!variant || !variant->Enable) return;
    if (const auto last = RVValues.LastMultiplyRewardTime()) {
        const DateTime now = Realtime::UtcNow();
        // For a last time of 5 March 14:00 the day ends on 5 March at 23:59:59. At 20:00 that day
        // nothing happens, and on 6 March at 08:00 the count starts again. Without a known time
        // the count stays, and without a last time it is set to 0 at once.
        const DateTime dayEnd = last->Date() + TimeSpan::FromDays(1) - TimeSpan::FromSeconds(1);
        // If it is earlier, the clock was fast then.
        if (!Realtime::IsKnown() || (now <= dayEnd && now >= last->Date())) return;
        RVValues.SetLastMultiplyRewardTime(now);
    }
    RVValues.SetMultiplyRewardRVDailyCount(0);
}

void SaveGameService::Migration350() {
    // Everything is saved only if the converter reports that it converted something.
    if (!GameSaveConverter(*this).ConvertToSaveData()) return;
    SaveAllData();
    Log::Warning("Migrated save data to V2");
}

void SaveGameService::Migration400() {
    // Older saves name a currency by the id of its asset; this table gives the item for each id.
    static const OrderedMap<std::string, ItemNames> itemsByAsset{
        {"a38f35ed8ca675d49910db202b5895a1", ItemNames::BlueCoins},
        {"5faeed92cf85e4c4198773250fb2c2c7", ItemNames::Diamonds},
        {"0d0eaaf2b017eb84e97235c54a14e461", ItemNames::FreeChest},
        {"d1618013649d896478c97a677221d3b7", ItemNames::GreenCoins},
        {"dc760be213a61d54db324da1d95eab5a", ItemNames::PaidChest},
        {"bbdb3c18ec2334741866a3e06a1ea35e", ItemNames::SkipTicket}};
    const auto save = GetData<CurrencySave>();
    for (const auto& [asset, old] : save->ScriptableCurrency) {
        const auto item = itemsByAsset.find(asset);
        // An asset that isn't in the table is skipped. A currency that already has an entry keeps
        // it, so a second run doesn't replace newer amounts with old ones.
        if (item != itemsByAsset.end())
            save->Currencies.try_emplace(item->second, CurrencySerializer{old.Value, old.HasGot, old.RanOut});
    }
    save->Save();
    _nakamaManager->SavePendingData().Forget();
}

Ref<SaveGameService> GetSaveGameService() { return BaseGameContext::TryGet<SaveGameService>(); }

}  // namespace ombrik
