/*
 * Keeps the player's coins and health during a run and gathers figures about the present fight.
 * Changes of the game state drive it: entering combat resets the figures, and the remembered
 * previous state decides whether time and spells count. Coins are written through SetCoins and
 * current health through SetCurrentHealth, which tell the listeners. The current mode supplies the
 * starting coins and the base health.
 */
#include "run/bookkeeping/GameWorldStatsManager.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <numeric>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHealthController.h"
#include "battlefield/units/TroopHelper.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/skills/CurrencyService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(GameWorldStatsManager, (healthSkill, Optional), allSkillsToTrack)

namespace {

// The amount is sent as a positive number for spending too; the event itself tells the direction.
void NotifyOfCoins(const NotificationEvent& event, int amount) {
    NotificationEventData data;
    data.SetValue("type", static_cast<int>(ItemNames::GoldCoins));
    data.SetValue("amount", amount);
    GetNotificationService()->Notify(event, data);
}

template <class Module>
Ref<Module> ModuleOfMode() {
    return CurrentMode()->TryGetModuleOfType<Module>();
}

}  // namespace

void GameWorldStatsManager::OnCreated() {
    Singleton::OnCreated();
    // A duplicate must not take over the shared pointer.
    if (IsInstance()) current = this;
}

void GameWorldStatsManager::OnFirstFrame() {
    const auto states = GameStateManager::Instance();
    states->OnStateChanged.Add(this, &GameWorldStatsManager::StateChanged);
    // In a new player's first run the combat may have begun already.
    if (states->CurrentGameState() != GameState::Pregame) StateChanged(states->CurrentGameState());
    const auto sides = CharacterManagerContainer::Instance();
    sides->AllyManager->OnCharacterSpawned.Add(this, [this](TroopController& unit) {
        // The comparison adds 1 for these three categories and 0 for other units.
        const auto category = unit.Troop->GetEnemyCategory();
        _totalAlliedTroopSpawns += category == TroopCategory::Grunt || category == TroopCategory::Ranger ||
                                   category == TroopCategory::Brute;
    });
    sides->EnemyManager->OnCharacterSpawned.Add(this, &GameWorldStatsManager::EnemySpawned);
    const auto bus = GetNotificationService();
    // Start and end share one handler, because it computes the maximum anew instead of reading the
    // notification.
    bus->Subscribe(NotificationMeta::ActivateBlessing, this, &GameWorldStatsManager::RecomputeMaxHealth);
    bus->Subscribe(NotificationMeta::DeactivateBlessing, this, &GameWorldStatsManager::RecomputeMaxHealth);
}

void GameWorldStatsManager::Init() { SetCoins(ModuleOfMode<ICoinModeModule>()->GetStartingCoins()); }

void GameWorldStatsManager::Recall(int coins, int health, int damageLastTurn) {
    SetCoins(coins);
    // Full health comes first because it sets the maximum that limits the saved value. With a
    // maximum of 200, a saved 250 becomes 200, and a saved 0 becomes 1, so that the run doesn't
    // resume in defeat.
    SetFullHealth();
    SetCurrentHealth(std::clamp(health, 1, std::max(1, _maxHealth)));
    _damageLastTurn = damageLastTurn;
}

void GameWorldStatsManager::SetCoins(int coins) {
    // Debts become 0. Unlike with health, listeners are told even if the number is the same.
    _coins = std::max(0, coins);
    OnCoinsChanged.Raise(static_cast<float>(_coins));
}

void GameWorldStatsManager::IncrementCoins(int value) {
    // The sum is formed as a double, since two large integers could overflow.
    SetCoins(ToInt(static_cast<double>(_coins) + value));
}

void GameWorldStatsManager::CollectCoins(Vec2 screenPosition, int amount, CoinSource source) {
    // Raised before the coins are added, so listeners still find the old total here.
    OnCoinsCollected.Raise(screenPosition, amount, source);
    IncrementCoins(amount);
    if (source == CoinSource::KILL) {
        if (const auto analytics = GetGameplayAnalyticsService()) analytics->RegisterKillCoinEarned(amount);
    }
    NotifyOfCoins(NotificationGameplay::CollectableEarned, amount);
}

void GameWorldStatsManager::CollectExtraCoins(Vec2 screenPosition, int amount, ItemNames gear,
                                              CoinSource source) {
    // The coins are booked like any others first, then also credited to the gear that made them.
    CollectCoins(screenPosition, amount, source);
    if (const auto analytics = GetGameplayAnalyticsService())
        analytics->RegisterExtraCoinGenerated(amount, gear);
}

bool GameWorldStatsManager::TrySpendCoins(int amount) {
    // It is all or nothing: with too few coins, neither the total nor the listeners are touched.
    if (_coins < amount) return false;
    IncrementCoins(-amount);
    NotifyOfCoins(NotificationGameplay::CollectableSpent, amount);
    return true;
}

void GameWorldStatsManager::TakeDamage(int amount) {
    if (amount == 0 || _currentHealth < 1) return;
    // The sign of the amount doesn't matter, and the whole hit is counted even if less health was
    // left: 30 against 10 adds 30 and leaves 0.
    _damageLastTurn += std::abs(amount);
    SetCurrentHealth(_currentHealth - std::abs(amount));
    NotificationEventData data;
    data.SetValue("amount", amount);
    GetNotificationService()->Notify(NotificationGameplay::TookDamage, data);
}

void GameWorldStatsManager::Heal(int amount) {
    // Limits the gain to what is missing: 90 of 100 healed by 30 gives 100. Comparing with the
    // gap, instead of adding first, avoids an overflow when the maximum is the largest integer.
    SetCurrentHealth(std::min(_maxHealth - _currentHealth, std::abs(amount)) + _currentHealth);
}

