// An idle frame of the lobby costs the same with a thousand offers as with none, and they are built in a time that grows
// with their number, not with its square.

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "benchmarks/Lobby.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/TeskerLiveBridge.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {
namespace {

// Makes the server offer chains of three steps, in campaigns of ten, on different days.
void Offer(std::int64_t count) {
    // Both lists are put together as text. For a count of 100 that gives campaigns c0 to c9,
    // offers o0 to o99 and 300 steps. Offer 17, for instance, belongs to c1, gets day 3 and has
    // the steps o17s0 to o17s2.
    std::string campaigns, offers;
    for (int i = 0; i < count; ++i) {
        // Every tenth offer opens a campaign that names the ten offers from here on, before they
        // are written. The count therefore has to be a multiple of ten. Zero leaves both lists
        // empty, and the file is still valid JSON.
        if (i % 10 == 0) {
            campaigns +=
                fmt::format(R"({}{{"id": "c{}", "name": "c{}", "offerIds": [)", i ? "," : "", i / 10, i / 10);
            for (int j = i; j < i + 10; ++j) campaigns += fmt::format(R"({}"o{}")", j > i ? "," : "", j);
            campaigns += "]}";
        }
        // This ends inside the list of Features, which the steps fill and the "]}" after them
        // closes.
        offers += fmt::format(
            R"({}{{"type": "NPO", "id": "o{}", "name": "o{}", "campaign": "c{}", "triggers": ["t"], "isChained": true,
              "offerConditions": {{"startDate": "2025-01-01T00:00:00Z", "capping": 3, "day": [{}]}}, "Features": [)",
            i ? "," : "", i, i, i / 10, i % 7);
        for (int step = 0; step < 3; ++step) {
            offers += fmt::format(R"({}{{"type": "1PO", "id": "o{}s{}", "price": {{"type": "FREE"}},
              "reward": {{"items": [{{"itemId": "coins", "quantity": 5}}]}}}})",
                                  step ? "," : "", i, step);
        }
        offers += "]}";
    }
    // The file lies in the data folder, so a NewInstallation has to exist before and removes it at
    // its end. The server's path must be set before the offers are fetched, by Begin or by
    // EnterLobby.
    Files::Write(
        "offers.json",
        fmt::format(
            R"({{"items": [{{"id": "coins", "name": "BlueCoins"}}], "campaigns": [{}], "offers": [{}]}})",
            campaigns, offers));
    LocalGameServer::OffersFile = (Files::DataFolder() / "offers.json").string();
}

void Begin(benchmark::State& state) {
    // The start goes on only while the engine steps. Steps of a millisecond let little game time
    // pass meanwhile.
    const auto start = Tesker::TeskerLive::Initialize(std::make_shared<Tesker::TeskerLiveBridge>(), nullptr,
                                                      nullptr, nullptr, nullptr);
    while (!start.IsDone()) Engine::Step(0.001);
    // A start that lost offers would look fast, so their number is compared with the one asked
    // for.
    if (static_cast<std::int64_t>(Tesker::TeskerLive::FeatureClient()->GetActiveFeatures().size()) !=
        state.range(0))
        state.SkipWithError("Some offers are missing.");
}

void LiveOffersStart(benchmark::State& state) {
    const NewInstallation installation;
    for (auto _ : state) {
        state.PauseTiming();
        // Each iteration starts on an engine that has been reset. That and the writing of the file
        // aren't timed.
        Engine::Reset();
        Offer(state.range(0));
        state.ResumeTiming();
        Begin(state);
    }
}
BENCHMARK(LiveOffersStart)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

void LiveOffersInAnIdleLobby(benchmark::State& state) {
    const NewInstallation installation;
    Offer(state.range(0));
    // Here the game's own start takes up the offers, not Begin, so the same check follows.
    EnterLobby();
    if (static_cast<std::int64_t>(Tesker::TeskerLive::FeatureClient()->GetActiveFeatures().size()) !=
        state.range(0))
        state.SkipWithError("Some offers are missing.");
    // Ten seconds of game time, so that work left over from entering doesn't count as idle frames.
    Pass(600);
    for (auto _ : state) Engine::Step(1.0 / 60);
}
BENCHMARK(LiveOffersInAnIdleLobby)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
