// The small counters of the battle screen.

#include <algorithm>
#include <vector>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopController.h"
#include "common/IRemoteConfig.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutGroup.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/generation/FightDetail.h"
#include "run/hud/ABIconAnchor.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

// GetRemoteConfiguration finds these settings by their type; ADTicketABTestingDisabler below reads
// adTicketsEnabled. DESCRIBE repeats the names of the fields, so a field that is renamed or added
// has to be changed there as well.
class ABTestingIAPGemsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingIAPGemsConfig, IRemoteConfig)

public:
    std::vector<int> gemsPerChapter = {10, 10, 10};
    int gemsPerLevelAfterChapterDrops = 1;
    bool adTicketsEnabled = false;
    int startingLevelToShowDiamondOffersInPremiumShop = 10;
    float chanceOfDiamondOfferInPremiumShop = 0.4f;
};
DESCRIBE(ABTestingIAPGemsConfig, gemsPerChapter, gemsPerLevelAfterChapterDrops, adTicketsEnabled,
         startingLevelToShowDiamondOffersInPremiumShop, chanceOfDiamondOfferInPremiumShop)

class PlayerHealthDisplayer : public Component {
    DESCRIBED_CLASS(PlayerHealthDisplayer, Component)

public:
    // Shows the health once and then follows its changes. With a siege tower it returns before
    // subscribing, so no later change of health can switch the counter on again.
    void OnFirstFrame() override {
        // Then the player's health is that of his siege tower, which has a health bar of its own.
        if (GetSiegeTowerService()->PlayerTower()) return Owner()->SetActive(false);
        const auto stats = GameWorldStatsManager::Instance();
        // The first change is compared with this value. Left at 0, a loss from 3 to 2 would look
        // like a gain.
        _lastCheckedHealthValue = stats->CurrentHealth();
        stats->OnHealthChanged.Add(this, &PlayerHealthDisplayer::HealthChanged);
        // HealthChanged switches the counter off at 0 and on again when health returns, and the
        // animator shouldn't lose its state in between.
        _animator->SetKeepsStateWhileInactive(true);
        _displayValue->SetText(std::to_string(_lastCheckedHealthValue));
    }

private:
    void HealthChanged(int health) {
        _displayValue->SetText(std::to_string(health));
        // Comes before the triggers, so that a counter which returns with new health is active
        // when its animator gets "Increment".
        Owner()->SetActive(health > 0);
        // A fall from 5 to 3 raises one alarm, not two; an unchanged value triggers nothing.
        if (health < _lastCheckedHealthValue) Alarm();
        if (health > _lastCheckedHealthValue) _animator->SetTrigger("Increment");
        _lastCheckedHealthValue = health;
    }
    // Glows where the enemy left the field, which in wide windows is far from the edge of the picture.
    void Alarm() {
        const auto stage = CameraManager2D::Instance();
        Vec3 place = _alarm->Position();
        // Turns the stage's left bound from world into screen coordinates. If the bound lies
        // outside the picture, say at -120, the glow stays at the edge, 0. Height and depth keep
        // their values.
        place.X = std::max(0.0f, stage->Cam()->WorldToScreen({stage->GetLeftBound(), 0, 0}).X);
        _alarm->SetPosition(place);
        _animator->SetTrigger("Deincrement");
    }

    Ref<Text> _displayValue;
    Ref<SceneObject> _alarm;
    Ref<Animator> _animator;
    int _lastCheckedHealthValue = 0;
};
DESCRIBE(PlayerHealthDisplayer, _displayValue, _alarm, _animator)

