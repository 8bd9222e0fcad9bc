#pragma once

#include <map>
#include <string>

namespace ombrik {

class PlayedGame;
class Player;
struct LobbyStop;

// Replaces accounts while pages are open, as a login does, and another device may do it at any moment.
class AccountChange {
public:
    AccountChange(PlayedGame& game, Player& player);

    // Returns whether the page has closed without errors, and has left nothing in the new account.
    bool IsBorneBy(const LobbyStop& stop);

private:
    using Records = std::map<std::string, std::string>;  // texts, by the records' keys

    void TakeOther();
    Records ComeHome();  // returns what the account then has

    PlayedGame& _game;
    Player& _player;
    const Records _records;
    Records _expected;
};

}  // namespace ombrik
