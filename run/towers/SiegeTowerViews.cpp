/*
 * Connects the towers with what the player sees of them: the number of enemies to come, the health
 * bar and the offer to heal. The three components don't call one another; each takes its data from
 * a source of its own, which is the enemy manager, a health controller or the tower service. The
 * healing button decides nothing about the offer itself: it asks the service what is available,
 * and reports an earned video back to it.
 */
#include <string>
#include <utility>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopHealthController.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/components/WorldObjectFollower.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"
#include "platform/draw/TextLabel.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "run/WorldSettingsManager.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

// Shows how many enemies the tower has still to throw. The last number plays an effect.
class SiegeTowerEnemyCountDisplayer : public Component {
    DESCRIBED_CLASS(SiegeTowerEnemyCountDisplayer, Component)

public:
    // The start and the end of fights are followed from here on, even while the display is hidden.
    // Hiding deactivates the owner, and only the start of a fight activates it again, so this
    // can't depend on being enabled.
    void OnFirstFrame() override {
        _enemyManager = CharacterManagerContainer::Instance()->EnemyManager;
        _enemyManager->OnFightStarted.Add(this, &SiegeTowerEnemyCountDisplayer::FightStarted);
        _enemyManager->OnFightEnded.Add(this, [this](FightDetail&) {
            _thrown = {};
            Hide();
        });
        Hide();
    }

private:
    void FightStarted(FightDetail&) {
        _thrown = _enemyManager->OnEnemyThrown.Add(this, [this] {
            // The count is read from the manager once per fight and then lowered here: from 3, the
            // throws show 2, 1 and 0.
            --_remainingToThrow;
            Display();
        });
        // A hiding that is still pending from the last fight would otherwise switch the display
        // off during this one.
        _hiding.Kill();
        Owner()->SetActive(true);
        _displayBG->SetActive(true);
        _remainingToThrow = _enemyManager->NumSpawnsRemaining();
        Display();
    }
    void Display() {
        _displayValue->SetText(std::to_string(_remainingToThrow));
        // A fight that starts with nothing to throw gets past this at once, and plays the effect
        // too.
        if (_remainingToThrow > 0) return;
        _disableEffect->Play();
        _displayBG->SetActive(false);
        // The background goes at once, but the owner has to stay active until the last particle
        // has faded: a duration of 1 second and a longest lifetime of 0.5 make 1.5 seconds.
        _hiding = Tween::DelayedCall(_disableEffect->Duration + _disableEffect->LongestLifetime(), [this] {
                      Hide();
                  }).BindTo(this);
    }
    void Hide() { Owner()->SetActive(false); }

    Ref<TextLabel> _displayValue;
    Ref<ParticleSystem> _disableEffect;
    Ref<SceneObject> _displayBG;
    Ref<EnemyManager> _enemyManager;
    ScopedConnection _thrown;  // during a fight
    int _remainingToThrow = 0;
    Tween _hiding;
};
DESCRIBE(SiegeTowerEnemyCountDisplayer, _displayValue, _disableEffect, _displayBG)

// Lets animations and events of content show and hide a tower's health bar. If the bar is replaced, the new
// one is shown or hidden alike.
class SiegeTowerHealthBarVisibility : public Component {
    DESCRIBED_CLASS(SiegeTowerHealthBarVisibility, Component)

public:
    void ShowHealthBar() { SetWish(true); }
    void HideHealthBar() { SetWish(false); }
    void Update() override {
        // The tracked bar starts as null, so the first bar that appears counts as a change too and
        // receives the current wish.
        if (_healthController->HealthBar() == _trackedBar) return;
        _trackedBar = _healthController->HealthBar();
        SetWish(_wantsVisible);
    }

private:
    void SetWish(bool wantsVisible) {
        // Kept even if there is no bar yet, so that Update can apply it when one appears.
        _wantsVisible = wantsVisible;
        if (const auto bar = _healthController->HealthBar()) bar->SetVisible(wantsVisible);
    }