void GameWorldStatsManager::UnlimitedHealth() {
    // Marks the health as set up, or the first-time setup in StateChanged would replace it.
    _hasInitializedHealth = true;
    _maxHealth = std::numeric_limits<int>::max();
    SetCurrentHealth(_maxHealth);
}

void GameWorldStatsManager::SetCurrentHealth(int health) {
    // Only the lower end is limited here; callers see to the maximum themselves.
    health = std::max(0, health);
    if (health == _currentHealth) return;
    _currentHealth = health;
    OnHealthChanged.Raise(health);
}

int GameWorldStatsManager::ComputeHealth() const {
    const auto module = ModuleOfMode<IPlayerHealthModeModule>();
    const int base = module ? module->GetPlayerHealth() : IPlayerHealthModeModule::DEFAULT_HEALTH;
    const int skill = static_cast<int>(GetCurrencyService()->GetSkillPower(SkillID::PlayerHealth));
    // The blessing raises the base and the skill together, and fractions are dropped: 100 and 15
    // with ten percent more make 126.5, thus 126.
    return std::max(0, FloorToInt(GetBlessingsService()->Increase(BlessingType::Health, base + skill)));
}

void GameWorldStatsManager::SetFullHealth() {
    _maxHealth = ComputeHealth();
    SetCurrentHealth(_maxHealth);
}

// Health isn't restored between the fights of a run.
void GameWorldStatsManager::StateChanged(GameState state) {
    if (state == GameState::Combat)
        BeginFight();
    else if (_previousState == GameState::Combat)
        _fightEndTime = Clock::Time();
    // Coming to the store from a transition keeps the wounds, while coming from any other state
    // heals them.
    if (state == GameState::Store && _previousState != GameState::Transition) SetFullHealth();
    if (!_hasInitializedHealth) {
        _hasInitializedHealth = true;
        _lastCheckedHealth = std::trunc(GetCurrencyService()->GetSkillPower(SkillID::PlayerHealth));
        SetFullHealth();
        if (healthSkill) {
            healthSkill->ValueChanged.Add(this, [this](double value) {
                SetCurrentHealth(_currentHealth + static_cast<int>(value - _lastCheckedHealth));
            });
        }
    }
    // Set last, because the tests above compare the new state with the one before. Update and
    // RegisterSpellSpawned read it as the present state.
    _previousState = state;
}

void GameWorldStatsManager::BeginFight() {
    _damageLastTurn = _totalAlliedTroopSpawns = _totalSpellsSpawned = 0;
    _totalDamageAgainstEnemies = _totalTimer = 0;
    // Both times start equal, so the fight has no length until StateChanged notes its end.
    _fightStartTime = _fightEndTime = Clock::Time();
    _allDelaysBeforeAttack.clear();
    // This switch is shared by all troops, and is read anew for each fight.
    TroopHelper::AllowTargetingBehind =
        GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->AllowTargetingBehind;
    if (const auto module = ModuleOfMode<IPlayerHealthModeModule>()) module->OnFightStarted();
}

void GameWorldStatsManager::RecomputeMaxHealth(NotificationEventData) {
    if (_maxHealth < 1) return;
    const int health = ComputeHealth(), growth = health - _maxHealth;
    if (growth == 0) return;
    _maxHealth = health;
    // Growth is also given to the current health: 60 of 100 becomes 80 of 120. When the maximum
    // falls back to 100, 80 stays and 110 is cut to 100. The lower limit of 1 keeps the end of a
    // blessing from being fatal.
    SetCurrentHealth(growth > 0 ? _currentHealth + growth
                                : std::clamp(_currentHealth, 1, std::max(1, health)));
}

int GameWorldStatsManager::FightIndex() const { return GameProgressManager::Instance()->FightIndex(); }
double GameWorldStatsManager::MaximumGearPower() const {
    return GameProgressManager::Instance()->MaximumGearPower();
}

void GameWorldStatsManager::Update() {
    if (_previousState == GameState::Combat) _totalTimer += Clock::DeltaTime();
}

void GameWorldStatsManager::EnemySpawned(TroopController& unit) {
    auto& changed = unit.HealthController->OnHealthChanged;
    // Removed before it is added, so a unit that is announced again doesn't have its damage
    // counted twice.
    changed.Remove(this, &GameWorldStatsManager::EnemyHealthChanged);
    changed.Add(this, &GameWorldStatsManager::EnemyHealthChanged);
}

void GameWorldStatsManager::EnemyHealthChanged(TroopHealthController& enemy, double health) {
    // Only losses count: from 50 to 30 adds 20, and healing back adds nothing. This relies on
    // LastHealth still being the value before the change.
    _totalDamageAgainstEnemies += std::max(0.0, enemy.LastHealth() - health);
}

void GameWorldStatsManager::RegisterSpellSpawned() {
    if (_previousState == GameState::Combat) ++_totalSpellsSpawned;
}

double GameWorldStatsManager::GetDamagePerSecond() const {
    // Before any combat time has passed the rate is 0, which also avoids a division by zero.
    return _totalTimer > 0 ? _totalDamageAgainstEnemies / _totalTimer : 0;
}

float GameWorldStatsManager::GetAverageDelayBeforeAttack() const {
    const auto& delays = _allDelaysBeforeAttack;
    if (delays.empty()) return 0;
    return std::accumulate(delays.begin(), delays.end(), 0.0f) / static_cast<float>(delays.size());
}

void GameWorldStatsManager::AddSkillsToDictionary(Json& properties) const {
    for (const auto& skill : allSkillsToTrack) {
        // Skills go in under their tracking id, next to whatever the caller has already put there;
        // those not marked as tracked are left out.
        if (skill->IsTracked) properties.Set(skill->analyticsTrackingID, skill->Value);
    }
}

}  // namespace ombrik
