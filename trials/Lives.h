#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace ombrik {

// The report that a game writes before it is killed, in the lines of a Ledger. Each purse that is saved
// separately has its own ledger.
class LifeReport {
public:
    explicit LifeReport(int pipe, std::string purse = "records") : _pipe(pipe), _purse(std::move(purse)) {}
    LifeReport OfPurse(std::string name) const { return LifeReport(_pipe, std::move(name)); }
    void Write(const char* word, const std::string& rest = {}) const;

private:
    int _pipe;
    std::string _purse;
};

[[noreturn]] void Die();

inline constexpr int LivesOfAPlayer = 20;

// Plays with players whose games are killed again and again. `live` starts a game in that folder, reports
// what the player owns, and dies. Each start must find a state from between two changes that isn't older than
// the last saved one. Prints the changes that were lost, and returns the program's exit code.
int PlayLives(
    int lives, int seed,
    const std::function<void(const std::filesystem::path& home, int seed, const LifeReport& report)>& live,
    int livesOfEach = LivesOfAPlayer);

// Plays with so many players, each in one of as many processes as there are processors. `play` returns whether nothing was
// lost. Returns how many have lost something.
int CountLosers(int players, const std::function<bool(int player)>& play);

}  // namespace ombrik
