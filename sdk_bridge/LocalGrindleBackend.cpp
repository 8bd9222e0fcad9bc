#include "sdk_bridge/LocalGrindleBackend.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/system/MainThread.h"

namespace ombrik {

void LocalGrindleBackend::Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) {
    constexpr const char* file = "sdk/remote_items.json";
    try {
        if (Assets::Exists("sdk/remote_items")) {
            _remoteItems = Json::Parse(Assets::ReadText(file), {.AllowComments = true});
        }
    } catch (const Error& error) {
        Log::Error(std::string("assets/") + file + ": " + error.what());
    }
    MainThread::Post(
        [onFinished] { onFinished({.AdsConsentGranted = true, .AnalyticsConsentGranted = true}); });
}

const Json* LocalGrindleBackend::FindRemoteItem(std::string_view className) const {
    return _remoteItems.Find(className);
}

}  // namespace ombrik
