/*
 * Plays random stories about devices that save, crash and synchronize, and throws a Loss when
 * values vanish or come from nowhere. A Story forks the server, then starts lives with Begin and
 * collects their reports with End. Check turns these into DeviceState::Possible, the states the
 * device may show at its next start, and Settle narrows them to the one that a calm life has sent.
 * Clock, port and disturbances are shared with the other processes through the World, so a story
 * has to set them before the life they are meant for.
 */
#include "tests/crash/Story.h"

#include <fmt/format.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <thread>
#include <utility>

namespace ombrik::crash {

const std::vector<Story::Kind> Story::Kinds = {
    {"alone", &Story::PlayAlone},
    {"full-disk", &Story::PlayOnAFullDisk},
    {"turns", &Story::TakeTurns},
    {"together", &Story::PlayTogether},
    {"look", &Story::LookAtTheOther},
    {"old-save", &Story::LoseTheJournal},
    {"damaged-file", &Story::DamageAFile},
    {"preferences", &Story::DamagePreferences},
    {"logout", &Story::LogOut},
    {"merge", &Story::Merge, false},
};

// On a full disk, records, local file and preference can fail to be written independently of each
// other. A mixture is then accepted if its local value and its preference each occur in some
// possible state, and the records alone decide which state it counts as.
std::vector<Values>::iterator DeviceState::Find(const Values& values) {
    const auto found = std::ranges::find(Possible, values);
    if (found != Possible.end() || !HasFullDisk ||
        std::ranges::count(Possible, values.Local, &Values::Local) == 0 ||
        std::ranges::count(Possible, values.Preference, &Values::Preference) == 0)
        return found;
    return std::ranges::find(Possible, values.Records, &Values::Records);
}

Story::Story(const Kind& kind, int seed, World& world, Files::Path folder)
    : _world(world), _folder(std::move(folder)), _random(seed), _seed(seed) {
    // Seconds by which a clock is wrong, up to two hours or 730 days either way. Zero is listed
    // twice, so one device in four is right.
    constexpr std::int64_t skews[] = {0, 0, 5, -5, 7200, -7200, 63'072'000, -63'072'000};
    _first = {_folder / "first", "first-device", skews[_random.Below(8)]};
    _second = {_folder / "second", "second-device", skews[_random.Below(8)]};
    _world.Seconds = 1'700'000'000;
    // Serve doesn't return in the child. The parent waits below for the port, without which no
    // life could reach the server.
    _server = fork();
    if (_server == 0) Serve(_world, _folder / "server", seed, kind.IsOneAccount);
    while (_world.Port == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// The server is dead and reaped before its folder goes, so it can't write there in between.
Story::~Story() {
    kill(_server, SIGKILL);
    waitpid(_server, nullptr, 0);
    std::filesystem::remove_all(_folder);
}

Story::Process Story::Begin(const Life& life) {
    // The count enters the seed of the next life, which therefore acts differently.
    ++_lives;
    int ends[2];
    if (pipe(ends) != 0) throw Error("No pipe is left.");
    const pid_t id = fork();
    if (id == 0) {
        close(ends[0]);
        Live(_world, life, ends[1]);
    }
    // As long as the parent held this end open, the reading in End would never reach the end of
    // the pipe.
    close(ends[1]);
    return {id, ends[0]};
}

// Waits for a life and returns its reports. A positive time kills it when that has passed; 0 means
// that it must end by itself, and then ten minutes are a Loss. The reports are read only after the
// end, so those of one life have to fit into the buffer of the pipe.
std::vector<Report> Story::End(const Process& process, int milliseconds) {
    using Watch = std::chrono::steady_clock;
    constexpr std::chrono::minutes longest{10};  // a busy machine may take long
    const Watch::duration patience =
        milliseconds > 0 ? Watch::duration(std::chrono::milliseconds(milliseconds)) : longest;
    // Of each round at most that counts, since both processes may have stood still meanwhile.
    constexpr std::chrono::milliseconds longestRound{10};
    Watch::duration waited{};
    auto lastRound = Watch::now();
    int status = 0;
    while (waitpid(process.Id, &status, WNOHANG) == 0) {
        const auto now = Watch::now();
        // If the machine stands still for three seconds, only 10 milliseconds are added, so the
        // life isn't killed for time it never had.
        waited += std::min<Watch::duration>(now - std::exchange(lastRound, now), longestRound);
        if (waited >= patience) {
            kill(process.Id, SIGKILL);
            waitpid(process.Id, &status, 0);
            if (milliseconds == 0) throw Loss("a life that doesn't end");
            break;
        }
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    std::vector<Report> reports;
    Report report;
    while (read(process.Reports, &report, sizeof(report)) == sizeof(report)) reports.push_back(report);
    close(process.Reports);
    // SIGKILL is a planned death, whether from here, from the relay or at a file write. Any other
    // signal or status is a failure of the life itself.
    const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    if (!isKilled && status != 0) throw Loss(fmt::format("a life that fails with status {}", status));
    return reports;
}

// Seeds of different stories stay apart as long as a story has fewer than 50 lives: story 3 uses
// those from 150 on.
Life Story::WildLife(DeviceState& device) {
    return {.Folder = device.Folder,
            .Device = device.Name,
            .Seed = _seed * 50 + _lives,
            .Actions = 3 + _random.Below(25),
            .Skew = device.Skew,
            .IsOnline = device.HasFullDisk || _random.Below(3) > 0,
            .HasFullDisk = device.HasFullDisk};
}

// Disturbs the network for this life only; on a full disk it stays calm, so that the failing
// writes are tested by themselves.
void Story::PlayWildly(DeviceState& device) {
    const Life life = WildLife(device);
    _world.IsCalm = device.HasFullDisk || _random.Below(3) == 0;
    Play(device, life);
    _world.IsCalm = true;
}

void Story::Play(DeviceState& device, const Life& planned) {
    Life life = planned;
    int milliseconds = 0;
    // Draws 0 to 3 kill at one of the first 150 file writes, 4 at one of the first 12 requests,
    // and 5 to 9 after 1 to 200 milliseconds. A life that is over sooner ends normally.
    const int death = _random.Below(10);
    if (death < 4) life.WritesToLive = 1 + _random.Below(150);
    if (death >= 5) milliseconds = 1 + _random.Below(200);
    const Process process = Begin(life);
    if (death == 4) {
        // The id is known only after the fork. It is set before the counter, since the relay uses
        // it as soon as the counter runs out.
        _world.Victim = process.Id;
        _world.RequestsToLive = 1 + _random.Below(12);
    }
    const std::vector<Report> reports = End(process, milliseconds);
    // A life with fewer requests leaves a remainder, which would otherwise make the relay kill at
    // a request of a later life.
    _world.RequestsToLive = 0;
    Check(device, reports);
}

// Possible runs from the oldest state to the newest. Begun appends one that may or may not
// survive, and Saved or Loaded removes all before the reported one, as the device must not fall
// behind it: of A, B and C, a Saved for B leaves B and C.
void Story::Check(DeviceState& device, const std::vector<Report>& reports) {
    bool isFirst = true;
    for (const Report& report : reports) {
        if (report.What == Report::Kind::Moving) return;  // later reports belong to another account
        auto& possible = device.Possible;
        const auto found = device.Find(report.Values);
        if (report.What == Report::Kind::Begun) {
            // This can invalidate the iterator found, so the loop goes on without using it again.
            possible.push_back(report.Values);
            continue;
        }
        if (report.What == Report::Kind::Loaded) {
            if (found == possible.end()) {
                std::string texts;
                for (const Values& each : possible) texts += "\n    " + ToText(each);
                throw Loss(fmt::format("{} has {}{}, possible were:{}", device.Name, ToText(report.Values),
                                       isFirst ? "" : " after a reload", texts));
            }
            if (!isFirst) throw Loss(device.Name + " loads everything again without a reason");
            // On a full disk Find may have accepted a mixture, so the state is replaced by what
            // was really loaded.
            isFirst = false;
            *found = report.Values;
        }
        if (found != possible.end()) possible.erase(possible.begin(), found);
    }
}

// Runs a life without actions, which only loads and sends. What it reports as Sent becomes the
// single possible state of the device.
Values Story::Settle(DeviceState& device) {
    _world.IsCalm = true;
    _world.Seconds += 50;
    const auto reports = End(Begin({.Folder = device.Folder,
                                    .Device = device.Name,
                                    .Seed = _seed * 50 + _lives,
                                    .Skew = device.Skew}),
                             0);
    const auto sent = std::ranges::find(reports, Report::Kind::Sent, &Report::What);
    if (sent == reports.end()) throw Loss(device.Name + " can't send what it has");
    device.Possible = {sent->Values};
    return sent->Values;
}

// Compares only the records, because the local file and the preference stay on their device. As it
// settles the device, it also changes Possible.
void Story::ExpectOn(DeviceState& device, const Values& expected) {
    const Values found = Settle(device);
    if (found.Records == expected.Records) return;
    throw Loss(fmt::format("{} has {}, not {}", device.Name, ToText(found), ToText(expected)));
}

// Values that were flushed are there after every crash, and at the end on another device.
void Story::PlayAlone() {
    for (int lives = 2 + _random.Below(6); lives > 0; --lives) PlayWildly(_first);
    // Copied first, because Settle replaces the list with its own result and the check would then
    // prove nothing.
    const std::vector<Values> possible = _first.Possible;
    const Values last = Settle(_first);
    if (std::ranges::find(possible, last) == possible.end())
        throw Loss("At the end there is " + ToText(last));
    ExpectOn(_second, last);
}

void Story::PlayOnAFullDisk() {
    _first.HasFullDisk = true;
    for (int lives = 2 + _random.Below(6); lives > 0; --lives) PlayWildly(_first);
    // Copies the whole device and not just the list, since Find accepts mixtures only with
    // HasFullDisk set.
    DeviceState before = _first;
    const Values last = Settle(_first);
    if (before.Find(last) == before.Possible.end()) throw Loss("At the end there is " + ToText(last));
}

// Two devices play one after the other: each finds the other one's values, even with wrong clocks.
void Story::TakeTurns() {
    Values last;
    for (int turn = 0; turn < 4; ++turn) {
        DeviceState& device = turn % 2 == 0 ? _first : _second;
        if (turn > 0) ExpectOn(device, last);
        for (int lives = 1 + _random.Below(3); lives > 0; --lives) PlayWildly(device);
        const std::vector<Values> possible = device.Possible;
        // Settling puts the values of this turn on the server, where the other device must find
        // them in the next one.
        last = Settle(device);
        if (std::ranges::find(possible, last) == possible.end()) {
            std::string texts;
            for (const Values& each : possible) texts += "\n    " + ToText(each);
            throw Loss(fmt::format("A turn ends with {}, possible were:{}", ToText(last), texts));
        }
    }
}

// Two devices play at the same time: in the end both have what one of them has really reached.
void Story::PlayTogether() {
    // Begins with the values of a new player, as both lives may die before they report anything.
    std::vector<Values> played{{}};
    for (int round = 1 + _random.Below(3); round > 0; --round) {
        _world.IsCalm = _random.Below(2) == 0;
        const Process first = Begin(WildLife(_first));
        const Process second = Begin(WildLife(_second));
        for (const Process& process : {first, second}) {
            // Half of the lives may end by themselves, the others are killed after 1 to 200
            // milliseconds. Check isn't used, because a device may rightly take over values that
            // the other one played.
            for (const Report& report : End(process, _random.Below(2) * (1 + _random.Below(200))))
                played.push_back(report.Values);
        }
    }
    Settle(_first);
    Settle(_second);
    // The first device settles again, since the second may have sent something else after it.
    const Values last = Settle(_first);
    ExpectOn(_second, last);
    if (std::ranges::find(played, last.Records, &Values::Records) == played.end())
        throw Loss("Nobody has played " + ToText(last));
}

// A device on which nothing was changed never overrides the other one.
void Story::LookAtTheOther() {
    PlayWildly(_first);
    Settle(_first);
    Settle(_second);
    // Now the second device is behind. Its idle life below starts with older values and must not
    // send them over these.
    PlayWildly(_first);
    const Values last = Settle(_first);
    Life life = WildLife(_second);
    life.IsIdle = true;
    _world.Seconds += 50;
    End(Begin(life), 0);
    ExpectOn(_second, last);
    ExpectOn(_first, last);
}

// Without the journal, as an older version leaves the device: times and versions are preferences, and correct
// clocks decide.
void Story::LoseTheJournal() {
    _first.Skew = _second.Skew = 0;
    PlayWildly(_first);
    Values last = Settle(_first);
    // Half of the time the second device plays last, so the files left on the first are older than
    // what the server has.
    if (_random.Below(2) == 0) {
        ExpectOn(_second, last);
        PlayWildly(_second);
        last = Settle(_second);
    }
    std::filesystem::remove(_first.Folder / ("NakamaLocal_" + _first.Name) / "Journal.json");
    ExpectOn(_first, last);
    ExpectOn(_second, last);
}

// The values of a new player must never replace those on the server.
void Story::DamageAFile() {
    PlayWildly(_first);
    const Values last = Settle(_first);
    std::vector<Files::Path> files;
    for (const auto& entry :
         std::filesystem::directory_iterator(_first.Folder / ("NakamaLocal_" + _first.Name)))
        files.push_back(entry.path());
    // The order of a directory isn't fixed; sorted, the same seed damages the same file again.
    std::ranges::sort(files);
    const Files::Path file = files[_random.Below(static_cast<int>(files.size()))];
    const auto size = static_cast<int>(std::filesystem::file_size(file));
    // Two times in three the file loses its end, keeping between 0 and size - 1 bytes; otherwise
    // other text replaces it.
    if (_random.Below(3) > 0) {
        std::filesystem::resize_file(file, _random.Below(size));
    } else {
        // The stream closes at the end of this block, so the text is in the file before the next
        // life starts.
        const std::unique_ptr<std::FILE, int (*)(std::FILE*)> stream(std::fopen(file.c_str(), "w"),
                                                                     std::fclose);
        std::fputs("rubbish", stream.get());
    }
    // Half of the time a life without a connection meets the damage first. Whatever it makes of it
    // must not count as newer than the server's values.
    if (_random.Below(2) == 0) {
        Life life = WildLife(_first);
        life.IsOnline = false;
        life.IsIdle = true;
        End(Begin(life), 0);
    }
    ExpectOn(_first, last);
    ExpectOn(_second, last);
}

// The preferences lose one character, a half, or everything. The records must be found again, even without a server.
void Story::DamagePreferences() {
    const Files::Path file = _first.Folder / "preferences.json";
    // No device is settled here: the check is the one in PlayWildly, where each start has to find
    // a possible state. The call after the loop tests the last damage.
    for (int lives = 2 + _random.Below(6); lives > 0; --lives) {
        PlayWildly(_first);
        if (!std::filesystem::exists(file)) continue;
        const auto size = static_cast<int>(std::filesystem::file_size(file));
        // Of ten cases one removes the file, one cuts it at place, and eight overwrite the byte
        // there with a printable character, from space to tilde.
        const int place = _random.Below(size), damage = _random.Below(10);
        if (damage == 0) {
            std::filesystem::remove(file);
        } else if (damage == 1) {
            std::filesystem::resize_file(file, place);
        } else {
            std::fstream stream(file);
            stream.seekp(place).put(static_cast<char>(' ' + _random.Below(95)));
        }
    }
    PlayWildly(_first);
}

// The server has everything. After a logout the device has either the old values or a new player, and nothing
// in between.
void Story::LogOut() {
    PlayWildly(_first);
    const Values last = Settle(_first);
    Life life = WildLife(_first);
    life.Change = AccountChange::LogOut;
    // An idle life changes nothing before the logout, so last remains the right comparison.
    life.IsIdle = true;
    Play(_first, life);
    const Values found = Settle(_first);
    if (found.Records != last.Records && found.Records != Values().Records)
        throw Loss("After the logout there is " + ToText(found));
    // The logout concerns one device; the other, on the same account, must still get everything.
    ExpectOn(_second, last);
}

// Each device has its own account. After a merge the first device has one of the two complete, wherever it crashed.
void Story::Merge() {
    PlayWildly(_second);
    const Values others = Settle(_second);
    PlayWildly(_first);
    const Values last = Settle(_first);
    Life life = WildLife(_first);
    const bool keepsOther = _random.Below(2) == 0;
    life.Change = keepsOther ? AccountChange::KeepOther : AccountChange::KeepCurrent;
    life.IsIdle = true;
    Play(_first, life);

    // What the first device may hold if the merge didn't happen. This can include the unsent
    // change made just before it, so comparing with last wouldn't be enough.
    const std::vector<Values> apart = _first.Possible;
    const Values first = Settle(_first);
    const Values second = Settle(_second);
    // The account to be kept must be intact in any case. Beyond that, either both devices show the
    // same records, or each still has its own account as before.
    const bool isKept = keepsOther ? second.Records == others.Records : first.Records == last.Records;
    const bool isMerged = first.Records == second.Records;
    const bool isApart = second.Records == others.Records && std::ranges::find(apart, first) != apart.end();
    if (isKept && (isMerged || isApart)) return;
    throw Loss(fmt::format("Of {} and {} there is {} and {}", ToText(last), ToText(others), ToText(first),
                           ToText(second)));
}

}  // namespace ombrik::crash
