// What saving costs the main thread, with the records of a player who has come far. A flush of everything should stay
// below 2 ms, one with a small change below a tenth of that, and a hundred saves below a flush.

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "persistence/DataManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/PlayerProfileSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/TimerSave.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "start/OmbrikDataConfigurator.h"

namespace ombrik {
namespace {

// Sets up an offline account in a temporary folder, filled with hundreds of entries, for the
// benchmarks below. Only one may live at a time: both ends reset the engine, and the destructor
// deletes the data folder.
class LatePlayer {
public:
    LatePlayer() {
        Engine::Reset();
        _server = Assets::Load<NakamaServer>("persistence/NakamaServer");
        Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-save-benchmark");
        Device::SetInternetReachable(false);
        _server->StartServer("", {}, NakamaEnvironmentType::Prod);
        Data = std::make_shared<DataManager>(_server);
        OmbrikDataConfigurator().InstallData(*Data);
        // Loading moves on with the engine's steps, so they go on until it is done. Only then are
        // the records filled.
        const Task<> loading = Data->LoadAll(0);
        while (!loading.IsDone()) Engine::Step(0.02);

        const auto gears = Data->GetData<GearData>();
        // The 300 gears share 200 ids: 0 and 200 both give id 1, so ids 1 to 100 occur twice.
        // Levels run from 0 to 39 and ranks from 0 to 8.
        for (int i = 0; i < 300; ++i) {
            auto gear = std::make_shared<GearSerializer>();
            gear->Id = 1 + i % 200;
            gear->Exp = float(i) * 1.25f;
            gear->Level = std::int16_t(i % 40);
            gear->Rank = std::int16_t(i % 9);
            gears->Add(gear);
            gears->SetGearInt(fmt::format("gear-{}", i), i);
        }
        for (int i = 0; i < 12; ++i) gears->AddDeck()->Initialize(12);
        for (int i = 0; i < 60; ++i)
            Data->GetData<TimerSave>()->NewTimers[fmt::format("timer-{}", i)].EndTime = i;
        const auto currencies = Data->GetData<CurrencySave>();
        const auto upgradables = Data->GetData<UnlockableUpgradables>();
        const auto profile = Data->GetData<PlayerProfileSave>();
        for (int i = 0; i < 200; ++i) {
            const std::string id = fmt::format("something-{}", i);
            currencies->CurrencyValues[id] = i;
            currencies->GetOrCreateScriptableCurrency(id).Value = i;
            upgradables->GetOrCreateUnlockableUpgradableData(id).Level = i;
            Data->GetData<PacksSave>()->GetOrCreatePackData(id).XP = i;
            profile->unlockedAvatarIds.push_back(id);
            profile->unseenFrameIds.push_back(id);
        }
    }
    ~LatePlayer() {
        // The data manager is let go first, while the engine and the folder still exist.
        // Reachability is set back at the end because the constructor turned it off.
        Data.reset();
        Engine::Reset();
        Files::DeleteFolder("");
        Device::SetInternetReachable(true);
    }

    // Each call raises a value in five large records, so that none of them is left as the call
    // before had it. Then it calls Save on every record the manager has of a type derived from
    // ServerBaseData, and skips types for which it gets null.
    void ChangeAll() {
        ++Data->GetData<GearData>()->CurrentDeck;
        ++Data->GetData<TimerSave>()->NewTimers["timer-1"].EndTime;
        ++Data->GetData<CurrencySave>()->CurrencyValues["something-1"];
        ++Data->GetData<UnlockableUpgradables>()->GetOrCreateUnlockableUpgradableData("something-1").Level;
        ++Data->GetData<PacksSave>()->GetOrCreatePackData("something-1").XP;
        for (const Type* type : Type::DerivedFrom(ServerBaseData::StaticType())) {
            if (const auto record = Data->GetData(*type)) record->Save();
        }
        ChangeOne();
    }
    void ChangeOne() {
        ++Data->GetData<GameParams>()->Loses;
        Data->GetData<GameParams>()->Save();
    }
    // Waits for the thread that writes, so that only the main thread is measured.
    void WaitForDisk() {
        // The save may need work on the main thread before it is done. The loop therefore waits at
        // most 5 ms at a time and then runs what is pending, where plain blocking could wait
        // forever.
        const Task<bool> saving = Data->SavePendingData();
        while (!saving.IsDone()) {
            MainThread::WaitForPending(std::chrono::milliseconds(5));
            MainThread::RunPending();
        }
    }

    std::shared_ptr<DataManager> Data;

private:
    Ref<NakamaServer> _server;
};

// The full change and the wait before the loop keep the first write of the filled records out of
// the measurement. What is timed is the change and the Tick after it; the wait for the disk is
// paused out, so that every round starts with nothing left to write.
void Flush(benchmark::State& state, void (LatePlayer::*change)()) {
    LatePlayer player;
    player.ChangeAll();
    player.WaitForDisk();
    for (auto _ : state) {
        (player.*change)();
        player.Data->Tick();
        state.PauseTiming();
        player.WaitForDisk();
        state.ResumeTiming();
    }
}
// The library chooses a number of rounds by the timed part alone. As the waits for the disk are
// not timed, a fixed number keeps the whole run short.
BENCHMARK_CAPTURE(Flush, SaveEverything, &LatePlayer::ChangeAll)->Iterations(200);
BENCHMARK_CAPTURE(Flush, SaveOneSmallRecord, &LatePlayer::ChangeOne)->Iterations(200);

// There is no Tick here, so this is the price of the Save calls without a flush. One round is a
// hundred calls, and the record is looked up once, outside the timing.
void SaveAHundredTimes(benchmark::State& state) {
    LatePlayer player;
    const auto params = player.Data->GetData<GameParams>();
    for (auto _ : state) {
        for (int i = 0; i < 100; ++i) params->Save();
    }
}
BENCHMARK(SaveAHundredTimes);

}  // namespace
}  // namespace ombrik
