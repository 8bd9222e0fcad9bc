#include "run/bookkeeping/GameWorldStatsManager.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "items/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameWorldStatsManager)

void GameWorldStatsManager::CollectCoins(Vec2 screenPosition, int amount, CoinSource source) {
    OnCoinsCollected.Raise(screenPosition, amount, source);
    _coins = std::max(0, _coins + amount);
    OnCoinsChanged.Raise(static_cast<float>(_coins));
    NotificationEventData data;
    data.SetValue("type", static_cast<int>(ItemNames::GoldCoins));
    data.SetValue("amount", amount);
    GetNotificationService()->Notify(NotificationGameplay::CollectableEarned, data);
}

void GameWorldStatsManager::TakeDamage(int amount) {
    if (amount == 0 || _currentHealth < 1) return;
    _currentHealth = std::max(0, _currentHealth - std::abs(amount));
    OnHealthChanged.Raise(_currentHealth);
    NotificationEventData data;
    data.SetValue("amount", amount);
    GetNotificationService()->Notify(NotificationGameplay::TookDamage, data);
}

void GameWorldStatsManager::UnlimitedHealth() {
    _maxHealth = _currentHealth = std::numeric_limits<int>::max();
    OnHealthChanged.Raise(_currentHealth);
}

}  // namespace ombrik
