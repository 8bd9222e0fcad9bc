/*
 * Builds the address of the support page, with the player's id, platform, version and paid status
 * as its query, and opens it on the device.
 */
#include "lobby/settings/Freshdesk.h"

#include "common/FreshdeskSettings.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Format.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"

namespace ombrik {

std::string Freshdesk::GetLink(const std::string& paidStatus) {
    const auto server = NakamaManager::Instance();
    const auto settings = FreshdeskSettings::Get();
    // The inner Format puts the suffix into the address. The values are escaped, so that a
    // character such as & can't split the query; without a session manager the id is empty.
    return Format("{0}?user_id={1}&platform={2}&version={3}&paidStatus={4}",
                  Format(settings->Address(), settings->LinkSuffix()),
                  EscapeForUrl(server ? server->UserId() : ""), EscapeForUrl(Device::PlatformName()),
                  EscapeForUrl(build::Version()), EscapeForUrl(paidStatus));
}

void Freshdesk::OpenLink(const std::string& paidStatus) { Device::OpenAddress(GetLink(paidStatus)); }

}  // namespace ombrik
