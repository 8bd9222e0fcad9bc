#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace ombrik {

// What a game tells before it is killed, in the words of a Ledger. Each purse that is saved by itself has a ledger of its own.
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

inline constexpr int livesOfAPlayer = 20;

// Players whose games are killed again and again: `live` starts a game in that folder, tells what the player owns, and dies.
// Each next start has to find what was owned between two changes, and nothing older than what was saved. Prints the changes
// of which something was lost, and returns the program's exit code.
int PlayLives(
    int lives, int seed,
    const std::function<void(const std::filesystem::path& home, int seed, const LifeReport& report)>& live,
    int livesOfEach = livesOfAPlayer);

}  // namespace ombrik
