/*
 * Brings a run into its shop, closes it and takes it up again from the save, for the tests that
 * build on it. The constructor leaves whatever is running and begins afresh, GoOn gets its
 * question from ComeBack and presses the resume button, and EnterTower swaps the fresh run for one
 * in the tower. The board and the numbers of the run are reached through singletons, so after GoOn
 * they have to be looked up again rather than kept.
 */
#pragma once

#include <string>
#include <vector>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/modules/GearPurchaseModule.h"
#include "common/names/ItemNames.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "modes/tower/TowerMode.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "platform/data/Random.h"
#include "platform/ui/EventSystem.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/rules/GameplayService.h"
#include "run/shop/GearStoreSlot.h"
#include "tests/modes/Tower.h"
#include "tests/run/Variant.h"

namespace ombrik {

// A run that is closed, and taken up again from what was written down.
class InterruptedRunTest : protected EventDay, public VariantTest {
protected:
    explicit InterruptedRunTest(const std::string& variant = {}) {
        Start(variant);
        GetData<GameVariables>()->FirstTutorial = true;  // a new player's first run begins anew
        LeaveRun();
        ModeManager::ChangeTo<Gameplay>();
        if (!StepUntil(IsInShop)) throw Error("No run begins.");
    }
    static const ResumeRunSave& Kept() { return GetSaveGameService()->ResumeRunSave; }
    static GearGridController& Board() { return *GearGridController::Instance(); }
    static GameWorldStatsManager& Stats() { return *GameWorldStatsManager::Instance(); }
    // The scene ends without the run being left, so that the next lobby knows only what was written down.
    static Ref<ResumeRunPopup> ComeBack() {
        // Time for changes made just before to be written down, since the exit follows at once.
        Play(0.5);
        const Ref run = &Run();
        Gameplay::ExitToMainMenu();
        // The Ref turns false once the old run is gone, so a popup counts only when the old scene
        // has ended. If the wait runs out, callers get an empty Ref and must check it.
        StepUntil([&] { return !run && Popup::TryGetActive<ResumeRunPopup>(); });
        return Popup::TryGetActive<ResumeRunPopup>();
    }
    static void GoOn() {
        const auto question = ComeBack();
        if (!question) throw Error("Nobody asks.");
        EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
        if (!StepUntil(IsInShop)) throw Error("The run doesn't go on.");
    }
    static void EnterTower() {
        LeaveRun();
        StepUntil([] { return GetTowerModeService()->IsActive(); });
        Random::Shared().Seed(1);  // so that it is always the same climb
        // The mode has to be set before the change to Gameplay, which begins the run with it.
        BaseGameContext::Get<GameplayService>()->SetModeAsync(std::make_shared<TowerMode>());
        ModeManager::ChangeTo<Gameplay>();
        if (!StepUntil(IsInShop)) throw Error("No run begins in the tower.");
    }
    static std::vector<std::string> Offers() {
        std::vector<std::string> offers;
        for (const auto& slot : PurchaseShopController::OpenShop()->Slots()) {
            const auto gear = slot->GearDisplay();
            offers.push_back(
                gear ? Format("{0} for {1}", NameOf(gear->gearName), gear->PurchaseModule().CurrentCost())
                     : "");
        }
        return offers;
    }
};

}  // namespace ombrik
