#pragma once

#include <string>
#include <vector>

#include "persistence/local/IGameSaveConverter.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

struct LocalGameSave;
struct UnlockDetail;

// Converts the saves of the first versions of the game: single values in one file, named after their purpose
// or after an asset. It saves nothing itself; see SaveGameService::Migration350.
class GameSaveConverter : public IGameSaveConverter {
public:
    explicit GameSaveConverter(LocalGameSave& local) : _local(local) {}

    // False if there is no such file; then nothing changes. A value that can't be converted is logged and left out.
    bool ConvertToSaveData() override;

private:
    // The values by their names. Integers are numbers without a point.
    using SaveObjects = OrderedMap<std::string, Json>;
    static SaveObjects GetSaveObjects();
    static void ConvertFixedKeys(SaveObjects& objects);
    void Convert(const std::string& key, const Json& value);
    void ConvertInteger(const std::string& key, int value);
    static void ConvertText(const std::string& key, const std::string& value);
    static void HandleBlessingsSave(const std::string& key, const Json& value);
    static DateTime GetDateTimeFromString(const std::string& text);
    static std::vector<UnlockDetail> GetUnlockDetailsFromString(const std::string& text);

    LocalGameSave& _local;
};

}  // namespace ombrik
