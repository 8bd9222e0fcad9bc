/*
 * Expands a short text of index and value pairs into a full table, one entry per index.
 */
#include "common/config/Tables.h"

#include <sstream>
#include <type_traits>

#include "platform/data/Numbers.h"

namespace ombrik {

template <class Number>
std::vector<Number> TableThrough(const std::string& entries) {
    std::vector<Number> table;
    std::istringstream text(entries);
    int index = 0;
    double value = 0;
    for (char colon = 0; text >> index >> colon >> value;) {
        const int last = static_cast<int>(table.size()) - 1;
        // The first pair has no predecessor, so it fills everything before it: "2:5" gives 5, 5,
        // 5.
        const double from = table.empty() ? value : table.back();
        // An index that the table already covers adds nothing. In "0:10 2:20", last is 0 at the
        // second pair, so i = 1 gives 10 + 10 * 1 / 2 = 15.
        for (int i = last + 1; i <= index; ++i) {
            const double entry = from + (value - from) * (i - last) / (index - last);
            table.push_back(std::is_integral_v<Number> ? RoundToInt(entry) : entry);
        }
    }
    return table;
}
// The template's body is visible only here, so another number type needs its own line.
template std::vector<int> TableThrough(const std::string&);
template std::vector<double> TableThrough(const std::string&);

}  // namespace ombrik
