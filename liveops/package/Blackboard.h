#pragma once

#include <map>
#include <string>
#include <string_view>

#include "platform/data/DateTime.h"
#include "platform/data/Json.h"

namespace ombrik::Tesker {

// Values that belong to one offer, campaign or product, or to all of them. Blanks around a key and its case don't count.
class IBlackboard {
public:
    virtual ~IBlackboard() = default;
    virtual bool HasKey(std::string_view key) const = 0;
    virtual void Set(std::string_view key, const Json& value) = 0;  // nothing happens for null
    void Set(std::string_view key, DateTime value) { Set(key, Json(value.ToIso())); }
    // Null when there is none.
    virtual Json Get(std::string_view key) const = 0;
    // For int, bool, double, std::string and DateTime. What can't be read is logged, and the default comes back.
    template <class T>
    T Get(std::string_view key) const;
    virtual std::map<std::string, std::string> GetAll() const = 0;  // values as JSON texts
    virtual void Remove(std::string_view key) = 0;
    virtual void Clear() = 0;
};

}  // namespace ombrik::Tesker
