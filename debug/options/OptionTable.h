#pragma once

#include <memory>
#include <type_traits>
#include <vector>

#include "debug/options/DebugOption.h"
#include "platform/data/Numbers.h"

namespace ombrik {

// Writes a table of options down, category by category:
//
//     table.In("Time").Button("TimeReset", [] { ... }).Named("Reset to Server Time", 99);
//
// Only developers with access can set and run them.
class OptionTable {
public:
    OptionTable& In(std::string category) {
        _category = std::move(category);
        return *this;
    }
    OptionTable& Button(std::string member, std::function<void()> run);
    // Without `set` the option is only shown.
    template <class T>
    OptionTable& Value(std::string member, std::function<T()> get, std::function<void(T)> set = nullptr) {
        return Add(
            std::move(member), [get] { return Json(get()); },
            set ? [set](const Json& value) { set(From<T>(value)); } : std::function<void(const Json&)>());
    }
    // An option whose value the panel keeps. It starts with this value in each run of the program, whatever was stored.
    template <class T>
    std::shared_ptr<T> Field(std::string member, T initial, std::function<void(T)> changed = nullptr) {
        const auto field = std::make_shared<T>(std::move(initial));
        Value<T>(
            std::move(member), [field] { return *field; },
            [field, changed](T value) {
                *field = value;
                if (changed) changed(value);
            });
        return field;
    }

    // Changes the option that was added last.
    OptionTable& Named(std::string label, int sort = 0);
    OptionTable& Sorted(int sort);
    OptionTable& InSteps(double step);
    OptionTable& Of(std::vector<std::string> choices);

    std::vector<DebugOption> Options;

private:
    template <class T>
    static T From(const Json& value) {
        if constexpr (std::is_same_v<T, std::string>)
            return value.AsString();
        else if constexpr (std::is_same_v<T, bool>)
            return value.AsBool();
        else if constexpr (std::is_same_v<T, int>)
            return ToInt(value.AsDouble());
        else
            return static_cast<T>(value.AsDouble());
    }
    OptionTable& Add(std::string member, std::function<Json()> get, std::function<void(const Json&)> set);

    std::string _category;
};

// The tables by topic.
void AddTimeOptions(OptionTable& table);
void AddAdOptions(OptionTable& table);
void AddOfferOptions(OptionTable& table);
void AddProgressOptions(OptionTable& table);
void AddTowerOptions(OptionTable& table);
void AddLookOptions(OptionTable& table);

}  // namespace ombrik
