/*
 * Builds the addresses of the offers and the shop, fetches a configuration and lists the texts to
 * fall back on. A URL handler fixes the server when it is constructed and completes the address in
 * GetURL, from saved state or remote configuration. GetConfigAsync takes such an address, waits
 * for the answer or the time-out, and puts failures into ErrorMessage with an empty Text.
 * TextsToTry then places that answer before the cached and packaged texts, so a failed request
 * drops out by itself.
 */
#include "liveops/package/ConfigLoader.h"

#include <fmt/format.h>

#include <chrono>

#include "common/IRemoteConfig.h"
#include "common/WebRequest.h"
#include "liveops/package/CacheSystem.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/package/TimeProvider.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "platform/scene/Engine.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/RemoteConfigState.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik::Tesker {

// Which shop the remote configuration has chosen.
class ShopManagementClass : public IRemoteConfig {
    DESCRIBED_CLASS(ShopManagementClass, IRemoteConfig)

public:
    std::string ShopId;
};
DESCRIBE(ShopManagementClass, (ShopId, "shopId"))

int ConfigLoader::SimulationTimeout = 0;

namespace {

// The time-out is static and would otherwise keep its value through a reset.
const ResetHook reset([] { ConfigLoader::SimulationTimeout = 0; });

// Gives a string member without its quotes and other values as JSON text. A missing or null member
// gives an empty text, so an error message can still be put together from what is there.
std::string MemberText(const Json& json, std::string_view name) {
    const Json* member = json.Find(name);
    if (!member || member->IsNull()) return {};
    return member->IsString() ? member->AsString() : member->ToText();
}

// The error in an answer, or an empty text. Services may send a message of their own.
std::string ErrorOf(const HttpResponse& answer, const std::string& address) {
    // The order matters: a transport error comes first, then a status of 400 or more, and only
    // then is the body parsed for a refusal that came with a good status.
    if (!answer.ErrorText.empty()) return answer.ErrorText + " : " + answer.Body;
    if (answer.Status >= 400) return HttpStatusName(answer.Status) + " : " + answer.Body;
    try {
        const Json json = Json::Parse(answer.Body);
        const Json* success = json.Find("success");
        // An answer such as {"success": false, "reason": "closed"} counts as an error even with
        // status 200. One without "success" passes.
        if (success && *success == Json(false)) {
            return fmt::format("error : {}, {}. {}", address, MemberText(json, "reason"),
                               MemberText(json, "details"));
        }
    } catch (const JsonError&) {
        // The text is no JSON: the caller reports that when he reads it.
    }
    return {};
}

// Each id is escaped before it joins the list, so the separators between ids aren't escaped with
// them.
std::string IdsOf(const std::vector<PlaxonEntry>& entries) {
    std::string ids;
    for (const PlaxonEntry& entry : entries) AddToList(ids, EscapeForUrl(entry.Id));
    return ids;
}

Task<HttpResponse> Ask(std::string address) {
    // Addresses that begin with "local:" go to the local game server and use no web request.
    if (!address.starts_with("local:")) return WebRequest::GetAsync(std::move(address));
    return LocalGameServer::SendAsync({.Url = std::move(address)});
}

}  // namespace

std::vector<ConfigText> TextsToTry(const ConfigResponse& answer, const CacheSystem& last,
                                   std::string packaged) {
    std::vector<ConfigText> texts{{answer.Source, answer.Text}};
    // Reading the cache can raise an error. Guarded, that costs just this entry, and the packaged
    // text is still added.
    Guarded("the last good answer", [&] { texts.push_back({"the last good answer", last.ReadCache()}); });
    texts.push_back({"what comes with the game", std::move(packaged)});
    // After a time-out with no cache file, the first two texts are empty and the packaged one is
    // left.
    std::erase_if(texts, [](const ConfigText& each) { return each.Text.empty(); });
    return texts;
}

Task<ConfigResponse> ConfigLoader::GetConfigAsync(std::string address, int timeout) {
    using Watch = std::chrono::steady_clock;
    ConfigResponse response;
    // A negative timeout keeps the default of the response; 0 is accepted and leaves no time to
    // wait.
    if (timeout >= 0) response.TimeoutInMilliseconds = timeout;
    // In a simulation a SimulationTimeout other than 0 wins, even over a timeout that the caller
    // has given.
    if (OfferUrlHandler::IsSimulation() && SimulationTimeout != 0)
        response.TimeoutInMilliseconds = SimulationTimeout;
    response.Url = address;
    // The query is cut off, so messages name the place without its parameters. An address without
    // '?' stays whole, because substr stops at the end.
    response.Source = address.substr(0, address.find('?'));
    if (!Device::IsInternetReachable()) {
        response.ErrorMessage = "TeskerLive: there is no network";
        Log::Information(response.ErrorMessage);
        co_return response;
    }
    Log::Information("TeskerLive Config Url: " + address);

    const DateTime start = TimeProvider::Now();
    // The deadline uses a steady clock, which doesn't jump when the time of the device is changed.
    // The loop below looks once a frame, so the game goes on while the request runs.
    const auto end = Watch::now() + std::chrono::milliseconds(response.TimeoutInMilliseconds);
    const Task<HttpResponse> request = Ask(address);
    while (!request.IsDone() && Watch::now() < end) co_await tasks::NextFrame();
    response.RequestDuration = TimeProvider::Now() - start;

    // A request that isn't done counts as lost, as does an answer that reports it. Lost requests
    // are logged as warnings, other failures as errors.
    bool isLost = !request.IsDone();
    if (request.IsDone()) {
        HttpResponse answer = request.Result();
        isLost = answer.IsLost();
        response.PayloadSize = answer.Body.size();
        response.ResponseCode = answer.Status;
        response.ErrorMessage = ErrorOf(answer, address);
        // If the service names where the content really lies, messages use that place and not the
        // requested address.
        if (const std::string* location = answer.FindHeader("Content-Location")) response.Source = *location;
        // The body is handed over only without an error, so a caller can't take an error page for
        // a configuration. PayloadSize was read before, since the move may empty the body.
        if (response.ErrorMessage.empty()) response.Text = std::move(answer.Body);
    } else {
        response.HasTimeout = true;
        response.ErrorMessage =
            Format("TeskerLive Timeout after {0}ms", response.RequestDuration.TotalMilliseconds());
    }
    if (!response.ErrorMessage.empty())
        isLost ? Log::Warning(response.ErrorMessage) : Log::Error(response.ErrorMessage);
    co_return response;
}

