/*
 * Runs the game of one device and lets it do the deeds that arrive through a pipe. RunDevice()
 * sets up folder, preferences and server address before the game starts, then hands each deed to
 * PlayedDevice. There a deed first brings the game up to the time of the world, then acts, waits
 * until records and screens are there, and reports what the player owns. The time in World is
 * shared: a device moves it forward with its frames and catches up with it at its next deed.
 * Whenever the records are replaced, a new Shopper takes over and "loaded" is reported instead of
 * relying on the old pages.
 */
#include "tools/shoppers/Device.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <unistd.h>

#include <algorithm>
#include <optional>
#include <thread>

#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/currencies/CurrencyService.h"
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"
#include "modes/boss/BossModeService.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/core/Log.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "tools/shoppers/Shopper.h"
#include "trials/Ledger.h"
#include "trials/PutAside.h"

namespace ombrik {

namespace {

// Drives one running game. Nearly all the time in it passes in frames that this class asks for,
// directly or through Shopper, and LetOthersFinish() runs before them.
class PlayedDevice {
public:
    // The clock starts at the time of the world, so _world has to be declared before _clock:
    // members are initialized in the order of their declaration.
    PlayedDevice(World& world, int seed, const LifeReport& report)
        : _world(world), _random(static_cast<std::uint64_t>(seed)), _report(report), _clock(WorldNow()) {
        // Set before the first wait, so that the frames of the start also wait for answers and
        // count reloads. It holds this object, which must therefore live as long as frames run.
        Shopper::BeforeFrame = [this] { LetOthersFinish(); };
        CheatSettings::PlayWithoutLessons();
        ombrik::Random::Shared().Seed(static_cast<std::uint64_t>(seed));
        Scenes::Load("Boot");
        if (!Shopper::WaitFor([] { return bool(Scenes::Find("MainScene")); }))
            throw Error("The game doesn't start.");
        Shopper::Wait(60);  // until the first gears are there
        // There is no shopper yet, so this makes the first one and reports "loaded".
        ComeBack();
    }

    // Carries out one deed. Except for PutAside, and GoOn on a paused game, it ends with the game
    // on its main page and with "owns".
    void Do(const Deed& deed) {
        // This comes before CatchUp(), which would take the game up.
        if (deed.What == Deed::Kind::GoOn && Engine::IsPaused()) return;
        _reloads = 0;
        CatchUp();
        switch (deed.What) {
            case Deed::Kind::Grow:
                Grow();
                break;
            case Deed::Kind::Play:
                Play();
                break;
            case Deed::Kind::Touch:
                Touch();
                break;
            case Deed::Kind::Wait:
                Wait(deed.Seconds);
                break;
            case Deed::Kind::LogIn:
                LogIn(&CloudSaveAccountResolutionPopup::OnKeepNewClicked);
                break;
            case Deed::Kind::LogInInVain:
                if (TryToLogIn(&CloudSaveAccountResolutionPopup::OnKeepNewClicked))
                    throw Error("The player is logged in without an answer of the server.");
                break;
            case Deed::Kind::LogInHere:
                LogInHere();
                break;
            case Deed::Kind::LogOut:
                // The settings have no such button for others.
                if (NakamaManager::Instance()->IsLoggedIn()) NakamaManager::Instance()->LogOut().Forget();
                break;
            case Deed::Kind::DeleteAccount:
                DeleteAccount();
                break;
            case Deed::Kind::PutAside:
                // Pausing comes first, then the work it has caused, then the save. "saved" is
                // reported only if the save succeeds, because the book then drops all earlier
                // states of this device.
                Engine::SetPaused(true);
                LetOthersFinish();
                if (NakamaManager::Instance()->SavePendingDataNow()) _report.Write("saved");
                return;  // the world stands still
            // CatchUp() has already done what these two need.
            case Deed::Kind::TakeUp:
            case Deed::Kind::GoOn:
                break;
            case Deed::Kind::Disconnect:
            case Deed::Kind::Connect:
                Device::SetInternetReachable(deed.What == Deed::Kind::Connect);
                break;
            case Deed::Kind::BeginRun:
                // Holds other records back until WinRun clears it. The level is won before that,
                // so that a reload can't take it away halfway; ComeBack() then waits for one that
                // was held back.
                NakamaManager::Instance()->CanReload = [] { return false; };
                break;
            case Deed::Kind::WinRun:
                Touch();
                WinLevel(*_shopper);
                NakamaManager::Instance()->CanReload = nullptr;
                break;
        }
        ComeBack();
        LetOthersFinish();  // what it has just sent doesn't arrive while the other one plays
        // Counts the reloads in CatchUp(), the deed and ComeBack() together. One is fine, since
        // the other device may have changed the records.
        if (_reloads > 1) throw Error("The game loads anew twice, though nobody plays elsewhere.");
        _shopper->Tell("owns");
    }

private:
    DateTime WorldNow() const { return DateTime::UnixEpoch() + TimeSpan::FromSeconds(_world.Seconds.load()); }

