#pragma once

#include <optional>
#include <set>

#include "liveops/instances/FeatureCatalog.h"
#include "platform/data/Json.h"
#include "platform/data/JsonReader.h"

namespace ombrik {

// The server sends the season and the tower as the same feature. The "Type" in an instance's configuration
// says which one it is.
class BattlePassDispatcherBinding : public IFeatureBinding {
public:
    // Declares, beside a wrapper class, the type for which it is used: `const ConfigType<TowerModeInstance> type("tower");`
    template <class Wrapper>
    struct ConfigType {
        explicit ConfigType(const std::string& type) {
            Kinds().insert_or_assign(
                type,
                Kind{&Wrapper::StaticType(),
                     [](FeatureRegistry& registry) -> IFeatureHandle& { return registry.Get<Wrapper>(); },
                     [](const FeatureInstance& instance, const Ref<NakamaServer>& server,
                        const std::string& config) -> std::shared_ptr<FeatureInstanceWrapper> {
                         return std::make_shared<Wrapper>(instance, server, config);
                     },
                     [](const Json& written) {
                         typename Wrapper::Configuration config;
                         JsonReader({.RefuseUnknown = true}, "configuration").Read(config, written);
                         if (const auto fault = config.FindFault()) throw Error("configuration: " + *fault);
                     }});
        }
    };

    const std::string& FeatureId() const override;
    std::vector<const Type*> OwnedWrapperTypes() const override;
    void Initialize(std::shared_ptr<FeatureRegistry> registry, Ref<NakamaServer> server) override;
    Task<> ApplyAsync(std::vector<FeatureInstance> instances, int version,
                      std::function<bool()> isStillCurrent) override;
    bool TryTerminate(const std::string& containerId) override;

    // Empty if the configuration has no type, or is no object.
    static std::string PeekType(const std::string& config);

private:
    struct Kind {
        const Type* Wrapper;
        IFeatureHandle& (*HandleOf)(FeatureRegistry& registry);
        std::shared_ptr<FeatureInstanceWrapper> (*Make)(const FeatureInstance& instance,
                                                        const Ref<NakamaServer>& server,
                                                        const std::string& config);
        void (*Check)(const Json& written);  // raises an error for what players shouldn't get
    };
    struct Choice {
        FeatureInstance Instance;
        std::string Config;
    };
    static std::map<std::string, Kind>& Kinds();
    static const bool ChecksContent;

    using Choices = OrderedMap<std::string, Choice>;  // by type
    Task<std::optional<Choices>> AskForConfigs(std::vector<FeatureInstance> instances,
                                               std::function<bool()> isStillCurrent) const;
    std::set<const Type*> StillListed(const std::vector<FeatureInstance>& instances) const;
    static Choices ChooseByType(const std::vector<FeatureInstance>& instances,
                                const OmbrikBattlePassGetConfigsResp& answer);
    void SelfSweep(const std::set<const Type*>& activated);  // ends features that the server no longer has

    std::shared_ptr<FeatureRegistry> _registry;
    Ref<NakamaServer> _server;
    std::map<std::string, const Kind*> _ownership;  // by container id
};

}  // namespace ombrik
