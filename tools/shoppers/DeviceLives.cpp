/*
 * Makes up stories of a player with two devices and checks that nothing he owns gets lost.
 * PlayOnTwoDevices() has one account made, gives each player a copy of its folder and counts those
 * who lose something. A Player draws what happens from his seed and sends deeds to the games
 * through PlayedAccount, whose book compares what they report. His helpers keep track of which
 * device is aside, in a run or connected, so that a deed goes only to a game that can do it. Each
 * life ends with Settle(), after which the next one goes on with the same account.
 */
#include "tools/shoppers/DeviceLives.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "platform/data/DateTime.h"
#include "platform/data/Random.h"
#include "tools/shoppers/PlayedAccount.h"
#include "trials/Lives.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// A player who goes on with the same account on either device.
class Player {
public:
    Player(const Files::Path& folder, int seed, double now)
        : _random(static_cast<std::uint64_t>(seed)), _account(folder, seed, now) {}

    // Raises an Error if something is lost.
    void Live() {
        // The story of a loss thus has only the last life, though repeating it needs the earlier
        // ones too.
        _account.Story.clear();
        // The draws are part of the story: one more, one fewer or another order gives other
        // stories for all seeds.
        if (_random.Below(4) == 0) BeginAnew(_random.Below(2));
        if (_random.Below(2) == 0)
            TakeTurns();
        else
            PlayAnyhow();
    }
    const std::vector<std::string>& Story() const { return _account.Story; }

private:
    // Before he logs in, he plays and buys with the account of a new player.
    void BeginAnew(int device) {
        // The other device is brought up to date and put aside first, since its last state is what
        // the check at the end expects here.
        TakeUp(1 - device);  // which has all that he owns
        _account.Do(1 - device, Deed::Kind::Touch);
        _account.Do(1 - device, Deed::Kind::Wait, 3);
        PutAside(1 - device);
        const int way = _random.Below(3);
        if (way == 0) {
            Note(device, "is a new one");
            _account.Replace(device);
            _account.Start(device);
            // A started game isn't aside, but Start() is called directly here, without TakeUp(),
            // which would clear this.
            _isAside[device] = false;
        } else {
            TakeUp(device);
            _account.Do(device, Deed::Kind::Wait, 3);
            if (way == 1) {
                Note(device, "logs out");
                _account.Do(device, Deed::Kind::LogOut);
            } else {
                DeleteAccount(device);
            }
        }
        // He would also give up what he has bought since the deletion.
        if (way != 2 && _random.Below(4) == 0) return GiveUpAccount(device);
        for (int errands = _random.Below(3); errands > 0; --errands) _account.Do(device, Deed::Kind::Play);
        if (way != 2 && _random.Below(2) == 0) LogInInVain(device);
        Note(device, "logs in");
        _account.Do(device, Deed::Kind::LogIn);
        // A run holds back the records of the account, so it must end before they can be expected.
        // If the device was killed during the run, there is none left to win.
        if (_isInRun[device]) WinRun(device);
        _account.Do(device, Deed::Kind::Wait, 3);
        // The purchases made as a new player must have come along too; the book adds those that
        // the other device doesn't have yet.
        _account.Book.ExpectAllOn(device);
        PutAside(device);
    }
    // The server has merged his accounts, but the connection is lost. He hears of it once it is back, at the end of the run, or
    // when he starts the game again.
    void LogInInVain(int device) {
        BeginRun(device);  // as every newcomer
        Note(device, "logs in, but the answer gets lost");
        // Set only for this login. A kill may come while the answers still get lost, but the next
        // start gets them again.
        _account.LoseAnswers(Loss::SinceMerge);
        _account.Do(device, Deed::Kind::LogInInVain);
        if (_random.Below(2) == 0) Kill(device);
        _account.LoseAnswers(Loss::None);
        TakeUp(device);
        if (_random.Below(2) == 0) _account.Do(device, Deed::Kind::Wait, _random.Below(30));
    }
    // The other device plays on, with a new account to which no address leads until he logs in again.
    void DeleteAccount(int device) {
        if (_random.Below(2) == 0) TakeUp(1 - device);
        Note(device, "deletes the account");
        _account.Do(device, Deed::Kind::DeleteAccount);
        // Does nothing if the device was taken up before the deletion. So half of the time the
        // deletion hits a running game, and otherwise one that is aside or not running.
        TakeUp(1 - device);
        if (_random.Below(2) == 0) {
            Note(1 - device, "can't log out");
            _account.Do(1 - device, Deed::Kind::LogOut);
        }
        for (int errands = 1 + _random.Below(3); errands > 0; --errands)
            _account.Do(1 - device, Deed::Kind::Play);
        // Leaves the game time to send its changes. It must then notice that the account is gone,
        // or the login below raises an Error because the player still seems to be logged in.
        _account.Do(1 - device, Deed::Kind::Wait, 40);
        // After the rest he hears of it, if he has changed nothing.
        _account.Do(1 - device, Deed::Kind::Touch);
        _account.Do(1 - device, Deed::Kind::Wait, 10);
        Note(1 - device, "logs in");
        _account.Do(1 - device, Deed::Kind::LogIn);
        PutAside(1 - device);
    }
    void GiveUpAccount(int device) {
        _account.Do(device, Deed::Kind::WinRun);  // a newcomer isn't asked
        // If the other device plays on, its last errand belongs to the account that was given up,
        // and must make way for what this device has.
        const bool playsOn = _random.Below(2) == 0;
        if (playsOn) {
            TakeUp(1 - device);
            _account.Do(1 - device, Deed::Kind::Touch);
        }
        Note(device, "logs in and keeps what it has");
        _account.Do(device, Deed::Kind::LogInHere);
        if (playsOn) _account.Do(1 - device, Deed::Kind::Play);  // he hasn't heard of it yet
        _account.Do(device, Deed::Kind::Grow);
        _account.Do(device, Deed::Kind::Wait, 40);
        Kill(device);  // a new player is in his first run until then
        // The check now goes the other way: the other device must have taken over what this one
        // kept and earned since.
        TakeUp(1 - device);
        _account.Do(1 - device, Deed::Kind::Touch);
        _account.Do(1 - device, Deed::Kind::Wait, 3);
        _account.Book.ExpectAllOn(1 - device);
        PutAside(1 - device);
    }

