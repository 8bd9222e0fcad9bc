#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

// The words that names of players may not contain, in assets/profile/BadWords.json.
class ProfanityFilter : public Asset {
    DESCRIBED_CLASS(ProfanityFilter, Asset)

public:
    // Whether a name contains such a word, even inside other words or with digits in place of letters, or a web address.
    static bool IsBad(const std::string& text);

private:
    std::vector<std::string> _words;
    std::vector<std::string> _wholeWords;  // only refused as whole words
};

}  // namespace ombrik