OfferUrlHandler::OfferUrlHandler()
    : _url(Format(TeskerLiveSettings::Load()->OffersHost,
                  NameOf(PlaxonPersistentData::Current().SavedServer)) +
           "/api/offers") {}

// Saved cohorts or segments are enough; saved tests alone don't make a simulation.
bool OfferUrlHandler::IsSimulation() {
    const PlaxonPersistentData& state = PlaxonPersistentData::Current();
    return !state.SavedCohorts.empty() || !state.SavedSegments.empty();
}

// Chooses one of three forms: simulation before sandbox, and sandbox before the normal request.
// Each form has begun its query with '?' by the end, which the "&tl_version=" added last depends
// on.
std::string OfferUrlHandler::GetURL() const {
    const PlaxonPersistentData& state = PlaxonPersistentData::Current();
    std::string url = _url;
    if (IsSimulation()) {
        url += fmt::format("/simulations?appId={}&platform=android&appVersion={}&versionId={}",
                           EscapeForUrl(state.SavedAppId), EscapeForUrl(build::Version()),
                           EscapeForUrl(state.SavedVersionId));
        if (!state.SavedSegments.empty()) url += "&segments=" + IdsOf(state.SavedSegments);
        // Tests and cohorts are sent together or not at all. Two tests with one cohort, for
        // instance, add neither list.
        if (!state.SavedABTests.empty() && state.SavedABTests.size() == state.SavedCohorts.size())
            url += "&abTestId=" + IdsOf(state.SavedABTests) + "&cohortId=" + IdsOf(state.SavedCohorts);
    } else if (state.SavedSandbox) {
        url += fmt::format("/sandboxes?appId={}&sandboxId={}", EscapeForUrl(state.SavedAppId),
                           EscapeForUrl(state.SavedSandbox->Id));
    } else {
        // The first parameter takes '?', and exchange leaves '&' for those that follow:
        // "?a=1&b=2".
        char separator = '?';
        const auto add = [&](std::string_view key, std::string_view value) {
            url += std::exchange(separator, '&') + EscapeForUrl(key) + '=' + EscapeForUrl(value);
        };
        for (const auto& [key, value] : GrindleVariables::GetGRParams()) add(key, value);
        add("bundle_id", build::Identifier);
        add("app_version", build::Version());
        add("platform", "android");
        add("date_time", TimeProvider::Now().ToText("yyyy-MM-dd'T'HH:mm:ss.fff'Z'"));
    }
    return url + "&tl_version=" + std::string(TeskerLiveSettings::Version);
}

// Splits the address around the shop id, which GetURL puts in at each call. For a simulation the
// id ends the query and nothing follows it; otherwise it is a file name that ends in ".json".
ShopUrlHandler::ShopUrlHandler() {
    const PlaxonPersistentData& state = PlaxonPersistentData::Current();
    const Ref<TeskerLiveSettings> settings = TeskerLiveSettings::Load();
    if (OfferUrlHandler::IsSimulation()) {
        // Any saved status other than live asks for the "wip" version.
        _beforeShopId =
            fmt::format("{}/api/shop/simulations?appId={}&versionId={}&shopId=",
                        Format(settings->OffersHost, NameOf(state.SavedServer)), build::Identifier,
                        state.SavedStatus == PlaxonStatus::live ? "live" : "wip");
    } else {
        const bool isStaging = state.SavedServer == PlaxonServerType::staging;
        _beforeShopId =
            fmt::format("{}/{}/", Format(settings->ShopHost, isStaging ? "-staging" : ""), build::Identifier);
        _afterShopId = ".json";
    }
}

std::string ShopUrlHandler::GetURL() const {
    // The choice is read at each call, so a later remote configuration takes effect without a new
    // handler. No choice, or an empty id, gives "default".
    const auto chosen = Grindle::GetItem<ShopManagementClass>();
    return _beforeShopId + EscapeForUrl(chosen && !chosen->ShopId.empty() ? chosen->ShopId : "default") +
           _afterShopId;
}

}  // namespace ombrik::Tesker
