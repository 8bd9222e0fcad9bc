/*
 * Adds the debug options for account templates, progress in the campaign, fights, blessings and
 * several resets. Work that waits for the server runs as a Task, work that waits for frames as a
 * Routine, and both go on after the button's function has returned. Fields share their values with
 * the buttons through shared pointers, so a button uses what the panel holds when it is pressed.
 * Jumps in progress and loaded templates end with a reload of the game.
 */
#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "actions/perks/APerkSO.h"
#include "collection/skilltree/SkillTreeDebugger.h"
#include "debug/menu/ToolReport.h"
#include "debug/options/DebugOptionsPanel.h"
#include "debug/options/OptionTable.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/modes/ModeManager.h"
#include "framework/notifications/NotificationService.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ContextVariables.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/PreGameRootCanvasController.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/system/Preferences.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/Gameplay.h"
#include "run/generation/ProgressService.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/messages/Accounts.h"

namespace ombrik {

namespace {

// Serves both as the slot's category in the panel and as the key under which its template id is
// stored.
std::string GetTemplateKey(int slot) { return Format("Template/Slot {0}", slot); }

// Copies of the account on the game server. Before saving one, the server must have all changes; before
// loading one, changes that still wait here are dropped, since they would overwrite it.

Task<> SaveTemplate(int slot, std::shared_ptr<std::string> id) {
    // The shared pointer is taken by value, so the field's text stays alive across the waits.
    const auto manager = NakamaManager::Instance();
    const std::string userId = manager->UserId();
    // Counts days with a fraction, so the names sort by time: noon on 1 January 2024 gives
    // 45292.5.
    const double days = (Realtime::UtcNow() - DateTime(1899, 12, 30)).TotalDays();
    const std::string name = Format("{0}_{1}", days, userId);
    Log::Information("Creating template: " + name);
    if (!co_await manager->Data()->SendPendingData())
        throw InvalidOperationError("The game server can't be reached; there is no template.");
    const auto answer = co_await manager->GetClient().CreateAccountTemplateDebugAsync(
        CreateAccountTemplateDebugReq{name, userId});
    if (!answer) throw FormatError("The game server has answered without a template.");
    *id = answer->TemplateId.value_or("");
    Preferences::SetText(GetTemplateKey(slot), *id);
    Log::Information("Template created with id: " + *id);
    DebugOptionsPanel::Hide();
}

Task<> LoadTemplate(std::shared_ptr<std::string> id) {
    const auto manager = NakamaManager::Instance();
    Log::Information("Loading template with id: " + *id);
    co_await manager->Data()->SendPendingData();
    // If this request throws, nothing below runs: the id stays in its field, the device keeps its
    // data and the game isn't reloaded.
    co_await manager->GetClient().RestoreAccountTemplateDebugAsync(
        RestoreAccountTemplateDebugReq{*id, manager->UserId()});
    // Empties the field in the panel, which holds the same string.
    id->clear();
    manager->Data()->ClearData();  // otherwise the device's newer copies would be kept
    manager->ReloadGame();
}

void AddTemplates(OptionTable& table) {
    for (int slot = 0; slot < 3; ++slot) {
        const std::string number = std::to_string(slot);
        table.In(GetTemplateKey(slot));
        const auto id = table.Field<std::string>("TemplateId" + number, "");
        // The space hides the label, so the section shows just the field and, sorted after it, the
        // button.
        table.Named(" ", 1);
        table
            .Button("Save_" + number,
                    [slot, id] { ToolReport::Follow("Save", SaveTemplate(slot, id)).Forget(); })
            .Named("Save", 2);
    }
    table.In("Template/Load");
    const auto id = table.Field<std::string>("TemplateLoadId", "");
    table.Named(" ", 1);
    table.Button("Load", [id] { ToolReport::Follow("Load", LoadTemplate(id)).Forget(); }).Sorted(2);
}

// Moves the saved progress to a mission, with both numbers counted from 1 as in the panel. The
// place is looked up before any record is touched, so a mission that doesn't exist leaves
// everything as it was. The three records have to agree with each other and are all saved before
// the reload.
void LoadProgressionChapter(int chapterNumber, int missionNumber) {
    const auto progress = BaseGameContext::Get<ProgressService>();
    int index = 0;
    try {
        index = progress->GetIndex(chapterNumber - 1, missionNumber - 1);
    } catch (const OutOfRangeError&) {
        return Log::Warning(Format("There is no mission {0} in chapter {1}.", missionNumber, chapterNumber));
    }
    // The way back from the index gives the place within a round of the campaign, which can differ
    // from the chapter entered.
    const auto [slot, level] = progress->GetIndex(index);
    const auto params = GetData<GameParams>();
    // If chapter 7 comes back as slot 1, this is 7 - 1 - 1 = 5.
    params->OverScene = chapterNumber - 1 - slot;  // chapters in the finished rounds of the campaign
    params->AnalyticsTracking = index;
    params->NumFails = 0;
    params->SceneOn = slot;
    params->Save();
    const auto variables = GetData<GameVariables>();
    variables->FirstTutorial = true;
    variables->Level = level;
    variables->Save();
    const auto chapters = GetData<ChapterSave>();
    chapters->ChapterRewardsPending = params->OverScene;
    chapters->Save();
    Clock::SetTimeScale(1);
    NakamaManager::Instance()->SavePendingData().Forget();
    NakamaManager::Instance()->ReloadGame();
}

// Null if there is no mode manager or the current mode isn't a fight, so callers must check it.
Ref<Gameplay> CurrentFight() {
    const auto modes = ModeManager::Instance();
    return modes ? modes->CurrentMode().As<Gameplay>() : nullptr;
}

// Wins waves until the wanted one is reached, starting a run from the lobby if the main menu is
// open. FightIndex counts from 0: from index 0, wave 5 takes the wins of waves 1 to 4; from index
// 2, only those of 3 and 4. If the run is already at wave 5 or later, nothing is won.
Routine FightWaveRoutine(int waveNumber) {
    if (const auto home = GetOpenMainMenu() ? GetMainMenuSubScreen<PreGameRootCanvasController>() : nullptr)
        home->OnStartPressed();
    // Gives the lobby a frame to start the fight before looking for it.
    co_await wait::NextFrame();
    if (!CurrentFight()) {
        Log::Warning("No fight has begun: the lobby has refused it, or isn't open.");
        co_return;
    }
    // Stops at the last fight, so that the run isn't won.
    waveNumber = std::min(waveNumber, GameProgressManager::Instance()->FightCount());
    // A run may have been in a later one already.
    for (int wave = GameProgressManager::Instance()->FightIndex() + 1; wave < waveNumber; ++wave) {
        co_await wait::NextFrame();
        // Looked up again after every wait, since the fight may have ended in the meantime.
        if (const auto fight = CurrentFight()) fight->CheatWinWave(1);
    }
}

void AddProgression(OptionTable& table) {
    table.In("Progression/Level");
    const auto chapter = table.Field<int>("ChapterNumber", 1);
    table.Sorted(1).InSteps(1);
    const auto mission = table.Field<int>("MissionNumber", 1);
    table.Sorted(2).InSteps(1);
    table.Button("LoadProgressionChapter", [=] { LoadProgressionChapter(*chapter, *mission); })
        .Named("Load Progress", 3);
    table.In("Progression/Fight");
    const auto wave = table.Field<int>("WaveNumber", 1);
    table.Sorted(1).InSteps(1);
    table
        .Button("FightWaveNumber",
                [wave] {
                    DebugOptionsPanel::Hide();
                    // Runs on the mode manager and not on the panel, which has just been hidden.
                    ModeManager::Instance()->StartRoutine(FightWaveRoutine(*wave));
                })
        .Named("Fight Wave", 2);
}

void AddBlessings(OptionTable& table) {
    // Takes the service's method as a pointer, so the rows below differ only in names and action.
    // Without a blessings service, a press does nothing.
    const auto add = [&](const char* member, const char* label, int sort, void (BlessingsService::*act)()) {
        table
            .Button(member,
                    [act] {
                        if (const auto blessings = BaseGameContext::TryGet<BlessingsService>())
                            (&*blessings->*act)();
                    })
            .Named(label, sort);
    };
    table.In("Blessings");
    add("BlessingsActivateSpeed", "Activate Speed", 0, &BlessingsService::ActivateSpeedBlessing);
    add("BlessingsActivateCoins", "Activate Coins", 1, &BlessingsService::ActivateCoinBlessing);
    add("BlessingsActivateHealth", "Activate Health", 2, &BlessingsService::ActivateHPBlessing);
    // The 10 keeps this button last and leaves room for more blessings before it.
    add("BlessingsResetAll", "Reset All", 10, &BlessingsService::ResetBlessings);
}

}  // namespace

void AddProgressOptions(OptionTable& table) {
    AddTemplates(table);
    AddProgression(table);
    AddBlessings(table);
    table.In("Survey").Button("ResetSurvey", [] {
        const auto params = GetData<GameParams>();
        params->SurveyFreeCurrencyClaimed = params->SurveyPopUpShown = false;
        params->SurveyEndTime = {};
        params->Save();
    });
    table.In("Gear perk")
        .Button("UnlockAllPerks",
                [] {
                    // Claims one of each perk through the reward system, the item service's own
                    // way of granting, and doesn't write to a record directly.
                    for (const auto& perk : GetItemService()->GetAll<GearPerkSO>())
                        GetItemService()->Reward().Claim(perk, 1, TransactionLocation::None);
                })
        .Named("Unlock all perks");
    table.In("Settings").Button("ResetDiscordGems", [] {
        const auto params = GetData<GameParams>();
        params->DiscordFreeCurrencyClaimed = false;
        params->Save();
        // Comes after the save, so whoever reacts to the notification finds the flag already
        // cleared.
        GetNotificationService()->Notify(ContextVariables::MAIN_MENU_SEQUENCE_COMPLETED);
    });
    table.In("Skill Tree").Button("ResetSkillTree", [] {
        SkillTreeDebugger::ResetMigrationValueAndMigrate(0, 0, 0);
    });
    table.In("0 _ User ID").Button("DebugUserId", [] {});
}

}  // namespace ombrik
