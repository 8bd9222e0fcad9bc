#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <optional>
#include <string_view>
#include <thread>

#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"

namespace {

// Many tests do something today, and look whether it counts today. So none begins in the last minute of a day.
void LetTheDayEnd() {
    using ombrik::Clock;
    const ombrik::TimeSpan minute = ombrik::TimeSpan::FromMinutes(1);
    const auto isEnding = [&](ombrik::DateTime now) { return (now + minute).Date() != now.Date(); };
    while (isEnding(Clock::UtcNow()) || isEnding(Clock::LocalNow()))
        std::this_thread::sleep_for(std::chrono::seconds(1));
}

// Before each test, resets everything to a new device with the usual screen.
class NewDevice : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        ombrik::Engine::Reset();  // first, since the test before may still write files
        LetTheDayEnd();
        ombrik::Files::DeleteFolder("");
        ombrik::Preferences::Reload();
        ombrik::Display::Close();
        const ombrik::DisplayOptions usual;
        ombrik::Display::SetSize(usual.Width, usual.Height);
    }
    // A game that doesn't start fails most of the others too, each after a while: they are skipped.
    void OnTestPartResult(const testing::TestPartResult& result) override {
        const std::string_view message = result.message();
        for (const char* failure : {"The game does not start", "No board comes"})
            if (message.find(failure) != message.npos) GTEST_FLAG_SET(fail_fast, true);
    }
};

// Many tests provoke errors. So only failures are printed, each after what was logged until then; a test that runs alone
// prints its log at once, as far as it comes.
class LogOfFailures : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        if (testing::UnitTest::GetInstance()->test_to_run_count() == 1) return;
        constexpr auto nothing =
            static_cast<ombrik::LogLevel>(static_cast<int>(ombrik::LogLevel::Exception) + 1);
        ombrik::Log::SetPrintedLevel(nothing);
        _log.emplace();
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!_log || !result.failed()) return;
        for (const auto& entry : _log->Entries()) fmt::print("[log] {}\n", entry.Message);
        _log->Clear();
    }
    void OnTestEnd(const testing::TestInfo&) override { _log.reset(); }

    std::optional<ombrik::LogCapture> _log;
};

}  // namespace

// Tests have a folder of their own, which is deleted at the end. They can only reach servers on this machine: requests
// to others go to a proxy that doesn't exist, because a pending DNS request at the end would count as a leak.
int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const std::string assets = ombrik::Assets::Folder();
    if (!std::filesystem::exists(assets + "/../tests")) {
        fmt::print(
            stderr,
            "The tests need the files beside the assets of a checkout, and there are none beside {}.\n",
            assets);
        return 1;
    }
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    auto* printer = listeners.Release(listeners.default_result_printer());
    listeners.Append(new LogOfFailures);  // before the failure itself
    listeners.Append(printer);
    listeners.Append(new NewDevice);
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    setenv("https_proxy", "http://127.0.0.1:1", 1);
    setenv("no_proxy", "127.0.0.1,localhost", 1);

    // In memory where there is such a folder: the games of the tests save thousands of times.
    const std::filesystem::path memory = "/dev/shm", disk = std::filesystem::temp_directory_path();
    std::string folder = (access(memory.c_str(), W_OK) == 0 ? memory : disk) / "ombrik-tests-XXXXXX";
    if (!mkdtemp(folder.data())) return 1;
    ombrik::Files::SetDataFolder(folder);
    const int result = RUN_ALL_TESTS();
    ombrik::Engine::Reset();  // in case the last test has failed in the middle of a game
    ombrik::Files::DeleteFolder("");
    return result;
}
