#pragma once

#include <string>

#include "platform/content/Asset.h"

namespace ombrik {

// The account at the help desk, from whose name the address of its pages is made.
class FreshdeskSettings : public Asset {
    DESCRIBED_CLASS(FreshdeskSettings, Asset)

public:
    static Ref<FreshdeskSettings> Get();

    const std::string& LinkSuffix() const { return _linkSuffix; }

private:
    std::string _linkSuffix;
};

}  // namespace ombrik
