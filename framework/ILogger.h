#pragma once

#include <exception>
#include <string_view>

namespace ombrik {

// Where game code logs: through the context, with a tag that names the feature.
class ILogger {
public:
    virtual ~ILogger() = default;
    virtual void Log(std::string_view message, std::string_view tag) = 0;
    virtual void LogError(std::string_view message, std::string_view tag) = 0;
    virtual void LogWarning(std::string_view message, std::string_view tag) = 0;
    virtual void LogException(const std::exception_ptr& error) = 0;
};

// Writes "[tag] message" to the engine log; the message alone when the tag is empty.
class EngineLogger : public ILogger {
public:
    void Log(std::string_view message, std::string_view tag) override;
    void LogError(std::string_view message, std::string_view tag) override;
    void LogWarning(std::string_view message, std::string_view tag) override;
    void LogException(const std::exception_ptr& error) override;
};

}  // namespace ombrik
