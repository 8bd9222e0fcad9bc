#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// Saves know the tutorials by these names. No lesson has the last two, but older saves do.
DESCRIBED_ENUM(TutorialId, Core, Summon, Deck, LevelUp, SkillTree, Dummy, Quests, Shop, AddDummy, Blessings,
               StarterPack, SummonBundles, GearPack, Foreshadow, Offers, DailyChest, BlessingsReveal_Speed,
               BlessingsReveal_Health, BlessingsReveal_Currency, DailyChest_Preset, PlayAnotherLevel,
               SpecialSummon, QuestUnlock, HintBlessings, BossUnlock, IAPRankUp, IAPChainOffers,
               FrostGearUnlock, BoneArcherGearUnlock, GrenadeGearUnlock, BoneArcherPrewarm, FrostPrewarm,
               GrenadePrewarm, GXPMigration, SpeedUp, PowerLoss, MainBattlePassInfo, SkeletonCounterHint,
               FtueLevel1Redesign, FtueLevel1Simplified, FtueLevel1New, FtueLevel1Power, EnemyGotPast,
               EnemyKeep)

}  // namespace ombrik
