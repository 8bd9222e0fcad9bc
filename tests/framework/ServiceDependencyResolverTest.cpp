/*
 * Checks the order in which services are constructed, the filling of their injected fields and the
 * wording of the errors. The big test turns a table of numbered rows into one C++ class per row,
 * registers instances in number order and compares the names that the resolver returns with the
 * places in the table. The small tests use a few hand-written services, each with one fault or one
 * interface to resolve. The resolver reads fields through their type descriptions, so a field
 * takes part only once it is described.
 */
#include "framework/ServiceDependencyResolver.h"

#include <gmock/gmock.h>

#include <functional>
#include <memory>

#include "framework/Inject.h"
#include "platform/data/Describe.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// The dependencies of all services of the game, in the order of their construction. Each has its expected
// place (the UpdateService has 0) and the numbers of the services that it injects; lazy ones are negative.
template <int Number>
class Numbered;

// The empty list of needs, which ends the recursion of the specialisation below.
template <int... Numbers>
struct Needs {
    template <class Builder>
    static void Describe(Builder&) {}
};
// Each level holds one field and inherits the rest, so Needs<6, -2> has a field for service 6 and
// a base Needs<-2> with a lazy field for service 2. All the fields are called Field, but they live
// in different bases and so don't clash.
template <int First, int... Others>
struct Needs<First, Others...> : Needs<Others...> {
    // The sign is split off here: -49 becomes a lazy Inject of Numbered<49>. Number 0 has no
    // negative, so the UpdateService can't be asked for lazily.
    Inject<Numbered<(First < 0 ? -First : First)>, (First < 0)> Field;
    template <class Builder>
    static void Describe(Builder& type) {
        // Needs::Field names the member of this level, as it hides those of the bases. The
        // recursion then adds the others, from left to right.
        type.Add("_field", {}, &Needs::Field);
        Needs<Others...>::Describe(type);
    }
};

// Left undefined, so that a number without a row in the table fails to compile.
template <int Number>
struct Row;
// The arguments after the position become the list of needs; with none, Fields is the empty
// Needs<>.
#define SERVICE(number, name, position, ...)                       \
    template <>                                                    \
    struct Row<number> {                                           \
        using Fields = Needs<__VA_ARGS__>;                         \
        static constexpr const char* ServiceName = name;           \
        [[maybe_unused]] static constexpr int Position = position; \
    };
