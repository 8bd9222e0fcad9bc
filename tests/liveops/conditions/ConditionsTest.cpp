/*
 * Tests the conditions that decide whether an offer may appear: time windows, counts of shows,
 * pauses after a purchase, the wheel's daily limit and operators made from tags. Offers are built
 * from small pieces of JSON, and the tests move the fixture's "now" to reach the edges of a
 * window. Building the same offer again stands for a restart, since its state is kept under its
 * ID. The last test covers PersistentData, the store of named values that the operators read.
 */
#include "liveops/conditions/Conditions.h"

#include "liveops/conditions/OperatorFactory.h"
#include "liveops/conditions/Operators.h"
#include "liveops/offers/Feature.h"
#include "liveops/package/PersistentData.h"
#include "platform/data/JsonReader.h"
#include "tests/liveops/offers/Offers.h"

namespace ombrik::Tesker {
namespace {

class ConditionsTest : public OffersTest {
protected:
    // A free offer that is valid when these conditions hold.
    static std::shared_ptr<Offer> With(const std::string& conditions) {
        // The ID is the same for each offer made here, so a later one in the same test continues
        // with the stored state of an earlier one.
        auto offer = std::make_shared<Tesker::Offer>();
        offer->Id = "offer";
        offer->Triggers = {"t"};
        ReadJson<Conditions>(conditions).ToConditions(*offer, EntityType::Feature);
        return offer;
    }
    static TimeSpan Hours(double hours) { return TimeSpan::FromHours(hours); }
};

TEST_F(ConditionsTest, AnOfferIsThereInItsTimeWindowsAndKnowsTheirEnd) {
    struct Case {
        const char* Conditions;
        DateTime At;
        bool IsActive;
        const char* Remaining;
    };
    // The weekday may be a name or a number, where 0 is Sunday. An end of "23:59" covers the whole
    // last minute, so neighbouring days join into one window.
    constexpr const char* weekend =
        R"({"startDate": "2025-01-01T00:00:00Z", "activeTime": {"from": "00:00", "to": "23:59"}, "day": ["Friday", "Saturday", 0]})";
    constexpr const char* evening =
        R"({"startDate": "2025-01-01T00:00:00Z", "activeTime": {"from": "18:00", "to": "23:58"}})";
    // 6 June 2025 is a Friday, so at midnight 2 days and 23:59:59 remain until Sunday's last
    // second. The evening window ends at 23:58 sharp: 05:58:00 remain at 18:00, and at 23:58 it is
    // closed. Where an end date falls within the day, it cuts the window short: from 10:00 until
    // 12:00 two hours remain, not eight.
    const Case cases[] = {
        {weekend, DateTime(2025, 6, 6), true, "2.23:59:59"},
        {weekend, DateTime(2025, 6, 7, 10), true, "1.13:59:59"},
        {weekend, DateTime(2025, 6, 8, 23, 59, 59), true, "00:00:00"},
        {weekend, DateTime(2025, 6, 9), false, "00:00:00"},
        {evening, DateTime(2025, 6, 4, 17, 59), false, "00:00:00"},
        {evening, DateTime(2025, 6, 4, 18), true, "05:58:00"},
        {evening, DateTime(2025, 6, 4, 23, 58), false, "00:00:00"},
        {R"({"endDate": "2025-06-05T00:00:00Z"})", DateTime(2025, 6, 4, 12), true, "12:00:00"},
        {R"({"endDate": "2025-06-05T00:00:00Z"})", DateTime(2025, 6, 5), false, "00:00:00"},
        {R"({"endDate": "2025-06-07T12:00:00Z", "day": ["Saturday"]})", DateTime(2025, 6, 7, 10), true,
         "02:00:00"},
        {R"({"endDate": "2025-06-07T12:00:00Z", "activeTime": {"from": "09:00", "to": "18:00"}})",
         DateTime(2025, 6, 7, 10), true, "02:00:00"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Conditions + each.At.ToIso());
        const auto time = With(each.Conditions)->GetCondition<TimeConditions>();
        EXPECT_EQ(time->IsActive(each.At), each.IsActive);
        EXPECT_EQ(time->GetRemainingTime(each.At).ToText(), each.Remaining);
    }
    // On the first of several days in a row, the end of the last day is known.
    const auto time = With(weekend)->GetCondition<TimeConditions>();
    // Thursday is not yet one of the days, but the span already reaches to the end of Sunday: 3
    // days and 03:59:59 from 20:00.
    const DateTime thursday(2025, 6, 5, 20);
    EXPECT_EQ(thursday + time->GetRemainingTimeOfConsecutiveDays(thursday), DateTime(2025, 6, 8, 23, 59, 59));
}

// The 30 minutes count from the moment of showing. The edge belongs to the window: usable after
// exactly 30 minutes, over one second later.
TEST_F(ConditionsTest, ARelativeWindowBeginsWhenItIsShown) {
    constexpr const char* halfAnHour =
        R"({"startDate": "2025-01-01T00:00:00Z", "activeTime": {"type": "Relative", "from": "00:00", "to": "23:59", "duration": 30}})";
    auto offer = With(halfAnHour);
    EXPECT_TRUE(offer->TryTrigger("t", false));
    offer->SetStatus(FeatureStatus::Shown);
    now = now + TimeSpan::FromMinutes(30);
    offer = With(halfAnHour);  // still after a restart
    EXPECT_TRUE(offer->CanUse());
    now = now + TimeSpan::FromSeconds(1);
    EXPECT_FALSE(offer->CanUse());
    EXPECT_THAT(offer->ErrorMessage(), testing::StartsWith("Activation time is over"));
}

TEST_F(ConditionsTest, CountsShowsAndTries) {
    // A frequency of 2 lets every second try through, beginning with the first; a capping of 2
    // allows two shows until a day has passed.
    const auto offer = With(R"({"capping": 2, "frequency": 2})");
    const auto show = [&] {
        if (!offer->TryTrigger("t", false)) return false;
        offer->SetStatus(FeatureStatus::Shown);
        offer->SetStatus(FeatureStatus::Closed);
        return true;
    };
    EXPECT_TRUE(show());
    EXPECT_FALSE(show());
    EXPECT_EQ(offer->ErrorMessage(), "Frequency reached - Attempt / frequency : 1 / 1");
    EXPECT_TRUE(show());
    // Uses up the try that the frequency would refuse anyway. By the frequency alone the fifth
    // would be shown again, so its refusal has to come from the capping, as the message confirms.
    show();
    EXPECT_FALSE(show());
    EXPECT_EQ(offer->ErrorMessage(), "Capping reached - triggers/max : 2 / 2");
    now = now + Hours(24);
    EXPECT_TRUE(show());
}

TEST_F(ConditionsTest, PausesAfterAPurchase) {
    auto offer = With(R"({"cooldownAfterPurchaseInHours": 24, "purchaseLimit": 1})");
    offer->SetStatus(FeatureStatus::PurchaseRewarded);
    // One minute short of a day is 23 + 59/60 hours, which the message rounds to 23.983.
    now = now + Hours(24) - TimeSpan::FromMinutes(1);
    offer = With(R"({"cooldownAfterPurchaseInHours": 24, "purchaseLimit": 1})");
    EXPECT_FALSE(offer->CanUse());
    EXPECT_EQ(offer->ErrorMessage(), "Still in cooldown: 23.983/24 hours");
    EXPECT_TRUE(offer->CanUse(ConditionFlags::Purchase | ConditionFlags::Time));
    now = now + TimeSpan::FromMinutes(1);
    EXPECT_TRUE(offer->CanUse());
    // The purchase now lies a year in the future. Without regard for that, the pause would last
    // until the clock had caught up.
    now = now - Hours(24 * 365);
    EXPECT_TRUE(offer->CanUse()) << "the clock was a year ahead";
    EXPECT_FALSE(offer->AddCondition(std::make_shared<PurchaseConditions>(EntityType::Feature, 1, 1)));
}

TEST_F(ConditionsTest, AWheelWaitsUntilMidnight) {
    const auto limit = std::make_shared<SpinConditions>(EntityType::Feature);
    int resets = 0;
    limit->CooldownOver.Add([&] { ++resets; });
    limit->LinkToId("wheel");
    limit->OnStatusChanged(std::string(SpinStatus::SpinLimitedReached), nullptr);
    EXPECT_FALSE(limit->CanUse());
    now = DateTime(2025, 6, 5);
    EXPECT_TRUE(limit->CanUse());
    // Asked twice on purpose: the end of the pause must be announced once, not with each question.
    EXPECT_TRUE(limit->CanUse());
    EXPECT_EQ(resets, 1);
}

TEST_F(ConditionsTest, TagsBecomeOperators) {
    OperatorFactory factory;
    factory.Register([](const std::string& name) -> std::shared_ptr<IOperator> {
        if (name == "Frequency") return std::make_shared<FrequencyOperator>();
        if (name == "PurchaseLimit") return std::make_shared<PurchaseLimitOperator>();
        if (name == "Time") return std::make_shared<TimeOperator>();
        return nullptr;
    });
    PersistentData blackboard("board");
    // Names are trimmed and compared without regard to case, so "$limit" in a tag finds this
    // value.
    blackboard.Set(" Limit ", 5);
    struct Case {
        const char* Tag;
        bool IsMade;
    };
    // Refused are wrong numbers of parameters, values out of range, unknown names and variables,
    // and broken brackets. Zero is allowed for PurchaseLimit but not for Frequency. A daily window
    // must be shorter than a day, and it takes no weekday; one that doesn't repeat takes no last
    // date.
    const Case cases[] = {
        {"Frequency(3,5)", true},
        {" Frequency ( 3 , $limit )", true},
        {"Frequency(3)", false},
        {"Frequency(0,5)", false},
        {"Frequency(many,5)", false},
        {"Frequency(3,$missing)", false},
        {"(3,5)", false},
        {"Frequency(3,5", false},
        {"Moon(3,5)", false},
        {"AppearAt:1|4", false},
        {"PurchaseLimit(0,2)", true},
        {"Time(2025-06-02T10:00:00,2025-06-02T12:00:00,Weekly,1,,)", true},
        {"Time(2025-06-02T10:00:00,2025-06-02T12:00:00,None,1,,)", true},
        {"Time(2025-06-02T10:00:00,2025-06-03T10:00:00,Daily,1,,)", false},
        {"Time(2025-06-02T10:00:00,2025-06-02T12:00:00,Daily,1,Monday,)", false},
        {"Time(2025-06-02T10:00:00,2025-06-02T12:00:00,None,1,,2025-06-02)", false},
        {"Time(2025-06-02T10:00:00,2025-06-02T12:00:00)", false},
    };
    for (const Case& each : cases)
        EXPECT_EQ(bool(factory.CreateOperator(each.Tag, &blackboard)), each.IsMade) << each.Tag;
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Operator Frequency requires 2 parameters, but got 1."));

    // Picks the weekly case by its position, so a case inserted before it would shift the index. 2
    // June 2025 is a Monday and so is the 16th; the window from 10:00 to 12:00 is open at 11:00
    // and closed at 12:00.
    const auto monday = factory.CreateOperator(cases[11].Tag, &blackboard);
    now = DateTime(2025, 6, 16, 11);
    EXPECT_TRUE(monday->Evaluate(&blackboard));
    now = DateTime(2025, 6, 16, 12);
    EXPECT_FALSE(monday->Evaluate(&blackboard));

    // The raw string needs its own delimiter, because the tag contains a closing bracket followed
    // by a quotation mark, which would end a plain one.
    const auto offer = With(R"x({"tags": ["Frequency(3,5)"]})x");
    factory.Process(offer);
    EXPECT_TRUE(offer->CanUse());
    offer->Blackboard().Set("triggerCount", 5);
    EXPECT_FALSE(offer->CanUse());
    EXPECT_EQ(offer->ErrorMessage(), "Frequency did not pass with message:\nCapping reached: 5/5");
}

TEST_F(ConditionsTest, ABlackboardKeepsWhatItIsTold) {
    {
        PersistentData board("board");
        board.Set("  LastTimeShown ", now);
        board.Set("Count", 3);
        board.Set("Gone", true);
        board.Remove(" GONE");
        // Lets a frame pass between the writes, so both a value set before it and one set just
        // before destruction have to be found again.
        Engine::Step(0.1);
        board.Set("text", "soon");
    }
    const PersistentData board("board");
    EXPECT_EQ(board.Get<DateTime>("lasttimeshown"), now);
    EXPECT_EQ(board.Get<int>("count"), 3);
    EXPECT_FALSE(board.HasKey("gone"));
    // Text that is no number reads as 0 and logs one exception instead of throwing it to the
    // caller.
    EXPECT_EQ(board.Get<int>("text"), 0);
    EXPECT_EQ(log.Messages(LogLevel::Exception).size(), 1u);

    Files::Write("liveops/damaged.json", "{\"a\": ");
    EXPECT_TRUE(PersistentData("damaged").GetAll().empty());
}

}  // namespace
}  // namespace ombrik::Tesker