class FightEnemyRemainingDisplayer : public Component {
    DESCRIBED_CLASS(FightEnemyRemainingDisplayer, Component)

public:
    void OnFirstFrame() override {
        const auto mode = CurrentMode();
        Show(false);
        // The owner is switched off directly because Show(false) would leave it visible when
        // _shouldNotHideIfReachingZero is set. Nothing is subscribed in these modes, so it stays
        // off.
        if (GetSiegeTowerService()->PlayerTower() ||
            mode->TryGetModuleOfType<IEndlessWaveTimerUiModeModule>())
            return Owner()->SetActive(false);
        const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
        enemies->OnFightStarted.Add(this, &FightEnemyRemainingDisplayer::FightStarted);
        enemies->OnFightEnded.Add(this, &FightEnemyRemainingDisplayer::FightEnded);
        GameStateManager::Instance()->OnStateChanged.Add(this, &FightEnemyRemainingDisplayer::StateChanged);
    }

private:
    void FightStarted(FightDetail& fight) {
        // As the shop before has announced.
        _total = static_cast<int>(fight.Enemies.size()) + (fight.HasBoss() ? 1 : 0);
        // Belongs to this one fight; FightEnded cuts it, so that the kills of a finished fight no
        // longer change the number.
        _kills = fight.OnNumberKilledChanged.Add(this, &FightEnemyRemainingDisplayer::KillsChanged);
        Show(true);
        // The event tells only of changes, so the first number is written here. It has to follow
        // Show(true): with a total of 0 KillsChanged hides the counter, and the reverse order
        // would show it again.
        KillsChanged(fight.NumberKilled());
    }
    void FightEnded(FightDetail&) {
        _kills.Disconnect();
        Show(false);
    }
    // A lost fight raises no FightEnded, since a revive may repeat it.
    void StateChanged(GameState state) {
        if (state == GameState::Store) Show(false);
    }
    // Who was called by a boss counts as killed, too: by these kills alone nobody would be left long before the end.
    void KillsChanged(int killed) {
        const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
        // Counts living enemies that do damage on reaching the other side; empty entries, fallen
        // and harmless ones are left out.
        const auto attacks = [](const auto& enemy) {
            return enemy && enemy->IsAlive() && enemy->Data.DamageWhenReachingOtherSide > 0;
        };
        const auto here = static_cast<int>(std::ranges::count_if(enemies->AllCharacters(), attacks));
        // Enemies still to be spawned plus those on the field. The first part is capped, so that a
        // larger number of spawns can't exceed what was announced.
        const int notBeaten = std::min(enemies->NumSpawnsRemaining(), _total) + here;
        // Takes the larger of two estimates. In a plain fight they agree: of 10 enemies 4 are
        // killed, 4 are to come and 2 are here, so both give 6. If called enemies raise the kills
        // to 9 while 3 are to come and 2 are here, the kills alone would say 1, but 5 is shown.
        // The inner cap keeps a crowd of called enemies from lifting the number above the total.
        const int left = std::max(_total - killed, std::min(notBeaten, _total));
        _displayValue->SetText(std::to_string(left));
        if (left < 1) Show(false);
    }
    // The flag wins over the argument: with it set, the counter stays visible between fights and
    // at zero.
    void Show(bool isFighting) { Owner()->SetActive(isFighting || _shouldNotHideIfReachingZero); }

    Ref<Text> _displayValue;
    bool _shouldNotHideIfReachingZero = false;
    int _total = 0;
    Connection _kills;
};
DESCRIBE(FightEnemyRemainingDisplayer, _displayValue, _shouldNotHideIfReachingZero)

// Shows how many enemies are alive, in fights without an end.
class EndlessFightRemainingDisplayer : public Component {
    DESCRIBED_CLASS(EndlessFightRemainingDisplayer, Component)

public:
    // Counts once at the start, since enemies may have come or gone while this was disabled and
    // its events were not heard.
    void OnEnabled() override {
        const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
        enemies->OnCharacterSpawned.Add(this, &EndlessFightRemainingDisplayer::Spawned);
        enemies->OnCharacterKilled.Add(this, &EndlessFightRemainingDisplayer::Killed);
        Refresh(nullptr);
    }
    void OnDisabled() override {
        const auto sides = CharacterManagerContainer::Instance();
        // The container may be gone before this component when the scene ends; then there is
        // nothing left to unsubscribe from.
        if (!sides) return;
        sides->EnemyManager->OnCharacterSpawned.Remove(this, &EndlessFightRemainingDisplayer::Spawned);
        sides->EnemyManager->OnCharacterKilled.Remove(this, &EndlessFightRemainingDisplayer::Killed);
    }

private:
    void Spawned(TroopController&) { Refresh(nullptr); }
    void Killed(TroopController& enemy) { Refresh(&enemy); }
    // Whoever falls stays listed until everybody has heard of it.
    void Refresh(const TroopController* fallen) {
        const auto& enemies = CharacterManagerContainer::Instance()->EnemyManager->AllCharacters();
        // With 5 enemies listed, one of which has just fallen, this shows 4. After a spawn
        // `fallen` is null, and only empty entries are left out.
        _counterText->SetText(std::to_string(
            std::ranges::count_if(enemies, [&](const auto& enemy) { return enemy && enemy != fallen; })));
    }