// Places follow one rule: next comes the lowest number whose needs, apart from lazy ones, already
// have a place. ActivityService (14) waits for 36, which gets place 25, and so takes 26 ahead of
// 37. Its lazy need 49 comes only at place 50 and doesn't hold it back. Whoever changes a need
// must work out the later places again.
SERVICE(0, "UpdateService", 1)
SERVICE(1, "UIService", 2)
SERVICE(2, "NakamaManager", 3)
SERVICE(3, "LiveService", 4)
SERVICE(4, "SceneLoaderService", 5)
SERVICE(5, "SequenceService", 6)
SERVICE(6, "RemoteConfigService", 7)
SERVICE(7, "MinorRestrictionService", 8)
SERVICE(8, "TroopRegistry", 9)
SERVICE(9, "GridDataRegistry", 10)
SERVICE(10, "FtueLevelSetupService", 11, 6)
SERVICE(11, "DataProvider", 12, 6)
SERVICE(12, "WaveTacticsDataProvider", 13, 6)
SERVICE(13, "NotificationService", 14)
SERVICE(14, "ActivityService", 26, 6, 36, 13, 19, 23, -49)
SERVICE(15, "TimerManager", 15, 2)
SERVICE(16, "PlayerLoadoutService", 39, 6, 25, 23)
SERVICE(17, "GameModeService", 16)
SERVICE(18, "LocalizationService", 17)
SERVICE(19, "GameplayService", 18, 6)
SERVICE(20, "RewardDropService", 19)
SERVICE(21, "OfferPackConfigService", 21, 6, 23)
SERVICE(22, "SaveGameService", 40, 25, 19, 30, 6, 2)
SERVICE(23, "ItemService", 20)
SERVICE(24, "Items.CurrencyService", 37, 23, 6, 30, 2)
SERVICE(25, "GearService", 38, 23, 13, 6, 24, 2, 11)
SERVICE(26, "GearPerkService", 41, 25, 23, 24, 6, 2)
SERVICE(27, "DailyChestService", 42, 23, 15, 36, 6, 30, 25, 13, 2)
SERVICE(28, "ChipDropService", 22, 6, 19, 23, -2, -49)
SERVICE(29, "SingleLoad.CurrencyService", 23, 19)
SERVICE(30, "GameplayAnalyticsService", 36, 19, 6, 11, 48, 29, -2, -25)
SERVICE(31, "ContextVariables", 24, 23, 2, -49)
SERVICE(32, "BossModeService", 43, 6, 25, 19, 24, 36, 2, 23, 15)
SERVICE(33, "MainMenuService", 44, 25)
SERVICE(34, "ReviveMechanicService", 45, 32, 6, 2)
SERVICE(35, "FightGeneratorService", 46, 27, 6, 12, 8, -2)
SERVICE(36, "FeatureUnlockerService", 25, 6, -2)
SERVICE(37, "RvPlacementService", 27, 6, 13, 15, -2)
SERVICE(38, "FullScreenInterstitialService", 28, 6, 1, 2)
SERVICE(39, "ProjectileService", 29, 0)
SERVICE(40, "ProgressService", 30, 6)
SERVICE(41, "DailyDealsService", 31, 6, 2)
SERVICE(42, "PurchaseService", 32, 6)
SERVICE(43, "LiveOpsManager", 33, 2)
SERVICE(44, "BattlePassService", 47, 7, 43, 36, 6, 2, 30, 15)
SERVICE(45, "TowerModeService", 48, 23, 2, 6, 43, 25, 44, 24, 15)
SERVICE(46, "PlayerProfileService", 49, 25, 13, 2)
SERVICE(47, "WorldMetaLockService", 34, 2)
SERVICE(48, "BlessingsService", 35, 13, 2, 15)
SERVICE(49, "FlyingCurrencyService", 50, 23, 25)
SERVICE(50, "SurveyService", 51, 6, 1, 23, -2, -49)
SERVICE(51, "FactionService", 52, 19)
SERVICE(52, "GameCenterService", 53)
SERVICE(53, "SiegeTowerService", 54, 6, 24, -2)
SERVICE(54, "TargetingService", 55, 6, 53)
#undef SERVICE

template <int Number>
class Numbered : public Service, public Row<Number>::Fields {
public:
    // Built at the first call and shared afterwards. The name comes from the row, since every
    // service here is an instance of the same template.
    static const Type& StaticType() {
        static const Type type = [] {
            TypeBuilder<Numbered> builder(Row<Number>::ServiceName);
            Row<Number>::Fields::Describe(builder);
            return builder.Finish();
        }();
        return type;
    }
    const Type& GetType() const override { return StaticType(); }
};

// Starts at number 1, as the UpdateService is handed over separately. The fold over the comma runs
// from left to right, which makes the order of registration the order of the numbers.
template <int... Numbers>
std::vector<std::unique_ptr<Service>> MakeAll(std::integer_sequence<int, Numbers...>) {
    std::vector<std::unique_ptr<Service>> services;
    (services.push_back(std::make_unique<Numbered<Numbers + 1>>()), ...);
    return services;
}
// Place 1 belongs to the UpdateService, so place 2 (UIService) goes to index 0. A place outside 2
// to 55 makes at() throw.
template <int... Numbers>
std::vector<std::string> ExpectedNames(std::integer_sequence<int, Numbers...>) {
    std::vector<std::string> names(sizeof...(Numbers));
    ((names.at(Row<Numbers + 1>::Position - 2) = Row<Numbers + 1>::ServiceName), ...);
    return names;
}

TEST(ServiceDependencyResolverTest, OrdersTheServicesOfTheWholeGame) {
    using All = std::make_integer_sequence<int, 54>;
    const auto services = MakeAll(All());
    Numbered<0> updateService;
    std::vector<Ref<IService>> constructed;
    for (const auto& service : services) constructed.push_back(service.get());
    // Services in the second list can be injected, as ProjectileService needs number 0, but they
    // are not part of the result. A null is accepted there, unlike in the first list.
    const auto ordered = ServiceDependencyResolver::Resolve(constructed, {nullptr, &updateService});
    std::vector<std::string> names;
    for (const auto& service : ordered) names.push_back(service.As<Object>()->GetType().FullName());
    EXPECT_EQ(names, ExpectedNames(All()));
}

}  // namespace

