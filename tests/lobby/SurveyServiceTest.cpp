/*
 * Checks two timed offers of the lobby: a survey that pays diamonds, and boosts that strengthen
 * allied troops for a while. The survey is followed from the level where it becomes eligible,
 * through its popup and the widget that leads back to it, to its single payment. A boost starts
 * after a rewarded video and lives as long as its timer, which the service finds again after a
 * restart. Time is moved by stepping the engine or by completing a timer by hand.
 */
#include "lobby/notices/SurveyService.h"

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableTroop.h"
#include "lobby/boosts/TimedBoostView.h"
#include "lobby/boosts/TimedGlobalGameplayBoostService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/TimerSave.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

TEST_F(GameTest, ASurveyIsOfferedFromItsMissionOnAndPaysOnce) {
    const auto config = GetRemoteConfiguration<SurveyPopUpRemoteConfig>();
    config->Enabled = true;
    config->Chapter = 2;
    config->Mission = 3;
    config->Diamonds = 30;
    config->DurationMs = 60000;
    const auto survey = GetSurveyService();
    const auto params = GetData<GameParams>();
    // The configuration counts from one and the saves from zero: chapter 2, mission 3 is reached
    // at SceneOn 1 and Level 2. The chapter is compared first, so (0, 4) is too early although its
    // level is higher, and (2, 0) is late enough although its level is lower.
    const auto isEligible = [&](int chapter, int level) {
        params->SceneOn = chapter;
        GetData<GameVariables>()->Level = level;
        return survey->IsEligible();
    };
    EXPECT_FALSE(isEligible(0, 4));
    EXPECT_FALSE(isEligible(1, 1));
    EXPECT_TRUE(isEligible(1, 2));
    EXPECT_TRUE(isEligible(2, 0));
    params->OverScene = 6;
    EXPECT_TRUE(isEligible(0, 0)) << "the campaign has begun anew";

    survey->TryToShowPopUp(false);
    ASSERT_TRUE(StepUntil([&] { return survey->IsPopUpAlreadyShown(); }));
    // Kept as a copy. The call one second later must not move the end, or showing the survey again
    // would prolong it.
    const auto end = params->SurveyEndTime;
    Engine::Step(1);
    survey->SetSurveyEndTime();  // as if the survey is shown again
    EXPECT_EQ(params->SurveyEndTime, end);

    const double before = GetWallet()->GetAmount(ItemNames::Diamonds);
    const auto wayBack = Scenes::FindFirst<SurveyWidgetOverlay>(true)->Owner();
    const auto widget = wayBack->GetComponent<SurveyWidgetOverlay>();
    Scenes::FindFirst<SurveyPopUp>()->OnBackButtonClicked();
    EXPECT_TRUE(wayBack->Find("Root")->IsActive());
    // The survey lasts 60000 ms. About 31 seconds have passed when the second round begins, so the
    // widget is still there; after 40 more, at about 71, it has to be gone.
    for (const double seconds : {30, 40}) {
        EXPECT_TRUE(wayBack->IsActive());
        Engine::Step(seconds, 0.1);
        widget->Update();  // its page is closed during this run
    }
    EXPECT_FALSE(wayBack->IsActive()) << "its time is over";
    wayBack->SetActive(true);
    widget->OnClicked();
    const auto question = [] { return Scenes::FindFirst<SurveyPopUp>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(question()); }));
    question()->OnFillFormClicked();
    EXPECT_FALSE(wayBack->IsActive());
    EXPECT_TRUE(StepUntil([&] { return !question(); }));
    survey->ApplySurveyRewards();
    // The form was filled in and the rewards were applied once more, yet the balance may have
    // grown by 30 in all.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), before + 30);
    wayBack->SetActive(true);  // as in the next lobby
    // Initializing must hide the widget again, since the survey has been answered by now.
    widget->Initialize();
    EXPECT_FALSE(wayBack->IsActive());
}

