/*
 * Tests how notifications travel from Notify to the subscribed handlers. Reporters write what they
 * hear into a global list, handlers of the one event first and global ones after them, and the
 * tests compare that list. They cover subscriptions that are repeated, too early or changed during
 * a publication, handlers that throw, and the payload that is passed along.
 */
#include "framework/notifications/NotificationService.h"

#include <gmock/gmock.h>

#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"

namespace ombrik {

namespace {
std::vector<std::string> heard;
}

class Reporter : public Object {
    DESCRIBED_CLASS(Reporter, Object)
public:
    explicit Reporter(std::string name = {}) : _name(std::move(name)) {}
    void OnEvent(NotificationEventData data) {
        // The tests never set this attribute; the service adds the event's name to the payload
        // before it calls the handlers.
        heard.push_back(_name + ":" + data.GetValue<std::string>("NotificationEvent"));
        // Next is emptied before it is called, so it runs for one notification only.
        if (Next) std::exchange(Next, nullptr)(data);
    }
    void OnAny(const NotificationEvent& event, NotificationEventData) {
        heard.push_back("any:" + event.Name());
    }
    std::function<void(NotificationEventData)> Next;

private:
    std::string _name;
};
DESCRIBE(Reporter)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class NotificationServiceTest : public testing::Test {
protected:
    NotificationServiceTest() { heard.clear(); }
    std::vector<std::string> Notify(const NotificationEvent& event, NotificationEventData data = {}) {
        heard.clear();
        service.Notify(event, data);
        return heard;
    }
    NotificationService service;
    Reporter a{"a"}, b{"b"};
};

TEST_F(NotificationServiceTest, HandlersBelongToTheEventObjectNotToItsName) {
    // A subscription made before InitializeAsync is dropped, and the check below hears nothing.
    service.Subscribe(NotificationGameplay::WaveStarted, &a, &Reporter::OnEvent);  // too early
    service.InitializeAsync().Forget();
    EXPECT_THAT(Notify(NotificationGameplay::WaveStarted), IsEmpty());

    service.Subscribe(NotificationMeta::GameStarted, &a, &Reporter::OnEvent);
    // The repeated subscription has no effect: the handler is called once, and one UnSubscribe
    // removes it.
    service.Subscribe(NotificationMeta::GameStarted, &a, &Reporter::OnEvent);
    service.SubscribeGlobal(&b, &Reporter::OnAny);
    // Events compare equal by name, and these two share one. Handlers are still kept per event
    // object, so publishing WaveStarted reaches only the global handler, under the name
    // GameStarted.
    EXPECT_TRUE(NotificationMeta::GameStarted == NotificationGameplay::WaveStarted);
    EXPECT_THAT(Notify(NotificationGameplay::WaveStarted), ElementsAre("any:GameStarted"));
    EXPECT_THAT(Notify(NotificationMeta::GameStarted), ElementsAre("a:GameStarted", "any:GameStarted"));
    service.UnSubscribe(NotificationMeta::GameStarted, &a, &Reporter::OnEvent);
    EXPECT_THAT(Notify(NotificationMeta::GameStarted), ElementsAre("any:GameStarted"));
}

TEST_F(NotificationServiceTest, HandlersMayComeAndGoDuringAPublication) {
    service.InitializeAsync().Forget();
    const NotificationEvent& event = NotificationMeta::ChestOpen;
    Reporter late("late");
    service.Subscribe(event, &a, &Reporter::OnEvent);
    service.Subscribe(event, &b, &Reporter::OnEvent);
    a.Next = [&](NotificationEventData data) {
        // The payload arrives by value, but copies share their attributes, so b sees the note that
        // a wrote.
        data.SetValue("note", 5);
        service.UnSubscribe(event, &a, &Reporter::OnEvent);
        service.Subscribe(event, &late, &Reporter::OnEvent);
    };
    b.Next = [&](NotificationEventData data) { EXPECT_EQ(data.GetValue<int>("note"), 5); };
    // The publication goes through the handlers it began with. Removing a doesn't skip b, and the
    // late one is first heard the next time.
    EXPECT_THAT(Notify(event), ElementsAre("a:ChestOpen", "b:ChestOpen"));
    EXPECT_THAT(Notify(event), ElementsAre("b:ChestOpen", "late:ChestOpen"));
}

TEST_F(NotificationServiceTest, AHandlerThatFailsHoldsUpNobody) {
    LogCapture log;
    service.InitializeAsync().Forget();
    service.Subscribe(NotificationMeta::ChestOpen, &a, &Reporter::OnEvent);
    service.Subscribe(NotificationMeta::ChestOpen, &b, &Reporter::OnEvent);
    service.SubscribeGlobal(&b, &Reporter::OnAny);
    // The error is logged with the type of the handler's owner, and the remaining handlers are
    // still called, the global ones included.
    a.Next = [](NotificationEventData) { throw Error("no"); };
    EXPECT_THAT(Notify(NotificationMeta::ChestOpen),
                ElementsAre("a:ChestOpen", "b:ChestOpen", "any:ChestOpen"));
    EXPECT_THAT(log.Messages(LogLevel::Exception), ElementsAre("no (in Reporter)"));
}

TEST_F(NotificationServiceTest, PayloadsKeepTypesAndTheOrderOfTheirKeys) {
    NotificationEventData data;
    EXPECT_FALSE(data.IsValid());
    // Setting "amount" again replaces the value but keeps its place in front of "type".
    data.SetValue("amount", 3).SetValue("type", std::string("coin")).SetValue("amount", 4);
    EXPECT_THAT(data.GetAttributes(), ElementsAre("amount", "type"));
    EXPECT_EQ(data.GetValue<int>("amount"), 4);
    EXPECT_EQ(data.GetValue<bool>("missing"), false);
    // A value is only given out as the type it was stored with; an int is not converted to float.
    EXPECT_THROW(data.GetValue<float>("amount"), InvalidCastError);
    data.FlushData();
    // Flushing removes the attributes but leaves the payload valid, unlike one that was never
    // filled.
    EXPECT_TRUE(data.IsValid());
    EXPECT_EQ(data.AttributesAmount(), 0);
    // A blank name is not kept; the event gets one of 36 characters instead.
    EXPECT_EQ(NotificationEvent(" ").Name().size(), 36u);
}

}  // namespace
}  // namespace ombrik
