/*
 * Tests the service that runs chains of items one after the other. Each item's name decides how it
 * behaves, and a shared list records its start, its updates, its disposal and the end of the
 * chain. The tests compare that list for chains that end at once, fail, contain null or are
 * cancelled.
 */
#include "framework/sequences/SequenceService.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A bare name is a start, "~" an update and "/" a disposal; "over" comes from the callback at the
// end of a chain.
std::vector<std::string> steps;

// Its name decides what it does: "now" ends at once, "wait" never ends, "fail" raises an error.
class Item : public SequenceItem {
public:
    using SequenceItem::SequenceItem;
    Task<> StartAsync() override {
        steps.push_back(Name());
        if (Name() == "fail") throw Error("broken");
        // The delay is far longer than any test, so only the cancellation token can end it.
        if (Name() == "wait") co_await tasks::Delay(1e9, Cancellation);
    }
    void Dispose() override { steps.push_back("/" + Name()); }
    void Update(float) override { steps.push_back("~" + Name()); }
};

class SequenceServiceTest : public testing::Test {
protected:
    SequenceServiceTest() {
        Engine::Reset();
        steps.clear();
    }
    ~SequenceServiceTest() override { Engine::Reset(); }
    std::shared_ptr<SequenceRunner> Start(const std::vector<std::string>& names) {
        std::vector<std::shared_ptr<SequenceItem>> items;
        // An empty name puts a null entry into the chain.
        for (const auto& name : names) items.push_back(name.empty() ? nullptr : std::make_shared<Item>(name));
        auto runner = std::make_shared<SequenceRunner>(items, "chain", [] { steps.push_back("over"); });
        service.StartNewSequence(runner);
        return runner;
    }
    SequenceService service;
};

TEST_F(SequenceServiceTest, InstantSequencesAreOverWhenTheCallReturns) {
    Start({});
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre("over"));
    LogCapture log;
    Start({"now", "fail", "now"});
    // The failing item is disposed like the others, and the chain goes on with the next one.
    EXPECT_THAT(steps, ElementsAre("now", "/now", "fail", "/fail", "now", "/now", "over"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error: chain/fail.\nbroken"));
    EXPECT_FALSE(service.HasRunningSequences());
}

TEST_F(SequenceServiceTest, ASequenceWithANullEntryRunsNothing) {
    LogCapture log;
    Start({"now", ""});
    // The entries are checked before the first one starts, so even the good item doesn't run, but
    // the end is still reported.
    EXPECT_THAT(steps, ElementsAre("over"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "One of the sequence items is null"));
}

TEST_F(SequenceServiceTest, CancellingEndsTheCurrentWaitAndTheRest) {
    LogCapture log;
    const auto runner = Start({"now", "wait", "now"});
    const auto other = Start({"wait"});
    steps.clear();
    service.Update(0.1f);
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre("~wait", "~wait"));
    service.CancelSequence(runner);
    // The chain is over by now, so cancelling it again adds neither a second "over" nor a second
    // message.
    service.CancelSequence(runner);
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre("/wait", "over"));
    EXPECT_THAT(log.Messages(LogLevel::Information), ElementsAre("Canceled sequence: chain/wait"));
    EXPECT_TRUE(service.HasRunningSequences());
    // The other chain is still waiting, and the shutdown ends it without logging an error.
    service.ShutdownAsync().Forget();
    EXPECT_FALSE(service.HasRunningSequences());
    EXPECT_THAT(log.Messages(LogLevel::Error), IsEmpty());
}

TEST_F(SequenceServiceTest, CancellingWorksAtEachPoint) {
    for (int position = 0; position < 3; ++position) {
        std::vector<std::string> names(3, "now");
        names[position] = "wait";
        const auto runner = Start(names);
        service.CancelSequence(runner);
        std::vector<std::string> expected;
        // Items up to the waiting one are started and disposed, later ones never begin. For
        // position 1 that gives now, /now, wait, /wait, over.
        for (int i = 0; i <= position; ++i) expected.insert(expected.end(), {names[i], "/" + names[i]});
        expected.push_back("over");
        EXPECT_EQ(std::exchange(steps, {}), expected) << position;
    }
    // Cancelling null has to be harmless.
    service.CancelSequence(nullptr);
}

}  // namespace
}  // namespace ombrik
