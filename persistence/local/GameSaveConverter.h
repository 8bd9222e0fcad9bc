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

// Brings over what the first versions of the game have saved: loose values in one file, named after what they are about
// or after an asset. Nobody saves here; see SaveGameService::Migration350.
class GameSaveConverter : public IGameSaveConverter {
public:
    explicit GameSaveConverter(LocalGameSave& local) : _local(local) {}

    // False when there is no such file: then nothing changes. A value that can't be converted is logged and left out.
    bool ConvertToSaveData() override;

private:
    // By name. Integers are numbers without a point.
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
