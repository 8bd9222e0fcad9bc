#pragma once

#include "common/utility/Singleton.h"
#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

DESCRIBED_ENUM(CoinSource, GENERIC, KILL, EXTRA_INCOME)

// The player's purse and health during a run.
class GameWorldStatsManager : public Singleton<GameWorldStatsManager> {
    DESCRIBED_CLASS(GameWorldStatsManager, Singleton<GameWorldStatsManager>)

public:
    Event<float> OnCoinsChanged;
    Event<int> OnHealthChanged;
    Event<Vec2, int, CoinSource> OnCoinsCollected;  // from where on the screen; before they are there

    int Coins() const { return _coins; }
    int CurrentHealth() const { return _currentHealth; }
    int MaxHealth() const { return _maxHealth; }

    void CollectCoins(Vec2 screenPosition, int amount, CoinSource source);
    // An enemy has reached the player. Its sign doesn't matter.
    void TakeDamage(int amount);
    void UnlimitedHealth();

private:
    int _coins = 0;
    int _currentHealth = 0;
    int _maxHealth = 0;
};

}  // namespace ombrik
