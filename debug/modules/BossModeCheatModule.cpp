/*
 * Gives each listed boss two sliders and writes the moved ones to the boss save on request. The
 * slider actions only store rounded values in _choices; Validate compares them with the initial
 * ones, passes the changed ones to SetLevel and SetHardModeLevel, and then saves and restarts the
 * game context. ResetProgression doesn't look at the choices: it clears the save and restarts by
 * itself.
 */
#include <algorithm>

#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "framework/BaseGameContext.h"
#include "framework/views/DefaultSceneTransition.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

namespace {

// The player's progress with each boss. "Validate" applies the sliders, but only those that were moved.
class BossModeCheatModule : public ACheatModule {
    DESCRIBED_CLASS(BossModeCheatModule, ACheatModule)

public:
    std::string Title() const override { return "Boss Mode"; }
    int Priority() const override { return 5; }

    void InitializeModule(Cheat::Window& window) override {
        // The sliders address their entries by index, so a section that is filled again has to
        // start from an empty list. Without the service it stays empty and the section gets no
        // widgets.
        _choices.clear();
        const auto service = BaseGameContext::TryGet<BossModeService>();
        if (!service) return;
        window.AddButton("Reset Save", [] { GetBossModeService()->Cheat_ResetSave(); });
        window.AddButton("Reset First Time Played",
                         [] { GetBossModeService()->Cheat_ResetFirstTimePlayed(); });
        window.AddButton("Reset Progression", &BossModeCheatModule::ResetProgression);
        for (const auto& mission : service->GetBossMissions()) {
            // A mission that is foreshadowed or has no boss in the configuration gets no sliders,
            // so Validate can't touch it.
            if (!mission->IsForeshadowed && service->Config().TryGetBoss(mission->LevelID))
                AddBoss(window, *service, *mission);
        }
        window.AddButton("Validate", [this] { Validate(); });
    }

private:
    // Only the final value counts: a slider that goes from 2 to 5 and back to 2 hasn't moved.
    struct Choice {
        int Value = 0;
        int First = 0;  // the initial value of its slider
        bool IsMoved() const { return Value != First; }
    };
    // Boss isn't owned. What it points at has to stay valid until Validate has read it.
    struct Choices {
        const BossInfo* Boss;
        Choice Level, HardModeLevel;
    };

    void AddBoss(Cheat::Window& window, const BossModeService& service, const BossMissionSO& mission) {
        const BossInfo& boss = service.ProgressionSubService().GetBossInfo(mission);
        const int level = service.ProgressionSubService().GetCurrentLevel(mission);
        const int hardModeLevel = GetData<BossSave>()->GetHardModeLevel(boss.Name);
        // The actions keep this index and not a reference, because adding the next boss may move
        // the elements of the vector.
        const std::size_t index = _choices.size();
        // The entry has to exist before the sliders do, since creating a slider can call its
        // action at once, and that writes to _choices[index].
        _choices.push_back({&boss, {level, level}, {hardModeLevel, hardModeLevel}});
        window.AddLabel(boss.Name);
        // SetLevel turns -1 into 0. For a boss whose level is 0 already, -1 still counts as moved,
        // so it is the way to run SetLevel with 0.
        window.AddSlider(
            -1, boss.NbLevelsPerHardcoreMode,
            [=, this](float value) { _choices[index].Level.Value = RoundToInt(value); }, level, true);
        window.AddLabel(boss.Name + " - Hard Mode");
        window.AddSlider(
            0, service.Config().MaxHardModeLevel,
            [=, this](float value) { _choices[index].HardModeLevel.Value = RoundToInt(value); },
            hardModeLevel, true);
    }

    // After the last level of a tier comes the next tier.
    static void SetLevel(const BossInfo& boss, int level) {
        const auto save = GetData<BossSave>();
        save->BossProgress[boss.Name] = std::max(0, level);
        // With 10 levels per tier, a boss at hard mode level 1 of 3 that is set to 10 goes to hard
        // mode level 2 and its level is reset. At hard mode level 3 of 3 it keeps the 10.
        if (level == boss.NbLevelsPerHardcoreMode &&
            save->GetHardModeLevel(boss.Name) < GetBossModeService()->Config().MaxHardModeLevel) {
            save->IncrementHardModeLevel(boss.Name);
            save->ResetBossLevel(boss.Name);
        }
        // This empties the record for all bosses, not just for the one that changed.
        save->BossUnlockShown.clear();
        save->Save();
    }

    static void SetHardModeLevel(const BossInfo& boss, int level) {
        const auto save = GetData<BossSave>();
        save->BossHardModeLevel[boss.Name] = level;
        // In the highest tier the boss also gets the last level, whatever its level was before.
        if (level >= GetBossModeService()->Config().MaxHardModeLevel)
            save->BossProgress[boss.Name] = boss.NbLevelsPerHardcoreMode;
        save->Save();
    }

    void Validate() {
        for (const Choices& choices : _choices) {
            // The level goes first, so that an explicit hard mode choice wins. If the level
            // reaches the end of tier 0 and the other slider says 2, SetLevel raises the tier to 1
            // and SetHardModeLevel then writes 2.
            if (choices.Level.IsMoved()) SetLevel(*choices.Boss, choices.Level.Value);
            if (choices.HardModeLevel.IsMoved()) SetHardModeLevel(*choices.Boss, choices.HardModeLevel.Value);
        }
        SaveAndRestart().Forget();
    }
    static Task<> SaveAndRestart() {
        // The await holds the restart back until the task that saves has ended.
        co_await NakamaManager::Instance()->SavePendingData();
        co_await BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>());
    }

    static void ResetProgression() {
        const auto save = GetData<BossSave>();
        save->BossUnlockShown.clear();
        save->BossProgress.clear();
        save->BossHardModeLevel.clear();
        save->Save();
        BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
    }

    std::vector<Choices> _choices;
};
DESCRIBE(BossModeCheatModule)

}  // namespace

}  // namespace ombrik
