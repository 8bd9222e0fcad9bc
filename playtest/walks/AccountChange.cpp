/*
 * Replaces the account under a running game and checks that an open page survives it and that
 * nothing of the old account gets into the new one. The constructor keeps the records of the
 * start, which each new account receives, and changes twice to learn what such an account holds
 * once the player is home. IsBorneBy marks the old account, opens a stop, changes the account and
 * compares the records with that expectation. Both sides of the comparison have thus gone through
 * the same steps.
 */
#include "playtest/walks/AccountChange.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <regex>
#include <thread>

#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/DataManager.h"
#include "persistence/DataReader.h"
#include "persistence/RecordText.h"
#include "persistence/ServerBaseData.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/data/Type.h"
#include "platform/system/Device.h"
#include "playtest/PlayedGame.h"
#include "playtest/players/Player.h"
#include "playtest/walks/LobbyStops.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Authentication.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

namespace {

// The present records as texts, by their keys.
std::map<std::string, std::string> TextsOfRecords() {
    const auto data = NakamaManager::Instance()->Data();
    std::map<std::string, std::string> texts;
    for (const std::string& key : data->Keys()) texts[key] = WriteRecord(*data->GetData(*Type::Find(key)));
    return texts;
}
// Drops each run of nine or more digits, as times differ between two changes: 1773144000 vanishes,
// while 7777 stays and can still be noticed.
std::string WithoutTimes(const std::string& text) {
    static const std::regex time(R"(\d{9,})");
    return std::regex_replace(text, time, "");
}

// Gives the device to a new account that has these records.
Task<> MoveToNewAccount(std::map<std::string, std::string> records) {
    const auto server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    // A client of its own signs in to the new account, so the game keeps its old session until the
    // records are in place.
    NakamaHttpClient other("local", "", 0, "ombrik-local", nullptr, false, 15, "1", "test");
    co_await other.AuthenticateDeviceAsync(AuthenticateDeviceRequest{AccountDevice{Device::NewUuid()}});
    WriteStorageObjectsRequest writes;
    ReadStorageObjectsRequest reads;
    for (const auto& [key, text] : records) {
        writes.Objects.push_back({NakamaStorage::CollectionName, key, text, ""});
        reads.ObjectIds.push_back({NakamaStorage::CollectionName, key, other.Session()->UserId});
    }
    co_await other.WriteStorageObjectsAsync(writes);
    // The records are read back, so the local data is filled with what the server has stored.
    const auto stored = co_await other.ReadStorageObjectsAsync(reads);
    co_await other.MergeAccountAsync(MergeAccountRequest{server->Client().Session()->Token});
    const auto manager = NakamaManager::Instance();
    // The local data and the session are both replaced before the game reloads, so that the reload
    // meets the new account.
    manager->Data()->ClearOldDataAndWriteNewOne(other.Session()->UserId, stored->Objects);
    server->SwitchAccount(*other.Session());
    manager->ReloadGame();
}

void Compare(const std::string& key, const std::string& expected, const std::string& text) {
    if (text == expected) return;
    // The message shows 200 characters from at most 100 before the first difference: one at 250 is
    // shown from 150, one at 30 from 0.
    const auto same = std::ranges::mismatch(text, expected).in1 - text.begin();
    const auto from = static_cast<std::size_t>(std::max<std::ptrdiff_t>(same - 100, 0));
    throw Error(fmt::format("{} has \"{}\" instead of \"{}\"", key, text.substr(from, 200),
                            expected.substr(from, 200)));
}

// The disk and the server work in real time.
void WaitUntil(PlayedGame& game, const std::function<bool()>& isDone) {
    for (const StartPatience patience; !isDone(); patience.Check()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        game.Hand.Wait(0.1);
    }
}
void WaitForLobby(PlayedGame& game) {
    WaitUntil(game, [] { return !NakamaManager::ReloadingGame() && GetOpenMainMenu(); });
}

}  // namespace

AccountChange::AccountChange(PlayedGame& game, Player& player)
    : _game(game), _player(player), _records(TextsOfRecords()) {
    for (int change = 0; change < 2; ++change) {  // an offer opens only after the first one
        TakeOther();
        _expected = ComeHome();
    }
}

bool AccountChange::IsBorneBy(const LobbyStop& stop) {
    try {
        _game.Witness.HavePatience();
        GetWallet()->Add(ItemNames::Diamonds, 7777);  // only the old account has them
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
        _game.Hand.Wait(0.3);
        stop.Open();
        // A stop that needs 7 seconds to settle gets only 1 here, so the account also changes in
        // the middle of an animation.
        _game.Hand.Wait(std::min(stop.SettlesAfter, 1.0));
        if (stop.Leave) stop.Leave();
        TakeOther();
        // A record that the new account lacks makes at() throw, which counts as a failure like a
        // difference does.
        const auto records = ComeHome();
        for (const auto& [key, text] : _expected)
            Compare(key, WithoutTimes(text), WithoutTimes(records.at(key)));
        return true;
    } catch (const std::exception& error) {
        fmt::print("{}, while the account is replaced: {}\n", stop.Name, error.what());
        // What is open complains until it has gone.
        for (const StartPatience patience; !Guarded(stop.Name, [&] { WaitForLobby(_game); });)
            patience.Check();
        return false;
    }
}

void AccountChange::TakeOther() {
    const Task<> change = MoveToNewAccount(_records);
    // The task stays in this scope while the game goes on, and its result is asked for only when
    // it is done.
    WaitUntil(_game, [&] { return change.IsDone(); });
    change.Result();
    WaitForLobby(_game);
}

AccountChange::Records AccountChange::ComeHome() {
    CloseAllPopups(_game);
    _player.ComeHome();
    return TextsOfRecords();
}

}  // namespace ombrik
