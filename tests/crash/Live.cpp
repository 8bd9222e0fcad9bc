/*
 * Plays one life of the game's saving code in a process of its own and reports through a pipe
 * which values it should hold. Live makes a Player, whose Run starts the storage, performs random
 * actions, sends what is pending or changes the account, and then ends the process. A change is
 * announced as Begun before the storage is touched, and Saved follows once the values should be
 * kept. So the reader of the pipe knows what the next life may find, even if this one is killed
 * halfway.
 */
#include <fmt/ranges.h>
#include <signal.h>
#include <sys/resource.h>
#include <unistd.h>

#include <atomic>
#include <chrono>

#include "modes/boss/BossSave.h"
#include "persistence/DataReader.h"
#include "persistence/JournalFile.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Authentication.h"
#include "server_client/messages/Storage.h"
#include "tests/Content.h"
#include "tests/crash/World.h"

namespace ombrik::crash {

std::string ToText(const Values& values) {
    return fmt::format("{}, local {}, preference {}", fmt::join(values.Records, " "), values.Local,
                       values.Preference);
}

namespace {

constexpr int Most = 100'000;  // splits a value between two fields of ChapterSave

// _values is the expected state: FindRecords fills it from the storage, Change updates it ahead of
// the storage, and Tell sends it.
class Player {
public:
    // Each seed gets a block of a hundred transaction numbers, so a value found later shows which
    // life wrote it: seed 151 starts at 15,100 and its first change writes 15,101. The remainder
    // keeps the product within an int, at most 99,999,900.
    Player(World& world, const Life& life, int reports)
        : _world(world),
          _life(life),
          _reports(reports),
          _random(life.Seed),
          _transaction(life.Seed % 1'000'000 * 100) {}

    void Run() {
        Begin();
        for (int i = 0; i < _life.Actions; ++i) Act();
        // The Saved report after Engine::End can hold only if files can be written again.
        LiftDiskLimit();
        // A life without actions exists to load and send. If the sending fails, Sent is left out,
        // and Settle treats that as a loss.
        if (_life.Actions == 0 && SendEverything()) Tell(Report::Kind::Sent);
        if (_life.Change != AccountChange::None) ChangeAccount();
        Engine::End();
        Tell(Report::Kind::Saved);
    }

private:
    void Begin() {
        Files::SetDataFolder(_life.Folder);
        Preferences::Reload();
        // The time is read from the shared World at each call, so seconds added by another process
        // count here at once, shifted by the skew of this device.
        Clock::ReplaceUtc([this] { return DateTime::FromUnixSeconds(_world.Seconds + _life.Skew); });
        if (!JournalFile::Exists(_life.Device))  // only at the first start; later ones have to find it
            Preferences::SetText("nakama.login_state", R"({"_deviceID":")" + _life.Device + "\"}");
        Preferences::Flush();
        Device::SetInternetReachable(_life.IsOnline);
        NakamaServer::UseAddress(fmt::format("http://127.0.0.1:{}", _world.Port.load()));
        // Observed only after the flush above, so the login state doesn't use up the count. The
        // counter is shared between copies of the callback; with WritesToLive at 3 the third call
        // kills the process, and SIGKILL leaves no chance to clean up.
        if (_life.WritesToLive > 0) {
            Files::Observe(
                [left = std::make_shared<std::atomic<int>>(_life.WritesToLive)](const Files::Path&) {
                    if (--*left == 0) kill(getpid(), SIGKILL);
                });
        }
        const auto manager = MakeObject(R"({"NakamaManager": {"nakamaServer": "persistence/NakamaServer"}})")
                                 ->GetComponent<NakamaManager>();
        manager->CanReload = [this] { return !_isInBattle; };
        manager->InitializeAsync().Forget();
        FindRecords();
    }

    // The waits in this class loop over Step, because the tasks need both a moment for work on the
    // main thread and a new frame to go on.
    void Step() {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(0.1);
    }

    // False during a reload, and until FindRecords was called.
    bool IsLoaded() const { return _records && GetData<GameParams>() == _records; }

    // Called at the start and after each reload.
    void FindRecords() {
        while (!NakamaManager::Instance()->Data()->GetData<GameParams>()) Step();
        // Kept to notice a reload: IsLoaded compares this object with the current one.
        _records = GetData<GameParams>();
        // The order must match Change, where bit 1 stands for the first record and bit 32 for the
        // last.
        _values.Records = {GetData<GameParams>()->Loses,
                           GetData<ChapterSave>()->ChapterRewardsClaimed * Most +
                               GetData<ChapterSave>()->ChapterRewardsChestsClaimed,
                           static_cast<int>(GetData<CurrencySave>()->GetCurrencyValue("coins")),
                           GetData<GearData>()->GetGearInt("gear"),
                           GetData<SummonSave>()->TotalSummons,
                           GetData<BossSave>()->TicketsBoughtToday};
        // A missing file counts as 0 but unreadable text as -1, so damage isn't mistaken for a new
        // player.
        _values.Local = ParseInt(NakamaManager::Instance()->Data()->LocalFile().value_or("0")).value_or(-1);
        _values.Preference = LocalValues::GetInt("quest");
        Tell(Report::Kind::Loaded);
    }