    // Answers and written files are there before the next frame, so that a seed repeats a story.
    void LetOthersFinish() {
        tasks::FinishWork();
        while (Http::IsBusy()) std::this_thread::sleep_for(std::chrono::microseconds(50));
        // The time of the world never goes back: at 1000 s, a clock at 990 s leaves it alone, and
        // one at 1005 s sets it to 1005.
        _world.Seconds =
            std::max(_world.Seconds.load(), (_clock.Now() - DateTime::UnixEpoch()).TotalSeconds());
        const bool isReloading = NakamaManager::ReloadingGame();
        // Only the change from false to true counts, so a reload that lasts many frames is one.
        // _hasReloaded stays set until ComeBack() has dealt with it.
        _reloads += isReloading && !_isReloading;
        _isReloading = isReloading;
        _hasReloaded |= isReloading;
    }
    void Step(double seconds) {
        LetOthersFinish();
        Engine::Step(seconds, 0.1);
    }
    void Wait(double seconds) {
        for (constexpr double frame = 0.1; seconds > 0; seconds -= frame) Step(frame);
    }

    // The time of the world has passed here too, while others played.
    void CatchUp() {
        double behind = (WorldNow() - _clock.Now()).TotalSeconds();
        const bool isPaused = Engine::IsPaused();
        if (isPaused) {
            TakeUpInNextFrame();
        } else {
            constexpr int most = 300;
            const double frame = std::max(0.1, behind / most);
            for (; behind > frame; behind -= frame) Step(frame);
        }
        // The last step takes the rest. A paused game needs it even if no time is missing, since
        // it is taken up in that frame.
        if (behind > 0 || isPaused) Step(std::max(behind, 0.0));
    }

    // After the records were replaced, the player finds himself at home.
    void ComeBack() {
        const auto isHere = [] { return !NakamaManager::ReloadingGame() && UIManager::Instance(); };
        // _hasReloaded is read after the wait, as the frames of the wait can set it.
        if (Shopper::WaitFor(isHere) && !_hasReloaded && _shopper) return;
        if (!Shopper::WaitFor(isHere)) throw Error("The game doesn't come back with the other records.");
        Shopper::Wait(30);
        _hasReloaded = false;
        _shopper.emplace(_random, _report, _clock);
        _random = Random(static_cast<std::uint64_t>(_random.Below(1'000'000)));
        _shopper->Possessions = PossessionsOfAccount;
        _shopper->Tell("loaded");
    }

    // Wins 8 levels and does 30 errands, so that the account has something of many kinds that can
    // get lost.
    void Grow() {
        Shopper::OpenEverything();
        for (int level = 0; level < 8; ++level) WinLevel(*_shopper);
        GetBossModeService()->TicketSubService().SetInitialAmountOfTicket({}, true);
        GetWallet()->Get(ItemNames::BossModeTicket)->Consume(3);  // they grow back
        for (int errand = 0; errand < 30; ++errand) Play();
    }

