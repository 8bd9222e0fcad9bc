#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

// What players may not call themselves, in assets/profile/BadWords.json.
class ProfanityFilter : public Asset {
    DESCRIBED_CLASS(ProfanityFilter, Asset)

public:
    // Whether it has such a word, also between other letters and with digits for letters, or an address of the net.
    static bool IsBad(const std::string& text);

private:
    std::vector<std::string> _words;
    std::vector<std::string> _wholeWords;  // bad only when they stand alone
};

}  // namespace ombrik
