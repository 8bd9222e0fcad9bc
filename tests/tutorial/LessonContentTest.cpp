#include <gtest/gtest.h>

#include <set>

#include "platform/content/Assets.h"
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystemSO.h"

namespace ombrik {
namespace {

// Whoever is killed after a gift gets it once more, unless the lesson remembers it at once. The others count what is there.
TEST(LessonContentTest, EachGiftIsRememberedAtOnce) {
    Engine::Reset();
    const std::set<std::string_view> gifts{"AddCurrency", "AddGearsToInventory", "AddPendingRewards"};
    for (const char* list : {"tutorial/Lessons", "tutorial/LessonsOfVariant"}) {
        for (const auto& lesson : Assets::Load<TutorialSystemSO>(list)->Tutorials()) {
            if (lesson->Version >= "1.0") continue;  // begins anew, whatever happens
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

}  // namespace
}  // namespace ombrik
