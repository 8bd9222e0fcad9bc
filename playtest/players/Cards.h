#pragma once

#include <string>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class Random;
class ScriptableGear;

// Decks that are drawn from chosen cards, to measure what each is worth.
class Cards {
public:
    static constexpr std::size_t DeckSize = 8;

    // "all", or cards by name, rarity and class, such as "GearCannon", "Legendary" and "Ranged". Raises an Error for an
    // unknown word, and if they are too few.
    explicit Cards(const std::vector<std::string>& words);
    // Call it in the lobby. Makes a deck of some of them, as many of each word, at the mean level of the deck before. Returns
    // their names.
    std::vector<std::string> TakeDeck(Random& random) const;

private:
    std::vector<std::vector<Ref<ScriptableGear>>> _cards;  // of each word
};

}  // namespace ombrik
