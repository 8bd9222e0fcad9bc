/*
 * Checks how a level number that runs on without end is mapped to a chapter and a level in it, and
 * back. The fixture swaps the campaign's chapters for three empty ones of known length, so the
 * expected numbers follow from their sizes alone.
 */
#include "run/generation/ChaptersProgressionSettings.h"

#include "platform/content/Assets.h"
#include "run/generation/ProgressService.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::Pair;

class ChaptersProgressionSettingsTest : public GameTest {
protected:
    // Chapters of 5, 10 and 5 levels make a round of 20. The fields are initialised before this
    // body runs, so the real chapters have been set aside by then.
    ChaptersProgressionSettingsTest() {
        for (const int levels : {5, 10, 5}) {
            const auto chapter = Assets::Create<ChapterSettings>();
            chapter->Levels.resize(levels);
            campaign->Chapters.push_back(chapter);
        }
    }
    ~ChaptersProgressionSettingsTest() override { campaign->Chapters = authored; }

    Ref<ProgressService> progress = BaseGameContext::Get<ProgressService>();
    Ref<ChaptersProgressionSettings> campaign = progress->ProgressionSettings();
    std::vector<Ref<ChapterSettings>> authored = std::exchange(campaign->Chapters, {});
};

TEST_F(ChaptersProgressionSettingsTest, CountsLevelsOverAllChaptersAndBeginsAnew) {
    EXPECT_EQ(campaign->NormalizeLevelIndex(23), 3);
    EXPECT_EQ(campaign->NormalizeLevelIndex(-1), 19);
    // 27 - 20 leaves 7, and 7 - 5 is level 2 of chapter 1. Counted over the rounds that chapter is
    // 3 + 1 = 4.
    EXPECT_THAT(campaign->RetrieveChapterAndLevelFrom(27), Pair(1, 2));
    EXPECT_EQ(campaign->RetrieveChapterValue(27), 4);
    EXPECT_EQ(campaign->GetWorldIndexForLevel(4), 0);
    EXPECT_EQ(campaign->GetWorldIndexForLevel(20), 3);
    EXPECT_EQ(campaign->GetIndexForChapter(1, 2), 7);
    // A chapter beyond the last one is not wrapped here but gives the total number of levels.
    EXPECT_EQ(campaign->GetIndexForChapter(5, 0), 20);
    EXPECT_EQ(progress->GetIndex(4, 2), 27);
    EXPECT_THAT(progress->GetIndex(27), Pair(1, 2));
    // Chapter 3 is chapter 0 of the next round and has levels 0 to 4 only.
    EXPECT_THROW(progress->GetIndex(3, 5), OutOfRangeError);
}

TEST_F(ChaptersProgressionSettingsTest, ACampaignWithoutLevelsIsHarmless) {
    campaign->Chapters = {Assets::Create<ChapterSettings>()};
    EXPECT_EQ(campaign->GetWorldIndexForLevel(7), 0);
    EXPECT_THAT(campaign->RetrieveChapterAndLevelFrom(7), Pair(0, 0));
    EXPECT_THROW(progress->GetIndex(0, 0), OutOfRangeError);
    EXPECT_THROW(progress->GetIndex(0), OutOfRangeError);
}

}  // namespace
}  // namespace ombrik
