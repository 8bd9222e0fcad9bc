/*
 * Keeps a test's asset files in a temporary folder and points the environment variable for assets
 * there while the object lives. The engine is reset at both ends, so neither side goes on with a
 * game that was started with the other's assets.
 */
#pragma once

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>

#include "platform/scene/Engine.h"

namespace ombrik {

// Replaces the game's assets by those that a test writes, until its end.
class OwnAssets {
public:
    // The process id keeps test processes that run at the same time out of each other's folders.
    explicit OwnAssets(const std::string& name)
        : _folder(std::filesystem::temp_directory_path() / (name + std::to_string(getpid()))) {
        if (const char* before = std::getenv(Variable)) _before = before;
        Engine::Reset();
        std::filesystem::create_directories(_folder);
        setenv(Variable, _folder.c_str(), 1);
    }
    ~OwnAssets() {
        // A variable that was not set before is removed again, not left empty.
        _before ? setenv(Variable, _before->c_str(), 1) : unsetenv(Variable);
        std::filesystem::remove_all(_folder);
        Engine::Reset();
    }
    OwnAssets(const OwnAssets&) = delete;

    void Write(const std::string& file, const std::string& text) const {
        std::filesystem::create_directories((_folder / file).parent_path());
        std::ofstream(_folder / file) << text;
    }

private:
    static constexpr const char* Variable = "OMBRIK_ASSETS";

    const std::filesystem::path _folder;
    std::optional<std::string> _before;
};

}  // namespace ombrik