    // One number marks the whole change. It goes to a random set of records and, with a chance of
    // one in three each, to the local file and the preference.
    void Change() {
        const int transaction = ++_transaction;
        // The six low bits choose the records, and starting at 1 ensures that at least one
        // changes; 5, for example, picks the first and the third.
        const int chosen = 1 + _random.Below(63);
        for (std::size_t i = 0; i < _values.Records.size(); ++i) {
            if (chosen >> i & 1) _values.Records[i] = transaction;
        }
        const bool isLocalToo = _random.Below(3) == 0;
        if (isLocalToo) _values.Local = transaction;
        const bool isPreferenceToo = _random.Below(3) == 0;
        if (isPreferenceToo) _values.Preference = transaction;
        // Has to come before the storage is touched: if the process dies on the way, the next life
        // may already find these values, and Check must know them as possible.
        Tell(Report::Kind::Begun);

        NakamaManager::Instance()->Data()->Touch();
        GetData<GameParams>()->Loses = _values.Records[0];
        // Splits what FindRecords puts together again: 1,234,567 becomes 12 and 34,567.
        GetData<ChapterSave>()->ChapterRewardsClaimed = _values.Records[1] / Most;
        GetData<ChapterSave>()->ChapterRewardsChestsClaimed = _values.Records[1] % Most;
        GetData<CurrencySave>()->CurrencyValues["coins"] = _values.Records[2];
        GetData<GearData>()->GearInts["gear"] = _values.Records[3];
        GetData<SummonSave>()->TotalSummons = _values.Records[4];
        GetData<BossSave>()->TicketsBoughtToday = _values.Records[5];
        // All six were assigned above, but the others already had these values, so only the chosen
        // ones are saved.
        if (chosen & 1) GetData<GameParams>()->Save();
        if (chosen & 2) GetData<ChapterSave>()->Save();
        if (chosen & 4) GetData<CurrencySave>()->Save();
        if (chosen & 8) GetData<GearData>()->Save();
        if (chosen & 16) GetData<SummonSave>()->Save();
        if (chosen & 32) GetData<BossSave>()->Save();
        if (isPreferenceToo) LocalValues::SetInt("quest", transaction);
        if (isLocalToo) NakamaManager::Instance()->Data()->SaveLocalFile(std::to_string(transaction));
    }

    // Draws one action by percentage. An idle life that draws less than 50 falls through to the
    // next branch and lets frames pass, so it never changes a value here.
    void Act() {
        if (!IsLoaded()) FindRecords();
        // Between 0 and 20 seconds pass, for all processes.
        _world.Seconds += _random.Below(3) * _random.Below(11);
        const int action = _random.Below(100);
        if (action < 50 && !_life.IsIdle) {
            Change();
            // One change in five isn't followed by a save, so several can be pending together.
            if (_random.Below(5) > 0) Save();
        } else if (action < 65) {
            for (int frames = 1 + _random.Below(130); frames > 0; --frames) Step();
        } else if (action < 75) {
            SendEverything();
        } else if (action < 82) {
            Device::SetInternetReachable(_random.Below(2) == 0);
        } else if (action < 88) {
            Engine::SetPaused(true);
            // A pause should have written everything, but on a full disk or during a reload that
            // can't be claimed.
            if (!_hasFullDisk && IsLoaded()) Tell(Report::Kind::Saved);
            Engine::SetPaused(false);
        } else if (action < 94) {
            GetData<GameParams>()->Save();  // without a change, as some features save
            GetData<SummonSave>()->Save();
        } else if (_life.HasFullDisk) {
            LimitDisk();
        } else if (!_life.IsIdle || _life.Change != AccountChange::None) {  // who only looks begins no run
            _isInBattle = !_isInBattle;
        }
    }

    void Save() {
        // The claim covers what was there when saving began, hence the copy before the wait.
        const Values saved = _values;
        const Task<bool> saving = NakamaManager::Instance()->SavePendingData();
        if (_random.Below(4) == 0) return;  // doesn't wait for the result
        while (!saving.IsDone()) Step();
        if (saving.Result()) Tell(Report::Kind::Saved, saved);
    }

