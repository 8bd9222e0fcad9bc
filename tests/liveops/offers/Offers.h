#pragma once

#include <gmock/gmock.h>

#include <fstream>

#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/package/TimeProvider.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/Grindle.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik::Tesker {

// Steps frames until the task is done; parts of it may run on a worker.
template <class T>
T Finish(Task<T> task) {
    while (!task.IsDone()) Engine::Step(0.001);
    return task.Result();
}

// Runs the package with a service whose answers the test defines.
class OffersTest : public testing::Test {
protected:
    OffersTest() {
        Engine::Reset();
        now = DateTime(2025, 6, 4, 12);  // a Wednesday
        Clock::ReplaceUtc([this] { return now; });
        Clock::ReplaceLocalOffset([](DateTime) { return TimeSpan(); });
        TimeProvider::SetCurrent(std::make_shared<DefaultDateTimeProvider>());
    }
    ~OffersTest() override {
        Engine::Reset();
        LocalGameServer::OffersFile.clear();
    }

    // Sets the answer of the service.
    void Publish(const std::string& text) {
        Files::Write("answer.json", text);
        LocalGameServer::OffersFile = (Files::DataFolder() / "answer.json").string();
    }
    // Restarts the package; files stay on the disk.
    std::shared_ptr<FeatureClient> Start(const std::string& text) {
        Publish(text);
        auto client = std::make_shared<FeatureClient>();
        Finish(client->Initialize());
        return client;
    }
    static std::vector<std::string> Ids(const std::vector<std::shared_ptr<IFeature>>& features) {
        std::vector<std::string> ids;
        for (const auto& feature : features) ids.push_back(feature->Id);
        return ids;
    }

    DateTime now;
    LogCapture log;
};

}  // namespace ombrik::Tesker
