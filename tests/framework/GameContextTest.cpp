/*
 * Tests how a game context starts its services, and some framework parts beside it: the update
 * service, the token handler and the game mode service. The services under test write each call
 * into a global list, so the order of initialization, progress, updates, pauses and failures can
 * be compared as a whole. Boot hands the services over through static fields before it creates the
 * context, and one engine step then runs the start.
 */
#include "framework/BaseGameContext.h"

#include <gmock/gmock.h>

#include "framework/GameModeService.h"
#include "framework/Inject.h"
#include "framework/ServiceDependencyResolver.h"
#include "framework/UpdateService.h"
#include "framework/localization/TokenHandler.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

namespace {
// Global because the services, the tickers and the progress callback all write into it. The
// fixture empties it before each test.
std::vector<std::string> notes;
}

// A service that fails, hangs or works, as the test says.
class MoodyService : public Service,
                     public IPostInitialization,
                     public IUpdate,
                     public IPausable,
                     public IShutdown {
    DESCRIBED_CLASS(MoodyService, Service)
public:
    enum class Mood { Good, Fails, Hangs };
    explicit MoodyService(Mood mood = Mood::Good) : _mood(mood) {}
    Task<> InitializeAsync() override {
        notes.push_back(Name() + " init");
        // The co_await below makes this method a coroutine, so the error ends up in the returned
        // task and is not thrown at the caller.
        if (_mood == Mood::Fails) throw Error("bad day");
        // Nobody keeps the source, so its task is never completed and the initialization waits
        // forever.
        if (_mood == Mood::Hangs) co_await TaskSource<>().Task();
    }
    Task<> PostInitializeAsync() override { return Note("post"); }
    void Update(float) override { notes.push_back(Name() + " update"); }
    Task<> Pause() override { return Note("pause"); }
    Task<> Resume() override { return Note("resume"); }
    Task<> ShutdownAsync() override { return Note("shutdown"); }

private:
    // Returns a finished task, so none of the steps noted here holds up the caller.
    Task<> Note(const std::string& what) {
        notes.push_back(Name() + " " + what);
        return Task<>::Completed();
    }
    Mood _mood;
};
// A type of its own, because the locator refuses a second service of the same type. The failing
// and the hanging service share one type and are never booted together.
class SecondService : public MoodyService {
    DESCRIBED_CLASS(SecondService, MoodyService)
    using MoodyService::MoodyService;
};

// Needs a service that doesn't exist.
class LonelyService : public Service {
    DESCRIBED_CLASS(LonelyService, Service)
    Inject<GameModeService> _gameModeService;
};

class TestContext : public BaseGameContext {
    DESCRIBED_CLASS(TestContext, BaseGameContext)
public:
    // Static because AddComponent creates the context without arguments, so the list has to be in
    // place beforehand.
    static inline std::vector<Ref<IService>> Services;
    static inline bool IsWired = false;  // done by the game's own context, too
    ServiceLocator& Locator() { return _serviceLocator; }

protected:
    Task<> InitializeAsync() override {
        // Throws on a missing dependency before any service of the list is added.
        if (IsWired) Services = ServiceDependencyResolver::Resolve(Services, {});
        for (const auto& service : Services) _serviceLocator.Add(service);
        return _serviceLocator.InitializeAsync();
    }
};
DESCRIBE(MoodyService)
DESCRIBE(SecondService)
DESCRIBE(LonelyService, _gameModeService)
DESCRIBE(TestContext)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Mood = MoodyService::Mood;

class GameContextTest : public testing::Test {
protected:
    GameContextTest() {
        Engine::Reset();
        notes.clear();
    }
    ~GameContextTest() override {
        // The static list would outlive the test. It is emptied here, before the fixture's members
        // that it points to are destroyed.
        TestContext::Services.clear();
        TestContext::IsWired = false;
        Engine::Reset();
    }
    static Ref<TestContext> Boot(std::vector<Ref<IService>> services) {
        TestContext::Services = std::move(services);
        const auto context = SceneObject::Create("Context")->AddComponent<TestContext>();
        // Hooked up after the context is created but before the first step, early enough to hear
        // the first service. The share is cut to whole percent, so two of three services give 66.
        context->Locator().InitializationProgress.Add([](std::string name, float done) {
            notes.push_back(name + " " + std::to_string(static_cast<int>(done * 100)));
        });
        Engine::Step(0.1);
        return context;
    }
    static std::vector<std::string> Take() { return std::exchange(notes, {}); }

    MoodyService failing{Mood::Fails};
    MoodyService hanging{Mood::Hangs};
    SecondService second;
};

TEST_F(GameContextTest, AFailedServiceIsLeftOutAndTheOthersLiveOn) {
    LogCapture log;
    Boot({&failing, &second, &second});
    // Three services count: the context's own UpdateService and the two given ones, as the
    // repeated one is refused. The failed one adds no progress, so the last value is 66 and not
    // 100, yet it still gets its post and update calls.
    EXPECT_THAT(Take(), ElementsAre("UpdateService 33", "MoodyService init", "SecondService init",
                                    "SecondService 66", "MoodyService post", "SecondService post",
                                    "MoodyService update", "SecondService update"));
    EXPECT_THAT(log.Messages(LogLevel::Error),
                ElementsAre("Service already exists: SecondService",
                            "Initialize service failed: MoodyService :bad day"));
    Engine::Step(0.1);
    // The pause reaches the services at once, without another step.
    Engine::SetPaused(true);
    EXPECT_THAT(Take(), ElementsAre("MoodyService update", "SecondService update", "MoodyService pause",
                                    "SecondService pause"));
    EXPECT_EQ(BaseGameContext::Get<SecondService>(), &second);
    EXPECT_THROW(BaseGameContext::Get<GameModeService>(), NotFoundError);
    EXPECT_FALSE(BaseGameContext::TryGet<GameModeService>());
}

