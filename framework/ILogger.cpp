/*
 * Forwards each call to the engine log at the matching level, after putting the tag in front of
 * the text. Exceptions are passed on without a tag.
 */
#include "framework/ILogger.h"

#include <string>

#include "platform/core/Log.h"

namespace ombrik {

namespace {

std::string Tagged(std::string_view message, std::string_view tag) {
    if (tag.empty()) return std::string(message);
    // The tag "Shop" and the message "opened" give "[Shop] opened".
    return "[" + std::string(tag) + "] " + std::string(message);
}

}  // namespace

void EngineLogger::Log(std::string_view message, std::string_view tag) {
    ombrik::Log::Information(Tagged(message, tag));
}
void EngineLogger::LogError(std::string_view message, std::string_view tag) {
    ombrik::Log::Error(Tagged(message, tag));
}
void EngineLogger::LogWarning(std::string_view message, std::string_view tag) {
    ombrik::Log::Warning(Tagged(message, tag));
}
void EngineLogger::LogException(const std::exception_ptr& error) { ombrik::Log::Exception(error); }

}  // namespace ombrik