    Ref<TroopHealthController> _healthController;
    bool _wantsVisible = true;
    Ref<HealthBarController> _trackedBar;
};
DESCRIBE(SiegeTowerHealthBarVisibility, _healthController, ShowHealthBar, HideHealthBar)

// A button above the player's tower that offers to heal it.
class SiegeTowerHealButtonView : public Component {
    DESCRIBED_CLASS(SiegeTowerHealButtonView, Component)

public:
    static constexpr const char* Token = "SiegeTowerHeal";

    void PressVideo() {
        // Ignores a second press while a video is pending, and a press that comes when the video
        // is no longer on offer.
        if (_isWaitingForRv || GetSiegeTowerService()->GetAvailableHealOption() != SiegeTowerHealOption::RV)
            return;
        // The flag and the pause come before the request, so that a result which arrives during
        // the call already finds both set.
        _isWaitingForRv = true;
        WorldSettingsManager::Instance()->SetPause(true, Token);
        _rvController->TryShowRewardedVideo("");
    }
    void PressDiamonds() { GetSiegeTowerService()->TryHealWithDiamonds(); }

    void OnCreated() override {
        // Added at creation and not in OnEnabled, so that disabling the button during a video
        // doesn't end the listening and leave the pause from PressVideo in place.
        _rvController->OnRewardedADCompleted->Add(this, [this](bool isEarned) {
            // Drops results of videos that this button didn't ask for. Clearing the flag in the
            // same step means that one request heals at most once.
            if (!std::exchange(_isWaitingForRv, false)) return;
            if (isEarned) GetSiegeTowerService()->HealWithRv();
            // Lifted for an unearned video too, since PressVideo paused in either case.
            WorldSettingsManager::Instance()->SetPause(false, Token);
        });
    }
    void OnEnabled() override {
        _healOption = GetSiegeTowerService()->HealOptionChanged.Add(this, [this] { Refresh(); });
        // Catches up with changes of the offer that were raised while the button was disabled and
        // not listening.
        Refresh();
    }
    void OnDisabled() override {
        _healOption = {};
        // The button may be disabled while diamonds are on offer, and no Refresh would follow to
        // take the enforcer back.
        if (const auto screen = Owner()->GetComponentInParent<GameplayScreen>())
            screen->RemoveDiamondDisplayEnforcer(this);
    }

private:
    void Refresh() {
        const auto service = GetSiegeTowerService();
        if (const auto tower = service->PlayerTower()) _follower->SetTarget(tower->Owner());
        const auto option = service->GetAvailableHealOption();
        const bool isForDiamonds = option == SiegeTowerHealOption::DIAMOND;
        // Only the content is switched off when nothing is on offer. This component's own object
        // isn't touched, so it keeps listening for the next offer.
        _content->SetActive(option != SiegeTowerHealOption::NONE);
        _rvVariant->SetActive(option == SiegeTowerHealOption::RV);
        _diamondVariant->SetActive(isForDiamonds);
        if (isForDiamonds) _diamondCostText->SetText(std::to_string(service->GetCurrentDiamondCost()));
        const auto screen = Owner()->GetComponentInParent<GameplayScreen>();
        if (!screen) return;
        if (isForDiamonds)
            screen->AddDiamondDisplayEnforcer(this);
        else
            screen->RemoveDiamondDisplayEnforcer(this);
    }

    Ref<SceneObject> _content;
    Ref<WorldObjectFollower> _follower;
    Ref<SceneObject> _rvVariant;
    Ref<RewardedADButtonController> _rvController;
    Ref<SceneObject> _diamondVariant;
    Ref<TextLabel> _diamondCostText;
    ScopedConnection _healOption;  // while it is enabled
    bool _isWaitingForRv = false;
};
DESCRIBE(SiegeTowerHealButtonView, _content, _follower, _rvVariant, _rvController, _diamondVariant,
         _diamondCostText, PressVideo, PressDiamonds)

}  // namespace ombrik
