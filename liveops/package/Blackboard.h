#pragma once

#include <map>
#include <string>
#include <string_view>

#include "platform/core/Log.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"
#include "platform/data/Numbers.h"

namespace ombrik::Tesker {

// Values that belong to one offer, campaign or product, or to all of them. Keys ignore case, and blanks around them.
class IBlackboard {
public:
    virtual ~IBlackboard() = default;
    virtual bool HasKey(std::string_view key) const = 0;
    virtual void Set(std::string_view key, const Json& value) = 0;  // does nothing for null
    void Set(std::string_view key, DateTime value) { Set(key, Json(value.ToIso())); }
    // Null when there is none.
    virtual Json Get(std::string_view key) const = 0;
    // T is int, bool, double, std::string or DateTime. If the value can't be read, logs that and returns the default.
    template <class T>
    T Get(std::string_view key) const {
        const Json value = Get(key);
        T result{};
        if (!value.IsNull()) Guarded("a blackboard", [&] { Read(value, result); });
        return result;
    }
    virtual std::map<std::string, std::string> GetAll() const = 0;  // values as JSON texts
    virtual void Remove(std::string_view key) = 0;
    virtual void Clear() = 0;

private:
    static void Read(const Json& value, int& result) { result = ToInt(value.AsDouble()); }
    static void Read(const Json& value, bool& result) { result = value.AsBool(); }
    static void Read(const Json& value, double& result) { result = value.AsDouble(); }
    static void Read(const Json& value, std::string& result) { result = value.AsString(); }
    static void Read(const Json& value, DateTime& result) { result = JsonForm<DateTime>::Read(value); }
};

}  // namespace ombrik::Tesker
