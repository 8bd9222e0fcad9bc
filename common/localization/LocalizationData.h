#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// A part of the translation table. All files in assets/LocData together are the table, so each group of
// screens can have a file of its own:
//
//     {"type": "LocalizationData", "texts": {
//         "l_close": {"EN": "Close", "DE": "Schließen", ...},
//
// The game's languages are those in which the text "langName" gives their name, in that order.
class LocalizationData : public Asset {
    DESCRIBED_CLASS(LocalizationData, Asset)

public:
    OrderedMap<std::string, OrderedMap<std::string, std::string>> Texts;  // key, language code, text
};

}  // namespace ombrik
