/*
 * Describes the help desk's settings and loads them by asset name, with a log line for each
 * request.
 */
#include "common/FreshdeskSettings.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FreshdeskSettings, _linkSuffix, _address)

Ref<FreshdeskSettings> FreshdeskSettings::Get() {
    Log::Information("Gettings FD settings");
    return Assets::Load<FreshdeskSettings>("FreshdeskSettings");
}

}  // namespace ombrik
