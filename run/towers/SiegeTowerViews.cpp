#include <string>
#include <utility>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopHealthController.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/components/WorldObjectFollower.h"
#include "framework/BaseGameContext.h"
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
    void OnFirstFrame() override;

private:
    void FightStarted(FightDetail& fight);
    void FightEnded(FightDetail& fight);
    void EnemyThrown();
    void Display();
    void Hide();

    Ref<TextLabel> _displayValue;
    Ref<ParticleSystem> _disableEffect;
    Ref<SceneObject> _displayBG;
    Ref<EnemyManager> _enemyManager;
    int _remainingToThrow = 0;
    Tween _hiding;
};

// Lets animations and events of content show and hide a tower's health bar. If the bar is replaced, the new
// one is shown or hidden alike.
class SiegeTowerHealthBarVisibility : public Component {
    DESCRIBED_CLASS(SiegeTowerHealthBarVisibility, Component)

public:
    void ShowHealthBar() { SetWish(true); }
    void HideHealthBar() { SetWish(false); }
    void Update() override;

private:
    void SetWish(bool wantsVisible);

    Ref<TroopHealthController> _healthController;
    bool _wantsVisible = true;
    Ref<HealthBarController> _trackedBar;
};

// A button above the player's tower that offers to heal it.
class SiegeTowerHealButtonView : public Component {
    DESCRIBED_CLASS(SiegeTowerHealButtonView, Component)

public:
    void PressVideo();
    void PressDiamonds();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();
    void VideoCompleted(bool isEarned);

    Ref<SceneObject> _content;
    Ref<WorldObjectFollower> _follower;
    Ref<SceneObject> _rvVariant;
    Ref<RewardedADButtonController> _rvController;
    Ref<SceneObject> _diamondVariant;
    Ref<TextLabel> _diamondCostText;
    bool _isWaitingForRv = false;
};

DESCRIBE(SiegeTowerEnemyCountDisplayer, _displayValue, _disableEffect, _displayBG)
DESCRIBE(SiegeTowerHealthBarVisibility, _healthController, ShowHealthBar, HideHealthBar)
DESCRIBE(SiegeTowerHealButtonView, _content, _follower, _rvVariant, _rvController, _diamondVariant,
         _diamondCostText, PressVideo, PressDiamonds)

// Remaining enemies

void SiegeTowerEnemyCountDisplayer::OnFirstFrame() {
    _enemyManager = CharacterManagerContainer::Instance()->EnemyManager;
    _enemyManager->OnFightStarted.Add(this, &SiegeTowerEnemyCountDisplayer::FightStarted);
    _enemyManager->OnFightEnded.Add(this, &SiegeTowerEnemyCountDisplayer::FightEnded);
    Hide();
}

void SiegeTowerEnemyCountDisplayer::FightStarted(FightDetail&) {
    _enemyManager->OnEnemyThrown.Remove(this, &SiegeTowerEnemyCountDisplayer::EnemyThrown);
    _enemyManager->OnEnemyThrown.Add(this, &SiegeTowerEnemyCountDisplayer::EnemyThrown);
    _hiding.Kill();
    Owner()->SetActive(true);
    _displayBG->SetActive(true);
    _remainingToThrow = _enemyManager->NumSpawnsRemaining();
    Display();
}

void SiegeTowerEnemyCountDisplayer::EnemyThrown() {
    --_remainingToThrow;
    Display();
}

void SiegeTowerEnemyCountDisplayer::Display() {
    _displayValue->SetText(std::to_string(_remainingToThrow));
    if (_remainingToThrow > 0) return;
    _disableEffect->Play();
    _displayBG->SetActive(false);
    _hiding = Tween::DelayedCall(_disableEffect->Duration + _disableEffect->LongestLifetime(), [this] {
                  Hide();
              }).BindTo(this);
}

void SiegeTowerEnemyCountDisplayer::FightEnded(FightDetail&) {
    _enemyManager->OnEnemyThrown.Remove(this, &SiegeTowerEnemyCountDisplayer::EnemyThrown);
    Hide();
}

void SiegeTowerEnemyCountDisplayer::Hide() { Owner()->SetActive(false); }

// Health bars

void SiegeTowerHealthBarVisibility::SetWish(bool wantsVisible) {
    _wantsVisible = wantsVisible;
    if (const auto bar = _healthController->HealthBar()) bar->SetVisible(wantsVisible);
}

void SiegeTowerHealthBarVisibility::Update() {
    if (_healthController->HealthBar() == _trackedBar) return;
    _trackedBar = _healthController->HealthBar();
    SetWish(_wantsVisible);
}

// Healing

void SiegeTowerHealButtonView::OnCreated() {
    _rvController->OnRewardedADCompleted->Add(this, &SiegeTowerHealButtonView::VideoCompleted);
}

void SiegeTowerHealButtonView::OnEnabled() {
    GetSiegeTowerService()->HealOptionChanged.Add(this, &SiegeTowerHealButtonView::Refresh);
    Refresh();
}

void SiegeTowerHealButtonView::OnDisabled() {
    if (const auto service = BaseGameContext::TryGet<SiegeTowerService>())
        service->HealOptionChanged.Remove(this, &SiegeTowerHealButtonView::Refresh);
    if (const auto screen = Owner()->GetComponentInParent<GameplayScreen>())
        screen->RemoveDiamondDisplayEnforcer(this);
}

void SiegeTowerHealButtonView::Refresh() {
    const auto service = GetSiegeTowerService();
    if (const auto tower = service->PlayerTower()) _follower->SetTarget(tower->Owner());
    const auto option = service->GetAvailableHealOption();
    const bool isForDiamonds = option == SiegeTowerHealOption::DIAMOND;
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

void SiegeTowerHealButtonView::PressVideo() {
    if (_isWaitingForRv || GetSiegeTowerService()->GetAvailableHealOption() != SiegeTowerHealOption::RV)
        return;
    _isWaitingForRv = true;
    WorldSettingsManager::Instance()->SetPause(true);
    _rvController->TryShowRewardedVideo("");
}

void SiegeTowerHealButtonView::VideoCompleted(bool isEarned) {
    if (!std::exchange(_isWaitingForRv, false)) return;
    if (isEarned) GetSiegeTowerService()->HealWithRv();
    WorldSettingsManager::Instance()->SetPause(false);
}

void SiegeTowerHealButtonView::PressDiamonds() { GetSiegeTowerService()->TryHealWithDiamonds(); }

}  // namespace ombrik
