/*
 * Converts between one index over all levels and a chapter with a level in it, by walking the
 * chapters and adding or subtracting their level counts. OnLoaded refuses an empty campaign and
 * chapters without levels, so the checks for a total of 0 matter only for settings that haven't
 * passed it.
 */
#include "run/generation/ChaptersProgressionSettings.h"

#include <fmt/format.h>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ChaptersProgressionSettings, ProgressionName, Chapters)

void ChaptersProgressionSettings::OnLoaded() {
    if (Chapters.empty()) throw JsonError("chapters: there is nothing to play");
    for (const auto& chapter : Chapters) {
        if (chapter->LevelCount() == 0)
            throw JsonError(fmt::format("chapters: {} has no levels", chapter->Name()));
    }
}

int ChaptersProgressionSettings::TotalLevels() const { return GetIndexForChapter(TotalChapters(), 0); }

Ref<ChapterSettings> ChaptersProgressionSettings::TryGetChapterSettings(int chapter) const {
    return chapter >= 0 && chapter < TotalChapters() ? Chapters[chapter] : nullptr;
}

int ChaptersProgressionSettings::NormalizeLevelIndex(int levelIndex) const {
    const int total = TotalLevels();
    // The remainder of a negative number is negative in C++, hence the second step. With 8 levels,
    // -1 gives 7 and 13 gives 5.
    return total == 0 ? 0 : (levelIndex % total + total) % total;
}

// With chapters of 3 and 5 levels, chapter 1 and level 2 give 5. A chapter past the end gives the
// total of 8 and ignores the level, which TotalLevels relies on.
int ChaptersProgressionSettings::GetIndexForChapter(int chapter, int level) const {
    int index = 0;
    for (int before = 0; before < chapter; ++before) {
        if (before == TotalChapters()) return index;
        index += Chapters[before]->LevelCount();
    }
    return chapter < TotalChapters() ? index + level : index;
}

std::pair<int, int> ChaptersProgressionSettings::RetrieveChapterAndLevelFrom(int levelIndex) const {
    int level = NormalizeLevelIndex(levelIndex);
    for (int chapter = 0; chapter < TotalChapters(); ++chapter) {
        if (level < Chapters[chapter]->LevelCount()) return {chapter, level};
        level -= Chapters[chapter]->LevelCount();
    }
    return {0, 0};
}

int ChaptersProgressionSettings::RetrieveChapterValue(int levelIndex) const {
    const int total = TotalLevels();
    if (total == 0) return 0;
    // With the same 3 and 5 levels, index 13 is in round 1 and at level 5 of that round, which is
    // in chapter 1, so the result is 1 * 2 + 1 = 3.
    return levelIndex / total * TotalChapters() + RetrieveChapterAndLevelFrom(levelIndex).first;
}

}  // namespace ombrik