    using Choice = void (CloudSaveAccountResolutionPopup::*)();
    static void LogIn(Choice choose) {
        if (!TryToLogIn(choose)) throw Error("The player can't log in.");
    }
    // Answers the question about the two accounts, if it comes up, with the given button. Returns
    // false if the login fails or doesn't end within the wait; Result() is asked only once the
    // task is done.
    static bool TryToLogIn(Choice choose) {
        const auto manager = NakamaManager::Instance();
        if (manager->IsLoggedIn()) throw Error("The player seems to be logged in, and can't log in.");
        manager->SetEmailCredentials("ada@example.com", "a password");
        const Task<bool> login = manager->LogIn(ELoginType::Email);
        const bool isOver = Shopper::WaitFor([&] {
            const auto question = Popup::TryGetActive<CloudSaveAccountResolutionPopup>();
            if (question) ((*question).*choose)();
            return login.IsDone();
        });
        return isOver && login.Result();
    }

    // Keeping this device's account must not change what it owns, so the list is taken before the
    // login and compared 5 s later.
    void LogInHere() {
        const Holdings before(PossessionsOfAccount());
        LogIn(&CloudSaveAccountResolutionPopup::OnKeepCurrentClicked);
        Wait(5);
        const auto differences = before.DifferencesTo(Holdings(PossessionsOfAccount()));
        if (!differences.empty())
            throw Error(fmt::format("the other account left something: {}", fmt::join(differences, ", ")));
    }

    static void DeleteAccount() {
        NakamaManager::Instance()->DeleteAccountAndRestart({}, {});
        // Waits only until the reload begins. ComeBack() in Do() sees it through.
        if (!Shopper::WaitFor([] { return NakamaManager::ReloadingGame(); }))
            throw Error("The account isn't deleted.");
    }

    static void Touch() {
        constexpr Vec2 besideAll{-100, -100};
        Input::Tap(besideAll);
        Shopper::Wait(3);
    }

    void Play() {
        static const std::vector<Errand> errands = [] {
            std::vector<Errand> all;
            for (const auto* some :
                 {&GearErrands, &ProgressErrands, &ShopErrands, &StoreErrands, &ChainErrands})
                all.insert(all.end(), some->begin(), some->end());
            // Taken out before the levels are added, which are a quarter of what remains: 40
            // errands get 10 levels, so one deed in five wins a level.
            std::erase(all, Climb);  // the other device may have bought the pass meanwhile
            all.insert(all.end(), all.size() / 4, WinLevel);
            return all;
        }();
        // A press can make the game load what the other device has done. This happens before the
        // errand, so that the errand starts on the new records with a new shopper.
        Touch();
        ComeBack();
        const auto before = Grindle::Backend().UnfinishedPurchases().size();
        try {
            _shopper->DoAny(errands);
        } catch (const std::exception& error) {
            // An errand that fails without a reload is a real failure.
            if (!_hasReloaded && !NakamaManager::ReloadingGame()) throw;
            // What he was doing has gone with its page. Maybe he has paid already.
            const auto purchases = Grindle::Backend().UnfinishedPurchases();
            // With one unfinished purchase before and two now, the last is new. It is reported
            // here because the errand was cut short before it could do so.
            if (purchases.size() > before) _report.Write("charged", purchases.back().TransactionID);
        }
    }

    World& _world;
    Random _random;
    const LifeReport& _report;
    LifeClock _clock;
    std::optional<Shopper> _shopper;
    bool _hasReloaded = false, _isReloading = false;
    int _reloads = 0;  // in this deed
};

}  // namespace

void RunDevice(World& world, const Files::Path& folder, int seed, bool isConnected, int deeds,
               const LifeReport& report) {
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(folder);
    Preferences::Reload();
    Preferences::SetText("TimeServers", " ");
    Device::SetInternetReachable(isConnected);
    NakamaServer::UseAddress(fmt::format("http://127.0.0.1:{}", world.Port.load()));
    PlayedDevice device(world, seed, report);
    report.Write("done");
    // The deeds come as raw bytes, so both ends of the pipe must agree on the layout of Deed. A
    // closed pipe gives 0 bytes, which ends the loop.
    for (Deed deed; read(deeds, &deed, sizeof(deed)) == sizeof(deed);) {
        device.Do(deed);
        report.Write("done");
    }
    Die();
}

}  // namespace ombrik
