#include "persistence/session/NakamaServer.h"

#include <gmock/gmock.h>

#include <atomic>

#include "common/TrustedTime.h"
#include "persistence/session/NakamaTimer.h"
#include "persistence/spare/DeepLinkHelper.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"
#include "server_client/messages/Profiles.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

class NakamaServerTest : public testing::Test {
protected:
    ~NakamaServerTest() override {
        Engine::Reset();
        NakamaServer::UseAddress("");
        Device::SetInternetReachable(true);
    }
    // Lets the time pass, and returns how many logins fail.
    std::size_t FailuresWithin(int seconds) {
        log.Clear();
        for (int i = 0; i < seconds * 2; ++i) {
            MainThread::WaitForPending(std::chrono::milliseconds(20));  // waits for an answer
            Engine::Step(0.5);
            // Stops the time until the login has ended, so that a busy machine changes nothing.
            const auto timer = Scenes::FindFirst<NakamaTimer>();
            for (int wait = 0; timer->IsIdle() && wait < 10'000; ++wait) {
                MainThread::WaitForPending(std::chrono::milliseconds(1));
                Engine::Step(0);
            }
        }
        return log.Messages(LogLevel::Error).size();
    }

    Ref<NakamaServer> server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    LogCapture log;
};

TEST_F(NakamaServerTest, KeepsDeviceAndSessionBetweenStarts) {
    int logins = 0;
    server->OnUserAuthenticated.Add([&] { ++logins; });
    server->StartServer();
    Await(tasks::Until([&] { return logins == 1; }));
    const std::string user = server->UserId(), device = server->DeviceId();
    EXPECT_EQ(Preferences::GetText("nakama.login_state"), R"({"_deviceID":")" + device + R"("})");
    EXPECT_FALSE(Preferences::Has("nakama.token"));

    server->StartServer();
    EXPECT_EQ(logins, 2);  // refused at once, without a request
    EXPECT_EQ(server->UserId(), user);

    server->ClearUserData();
    server->StartServer();
    Await(tasks::Until([&] { return logins == 3; }));
    EXPECT_NE(server->DeviceId(), device);
    EXPECT_NE(server->UserId(), user);
    server->OnUserAuthenticated.RemoveAll();
}

// Otherwise the next device id would begin with a session of the last one, and lose its account when that ends.
TEST_F(NakamaServerTest, NoLoginThatIsUnderWayOutlivesALogout) {
    server->StartServer();
    Await(tasks::Until([&] { return server->IsUserAuthenticated(); }));
    server->ReAuthenticate();
    server->ClearUserData();
    server->ReAuthenticate();
    Await(tasks::DelayRealtime(10));
    EXPECT_FALSE(server->IsUserAuthenticated());
    EXPECT_FALSE(ProtectedStore::Get("nakama.token"));
}

TEST_F(NakamaServerTest, ALateRefusalOfTheLastConnectionCostsNoLogin) {
    server->StartServer();
    Await(tasks::Until([&] { return server->IsUserAuthenticated(); }));
    server->Client().AssignSession(NakamaSession::Restore(server->Client().Session()->Token + "x"));
    const auto refused = server->Client().GetPlayerProfileAsync(GetPlayerProfileReq());
    server->StartServer();
    EXPECT_NE(RefusalOf(refused), GrpcStatusCode::OK);
    EXPECT_TRUE(server->IsUserAuthenticated());
}

TEST_F(NakamaServerTest, RefusesWhatIsNoAddress) {
    for (const char* wrong :
         {"nonsense", "127.0.0.1:7350", "http://127.0.0.1", "http://:7350", "http://a:0", "http://a:70000"})
        EXPECT_THROW(NakamaServer::UseAddress(wrong), FormatError) << wrong;
}

TEST_F(NakamaServerTest, AsksForANewSessionWhenTheClockHasGoneBack) {
    int logins = 0;
    server->OnUserAuthenticated.Add([&] { ++logins; });
    const DateTime now = Clock::UtcNow();
    for (const int days : {0, -1}) {
        Clock::ReplaceUtc([=] { return now + TimeSpan::FromDays(days); });
        const int before = logins;
        server->StartServer();
        EXPECT_EQ(logins, before);
        Await(tasks::Until([&] { return logins > before; }));
    }
    server->OnUserAuthenticated.RemoveAll();
    Clock::ReplaceUtc(nullptr);
}