// Not a service itself, so a field of this type can be filled only by searching the registered
// services for one that implements it.
class ISpeaker {
public:
    virtual ~ISpeaker() = default;
};
class Echo : public Service {
    DESCRIBED_CLASS(Echo, Service)
};
class Horn : public Service, public ISpeaker {
    DESCRIBED_CLASS(Horn, Service)
};
class Bell : public Service, public ISpeaker {
    DESCRIBED_CLASS(Bell, Service)
};
class Crier : public Service {
    DESCRIBED_CLASS(Crier, Service)
public:
    Inject<ISpeaker> _speaker;
};
class Narcissus : public Service {
    DESCRIBED_CLASS(Narcissus, Service)
    Inject<Narcissus> _own;
};
// Hen and Egg need each other. Writing "class Egg" inside the field declares the type before its
// definition.
class Hen : public Service {
    DESCRIBED_CLASS(Hen, Service)
    Inject<class Egg> _egg;
};
class Egg : public Service {
    DESCRIBED_CLASS(Egg, Service)
    Inject<Hen> _hen;
};
// Leads into the cycle of Hen and Egg without being part of it.
class Farmer : public Service {
    DESCRIBED_CLASS(Farmer, Service)
    Inject<Egg> _egg;
};
DESCRIBE(Echo)
DESCRIBE(Horn)
DESCRIBE(Bell)
DESCRIBE(Crier, _speaker)
DESCRIBE(Narcissus, _own)
DESCRIBE(Hen, _egg)
DESCRIBE(Egg, _hen)
DESCRIBE(Farmer, _egg)

namespace {

TEST(ServiceDependencyResolverTest, ErrorsNameTheCulprit) {
    Echo echo, secondEcho;
    Horn horn;
    Bell bell;
    Crier crier;
    Narcissus narcissus;
    Hen hen;
    Egg egg;
    Farmer farmer;
    // The messages are compared whole. In the last case the search enters the cycle from Farmer at
    // Egg, so the message begins and ends with Egg and leaves Farmer out.
    const struct {
        std::vector<Ref<IService>> Services;
        std::string Message;
    } cases[] = {
        {{&echo, nullptr}, "Service at registration index 1 is null. A scene object was probably not found."},
        {{&echo, &secondEcho}, "Service registered twice: Echo."},
        {{&narcissus}, "Narcissus._own: a service cannot inject itself."},
        {{&crier, &horn, &bell},
         "Crier._speaker: more than one registered service matches type ISpeaker (Horn and Bell). Use a "
         "concrete field "
         "type."},
        {{&crier, &echo},
         "Crier._speaker: no registered service of type ISpeaker. Register it in OmbrikContext or remove the "
         "[Inject] "
         "field."},
        {{&farmer, &hen, &egg}, "Service dependency cycle: Egg -> Hen -> Egg."},
    };
    for (const auto& each : cases) {
        try {
            ServiceDependencyResolver::Resolve(each.Services, {});
            // Reached only if Resolve returns; without it a case that raises no error would pass
            // unnoticed.
            ADD_FAILURE() << "no error: " << each.Message;
        } catch (const ServiceDependencyException& error) {
            EXPECT_EQ(error.what(), each.Message);
        }
    }
}

// Crier is registered first but comes last, because it needs Bell; Echo and Bell keep their order.
TEST(ServiceDependencyResolverTest, AnInterfaceIsFilledWithTheOneThatImplementsIt) {
    Crier crier;
    Echo echo;
    Bell bell;
    const auto ordered = ServiceDependencyResolver::Resolve({&crier, &echo, &bell}, {});
    EXPECT_THAT(ordered, ElementsAre(Ref<IService>(&echo), Ref<IService>(&bell), Ref<IService>(&crier)));
    // Bell has two bases, so the cast is needed to get the address of its ISpeaker part, which is
    // what the field must hold.
    EXPECT_EQ(&*crier._speaker, static_cast<ISpeaker*>(&bell));
}

}  // namespace
}  // namespace ombrik
