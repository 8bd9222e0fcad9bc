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
    // Of its page for players; "{0}" stands for the name of the account.
    const std::string& Address() const { return _address; }

private:
    std::string _address;
    std::string _linkSuffix;
};

}  // namespace ombrik