// It waits 4, 8 and 16 seconds. Without a network it tries every 2 seconds, and logs nothing.
TEST_F(NakamaServerTest, WaitsLongerAfterEachFailedLogin) {
    int finished = 0;
    {
        const LoopbackServer broken([](const auto&) { return LoopbackServer::Answer("500 Broken", ""); });
        NakamaServer::UseAddress(broken.Url(""));
        server->StartServer();
        server->SubscribeOnInitFinishedEvent([&] { ++finished; });
        EXPECT_EQ(FailuresWithin(3), 1u);
        EXPECT_EQ(FailuresWithin(5), 1u);
        EXPECT_EQ(FailuresWithin(8), 1u);
        EXPECT_EQ(FailuresWithin(8), 0u);
        Device::SetInternetReachable(false);
        EXPECT_EQ(FailuresWithin(20), 0u);
        EXPECT_EQ(finished, 1);
    }
    NakamaServer::UseAddress("");
    EXPECT_FALSE(server->IsUserAuthenticated());
}

// Each refusal leads to a new login: at once, then after 8, 16, 32 and 64 seconds.
TEST_F(NakamaServerTest, AsksLessAndLessOftenForSessionsThatAreRefused) {
    LocalGameServer game("server.json");
    std::atomic<int> logins = 0;
    {
        const LoopbackServer refusing([&, answer = game.OverHttp()](const LoopbackServer::Request& request) {
            if (request.Target().find("authenticate") == std::string::npos)
                return std::optional(LoopbackServer::Answer("401 Unauthorized", "{}"));
            ++logins;
            return answer(request);
        });
        NakamaServer::UseAddress(refusing.Url(""));
        server->StartServer();
        server->OnUserAuthenticated.Add(
            [this] { server->Client().GetPlayerProfileAsync(GetPlayerProfileReq()).Forget(); });
        FailuresWithin(100);
        EXPECT_EQ(logins, 5);
    }
    server->OnUserAuthenticated.RemoveAll();
    NakamaServer::UseAddress("");
}

// The device's clock is a day ahead. By that time every session would be over.
TEST_F(NakamaServerTest, KeepsItsSessionThoughTheClockIsWrong) {
    LocalGameServer game("server.json");
    std::atomic<int> logins = 0;
    const DateTime now = Clock::UtcNow();
    const LoopbackServer right([&](const LoopbackServer::Request& request) {
        HttpRequest asked{.Method = request.Method(), .Url = request.Target(), .Headers = request.Headers()};
        if (!request.Body.empty()) asked.Body = request.Body;
        if (asked.Url.find("authenticate") != std::string::npos) ++logins;
        return std::optional(LoopbackServer::Answer("200 OK", game.Handle(asked, now).Body));
    });
    NakamaServer::UseAddress(right.Url(""));
    Clock::ReplaceUtc([now] { return now + TimeSpan::FromDays(1); });
    server->StartServer();
    Await(tasks::Until(&TrustedTime::Trusted));
    for (int i = 0; i < 50; ++i) Engine::Step(10);
    Await(tasks::DelayRealtime(1));
    EXPECT_EQ(logins, 1);
    server->StopServer();
}

TEST(DeepLinkHelperTest, ReadsWhatTheLinkAsksFor) {
    DeepLink link;
    EXPECT_TRUE(DeepLinkHelper::TryParseUrl("game://open?key=k&environment=prod&variant=b", link));
    EXPECT_EQ(link.VerificationKey, "k");
    EXPECT_EQ(link.Environment, NakamaEnvironmentType::Prod);
    EXPECT_EQ(link.Variant, "b");
    for (const char* broken : {"", "game://open", "game://open?key", "game://open?key=k&environment=moon"}) {
        link = {};
        EXPECT_FALSE(DeepLinkHelper::TryParseUrl(broken, link)) << broken;
    }
}

}  // namespace
}  // namespace ombrik
