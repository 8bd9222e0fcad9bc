/*
 * Turns messages and caught exceptions into entries, prints them to the standard error stream and
 * hands copies to the open captures. The public logging functions all end in Write, which holds
 * one mutex while it prints and delivers, so lines from several threads don't mix. Captures enter
 * and leave the shared list under that same mutex.
 */
#include "platform/core/Log.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <mutex>

#include "platform/core/Error.h"
#include "platform/core/Object.h"

namespace ombrik {

namespace {

std::mutex logMutex;
std::vector<LogCapture*> captures;
// Compared with `>=` in Write, so the order in which LogLevel declares its values is their order
// of severity.
LogLevel printedLevel = LogLevel::Information;

const char* LevelText(LogLevel level) {
    switch (level) {
        case LogLevel::Information:
            return "info";
        case LogLevel::Warning:
            return "warning";
        case LogLevel::Error:
            return "error";
        case LogLevel::Exception:
            return "exception";
    }
    return "";
}

}  // namespace

void Log::Information(std::string_view message, const Object* context) {
    Write(LogLevel::Information, message, context);
}

void Log::Warning(std::string_view message, const Object* context) {
    Write(LogLevel::Warning, message, context);
}

void Log::Error(std::string_view message, const Object* context) { Write(LogLevel::Error, message, context); }

// `error` must hold an exception, since it is rethrown here to learn its type. A runtime_error "no
// data" with `where` "Shop.Open" is logged as "no data (in Shop.Open)"; what isn't a
// std::exception has no text to offer.
void Log::Exception(const std::exception_ptr& error, std::string_view where) {
    std::string message;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        message = exception.what();
    } catch (...) {
        message = "unknown exception";
    }
    Write(LogLevel::Exception, where.empty() ? message : fmt::format("{} (in {})", message, where), nullptr);
}

void Log::SetPrintedLevel(LogLevel level) {
    std::lock_guard lock(logMutex);
    printedLevel = level;
}

void Log::Write(LogLevel level, std::string_view message, const Object* context) {
    // Built before the lock is taken: the mutex isn't recursive, so nothing called under it may
    // log. The name is copied, and the entry doesn't depend on the object afterwards.
    const LogEntry entry{level, std::string(message), context ? context->Name() : std::string()};
    std::lock_guard lock(logMutex);
    if (level >= printedLevel) {
        const std::string line = fmt::format("[{}] {}{}{}\n", LevelText(level), message,
                                             entry.Context.empty() ? "" : " @ ", entry.Context);
        std::fwrite(line.data(), 1, line.size(), stderr);  // a full disk must not end the game
    }
    // Outside the level check, so captures also receive what isn't printed.
    for (LogCapture* capture : captures) capture->_entries.push_back(entry);
}

LogCapture::LogCapture() {
    std::lock_guard lock(logMutex);
    captures.push_back(this);
}

// Waits for a Write in progress, which may be appending to this capture.
LogCapture::~LogCapture() {
    std::lock_guard lock(logMutex);
    std::erase(captures, this);
}

std::vector<std::string> LogCapture::Messages(LogLevel level) const {
    std::lock_guard lock(logMutex);
    std::vector<std::string> messages;
    for (const LogEntry& entry : _entries) {
        if (entry.Level == level) messages.push_back(entry.Message);
    }
    return messages;
}

// Case matters, and an empty `part` matches any entry of that level.
bool LogCapture::Contains(LogLevel level, std::string_view part) const {
    std::lock_guard lock(logMutex);
    return std::ranges::any_of(_entries, [&](const LogEntry& entry) {
        return entry.Level == level && entry.Message.find(part) != std::string::npos;
    });
}

}  // namespace ombrik
