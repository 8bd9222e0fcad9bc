#pragma once

#include <cstdint>
#include <string_view>

#include "platform/data/Enumeration.h"

namespace ombrik {

// The number that stands for a name, in every build the same.
constexpr int StableHash(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    return static_cast<int>(hash);
}

// What a report is about, and what a quest asks for.
struct QuestGoalTypeTag {
    constexpr explicit QuestGoalTypeTag(std::string_view name) : id(StableHash(name)) {}
    constexpr int Tag() const { return id; }

    int id;
};

// Everything that quests can ask for; what reports it stands in ActivityService.cpp.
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

// The targets of RepeatAction. Those below 0 are no kinds of their own: -1 takes every action.
DESCRIBED_ENUM(QuestGoalActionType, ReRoll = 1, MergeGears, PlaceGears, EarnStars, UnlockGears, ClaimFreebie,
               LaunchTheGame = -1, PlayDayInARow = -2)

DESCRIBED_ENUM(QuestGoalCollectableType, CoinCurrency, BlueCurrency, GreenCurrency, GemsCurrency, Any = -1)

// Where a quest's button leads.
DESCRIBED_ENUM(CTAType, Menu, Deck, Skill, Summon, Boss, Shop, Blessings)

DESCRIBED_ENUM(QuestGroupType, Daily, Weekly)

}  // namespace ombrik