TEST_F(GameContextTest, AServiceThatNeverEndsHoldsUpTheLaterOnes) {
    const auto context = Boot({&hanging, &second});
    // Ten seconds pass, and still no service is updated or paused and the second one is not even
    // begun, because services are initialized one after the other.
    for (int i = 0; i < 100; ++i) Engine::Step(0.1);
    Engine::SetPaused(true);
    EXPECT_THAT(Take(), ElementsAre("UpdateService 33", "MoodyService init"));
    EXPECT_FALSE(context->Locator().IsInitialized());
}

TEST_F(GameContextTest, AMissingDependencyStopsTheStart) {
    LogCapture log;
    LonelyService lonely;
    TestContext::IsWired = true;
    const auto context = Boot({&lonely, &second});
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_TRUE(log.Contains(LogLevel::Error,
                             "Error initializing game context: LonelyService._gameModeService: no "
                             "registered service of type GameModeService."));
    EXPECT_THAT(Take(), IsEmpty());
    // The resolver gave up before the list was added, so only the service that the context brings
    // itself is there.
    EXPECT_EQ(context->Locator().ServiceCount(), 1);
}

TEST_F(GameContextTest, WithoutAContextThereIsNoService) {
    // Without a context the result is null. With one, asking for an unknown service throws, as the
    // first test shows.
    EXPECT_FALSE(BaseGameContext::Get<MoodyService>());
}

class Ticker : public Object, public IUpdate {
public:
    // The update service has to manage without the type of its objects, as asking for it would
    // throw.
    const Type& GetType() const override { throw Error("not described"); }
    std::string Name() const override { return "ticker"; }
    void Update(float) override {
        notes.push_back("tick");
        if (Then) Then();
    }
    std::function<void()> Then;
};

TEST_F(GameContextTest, ObjectsMayLeaveTheUpdateServiceDuringTheWalk) {
    const auto service = SceneObject::Create("u")->AddComponent<UpdateService>();
    Ticker a, b, c;
    // One of them is registered twice. A single Unregister is still enough to get rid of it.
    for (Ticker* each : {&a, &b, &b, &c}) service->Register(each);
    // Runs inside the ticker's own update. The walk goes from the last object to the first, so c
    // removes itself and b before b has had its turn, and a must still be reached.
    c.Then = [&] {
        service->Unregister(&c);
        service->Unregister(&b);
    };
    service->Update();
    EXPECT_THAT(Take(), ElementsAre("tick", "tick"));  // c and a
}

TEST_F(GameContextTest, InputIsFreeWhenEveryTokenIsReleased) {
    TokenHandler handler("input");
    std::vector<bool> changes;
    handler.OnStateChanged = [&](bool changed) { changes.push_back(changed); };
    EXPECT_TRUE(handler.DisableWithToken("popup"));
    EXPECT_FALSE(handler.DisableWithToken("popup"));
    EXPECT_TRUE(handler.DisableWithToken("ad"));
    EXPECT_FALSE(handler.DisableWithToken(""));
    EXPECT_TRUE(handler.EnableWithToken("popup"));
    EXPECT_FALSE(handler.IsTokenFree());
    EXPECT_TRUE(handler.EnableWithToken("ad"));
    EXPECT_TRUE(handler.IsTokenFree());
    // Six calls give five reports: the repeated token reports false, and the token refused after
    // "ad" reports nothing. Releasing "popup" reports true although "ad" still blocks the input.
    EXPECT_THAT(changes, ElementsAre(true, false, true, true, true));
}

class FailingMode : public BaseGameMode {
public:
    std::string Name() const override { return "FailingMode"; }
    Task<> OnEnter(TransitionData data) override {
        // Start was called without data, and the mode still receives an object and not a null
        // pointer.
        EXPECT_TRUE(dynamic_cast<NullGameModeData*>(data.get()));
        throw Error("no entry");
        // Never reached, but it makes the method a coroutine, so the error is stored in the task
        // instead of leaving the call.
        co_return;
    }
};

TEST_F(GameContextTest, AModeThatFailsToBeginStaysActive) {
    LogCapture log;
    GameModeService service;
    const auto mode = std::make_shared<FailingMode>();
    service.Start(mode).Forget();
    // The mode counts as active although entering it failed, so it can be stopped later. Starting
    // null is refused and leaves it in place.
    EXPECT_EQ(service.ActiveGameMode(), mode);
    service.Start(nullptr).Forget();
    EXPECT_EQ(service.ActiveGameMode(), mode);
    service.Stop().Forget();
    // The first stop ends the failed mode without a message. The second finds none and logs the
    // last error.
    service.Stop().Forget();
    EXPECT_THAT(log.Messages(LogLevel::Error),
                ElementsAre("Game mode could not be started: no entry",
                            "Game mode could not be started: there is none.",
                            "Game mode could not be stopped: no game mode is active."));
}

}  // namespace
}  // namespace ombrik