    // Succeeds only if the data was sent and no reload has replaced the records meanwhile. A life
    // without actions tries up to 20 times with 50 frames after each failure, others once.
    bool SendEverything() {
        for (int attempt = 0; attempt < (_life.Actions == 0 ? 20 : 1); ++attempt) {
            if (!IsLoaded()) FindRecords();
            const Task<bool> sending = NakamaManager::Instance()->Data()->SendPendingData();
            while (!sending.IsDone()) Step();
            if (sending.Result() && IsLoaded()) return true;
            for (int frames = 0; frames < 50; ++frames) Step();
        }
        return false;
    }

    void ChangeAccount() {
        // An earlier action may have switched the connection off, and everything has to be on the
        // server before the account changes.
        Device::SetInternetReachable(true);
        if (!SendEverything()) return;
        if (_life.Change == AccountChange::KeepOther)
            Change();  // this change isn't sent, and must not reach the other account
        // From here on the values may be those of another account, so Check stops at this report.
        Tell(Report::Kind::Moving);
        const Task<> change = _life.Change == AccountChange::LogOut ? LogOut() : Merge(_life.Change);
        while (!change.IsDone()) Step();
        while (NakamaManager::ReloadingGame()) Step();
        SendEverything();
    }

    // Suspends nowhere; it is a task only so that ChangeAccount can wait for it in the same way as
    // for Merge. The login state is gone from the disk before the reload begins.
    static Task<> LogOut() {
        NakamaManager::Instance()->Data()->ClearData();
        Preferences::Delete("nakama.login_state");
        Preferences::Flush();
        NakamaManager::Instance()->ReloadGame();
        co_return;
    }

    // Logs in as the second device, reads its records and then merges. The client that makes the
    // call keeps its account, and the token it passes names the one to be absorbed, so the two
    // directions differ in who calls.
    Task<> Merge(AccountChange change) {
        const auto server = Assets::Load<NakamaServer>("persistence/NakamaServer");
        NakamaHttpClient other("http", "127.0.0.1", _world.Port, "ombrik-local", nullptr, false, 15, "1",
                               "test");
        co_await other.AuthenticateDeviceAsync(AuthenticateDeviceRequest{AccountDevice{"second-device"}});
        ReadStorageObjectsRequest request;
        for (const std::string& key : NakamaManager::Instance()->Data()->Keys())
            request.ObjectIds.push_back({NakamaStorage::CollectionName, key, other.Session()->UserId});
        const auto records = co_await other.ReadStorageObjectsAsync(request);
        co_await NakamaManager::Instance()->SavePendingData();
        if (change == AccountChange::KeepCurrent) {
            co_await server->Client().MergeAccountAsync(MergeAccountRequest{other.Session()->Token});
            co_return;
        }
        co_await other.MergeAccountAsync(MergeAccountRequest{server->Client().Session()->Token});
        // The records and the token of the other account are both stored before the reload, which
        // then starts from them.
        NakamaManager::Instance()->Data()->ClearOldDataAndWriteNewOne(other.Session()->UserId,
                                                                      records->Objects);
        ProtectedStore::Set("nakama.token", other.Session()->Token);
        NakamaManager::Instance()->ReloadGame();
    }

    // Limits the size of files, so that writes fail without special rights.
    void LimitDisk() {
        // By default this signal ends the process at the first write beyond the limit; ignored, it
        // lets the write fail with an error instead.
        signal(SIGXFSZ, SIG_IGN);
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        _hasFullDisk = !_hasFullDisk;
        // Only the soft limit changes, so the next call can raise it to the hard one again. The
        // limit concerns files, not pipes, so reports still get through.
        limit.rlim_cur = _hasFullDisk ? 100 : limit.rlim_max;
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    void LiftDiskLimit() {
        if (_hasFullDisk) LimitDisk();
    }

    void Tell(Report::Kind what) { Tell(what, _values); }
    // Sends the raw bytes of the report, which works because the reader is the same program before
    // the fork. If the pipe doesn't take it, status 2 makes End throw.
    void Tell(Report::Kind what, const Values& values) {
        const Report report{what, values};
        if (write(_reports, &report, sizeof(report)) != sizeof(report)) _exit(2);
    }

    World& _world;
    const Life _life;
    const int _reports;
    Random _random;
    Values _values;
    Ref<GameParams> _records;
    int _transaction;
    bool _isInBattle = false;
    bool _hasFullDisk = false;
};

}  // namespace

// Must not return, or the forked child would go on with the parent's story; _exit also skips the
// exit handlers inherited from it.
void Live(World& world, const Life& life, int reports) {
    Log::SetPrintedLevel(static_cast<LogLevel>(4));
    Player(world, life, reports).Run();
    _exit(0);
}

}  // namespace ombrik::crash
