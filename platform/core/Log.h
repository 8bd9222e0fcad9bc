#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

class Object;

enum class LogLevel { Information, Warning, Error, Exception };

struct LogEntry {
    LogLevel Level;
    std::string Message;
    std::string Context;  // name of the object that the entry is about, or empty
};

// The engine log. Lines go to the standard error stream and to every open LogCapture. May be used from any
// thread.
class Log {
public:
    static void Information(std::string_view message, const Object* context = nullptr);
    static void Warning(std::string_view message, const Object* context = nullptr);
    static void Error(std::string_view message, const Object* context = nullptr);

    // Logs what was thrown. `where` says who called the code that threw, e.g. "MainMenuScreen.Update".
    static void Exception(const std::exception_ptr& error, std::string_view where = {});

    // Entries below this level are not printed; captures still get them.
    static void SetPrintedLevel(LogLevel level);

private:
    static void Write(LogLevel level, std::string_view message, const Object* context);
};

// Collects all entries while it lives: many rules of the game show only in the log.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    const std::vector<LogEntry>& Entries() const { return _entries; }
    // The messages of one level, in order.
    std::vector<std::string> Messages(LogLevel level) const;
    bool Contains(LogLevel level, std::string_view part) const;
    void Clear() { _entries.clear(); }

private:
    friend class Log;
    std::vector<LogEntry> _entries;
};

// Runs game code for the engine: an error that leaves it is logged, and the caller goes on. Returns false
// then.
template <class Code>
bool Guarded(std::string_view where, Code&& code) {
    try {
        std::forward<Code>(code)();
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), where);
        return false;
    }
}

}  // namespace ombrik
