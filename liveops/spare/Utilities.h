#pragma once

#include <deque>
#include <functional>
#include <string>

#include "platform/data/DateTime.h"

namespace ombrik::Tesker {

// Runs callbacks one after the other: each calls `InvokeNext` when it has finished.
class ActionQueue {
public:
    void EnqueueAction(std::function<void()> action) {
        _actions.push_back(std::move(action));
        if (!_isRunning) InvokeNext();
    }
    void InvokeNext() {
        _isRunning = !_actions.empty();
        if (!_isRunning) return;
        const auto action = std::move(_actions.front());
        _actions.pop_front();
        action();
    }

private:
    std::deque<std::function<void()>> _actions;
    bool _isRunning = false;
};

class CurrencyHelper {
public:
    // "€" for "EUR"; the code itself if the currency has no sign.
    static std::string GetCurrencyCharacter(const std::string& isoCode);
};

// Days as numbers from 1 for Monday to 7 for Sunday.
class DayOfWeekUtility {
public:
    static int ToInt(DayOfWeek day) { return day == DayOfWeek::Sunday ? 7 : static_cast<int>(day); }
    static DayOfWeek ToDayOfWeek(int number) { return static_cast<DayOfWeek>(number % 7); }
};

}  // namespace ombrik::Tesker
