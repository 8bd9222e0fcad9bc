// Steps that teach the chests of the day.

#include "common/localization/Localization.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "lobby/PreGameRootCanvasController.h"
#include "lobby/rewards/MenuRewardView.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Button.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestView.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "run/rules/ModeDifficultySettings.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

namespace {

constexpr const char* UI_REWARD = "UIMenuReward";
constexpr const char* UI_DAILYCHEST = "UIDailyChest";

template <class T>
Ref<T> Target(const char* id) {
    return TutorialTargetRegistry::Instance()->GetTarget<T>(id);
}

}  // namespace

// Prepares the run that gives the first chest: with an elite enemy at its end and certain drops, and easier
// for weak players.
class DailyChestUnlockLevelStep : public AnInstantStep {
    DESCRIBED_CLASS(DailyChestUnlockLevelStep, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        const auto progress = GameProgressManager::Instance();
        const auto& fights = progress->AllFights();
        // A run that already has an elite fight keeps it; otherwise the last fight is changed. The
        // test for an empty list is needed because back() on it is undefined.
        if (!progress->HasEliteFight() && !fights.empty()) fights.back()->Structure = _bossToForce;
        GetDailyChestService()->SetOverrideChestAndGemDrops(_chestOverride, _gemOverride);
        if (const auto home = GetMainMenuSubScreen<PreGameRootCanvasController>()) home->SetupFightButton();
        if (const auto chests = TutorialTargetRegistry::Instance()->GetTarget(UI_DAILYCHEST))
            chests->SetActive(false);
        if (const auto rewards = Target<MenuRewardView>(UI_REWARD)) rewards->Initialize();

        const auto mode = CurrentMode();
        const int required =
            mode->GetDifficultySettings().GetRequiredPlayerPower(mode->GetProgressionLevel());
        // Equal power still counts as weak: with 100 required, a player with 100 gets the easier
        // run and one with 101 doesn't.
        if (GetGearService()->GetTotalPower() <= required) {
            for (const auto& fight : fights) {
                // The multiplier is a reduction: the default of 0.25 gives 0.75, and 0 would give
                // 1.
                fight->EnemyPower = 1 - _powerMultiplier;
                fight->SetPower(fight->FightGearPower);
            }
        }
    }

private:
    Ref<ScriptableTroop> _bossToForce;
    int _gemOverride = 2;
    ItemNames _chestOverride = ItemNames::ChestWood;
    float _powerMultiplier = 0.25f;  // the part by which enemies get weaker
};
DESCRIBE(DailyChestUnlockLevelStep, _bossToForce, _gemOverride, _chestOverride, _powerMultiplier)

// Unlocks the chests, and the first one flies into its slot. Players who already have chests don't see any of this.
class DailyChestUnlockStep : public ATutorialStep {
    DESCRIBED_CLASS(DailyChestUnlockStep, ATutorialStep)

public:
    // A chest is ensured before the feature is unlocked and the view is set up, so that there is
    // one to show. The popup then gets the icon of the first slot, and the step ends only when the
    // popup has closed or is gone.
    Routine Execute(Ref<TutorialSystem>) override {
        const auto chests = GetDailyChestService();
        if (chests->IsUnlocked()) co_return;
        chests->EnsureHasChest();
        const auto view = Target<DailyChestView>(UI_DAILYCHEST);
        GetFeatureUnlockerService()->Unlock(DailyChestService::FEATURE_LOCK_ID);
        if (view) view->Initialize();
        const auto request = Popup::New<FeatureUnlockedPopup>().SetPriority(1);
        const auto popup = request.Build();
        co_await wait::NextFrame();
        co_await wait::NextFrame();
        if (view) {
            // Being visible isn't enough: without the other two settings the chests couldn't be
            // pressed.
            view->Canvas()->SetAlpha(1);
            view->Canvas()->SetInteractable(true);
            view->Canvas()->SetBlocksRaycasts(true);
        }
        // View and popup are tested again because either may have gone during the two frames of
        // waiting.
        if (view && popup && !view->SlotViews().empty()) {
            const auto slot = view->SlotViews().front();
            // The slot is shown empty until the popup's callback updates it, so the chest doesn't
            // appear there before it arrives.
            slot->SetEmpty();
            popup
                ->Activate(Localization::GetTranslation(_featureUnlockTextLocKey), slot->Icon(),
                           [slot] {
                               if (slot) slot->UpdateView();
                           })
                .Forget();
        } else if (popup) {
            popup->Close();  // there is no slot to which it could fly
        }
        co_await wait::NextFrame();
        co_await wait::Until([=] { return !popup || !popup->IsOpen(); });
    }

private:
    std::string _featureUnlockTextLocKey = "l_daily_chest";
};
DESCRIBE(DailyChestUnlockStep, _featureUnlockTextLocKey)