    Ref<Text> _counterText;
};
DESCRIBE(EndlessFightRemainingDisplayer, _counterText)

// Places the counters where the player's variant of the game has them.
class RunIconPlacers : public Component {
    DESCRIBED_CLASS(RunIconPlacers, Component)

public:
    void OnFirstFrame() override {
        using Config = ABIconPositioningConfig;
        // Takes pointers to two members of the configuration, so that one helper serves all three
        // counters: the first index is for combat, the second for the store. The inner lambdas
        // copy the pointers, which therefore outlast this call.
        const auto place = [](const Ref<ABIconAnchor>& placer, int Config::*combat, int Config::*store) {
            placer->Initialize([=](const Config& config) { return config.*combat; },
                               [=](const Config& config) { return config.*store; });
        };
        place(_healthPlacer, &Config::HealthCombatAnchorIndex, &Config::HealthStoreAnchorIndex);
        place(_enemyCountPlacer, &Config::EnemyCountCombatAnchorIndex, &Config::EnemyCountStoreAnchorIndex);
        place(_currencyPlacer, &Config::CurrencyCombatAnchorIndex, &Config::CurrencyStoreAnchorIndex);
    }

private:
    Ref<ABIconAnchor> _healthPlacer, _enemyCountPlacer, _currencyPlacer;
};
DESCRIBE(RunIconPlacers, _healthPlacer, _enemyCountPlacer, _currencyPlacer)

// Hides the counter of tickets from players who can't get any.
class ADTicketABTestingDisabler : public Component {
    DESCRIBED_CLASS(ADTicketABTestingDisabler, Component)

public:
    void OnFirstFrame() override {
        // Asked again at each change of the amount, as the answer depends on whether tickets have
        // ever been collected.
        _currency->onAmountChanged().Add(this, [this](double) { Refresh(); });
        Refresh();
    }

private:
    void Refresh() {
        // Either condition is enough to keep the counter: tickets once collected, or tickets
        // enabled by the configuration. Refresh only hides; it never switches the counter on
        // again.
        if (!_currency->HasBeenCollected() &&
            !GetRemoteConfiguration<ABTestingIAPGemsConfig>()->adTicketsEnabled)
            Owner()->SetActive(false);
    }

    Ref<CurrencySO> _currency;
};
DESCRIBE(ADTicketABTestingDisabler, _currency)

// Arranges the column of currencies anew while one of them comes into it.
class InGameCurrencyDisplayLayoutRebuilderHelper : public Component {
    DESCRIBED_CLASS(InGameCurrencyDisplayLayoutRebuilderHelper, Component)

public:
    void OnFirstFrame() override {
        _anim->Moved.Add(this, &InGameCurrencyDisplayLayoutRebuilderHelper::Rebuild);
    }

private:
    void Rebuild() {
        // Runs with each movement the animator reports, but leaves the layout alone while "Active"
        // is false, since a rebuild is only wanted for a currency that comes in.
        if (_anim->GetBool("Active")) Layout::MarkChanged(*_layoutGroup->Owner());
    }

    Ref<Animator> _anim;
    Ref<VerticalLayoutGroup> _layoutGroup;
};
DESCRIBE(InGameCurrencyDisplayLayoutRebuilderHelper, _anim, _layoutGroup)

}  // namespace ombrik
