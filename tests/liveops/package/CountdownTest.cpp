/*
 * Moves the fixture's clock towards the end of an offer and compares the text that Countdown
 * writes on a sample badge, then checks when the countdown is visible at all.
 */
#include "liveops/package/Countdown.h"

#include "liveops/conditions/Conditions.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "tests/liveops/offers/Offers.h"

namespace ombrik::Tesker {
namespace {

using CountdownTest = OffersTest;

TEST_F(CountdownTest, SaysHowLongAnOfferIsThere) {
    const DateTime end = now + TimeSpan::FromDays(3);
    const auto badge = Instantiate(Assets::Load<SceneObject>("liveops/sample/Badge"));
    const auto countdown = badge->GetComponentInChildren<Countdown>();
    countdown->Init(true, std::make_shared<TimeConditions>(EntityType::Feature, now, end, std::nullopt,
                                                           std::vector<DayOfWeek>()));
    // Changes the time that the replaced clock returns and calls Update directly, so no frame has
    // to pass.
    const auto textAt = [&](double secondsLeft) {
        now = end - TimeSpan::FromSeconds(secondsLeft);
        countdown->Update();
        return countdown->Owner()->GetComponent<Text>()->GetText();
    };
    // Above 86400 seconds days are written, above 43200 hours, and from there on a clock; the
    // limits themselves belong to the smaller unit.
    EXPECT_EQ(textAt(86401), "1 D");
    EXPECT_EQ(textAt(86400), "24 H");
    EXPECT_EQ(textAt(43201), "12 H");
    EXPECT_EQ(textAt(43200), "12:00:00");
    EXPECT_EQ(textAt(61), "01:01");
    // Parts of a second are dropped, so the text is already 00:00 while the offer still runs.
    EXPECT_EQ(textAt(0.5), "00:00");
    EXPECT_FALSE(countdown->IsOver());
    EXPECT_EQ(textAt(0), "Last chance");
    EXPECT_TRUE(countdown->IsOver());

    const auto isShown = [&](std::vector<DayOfWeek> days) {
        countdown->Init(true, std::make_shared<TimeConditions>(EntityType::Feature, now, DateTime(),
                                                               std::nullopt, std::move(days)));
        return countdown->Owner()->IsActive();
    };
    EXPECT_FALSE(isShown({})) << "it never ends";
    // A list of weekdays gives an end to count to even without an end date.
    EXPECT_TRUE(isShown({now.DayOfWeek()}));
}

}  // namespace
}  // namespace ombrik::Tesker
