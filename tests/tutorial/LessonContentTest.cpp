#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "platform/content/Assets.h"
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystemSO.h"

namespace ombrik {
namespace {

// If the game is killed after a gift, the lesson gives it again, unless its progress is saved at once. Steps
// that aren't listed here count what the player already has.
TEST(LessonContentTest, EachGiftIsRememberedAtOnce) {
    Engine::Reset();
    const std::set<std::string_view> gifts{"AddCurrency", "AddGearsToInventory", "AddPendingRewards"};
    for (const char* list : {"tutorial/Lessons", "tutorial/LessonsOfVariant"}) {
        for (const auto& lesson : Assets::Load<TutorialSystemSO>(list)->Tutorials()) {
            if (lesson->Version >= "1.0") continue;  // such a lesson always starts from its beginning
            bool isOwed = false;
            for (const auto& step : lesson->Steps()) {
                const auto name = step->GetType().Name();
                const bool isGift = gifts.contains(name);
                if (isOwed && !isGift && name != "GiveEnoughCurrencyForGearUpgrade")
                    EXPECT_EQ(name, "Checkpoint") << NameOf(lesson->Id);
                isOwed = isGift || (isOwed && name == "GiveEnoughCurrencyForGearUpgrade");
            }
            EXPECT_FALSE(isOwed) << NameOf(lesson->Id);
        }
    }
}

// A lesson that continues after a restart begins on the home page, where the lobby presents its news first.
TEST(LessonContentTest, ALessonThatGoesOnWaitsForTheLobby) {
    Engine::Reset();
    for (const char* list : {"tutorial/Lessons", "tutorial/LessonsOfVariant"}) {
        for (const auto& lesson : Assets::Load<TutorialSystemSO>(list)->Tutorials()) {
            const auto& steps = lesson->Steps();
            for (auto step = steps.begin(); step != steps.end(); ++step) {
                if ((*step)->GetType().Name() != "Checkpoint") continue;
                const auto next =
                    std::find_if(step + 1, steps.end(), [](const auto& each) { return !each->IsSkippable; });
                if (next == steps.end() || (*next)->GetType().Name() == "EnableUIInteraction") continue;
                EXPECT_EQ((*next)->GetType().Name(), "WaitForGameState") << NameOf(lesson->Id);
            }
        }
    }
}

}  // namespace
}  // namespace ombrik
