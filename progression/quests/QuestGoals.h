#pragma once

#include <string_view>

#include "platform/data/Enumeration.h"
#include "platform/data/StableHash.h"

namespace ombrik {

// The goal of a quest, or the kind of progress that is reported.
struct QuestGoalTypeTag {
    constexpr explicit QuestGoalTypeTag(std::string_view name) : id(StableHash(name)) {}
    constexpr int Tag() const { return id; }

    int id;
};

// All goals. QuestCounting.cpp reports the progress; content can't use what `UncountedQuestGoals` lists.
// clang-format off
#define OMBRIK_QUEST_GOALS(GOAL) \
    GOAL(WinWithoutDamage) GOAL(WinUsingOnlyGear1Speed) GOAL(WinUsingOnlyGear2Speed) GOAL(LevelsWonInARow) \
    GOAL(ChestOpen) GOAL(DailyQuestCompleted) GOAL(MiniBossDestroyed) GOAL(ItemCollect) GOAL(ItemConsume) \
    GOAL(LevelsWon) GOAL(LevelUnlock) GOAL(EntitySpawn) GOAL(EntityUpgrade) GOAL(EntityDestroy) \
    GOAL(RepeatAction) GOAL(WaveFinished) GOAL(EntityDestroyBossLevel) GOAL(WatchRV) GOAL(SkillTreeUpgrade) \
    GOAL(GearSummoned) GOAL(CommonGearSummoned) GOAL(UncommonGearSummoned) GOAL(RareGearSummoned) \
    GOAL(EpicGearSummoned) GOAL(LegendaryGearSummoned) GOAL(x10Used) GOAL(ActivateBlessing) \
    GOAL(MissionCompleted) GOAL(GearLevelUp) GOAL(GearRankUp) GOAL(GearSacrifice) GOAL(DummySacrifice) \
    GOAL(Revive)
// clang-format on

struct QuestGoalType {
#define OMBRIK_GOAL(Name) static constexpr QuestGoalTypeTag Name{#Name};
    OMBRIK_QUEST_GOALS(OMBRIK_GOAL)
#undef OMBRIK_GOAL
};

// The targets of the goal RepeatAction. -1 accepts every action.
DESCRIBED_ENUM(QuestGoalActionType, PlayDayInARow = -2, LaunchTheGame, ReRoll = 1, MergeGears, PlaceGears,
               EarnStars, UnlockGears, ClaimFreebie)

DESCRIBED_ENUM(QuestGoalCollectableType, Any = -1, CoinCurrency, BlueCurrency, GreenCurrency, GemsCurrency)

// Goals that can be narrowed down to a banner or to bosses.
inline constexpr std::string_view QuestGoalsWithId[] = {
    "GearSummoned",     "x10Used",          "CommonGearSummoned",    "UncommonGearSummoned",
    "RareGearSummoned", "EpicGearSummoned", "LegendaryGearSummoned", "LevelsWon"};

// Goals and targets for which nothing reports progress. LaunchTheGame stands for every action, and would count all.
inline constexpr std::string_view UncountedQuestGoals[] = {"-none-",
                                                           "WinWithoutDamage",
                                                           "WinUsingOnlyGear1Speed",
                                                           "WinUsingOnlyGear2Speed",
                                                           "LevelUnlock",
                                                           "EntityUpgrade",
                                                           "EarnStars",
                                                           "UnlockGears",
                                                           "LaunchTheGame",
                                                           "Boss",
                                                           "Boomerang",
                                                           "Rock",
                                                           "Troop"};

// The page that a quest's button opens.
DESCRIBED_ENUM(CTAType, Menu, Deck, Skill, Summon, Boss, Shop, Blessings)

DESCRIBED_ENUM(QuestGroupType, Daily, Weekly)

}  // namespace ombrik
