/*
 * Fills a section of the debug menu with level jumps and with switches whose state lives in other
 * classes. A toggle starts from the present value of its switch and hands changes to a static
 * setter, so the module needs no fields of its own. Two of those setters do more than store a
 * flag: one also records unlocks, the other can also alter the run that is already prepared.
 */
#include "actions/blessings/BlessingsService.h"
#include "common/utility/MiscUtility.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/CheatMenu.h"
#include "debug/menu/Window.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/FightDetail.h"
#include "run/generation/SpawnSchedules.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

namespace {

// The player's progress, and parts of the game that can be switched off.
class AccountCheatModule : public ACheatModule {
    DESCRIBED_CLASS(AccountCheatModule, ACheatModule)

public:
    std::string Title() const override { return "Account"; }
    int Priority() const override { return 2; }

    void InitializeModule(Cheat::Window& window) override {
        window.AddButton("Set level", [] { Scenes::FindFirst<CheatMenu>()->ActivateLevelSelection(); });
        window.AddButton("Set Precise Level (starts at 1)",
                         [] { Scenes::FindFirst<CheatMenu>()->ActivatePreciseLevelSelection(); });
        window.AddToggle("Disable RVs", GrindleHelper::DeactivateRV(), &GrindleHelper::SetDeactivateRV);
        window.AddLabel("Disable FTUE will need to reload the APP to work!");
        window.AddToggle("Disable FTUE", CheatSettings::IsFtueDisabled(), &AccountCheatModule::DisableFtue);
        window.AddToggle("Deactivate Blessings", BlessingsService::ForceDeactivateBlessings(),
                         &BlessingsService::SetForceDeactivateBlessings);
        window.AddLabel("Force miniboss need to be toggled before game launch, it will spawn at last wave");
        window.AddToggle("Force miniboss", MiniBossSpawningController::ForceMiniboss,
                         &AccountCheatModule::ForceMiniboss);
    }

private:
    // Also unlocks everything that the lessons would have unlocked.
    static void DisableFtue(bool isDisabled) {
        // Only switching it on records unlocks. Switching it off changes the flag and takes none
        // of them back.
        if (isDisabled) {
            for (const char* unlock : {"IAPShopDisplay", "SkillsUnlocked", "DeckUnlocker", "portalunlock",
                                       "MissionsUnlockDisplay", "BlessingsUnlockDisplay", "BossesUnlock"})
                GetData<UIUnlockSave>()->Unlock(unlock);
        }
        CheatSettings::DisableFtue(isDisabled);
    }

    // Also changes the run that has been prepared already, unless it has a boss.
    static void ForceMiniboss(bool isOn) {
        // The flag is stored before the checks, so it changes even when there is no run to alter.
        MiniBossSpawningController::ForceMiniboss = isOn;
        const auto progress = GameProgressManager::Instance();
        // Switching it off ends here, so a miniboss that was already put into the last fight stays
        // there. The check for an empty list is also what allows the call of back() below.
        if (!isOn || !progress || progress->AllFights().empty() || progress->HasEliteFight()) return;
        // Without a chapter, or with one that has no minibosses, the last fight keeps its
        // structure.
        const auto chapter = CurrentMode()->GetChapterSettings();
        if (chapter && !chapter->AllMiniBosses.empty())
            progress->AllFights().back()->Structure = MiscUtility::GetRandom(chapter->AllMiniBosses);
    }
};
DESCRIBE(AccountCheatModule)

}  // namespace

}  // namespace ombrik