    // With a connection, and one device after the other.
    void TakeTurns() {
        // No device is 1 - device for -1, so the first visit checks nothing. With visits to 0, 1,
        // 1 and 0, the second and the fourth are checked, as only there the other device played
        // before.
        int last = -1;
        for (int visits = 2 + _random.Below(3); visits > 0; --visits) {
            const int device = _random.Below(2);
            PassTime();
            if (_random.Below(4) == 0) Kill(device);  // the system needed its memory
            TakeUp(device);
            _account.Do(device, Deed::Kind::Touch);
            _account.Do(device, Deed::Kind::Wait, 3);
            if (last == 1 - device) _account.Book.ExpectAllOn(device);
            for (int errands = 1 + _random.Below(4); errands > 0; --errands) {
                _account.Do(device, Deed::Kind::Play);
                if (_random.Below(3) == 0) _account.Do(device, Deed::Kind::Wait, _random.Below(20));
            }
            last = device;
            if (_random.Below(4) > 0) {
                PutAside(device);
            } else {
                // A game that is left open doesn't save as one that is put aside does, so it gets
                // this time before the other device may expect its changes.
                constexpr int sendsWithin = 40;  // seconds
                _account.Do(device, Deed::Kind::Wait, sendsWithin);
                Note(device, "is left open");
                if (_random.Below(2) == 0) PassTime();
            }
        }
        // The devices took turns, so only the states of the last one may win.
        Settle(last);
    }

    // Between 4 and 15 deeds in any order, also without a connection, so nothing can be expected
    // of either device before the end. Six of the 13 draws are special events, the other seven
    // play or wait.
    void PlayAnyhow() {
        for (int deeds = 4 + _random.Below(12); deeds > 0; --deeds) {
            const int device = _random.Below(2);
            switch (_random.Below(13)) {
                case 0:
                    PutAside(device);
                    break;
                case 1:
                    PassTime();
                    break;
                case 2:
                    Kill(device);
                    break;
                case 3:
                    TakeUp(device);
                    Connect(device, !_isConnected[device]);
                    break;
                case 4:
                    TakeUp(device);
                    // The same draw begins a run or ends it, so a device is never in two.
                    if (_isInRun[device])
                        WinRun(device);
                    else
                        BeginRun(device);
                    break;
                case 5:
                    _account.Story.push_back("some answers of the server get lost");
                    // Lasts until Settle() turns it off.
                    _account.LoseAnswers(Loss::Some);
                    break;
                default:
                    TakeUp(device);
                    // No errands during a run; the time just passes.
                    if (_isInRun[device] || _random.Below(4) == 0)
                        _account.Do(device, Deed::Kind::Wait, _random.Below(30));
                    else
                        _account.Do(device, Deed::Kind::Play);
            }
        }
        // Both may have played apart from each other, so a state of either one may win.
        Settle(std::nullopt);
    }

    // Lets the devices exchange what they have.
    void Settle(std::optional<int> lastPlayer) {
        // Runs end before the states are noted, because winning changes what the player owns, and
        // because a device in a run loads no other records.
        for (const int device : {0, 1}) {
            if (!_isInRun[device]) continue;
            TakeUp(device);
            WinRun(device);
        }
        _account.Book.BeginToSettle(lastPlayer);
        _isSettling = true;
        _account.LoseAnswers(Loss::None);
        _account.Story.push_back("then both look what the other one has done");
        // What the tablet has alone reaches the phone only in the second round, as the phone comes
        // first in each. The third gives both another look after that.
        for (int round = 0; round < 3; ++round) {
            for (const int device : {0, 1}) {
                TakeUp(device);
                // After TakeUp(), since only a running game can be told to connect.
                if (!_isConnected[device]) Connect(device, true);
                _account.Do(device, Deed::Kind::Touch);
                _account.Do(device, Deed::Kind::Wait, 40);
                PutAside(device);
            }
        }
        _isSettling = false;
        _account.Book.Settle();
    }

