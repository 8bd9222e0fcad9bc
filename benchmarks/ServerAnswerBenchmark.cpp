#include <benchmark/benchmark.h>

#include <boost/json.hpp>

#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "server_client/messages/Storage.h"

namespace ombrik {
namespace {

// What a player with long records gets at the start: reading it should take less than twice as long as the
// JSON library needs to parse it.
const std::string& StorageAnswer() {
    static const std::string answer = [] {
        std::string record = R"({"Owned":[)";
        while (record.size() < 14'970) record += R"({"Id":1200,"Level":7},)";
        record.back() = ']';
        record += '}';
        StorageObjects objects;
        for (int i = 0; i < 32; ++i) {
            objects.Objects.push_back({"PlayerData", "Record" + std::to_string(i), "user", record, "version",
                                       "2025-01-06T00:00:00Z"});
        }
        return JsonWriter().Write(objects).ToText();
    }();
    return answer;
}

void ParseWithTheLibraryAlone(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(boost::json::parse(StorageAnswer()));
}
BENCHMARK(ParseWithTheLibraryAlone);

void ReadStorageObjects(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(ReadJson<StorageObjects>(StorageAnswer(), {.Lenient = true}));
}
BENCHMARK(ReadStorageObjects);

}  // namespace
}  // namespace ombrik
