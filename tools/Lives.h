#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace ombrik {

// What a game tells before it is killed, one line each: a word, the gems, and the rest.
//     loaded 80 BlueCoins=12 ...     what it found
//     begins 0 buying coins
//     owns 70 BlueCoins=99 ...       after it
//     pays 80                        for gems in the store; maybe it dies before the store knows
//     charged 80                     now the store knows
//     saved 0                        all that was owned last is on the disk
class LifeReport {
public:
    explicit LifeReport(int pipe) : _pipe(pipe) {}
    void Write(const char* word, double gems, const std::string& rest) const;

private:
    int _pipe;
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
