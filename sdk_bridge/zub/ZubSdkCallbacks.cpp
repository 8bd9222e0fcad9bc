/*
 * Turns the network's JSON events into typed events for subscribers. ForwardEvent parses the text,
 * reads the name, builds the ad and error records and lets ForwardToFormat pick the event from
 * prefix and suffix. InvokeEvent then either calls the handlers at once on the calling thread or
 * posts them to the main thread. The ZubSdkUtils readers turn each value into text first, so a
 * number or flag may also arrive as a string.
 */
#include "sdk_bridge/zub/ZubSdkCallbacks.h"

#include <algorithm>
#include <cctype>

#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/zub/ZubLogger.h"

namespace ombrik {

namespace {

// A string is returned without quotes; other types give their JSON text, so true and "true" read
// the same.
std::string TextOf(const Json& value) {
    if (value.IsString()) return value.AsString();
    return value.ToText();
}

// A key with an explicit null is treated like a missing key, so both lead to the default.
const Json* FindValue(const Json& map, std::string_view key) {
    const Json* value = map.Find(key);
    return value && !value->IsNull() ? value : nullptr;
}

// Numbers as people write them: "1,250.5", "(3)", "+7".
std::optional<double> ParseAnyNumber(std::string text) {
    // Commas and white space go first, so "1,250.5" becomes "1250.5". The cast is needed because
    // isspace is undefined for negative chars.
    std::erase_if(text, [](char c) { return c == ',' || std::isspace(static_cast<unsigned char>(c)); });
    // Brackets mean a negative number: "(3)" becomes "-3". The size check leaves "()" alone, which
    // has nothing inside.
    if (text.size() > 2 && text.front() == '(' && text.back() == ')')
        text = "-" + text.substr(1, text.size() - 2);
    return ParseDouble(text);
}

// Args can't be deduced from the nested Handlers type, so callers have to name them, as in
// Call<Args...>.
template <class... Args>
void Call(const typename ZubEvent<Args...>::Handlers& handlers, const std::string& eventName,
          const Args&... args) {
    for (const auto& each : handlers) {
        // A posted call runs later, and the subscriber may be gone by then. Holding the locked
        // handler keeps it alive during its call.
        const auto handler = each.lock();
        if (!handler) continue;
        // Caught for each handler, so that one that throws doesn't keep the event from those after
        // it.
        try {
            (*handler)(args...);
        } catch (const std::exception& error) {
            ZubLogger::LogError(Format("Error in event: {0}, {1}", eventName, error.what()));
        }
    }
}

// type_identity_t keeps the arguments out of the deduction: Args come from the event alone, and
// the values convert to them.
template <class... Args>
void InvokeEvent(ZubEvent<Args...>& event, const std::string& eventName, bool invokeInBackground,
                 const std::type_identity_t<Args>&... args) {
    // The list is taken when the event arrives. Handlers that subscribe before a posted call runs
    // don't get this event.
    auto handlers = event.Current();
    if (handlers.empty()) return;
    // This only warns; the sixth handler and those after it are still called.
    if (handlers.size() > 5) ZubLogger::LogWarning("Event " + eventName + " has too many subscribers (>5)");
    if (invokeInBackground)
        Call<Args...>(handlers, eventName, args...);
    else
        MainThread::Post([handlers = std::move(handlers), eventName, args...] {
            Call<Args...>(handlers, eventName, args...);
        });
}

// Returns whether the event belongs to this ad format.
bool ForwardToFormat(ZubSdkCallbacks::FormatEvents& format, const std::string& prefix,
                     const std::string& name, const ZubAdInfo& ad, const ZubErrorInfo& error,
                     const auto& hide) {
    // The name is prefix plus suffix: "OnRewardedAd" and "ClickedEvent" give
    // "OnRewardedAdClickedEvent". A new event needs a branch here, or ForwardEvent reports it as
    // unknown. Only impressions pass true and so run before ForwardEvent returns.
    if (name == prefix + "LoadedEvent")
        InvokeEvent(format.OnAdLoaded, name, false, ad);
    else if (name == prefix + "LoadFailedEvent")
        InvokeEvent(format.OnAdLoadFailed, name, false, error);
    else if (name == prefix + "DisplayedEvent")
        InvokeEvent(format.OnAdDisplayed, name, false, ad);
    else if (name == prefix + "ClickedEvent")
        InvokeEvent(format.OnAdClicked, name, false, ad);
    else if (name == prefix + "ImpressionEvent")
        InvokeEvent(format.OnAdImpression, name, true, ad);
    else if (name == prefix + "HiddenEvent")
        hide();
    else
        return false;
    return true;
}

}  // namespace

std::string ZubAdInfo::ToText() const {
    return Format("[ZubAdInfo: name={0}, id={1}, adFormat={2}, revenue={3}, creativeId={4}]", Name, Id,
                  AdFormat, Revenue, CreativeId);
}

std::string ZubErrorInfo::ToText() const {
    return Format("[ErrorInfo code: {0}, message: {1}]", Code, Message);
}

void ZubSdkCallbacks::ForwardEvent(const std::string& eventPropsStr) {
    using Utils = ZubSdkUtils;
    const Json map = Json::Parse(eventPropsStr);
    if (!map.IsObject()) {
        ZubLogger::LogError("Failed to forward event due to invalid event data");
        return;
    }
    const std::string name = Utils::GetStringFromDictionary(map, "name", "");
    if (name.empty()) {
        ZubLogger::LogError("Event name is missing in the forwarded event data");
        return;
    }
    // Handled before the ad records are built, as it belongs to no format. A missing flag counts
    // as a failed start.
    if (name == "OnSdkInitializedEvent") {
        InvokeEvent(OnSdkInitialized, name, false,
                    Utils::GetBoolFromDictionary(map, "isSuccessfullyInitialized", false));
        return;
    }
    // Name holds the name of the event, not one of the ad.
    const ZubAdInfo ad{.Name = name,
                       .Id = Utils::GetStringFromDictionary(map, "id", ""),
                       .AdFormat = Utils::GetStringFromDictionary(map, "adFormat", ""),
                       .Revenue = Utils::GetDoubleFromDictionary(map, "revenue", 0),
                       .CreativeId = Utils::GetStringFromDictionary(map, "creativeId", "")};
    const ZubErrorInfo error{.Code = Utils::GetIntFromDictionary(map, "errorCode", -1),
                             .Message = Utils::GetStringFromDictionary(map, "errorMessage", "")};
    // The second format is tried only if the first returned false. Hiding is passed in as a
    // function because OnAdHidden has other arguments for rewarded ads and is not part of
    // FormatEvents.
    const bool isKnown = ForwardToFormat(Interstitial, "OnInterstitial", name, ad, error,
                                         [&] { InvokeEvent(Interstitial.OnAdHidden, name, false, ad); }) ||
                         ForwardToFormat(Rewarded, "OnRewardedAd", name, ad, error, [&] {
                             // If the network leaves the flag out, the reward counts as earned.
                             const bool rewardUser = Utils::GetBoolFromDictionary(map, "rewardUser", true);
                             ZubLogger::LogDebug(Format("Invoking event: {0}. Params: {1}, {2}", name,
                                                        rewardUser, ad.ToText()));
                             InvokeEvent(Rewarded.OnAdHidden, name, false, rewardUser, ad);
                         });
    if (!isKnown) ZubLogger::LogWarning("Unknown Zub Ads event fired: " + name);
}

std::string ZubSdkUtils::GetStringFromDictionary(const Json& map, std::string_view key,
                                                 std::string defaultValue) {
    const Json* value = FindValue(map, key);
    return value ? TextOf(*value) : defaultValue;
}

bool ZubSdkUtils::GetBoolFromDictionary(const Json& map, std::string_view key, bool defaultValue) {
    const Json* value = FindValue(map, key);
    if (!value) return defaultValue;
    std::string text = TextOf(*value);
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    // After trimming and lowering, " True" gives true and "false" gives false. Other texts, such
    // as "1" or "0", give the default.
    return text == "true" || (text != "false" && defaultValue);
}

double ZubSdkUtils::GetDoubleFromDictionary(const Json& map, std::string_view key, double defaultValue) {
    const Json* value = FindValue(map, key);
    return value ? ParseAnyNumber(TextOf(*value)).value_or(defaultValue) : defaultValue;
}

int ZubSdkUtils::GetIntFromDictionary(const Json& map, std::string_view key, int defaultValue) {
    const double value = GetDoubleFromDictionary(map, key, defaultValue);
    // A fraction such as 3.5, an infinity, NaN or a value beyond ±2147483647 gives the default, so
    // ToInt only sees whole numbers in range.
    const bool fits = value == std::trunc(value) && std::abs(value) <= 2147483647.0;
    return fits ? ToInt(value) : defaultValue;
}

}  // namespace ombrik
