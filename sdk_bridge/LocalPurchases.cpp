/*
 * Keeps the local store's purchases in one JSON file. Read returns none if there is no text, the
 * parsed purchases if the file is whole, and otherwise what ReadEntries can pick out by pattern;
 * those entries then replace the damaged file, so that the next start can parse it.
 */
#include "sdk_bridge/LocalPurchases.h"

#include <algorithm>
#include <functional>
#include <regex>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/system/Files.h"

namespace ombrik {

DESCRIBE(LocalPurchases, (Products, "products"), (Unfinished, "unfinished"))

namespace {

constexpr const char* FileName = "purchases.json";

std::string ToText(const LocalPurchases& purchases) { return JsonWriter().Write(purchases).ToText(); }

// Calls `found` with each match and its two groups. Ids consist of letters, digits, dots and dashes, so an entry is found
// without those around it.
void Find(const std::string& text, const char* entry,
          const std::function<void(const std::string&, const std::string&)>& found) {
    const std::regex pattern(entry);
    for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
        found((*match)[1], (*match)[2]);
}

LocalPurchases ReadEntries(const std::string& text) {
    LocalPurchases purchases;
    // The key "products" is no match, because a quote has to follow the colon.
    Find(text, R"re("([\w.-]+)"\s*:\s*"([\w.-]+)")re",
         [&](const auto& transaction, const auto& product) { purchases.Unfinished[transaction] = product; });
    // The empty group fills the second argument. In {"t1": "a", "t2": "b"} the "a" before the
    // comma matches too; it was bought as well, and the check for duplicates keeps it from being
    // listed twice.
    Find(text, R"re("([\w.-]+)"\s*[,\]]())re", [&](const auto& product, const auto&) {
        if (std::ranges::find(purchases.Products, product) == purchases.Products.end())
            purchases.Products.push_back(product);
    });
    return purchases;
}

}  // namespace

LocalPurchases LocalPurchases::Read() {
    const auto text = Files::Read(FileName);
    if (!text) return {};
    try {
        return ReadJson<LocalPurchases>(*text, {.RefuseUnknown = true});
    } catch (const JsonError& error) {
        const LocalPurchases readable = ReadEntries(*text);
        Log::Error(Format("The list of purchases is damaged; {0} receipts can still be read: {1}",
                          readable.Unfinished.size(), error.what()));
        // If saving fails, the entries are still returned.
        Guarded("keeping the damaged purchases", [&] {
            Log::Information("The damaged file is kept as " +
                             Files::Replace(FileName, ToText(readable)).string());
        });
        return readable;
    }
}

void LocalPurchases::Write() const { Files::Write(FileName, ToText(*this)); }

}  // namespace ombrik
