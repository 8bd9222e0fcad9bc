#pragma once

#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// The player's purchases in the local store, in "purchases.json".
struct LocalPurchases {
    DESCRIBED_RECORD(LocalPurchases)
    // Of a damaged file it reads each entry that is still whole: others were paid, too.
    static LocalPurchases Read();
    void Write() const;  // raises a FileError

    std::vector<std::string> Products;                // ever bought
    OrderedMap<std::string, std::string> Unfinished;  // products by transaction
};

}  // namespace ombrik
