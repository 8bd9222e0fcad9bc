/*
 * Keeps the table of how many won levels each lesson needs and derives from it which lessons a
 * player gets, in what order, and which are left for one who had none. Remote configuration picks
 * the variant of the first lesson and the asset with the steps, so functions that read it need a
 * running game; `LevelOf`, `WithLevel` and `Named` don't. `MarkAsLearnt` writes progress into the
 * saved record, while `HasLearnt` asks the running `TutorialSystem`.
 */
#include "playtest/lessons/LessonPlan.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/data/Enumeration.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialSystemSO.h"

namespace ombrik::LessonPlan {

namespace {

Ref<TutorialSystemSO> Lessons() {
    return Assets::Load<TutorialSystemSO>(GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled
                                              ? "tutorial/LessonsOfVariant"
                                              : "tutorial/Lessons");
}

// Ordered by the id, not by the level. It also holds lessons that one player never gets together,
// like the three variants for level 0, so `WithLevel` returns more than `OfNewPlayer`.
const std::map<TutorialId, int> Levels{{TutorialId::Core, 0},
                                       {TutorialId::FtueLevel1Redesign, 0},
                                       {TutorialId::FtueLevel1Simplified, 0},
                                       {TutorialId::Deck, 1},
                                       {TutorialId::Summon, 2},
                                       {TutorialId::LevelUp, 2},
                                       {TutorialId::SkillTree, 3},
                                       {TutorialId::Dummy, 3},
                                       {TutorialId::Shop, 4},
                                       {TutorialId::IAPChainOffers, 4},
                                       {TutorialId::Blessings, 5},
                                       {TutorialId::QuestUnlock, 6},
                                       {TutorialId::Quests, 6},
                                       {TutorialId::DailyChest_Preset, 6},
                                       {TutorialId::DailyChest, 7},
                                       {TutorialId::SpecialSummon, 9},
                                       {TutorialId::MainBattlePassInfo, 10},
                                       {TutorialId::BossUnlock, 12}};  // once he is strong enough

}  // namespace

int LevelOf(TutorialId id) {
    const auto found = Levels.find(id);
    // 1000 is above the levels in the table, so `MarkAsLearnt` with a level like 12 passes over a
    // lesson that isn't in it.
    return found == Levels.end() ? 1000 : found->second;
}

std::vector<TutorialId> WithLevel() {
    std::vector<TutorialId> lessons;
    for (const auto& [lesson, level] : Levels) lessons.push_back(lesson);
    return lessons;
}

std::vector<TutorialId> OfNewPlayer() {
    using enum TutorialId;
    const auto redesign = GetRemoteConfiguration<ABTestingFTUELevel1Redesign>();
    // The variant only counts while the redesign is enabled, and any name but "Simplified" means
    // the full redesign.
    const TutorialId first = !redesign->Enable                   ? Core
                             : redesign->Variant == "Simplified" ? FtueLevel1Simplified
                                                                 : FtueLevel1Redesign;
    std::vector lessons{first,      Deck,
                        Summon,     LevelUp,
                        SkillTree,  Dummy,
                        Shop,       QuestUnlock,
                        Quests,     DailyChest_Preset,
                        DailyChest, SpecialSummon,
                        BossUnlock, MainBattlePassInfo};
    if (GetRemoteConfiguration<ABTestingFTUE>()->BlessingsActive) lessons.push_back(Blessings);
    // Has to be stable: lessons of the same level keep the order above, such as Summon before
    // LevelUp at 2. Blessings, though added at the end, moves to its place between Shop (4) and
    // QuestUnlock (6).
    std::ranges::stable_sort(lessons, {}, LevelOf);
    return lessons;
}

std::vector<TutorialId> OfUntaught(int level) {
    auto lessons = OfNewPlayer();
    std::erase_if(lessons, [level](TutorialId id) {
        const int due = LevelOf(id);
        // With 4 won levels, Deck, Summon, LevelUp, SkillTree, Dummy and Shop are left. Lessons of
        // level 0 belong to the very first run, which such a player has behind him.
        return due == 0 || due > level || id == TutorialId::DailyChest_Preset;
    });
    return lessons;
}

std::vector<TutorialId> Named(const std::vector<std::string>& names) {
    std::vector<TutorialId> lessons;
    for (const std::string& name : names) {
        const auto id = EnumFromName<TutorialId>(name);
        // Unknown names raise an Error instead of being skipped, so the result matches `names`
        // index by index. `PlayNewcomer` relies on that when it pairs lessons with `Stops`.
        if (!id) throw Error(fmt::format("There is no lesson {}.", name));
        lessons.push_back(*id);
    }
    return lessons;
}

bool IsListed(TutorialId id) {
    const auto lesson = Lessons()->GetTutorial(id);
    // A lesson without steps counts as not listed, so `HasLearnt` is false for it, too.
    return lesson && lesson->StepsLength() > 0;
}

bool HasLearnt(TutorialId id) {
    const auto lessons = TutorialSystem::Instance();
    return IsListed(id) && lessons && lessons->IsTutorialCompleted(id);
}

void MarkAsLearnt(int level, const std::vector<TutorialId>& missing) {
    const auto save = GetData<TutorialData>();
    for (const auto& lesson : Lessons()->Tutorials()) {
        // `missing` wins over the level: a lesson named there stays unlearnt even if it is long
        // due.
        if (LevelOf(lesson->Id) > level || std::ranges::find(missing, lesson->Id) != missing.end()) continue;
        // The number of steps is one past the index of the last step, so no step is left to show.
        save->Tutorials[lesson->Id] = lesson->StepsLength();
        save->CompletedVersions[lesson->Id] = lesson->Version;
    }
    save->Save();
}

}  // namespace ombrik::LessonPlan
