#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/content/Asset.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

// The campaign: chapters and their levels in the order of play. A level index counts levels over all
// chapters; after the last one the campaign begins anew.
class ChaptersProgressionSettings : public Asset {
    DESCRIBED_CLASS(ChaptersProgressionSettings, Asset)

public:
    std::string ProgressionName;
    std::vector<Ref<ChapterSettings>> Chapters;

    int TotalChapters() const { return static_cast<int>(Chapters.size()); }
    int TotalLevels() const;
    Ref<ChapterSettings> TryGetChapterSettings(int chapter) const;  // null when there is none

    void OnLoaded() override;

    // These return 0 if there are no levels.
    int NormalizeLevelIndex(int levelIndex) const;
    int GetIndexForChapter(int chapter, int level) const;
    // The chapter and the level in it. In later rounds of the campaign they are those of the first round.
    std::pair<int, int> RetrieveChapterAndLevelFrom(int levelIndex) const;
    // The chapter, counted on through all rounds of the campaign.
    int RetrieveChapterValue(int levelIndex) const;
    int GetWorldIndexForLevel(int levelIndex) const {
        return levelIndex < 0 ? 0 : RetrieveChapterValue(levelIndex);
    }
};

}  // namespace ombrik