    void Note(int device, const char* deed) {
        if (_isSettling) return;
        _account.Story.push_back(fmt::format("the {} {}", AccountBook::Names[device], deed));
    }
    void PassTime() {
        constexpr int units[] = {1, 60, 3600};
        // Between 1 s and 40 hours: 7 and the unit 60 make 420 s.
        const int seconds = (1 + _random.Below(40)) * units[_random.Below(3)];
        _account.Story.push_back(fmt::format("{} s pass", seconds));
        _account.Pass(seconds);
    }
    // Brings the device to a running game from any state, and does nothing if it already runs.
    // Whether it runs is asked first, because Kill() leaves _isAside as it was.
    void TakeUp(int device) {
        if (!_account.IsRunning(device)) {
            Note(device, "is started");
            _account.Start(device, _isConnected[device]);
        } else if (_isAside[device]) {
            Note(device, "is taken up");
            _account.Do(device, Deed::Kind::TakeUp);
        }
        _isAside[device] = false;
    }
    void PutAside(int device) {
        if (!_account.IsRunning(device) || _isAside[device]) return;
        Note(device, "is put aside");
        _account.Do(device, Deed::Kind::PutAside);
        _isAside[device] = true;
    }
    void Kill(int device) {
        if (!_account.IsRunning(device)) return;
        Note(device, "is killed");
        _account.Kill(device);
        // The run ends with its process. The lack of a connection doesn't: TakeUp() passes it to
        // the next start.
        _isInRun[device] = false;
    }
    void Connect(int device, bool isOn) {
        Note(device, isOn ? "is connected again" : "has no connection");
        _account.Do(device, isOn ? Deed::Kind::Connect : Deed::Kind::Disconnect);
        _isConnected[device] = isOn;
    }
    void BeginRun(int device) {
        Note(device, "begins a run");
        _account.Do(device, Deed::Kind::BeginRun);
        _isInRun[device] = true;
    }
    void WinRun(int device) {
        _account.Do(device, Deed::Kind::WinRun);
        _isInRun[device] = false;
    }

    Random _random;
    PlayedAccount _account;
    bool _isSettling = false;
    // Index 0 is the phone and 1 the tablet, as in AccountBook::Names.
    bool _isAside[2] = {}, _isInRun[2] = {}, _isConnected[2] = {true, true};
};

constexpr int LivesOfAnAccount = 3;

// The account with which all begin: the phone has played some levels, and the tablet has found it. Returns the time.
double MakeAccount(const Files::Path& folder) {
    PlayedAccount account(folder, 1, static_cast<double>(DateTime(2027, 1, 4, 8, 0, 0).ToUnixSeconds()));
    account.Start(0);
    account.Do(0, Deed::Kind::Grow);
    account.Do(0, Deed::Kind::LogIn);
    account.Do(0, Deed::Kind::Wait, 60);
    account.Start(1);
    account.Do(1, Deed::Kind::LogIn);
    account.Do(1, Deed::Kind::Wait, 60);
    account.Book.ExpectAllOn(1);
    account.Do(0, Deed::Kind::PutAside);
    account.Do(1, Deed::Kind::PutAside);
    return account.Now();
}

// Returns whether nothing was lost.
bool PlayLives(const Files::Path& folder, int seed, int lives, double now) {
    Player player(folder, seed, now);
    for (int life = 1; life <= lives; ++life) {
        try {
            player.Live();
        } catch (const std::exception& loss) {
            fmt::print("LOST: {}\n    {}\n  again: tools/shopper --devices --seed {} --lives {}\n",
                       loss.what(), fmt::join(player.Story(), "\n    "), seed, life);
            return false;
        }
    }
    return true;
}

}  // namespace

int PlayOnTwoDevices(int lives, int seed) {
    setenv("no_proxy", "*", 1);
    const TemporaryFolder homes;
    const double now = MakeAccount(homes / "first");
    // Rounded up: 200 lives need 67 players, of whom the last lives only twice.
    const int players = (lives + LivesOfAnAccount - 1) / LivesOfAnAccount;
    const int lost = CountLosers(players, [&](int player) {
        const Files::Path home = homes / std::to_string(player);
        // Each player changes his own copy and goes on from the time at which the first account
        // was left.
        std::filesystem::copy(homes / "first", home, std::filesystem::copy_options::recursive);
        const bool isSound = PlayLives(home, seed + player,
                                       std::min(LivesOfAnAccount, lives - player * LivesOfAnAccount), now);
        std::filesystem::remove_all(home);
        return isSound;
    });
    fmt::print("{} lives with two devices, {} players lost something\n", lives, lost);
    return lost > 0 ? 1 : 0;
}

}  // namespace ombrik