TEST_F(GameTest, ABoostHelpsTheUnitsThatComeMeanwhile) {
    const auto boost = Assets::Load<ScriptableGlobalGameplayBoostData>("lobby/boosts/Boosts/Fury");
    const auto boosts = GetTimedGlobalGameplayBoostService();
    // Creates a new troop at each call, so the result reflects the boosts active at that moment
    // and not those of an earlier unit.
    const auto damage = [](bool isAlly) {
        return Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InstantiateAndInitializeTroop(isAlly, 1000, 1, 1, SuperHyperTier::None, {})
            ->StatsModule->GetStatValue(StatNames::DAMAGE);
    };
    // Measured before a boost starts; these are the plain values for the later comparisons.
    const double ally = damage(true), enemy = damage(false);
    // Leaves a single boost in the service, so no other one can affect the damage.
    const_cast<std::vector<TimedGlobalGameplayBoostService::Boost>&>(boosts->AllBoosts()) = {boost};
    const auto view = Instantiate(Assets::Load<TimedBoostView>("lobby/boosts/View"));
    view->Initialize(boost);
    view->WatchVideo();
    const auto advert = [] { return Scenes::FindFirst<LocalAdvert>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(advert()); }));
    advert()->Close();  // before its end
    // Another video has to be available before the second attempt, or WatchVideo() would have
    // nothing to play.
    ASSERT_TRUE(StepUntil([&] { return !advert() && Grindle::IsRewardedVideoAvailable(); }));
    EXPECT_FALSE(boosts->TryGetTimer(boost));
    view->WatchVideo();
    // This time the advert is left to run to its end, and that is what starts the timer.
    ASSERT_TRUE(StepUntil([&] { return bool(boosts->TryGetTimer(boost)); }));
    EXPECT_FALSE(view->Owner()->Find("Watch")->IsActive());
    // The boost adds a fifth for allies: a damage of 100 would become 120. The tolerance allows
    // for rounding, while the enemy's value must not change at all.
    EXPECT_NEAR(damage(true), ally * 1.2, 0.01);
    EXPECT_EQ(damage(false), enemy);
    boosts->TryGetTimer(boost)->Complete();
    EXPECT_TRUE(view->Owner()->Find("Watch")->IsActive());
    EXPECT_FALSE(view->Owner()->FindBelow("TimeLeft")->IsActive());
    EXPECT_EQ(damage(true), ally);
}

TEST_F(GameTest, ABoostRunsForItsTimeAndIsNotProlonged) {
    // Declared before the services, which are given its address, so that it is destroyed after
    // them.
    ScriptableGlobalGameplayBoostData data;
    data.ID = "Fury";
    data.DurationInSeconds = 60;
    TimedGlobalGameplayBoostService boosts({&data});
    std::vector<bool> changes;
    boosts.OnActivationStatusChanged.Add(
        [&](const auto&, bool isActive, std::optional<Vec2>) { changes.push_back(isActive); });
    boosts.ActivateBoost(&data, {});
    const auto timer = boosts.TryGetTimer(&data);
    boosts.ActivateBoost(&data, {});
    EXPECT_EQ(boosts.TryGetTimer(&data), timer);
    timer->Complete();
    EXPECT_FALSE(boosts.TryGetTimer(&data));
    // The second activation kept the same timer but was still reported, hence two times true
    // before the end.
    EXPECT_EQ(changes, (std::vector{true, true, false}));

    boosts.ActivateBoost(&data, {});
    // Has the same boost but no knowledge of its own of the activation; InitializeAsync() has to
    // find the running timer.
    TimedGlobalGameplayBoostService afterRestart({&data});
    changes.clear();
    afterRestart.OnActivationStatusChanged.Add(
        [&](const auto&, bool isActive, std::optional<Vec2>) { changes.push_back(isActive); });
    afterRestart.InitializeAsync().Forget();
    afterRestart.TryGetTimer(&data)->Complete();
    // Both services listen to the one timer and write into the same list, so its completion is
    // noted twice. Taking the timer over must not be reported as a new activation.
    EXPECT_EQ(changes, (std::vector{false, false})) << "of both services";

    boosts.ActivateBoost(&data, {});
    GetData<TimerSave>()->NewTimers.clear();  // as if another account is loaded
    // The timers are rebuilt from the emptied save, so the boost started just before must be gone
    // from the service too.
    BaseGameContext::Get<TimerManager>()->LoadTimers();
    EXPECT_FALSE(boosts.TryGetTimer(&data));
}

}  // namespace
}  // namespace ombrik