// Makes the player open the first chest that he has.
class DailyChestPopupStep : public APointingStep {
    DESCRIBED_CLASS(DailyChestPopupStep, APointingStep)

public:
    // Runs the part that the chest steps share: finds the chest, has the player open its popup if
    // it isn't open yet, and hands over to OnPopupOpened of the subclass.
    Routine Execute(Ref<TutorialSystem> system) override {
        const int slot = GetDailyChestService()->GetFirstChest();
        if (slot < 0) co_return;
        if (!Popup::TryGetActive<DailyChestPopup>()) co_await Open(system, slot);
        // Open can return without a popup, for instance when the slot has no view, so the popup is
        // looked up again.
        if (const auto popup = Popup::TryGetActive<DailyChestPopup>())
            co_await OnPopupOpened(system, GetDailyChestService(), popup);
    }

protected:
    virtual Routine OnPopupOpened(Ref<TutorialSystem> system, Ref<DailyChestService> chests,
                                  Ref<DailyChestPopup> popup) = 0;

private:
    Routine Open(Ref<TutorialSystem> system, int slot) {
        const auto view = Target<DailyChestView>(UI_DAILYCHEST);
        // The slot number comes from the service, not from the view, so it must be checked: a slot
        // equal to the number of views is already out of range.
        if (!view || slot >= std::ssize(view->SlotViews())) co_return;
        co_await PointAndWait(system, view->SlotViews()[slot]->Button(),
                              Finger{_fingerTypeOnChest, _positionFingerOnChest, _rotationFingerOnChest,
                                     _scaleFingerOnChest, true});
        co_await wait::Until([] { return TutorialTargetRegistry::Instance()->HasTarget(UI_DAILYCHEST); });
        // Execute looks for the popup right after this, so the pause gives it time to become
        // active.
        co_await wait::Seconds(0.5);
    }

    ombrik::FingerType _fingerTypeOnChest{};
    Vec3 _positionFingerOnChest{}, _rotationFingerOnChest{}, _scaleFingerOnChest{1, 1, 1};
};
DESCRIBE(DailyChestPopupStep, _fingerTypeOnChest, _positionFingerOnChest, _rotationFingerOnChest,
         _scaleFingerOnChest)

class DailyChestUpgradeStep : public DailyChestPopupStep {
    DESCRIBED_CLASS(DailyChestUpgradeStep, DailyChestPopupStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        // This function isn't a coroutine: the gems are provided as soon as Execute is called,
        // before the base class's routine is returned.
        GetDailyChestService()->EnsureHasBossGems(_loopCount);
        return DailyChestPopupStep::Execute(system);
    }
    // Otherwise the fixed success rate of upgrades would remain.
    void CleanUp(TutorialSystem& system) override {
        DailyChestPopupStep::CleanUp(system);
        GetDailyChestService()->SetOverrideUpgradeRate(-1);
    }

protected:
    Routine OnPopupOpened(Ref<TutorialSystem> system, Ref<DailyChestService> chests,
                          Ref<DailyChestPopup> popup) override {
        const int slot = popup->SlotIndex();
        // Checked again before each attempt, as an upgrade may use up the currency or leave the
        // chest without a further one.
        for (int attempt = 0; attempt < _loopCount && chests->CanUpgradeChestAtSlot(slot) &&
                              chests->Settings().UpgradeCurrency->Amount() > 0;
             ++attempt) {
            // Set before the button is offered, so that the rate is in force when it is pressed.
            // With two loops and the single rate 0, the first attempt gets 0 and the second 1.
            chests->SetOverrideUpgradeRate(
                attempt < std::ssize(_upgradeRateOverrides) ? _upgradeRateOverrides[attempt] : 1);
            // Starts as Gone, so the loop ends unless PointAndWait reports otherwise.
            auto result = Press::Gone;
            // The view goes by the popup's own next attempt, not by the loop counter, since the
            // chest may have been upgraded before this step: then the counter starts at 0 but the
            // view at 1.
            co_await PointAndWait(system, popup->UpgradeViews().at(popup->NextAttempt())->Button(),
                                  Look(true), &result);
            if (result == Press::Gone) break;
            co_await wait::Seconds(1.25);
            if (!popup) break;
        }
        // Taken back as soon as the attempts are over, so that later upgrades don't use it;
        // CleanUp repeats this.
        chests->SetOverrideUpgradeRate(-1);
        // Once the next attempt equals the number of views, there is no view left to change.
        if (popup && popup->NextAttempt() < std::ssize(popup->UpgradeViews()))
            popup->UpgradeViews()[popup->NextAttempt()]->SetUpgradeAtEmpty(true);
    }

private:
    int _loopCount = 2;
    std::vector<float> _upgradeRateOverrides;  // the success rate of each attempt; others succeed
};
DESCRIBE(DailyChestUpgradeStep, _loopCount, _upgradeRateOverrides)

class DailyChestOpenStep : public DailyChestPopupStep {
    DESCRIBED_CLASS(DailyChestOpenStep, DailyChestPopupStep)

protected:
    Routine OnPopupOpened(Ref<TutorialSystem> system, Ref<DailyChestService>,
                          Ref<DailyChestPopup> popup) override {
        // No result is asked for, so a press and a vanished button end the step alike.
        co_await PointAndWait(system, popup->OpenButton(), Look(true));
    }
};
DESCRIBE(DailyChestOpenStep)

}  // namespace ombrik::FTUE
