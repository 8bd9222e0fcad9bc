/*
 * Boots the whole game for a test and offers the steps to move through a run: open a shop, fight,
 * skip ahead, leave. Start installs a backend with the chosen remote values, loads the boot scene
 * and returns once the first shop is open. Time passes only as the helpers step the engine, and
 * helpers that wait for a screen throw if it does not come, so a test does not go on in the wrong
 * place.
 */
#pragma once

#include "battlefield/stage/GameStateManager.h"
#include "framework/modes/ModeManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/system/Files.h"
#include "progression/chests/DailyChestSave.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/Gameplay.h"
#include "run/flow/RunRecorder.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Game.h"

namespace ombrik {

// The first run of a new player, optionally with the remote values of a file in tests/remote.
class VariantTest : public testing::Test {
protected:
    ~VariantTest() override { Engine::Reset(); }

    static Json ReadValues(const std::string& file) {
        return Json::Parse(*Files::Read(Assets::Folder() + "/../tests/remote/" + file + ".json"));
    }
    void Start(const std::string& file = {}, bool hasLessons = false) {
        StartWith(file.empty() ? Json() : ReadValues(file), hasLessons);
    }
    void StartWith(const Json& values, bool hasLessons = false) {
        // The order matters: the reset clears the previous game, and the backend and the lesson
        // setting must be in place before the boot scene starts to read them.
        Engine::Reset();
        auto backend = std::make_unique<Backend>();
        backend->Values = values;
        Grindle::SetBackend(std::move(backend));
        if (!hasLessons) CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        if (!StepUntil(IsInShop)) throw Error("No run begins.");
        GetData<SummonSave>()->Save();  // each start adds anew what its values say
        GetData<DailyChestSave>()->Save();
        AccessProcess::Trust();
    }
    static Gameplay& Run() { return *ModeManager::Instance()->CurrentMode().As<Gameplay>(); }
    static bool IsInShop() {
        // Early in the boot there is no state manager yet, so its instance is checked before the
        // shop is asked.
        return GameStateManager::Instance() && PurchaseShopController::IsStoreFullyOpen();
    }
    // Steps at a fixed 60 frames per second and rounds up to a whole frame: Play(0.01) still makes
    // one step.
    static void Play(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Engine::Step(1.0 / 60);
    }
    static void LeaveRun() {
        // This reference turns false when the mode is destroyed, so the wait below cannot take
        // leftovers of the old run for the lobby.
        const Ref run = &Run();
        if (const auto recorder = RunRecorder::Current())
            recorder->End();  // or the lobby would ask whether it goes on
        Gameplay::ExitToMainMenu();
        const bool isInLobby = StepUntil([&] {
            return !run && GameStateManager::Instance() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
        });
        if (!isInLobby) throw Error("The lobby does not come back.");
    }
    // Wins the fights before that one, and waits for its shop.
    static void GoToShopOf(int fight) {
        Run().CheatWinWave(fight);
        const bool isThere =
            StepUntil([&] { return GameProgressManager::Instance()->FightIndex() == fight && IsInShop(); });
        if (!isThere) throw Error("The shop does not open.");
    }
    // Closing the shop is what begins the fight; tests then play a moment before they look at it.
    static void Fight() { PurchaseShopController::OpenShop()->Close(true); }

    // As a member of the base class it exists before a derived constructor calls Start, so it is
    // there during the boot as well.
    LogCapture log;

private:
    class Backend : public LocalGrindleBackend {
    public:
        // The test's values win, and names they lack fall back to the local backend, so a file
        // needs to hold only what differs.
        const Json* FindRemoteItem(std::string_view name) const override {
            const Json* value = Values.Find(name);
            return value ? value : LocalGrindleBackend::FindRemoteItem(name);
        }
        Json Values;
    };
};

}  // namespace ombrik
