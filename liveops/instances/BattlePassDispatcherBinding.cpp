/*
 * Takes the instances of one server feature and gives each to the handle of the wrapper class that
 * its configuration's Type selects. ApplyAsync fetches the configurations in one request, keeps
 * one instance per type, builds and awaits the wrappers, then sweeps the handles that were not
 * covered. A newer call may begin during an await, so isStillCurrent is asked again before handles
 * are changed. _ownership remembers which kind each container id got, for TryTerminate and for the
 * case where the configurations can't be fetched.
 */
#include "liveops/instances/BattlePassDispatcherBinding.h"

#include "persistence/session/NakamaServer.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "platform/data/Type.h"
#include "platform/system/Http.h"
#include "server_client/local/ServerContent.h"

namespace ombrik {

namespace {

constexpr const char* BattlePassFeature = "ombrik_battlepass";

}  // namespace

// Checks the features that the local server has: a mistake there would only show as a season or tower that stays closed.
const bool BattlePassDispatcherBinding::ChecksContent = [] {
    // Only the function is installed during static initialization. It reads Kinds when a feature
    // is checked, so it doesn't matter whether the ConfigType constants are constructed before or
    // after this.
    ServerFeature::Check() = [](const ServerFeature& feature) {
        if (feature.FeatureId != BattlePassFeature)
            throw Error("featureId: there is no feature \"" + feature.FeatureId + '"' +
                        DidYouMean(feature.FeatureId, {BattlePassFeature}));
        const std::string type = PeekType(feature.Configuration.ToText());
        std::vector<std::string> types;
        for (const auto& [name, kind] : Kinds()) types.push_back(name);
        const auto kind = Kinds().find(type);
        if (kind == Kinds().end())
            throw Error("configuration.Type: there is no \"" + type + '"' + DidYouMean(type, types));
        // Type only selects the kind. It is taken out because Check reads the rest into the
        // wrapper's Configuration and refuses members that are unknown there.
        Json::Members others;
        for (const auto& [name, value] : feature.Configuration.AsObject())
            if (name != "Type") others.emplace_back(name, value);
        kind->second.Check(others);
    };
    return true;
}();

std::map<std::string, BattlePassDispatcherBinding::Kind>& BattlePassDispatcherBinding::Kinds() {
    // A local static, because ConfigType constants fill it during static initialization, whose
    // order between source files is not fixed. std::map also keeps the addresses of its entries
    // stable, and _ownership points to them.
    static std::map<std::string, Kind> kinds;
    return kinds;
}

const std::string& BattlePassDispatcherBinding::FeatureId() const {
    static const std::string id = BattlePassFeature;
    return id;
}

std::vector<const Type*> BattlePassDispatcherBinding::OwnedWrapperTypes() const {
    std::vector<const Type*> types;
    for (const auto& [name, kind] : Kinds()) types.push_back(kind.Wrapper);
    return types;
}

void BattlePassDispatcherBinding::Initialize(std::shared_ptr<FeatureRegistry> registry,
                                             Ref<NakamaServer> server) {
    _registry = std::move(registry);
    _server = std::move(server);
}

Task<> BattlePassDispatcherBinding::ApplyAsync(std::vector<FeatureInstance> instances, int,
                                               std::function<bool()> isStillCurrent) {
    // Having no instances is a valid result: the empty map skips the request and lets the sweep
    // end every current feature. An empty optional means instead that no configurations could be
    // had.
    std::optional<Choices> choices{std::in_place};
    if (!instances.empty()) choices = co_await AskForConfigs(instances, isStillCurrent);
    if (!isStillCurrent()) co_return;
    if (!choices) {
        // Nothing new starts without configurations, but the sweep spares the owned features that
        // are still listed. _ownership is not cleared on this path, so TryTerminate still finds
        // them.
        SelfSweep(StillListed(instances));
        co_return co_await tasks::Until([=] { return !isStillCurrent(); });  // the manager soon asks again
    }
    _ownership.clear();
    std::set<const Type*> activated;
    for (const auto& [type, choice] : *choices) {
        const auto found = Kinds().find(type);
        if (found == Kinds().end()) {
            Log::Warning(Format("[BP-Dispatch] no factory registered for Type='{0}'", type));
            continue;
        }
        const Kind& kind = found->second;
        const std::string id = choice.Instance.ContainerId.value_or("");
        _ownership[id] = &kind;
        // Entered before the state is looked at, so a feature that hasn't started and one whose
        // init fails both count as handled, and the final sweep passes them over.
        activated.insert(kind.Wrapper);
        IFeatureHandle& handle = kind.HandleOf(*_registry);
        if (choice.Instance.State == FeatureState::NOT_STARTED) {
            if (handle.IsCurrent()) handle.SetInactive();
            continue;
        }
        // The same container is already running, so its wrapper goes on and the fetched
        // configuration isn't applied to it. With another id the code goes on and makes a new
        // wrapper.
        if (handle.Status() == FeatureStatus::Active &&
            handle.InstanceUntyped()->FeatureDefinition().ID == id)
            continue;
        const auto wrapper = kind.Make(choice.Instance, _server, choice.Config);
        // The error is only noted in the handler, so that the isStillCurrent check comes before
        // the handle is touched, after a failure as after a success.
        std::string failure;
        try {
            co_await wrapper->Ready();
        } catch (const std::exception& error) {
            failure = error.what();
        }
        if (!isStillCurrent()) co_return;
        if (!failure.empty()) {
            handle.SetInactive();
            Log::Error(Format("[BP-Dispatch] {0} init failed: {1}", kind.Wrapper->Name(), failure));
        } else if (choice.Instance.State == FeatureState::ANTICIPATION) {
            handle.SetAnticipation(wrapper);
        } else {
            handle.SetActive(wrapper);
        }
    }
    SelfSweep(activated);
}

// The features that go on although the server has lost their configurations: one bad connection must not close a season.
std::set<const Type*> BattlePassDispatcherBinding::StillListed(
    const std::vector<FeatureInstance>& instances) const {
    std::set<const Type*> listed;
    for (const auto& instance : instances) {
        // An instance that was not owned before stays out of the set: if only "a" is owned and "a"
        // and "b" are listed as active, the result has just the wrapper type of "a".
        const auto owned = _ownership.find(instance.ContainerId.value_or(""));
        if (owned != _ownership.end() && instance.State != FeatureState::NOT_STARTED)
            listed.insert(owned->second->Wrapper);
    }
    return listed;
}

// Empty when the server doesn't answer.
Task<std::optional<BattlePassDispatcherBinding::Choices>> BattlePassDispatcherBinding::AskForConfigs(
    std::vector<FeatureInstance> instances, std::function<bool()> isStillCurrent) const {
    OmbrikBattlePassGetConfigsReq request;
    for (const auto& instance : instances) request.InstanceIds.push_back(instance.InstanceId.value_or(""));
    try {
        const auto answer = co_await _server->Client().OmbrikBattlePassGetConfigsAsync(request);
        if (!answer) throw Error("The answer is empty.");
        // An answer that comes too late also ends as an empty optional, but ApplyAsync checks
        // isStillCurrent first and so doesn't take it for a failure.
        if (isStillCurrent()) co_return ChooseByType(instances, *answer);
    } catch (const std::exception& error) {
        if (isStillCurrent() && _server->IsUserAuthenticated())  // else the next login asks again
            LogFailure("[BP-Dispatch] batch fetch failed:", error);
    }
    co_return std::nullopt;
}

BattlePassDispatcherBinding::Choices BattlePassDispatcherBinding::ChooseByType(
    const std::vector<FeatureInstance>& instances, const OmbrikBattlePassGetConfigsResp& answer) {
    Choices chosen;
    for (const auto& instance : instances) {
        const std::string id = instance.InstanceId.value_or("");
        const auto found = answer.Configs.find(id);
        if (found == answer.Configs.end() || !found->second.Config) {
            Log::Warning(Format("[BP-Dispatch] no config returned for InstanceId='{0}'", id));
            continue;
        }
        // Missing data becomes an empty text, in which PeekType finds no type, so the instance is
        // skipped with a warning.
        const std::string config = found->second.Config->Data.value_or("");
        const std::string type = PeekType(config);
        if (type.empty()) {
            Log::Warning(
                Format("[BP-Dispatch] config for InstanceId='{0}' missing top-level 'Type' field", id));
        } else if (!chosen.try_emplace(type, Choice{instance, config}).second) {
            Log::Warning(
                Format("[BP-Dispatch] duplicate Type='{0}' across instances — keeping first, ignoring "
                       "InstanceId='{1}'",
                       type, id));
        }
    }
    return chosen;
}

bool BattlePassDispatcherBinding::TryTerminate(const std::string& containerId) {
    const auto owned = _ownership.find(containerId);
    if (owned == _ownership.end()) return false;
    const Kind& kind = *owned->second;
    // Erased first, so a second call for this id returns false. kind stays valid because it refers
    // to the entry in Kinds, not to the erased one.
    _ownership.erase(owned);
    kind.HandleOf(*_registry).SetFinished();
    return true;
}

std::string BattlePassDispatcherBinding::PeekType(const std::string& config) {
    try {
        const Json json = Json::Parse(config);
        const Json* type = json.Find("Type");
        // A Type that is no string counts as none: "tower" gives tower, while the number 7 gives
        // an empty text.
        return type && type->IsString() ? type->AsString() : "";
    } catch (const JsonError&) {
        return {};
    }
}

void BattlePassDispatcherBinding::SelfSweep(const std::set<const Type*>& activated) {
    for (const auto& [type, kind] : Kinds()) {
        IFeatureHandle& handle = kind.HandleOf(*_registry);
        // Handles that aren't current are left alone. With an empty set, all the current ones end.
        if (!activated.contains(kind.Wrapper) && handle.IsCurrent()) handle.SetInactive();
    }
}

}  // namespace ombrik
