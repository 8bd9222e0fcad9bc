/*
 * Moves the values of an old save file into today's records. The file is read into a map by name;
 * values with a fixed name are taken out of it first, and what remains is matched by prefixes,
 * suffixes and known ids. The results go into the shared records behind GetData and into the local
 * save given to the constructor, so a conversion overwrites what these hold.
 */
#include "persistence/local/GameSaveConverter.h"

#include "common/utility/StringExtensions.h"
#include "persistence/local/IDTable.h"
#include "persistence/local/IndividualTimer.h"
#include "persistence/local/LocalGameSave.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/TimerSave.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/JsonReader.h"
#include "platform/system/Files.h"

namespace ombrik {

namespace {

// Empty if it isn't a 32-bit integer.
std::optional<int> IntegerOf(const Json& value) {
    // The range is checked before the cast, as 3000000000 would otherwise turn into -1294967296.
    if (value.GetKind() != Json::Kind::Integer || !std::in_range<int>(value.AsInteger())) return std::nullopt;
    return static_cast<int>(value.AsInteger());
}

// Values that have a fixed name. Reading one also removes it. A value of another type counts as missing.
class FixedKeys {
public:
    explicit FixedKeys(OrderedMap<std::string, Json>& objects) : _objects(objects) {}

    int Integer(const char* key, int otherwise = 0) { return IntegerOf(Take(key)).value_or(otherwise); }
    bool Flag(const char* key) { return Integer(key) == 1; }
    double Number(const char* key) {
        const Json value = Take(key);
        return value.IsNumber() ? value.AsDouble() : 0;
    }
    std::optional<std::string> Text(const char* key) {
        const Json value = Take(key);
        return value.IsString() ? std::optional(value.AsString()) : std::nullopt;
    }
    // Makes the target match the old save: a missing text also removes an entry that the target
    // already had.
    void Text(const char* key, OrderedMap<std::string, std::string>& target) {
        if (auto text = Text(key))
            target.insert_or_assign(key, std::move(*text));
        else
            target.erase(key);
    }
    // A missing key gives an empty Json, which is neither a number nor a string, so that the
    // callers fall back to their default.
    Json Take(const char* key) {
        const auto found = _objects.find(key);
        if (found == _objects.end()) return {};
        Json value = std::move(found->second);
        _objects.erase(found);
        return value;
    }

private:
    OrderedMap<std::string, Json>& _objects;
};

// Removes every occurrence of `part`.
std::string Without(std::string text, std::string_view part) {
    // Searches from the start after each removal, so that a part which forms only then goes too:
    // without "HasGot", "HasHasGotGot" becomes "HasGot" and then empty.
    for (auto at = text.find(part); at != text.npos; at = text.find(part)) text.erase(at, part.size());
    return text;
}

void LogUnknown(const char* rule, const std::string& key) {
    Log::Error(Format("#{0} | Key: {1} not found in IDTable", rule, key));
}

}  // namespace

GameSaveConverter::SaveObjects GameSaveConverter::GetSaveObjects() {
    SaveObjects objects;
    // A missing file counts as an empty object, which ConvertToSaveData takes as no save.
    const Json file = Json::Parse(Files::Read("SaveFile.es3").value_or("{}"));
    for (const auto& [key, value] : file.AsObject()) objects.insert_or_assign(key, value);
    return objects;
}

bool GameSaveConverter::ConvertToSaveData() {
    SaveObjects objects;
    // If reading fails, the assignment doesn't take place and the map stays empty, so this ends
    // like a missing file.
    Guarded("reading an old save", [&] { objects = GetSaveObjects(); });
    if (objects.empty()) return false;
    // Has to come before the loop: a fixed name such as NumFails matches no general rule and would
    // be logged as unknown there.
    ConvertFixedKeys(objects);
    for (const auto& [key, value] : objects) Guarded("converting " + key, [&] { Convert(key, value); });
    return true;
}

void GameSaveConverter::ConvertFixedKeys(SaveObjects& objects) {
    FixedKeys old(objects);

    const auto params = GetData<GameParams>();
    // In these assignments a missing key isn't skipped but written as 0 or false, whatever the
    // record held before.
    params->DoubleSpeedActive = old.Flag("DoubleSpeedActive");
    params->NumFails = old.Integer("NumFails");
    params->SceneOn = old.Integer("SceneOn");
    params->AnalyticsTracking = old.Integer("AnalyticsTracking");
    params->OverScene = old.Integer("OverScene");
    params->FirstOpen = GetDateTimeFromString(old.Text("FirstOpen").value_or(""));
    params->RunningLevelClock = static_cast<float>(old.Number("RunningLevelClock"));
    GetData<TimerSave>()->LastConfirmedTime =
        GetDateTimeFromString(old.Text("LastConfirmedTime").value_or(""));

    const auto currencies = GetData<CurrencySave>();
    for (const char* key :
         {"PendingBlueCoins", "PendingGreenCoins", "BonusBlueCoins", "TotalBlueCoinEarningsInGame"})
        currencies->CurrencyValues[key] = old.Number(key);
    for (const char* key : {"BlueCoinsRewardEvents", "GreenCoinsRewardEvents"})
        old.Text(key, currencies->CurrencyRewardsEvents);

    const auto gears = GetData<GearData>();
    for (const char* key :
         {"PendingGears", "LevelDrops", "LevelDropsLoop", "MiniGearClaimSet", "CustomGears"})
        old.Text(key, gears->GearStrings);
    // Written only for a set flag; otherwise the entry is left as it is.
    if (old.Flag("MiniGearClaimSetOn")) gears->GearInts["MiniGearClaimSetOn"] = 1;
    gears->LastCheckLevelGearUnlock = old.Integer("LastCheckLevelGearUnlock");
    gears->ShowHideGearsOpen = old.Flag("ShowHideGearsOpen");
    // With -1 a missing seed differs from a saved 0.
    gears->GemGearSeed = old.Integer("GemGearSeed", -1);

    GetData<PacksSave>()->ActivePackID = old.Text("ActivePack");
    GetData<MetaSave>()->UnlockDetails =
        GetUnlockDetailsFromString(old.Text("MetaUnlockDetails").value_or(""));

    const auto chapters = GetData<ChapterSave>();
    chapters->ChapterRewardsPending = old.Integer("ChapterRewardsPending");
    chapters->ChapterRewardsClaimed = old.Integer("ChapterRewardsClaimed");
    chapters->ChapterRewardsChestsClaimed = old.Integer("ChapterRewardsChestsClaimed");

    const auto miniBosses = GetData<MiniBossSave>();
    miniBosses->MiniBossSeed = old.Integer("MiniBossSeed", -1);
    miniBosses->MiniBossRewardBundleOn = old.Integer("MiniBossRewardBundleOn");
    miniBosses->MiniBossRewardBundleSeed = old.Integer("MiniBossRewardBundleSeed");

    // Taken out only to be dropped. Left in the map, an integer under Level would end in rule I3
    // and be logged.
    for (const char* unused : {"TrailingBonusBlueCoinTracker", "Level", "MaxScene", "FirstBuild",
                               "FirstTutorial", "FIRSTTUTORIAL"})
        old.Take(unused);
}

void GameSaveConverter::Convert(const std::string& key, const Json& value) {
    // Comes first because the suffix rules would also match these keys: BlessingsData_2_Level
    // would otherwise create a pack named BlessingsData_2. Under other keys, numbers that aren't
    // 32-bit integers and kinds such as objects match no branch and are left out without a
    // message.
    if (key.starts_with("BlessingsData"))
        HandleBlessingsSave(key, value);
    else if (const auto integer = IntegerOf(value))
        ConvertInteger(key, *integer);
    else if (value.IsString())
        ConvertText(key, value.AsString());
}

// The first matching rule is used.
void GameSaveConverter::ConvertInteger(const std::string& key, int value) {
    const auto ends = [&](std::string_view suffix) { return key.ends_with(suffix); };
    const auto gears = GetData<GearData>();
    const auto packs = GetData<PacksSave>();
    // Cuts the suffix off, so that id_XP, id_Level and id_XPPending all fill the pack named id,
    // which the first of them creates if need be.
    const auto pack = [&](const char* suffix) -> PackData& {
        return packs->GetOrCreatePackData(Without(key, suffix));
    };
    const auto upgradables = GetData<UnlockableUpgradables>();
    const auto upgradable = [&](const char* suffix) -> UnlockableUpgradableData& {
        return upgradables->GetOrCreateUnlockableUpgradableData(Without(key, suffix));
    };

    if (ends("_Engagement") || ends("_RV")) {
        _local.RVValues.RVEngagements[key] = value;
    } else if (ends("_CurrentGears") || ends("_TotalGears") || ends("_Evolution") ||
               key.starts_with("GearDrop_")) {
        gears->GearInts[key] = value;
    } else if (ends("_Notification")) {
        // A value other than 1 is neither stored nor reported.
        if (value == 1) gears->GearInts[key] = 1;
    } else if (ends("_Purchased")) {
        if (IDTable::Contains(AssetKind::Gear, Without(key, "_Purchased")))
            gears->GearInts[key] = value;
        else
            LogUnknown("I1", key);
    } else if (ends("_Shown")) {
        if (value == 1) _local.CharacterData.SetCharacterBoolToTrue(key);
    } else if (key.starts_with("HasGot")) {
        const std::string id = Without(key, "HasGot");
        // A known skill is passed over silently: only an id that is neither a currency nor a skill
        // is logged.
        if (IDTable::Contains(AssetKind::Currency, id))
            GetData<CurrencySave>()->GetOrCreateScriptableCurrency(id).HasGot = value == 1;
        else if (!IDTable::Contains(AssetKind::Skill, id))
            LogUnknown("I2", id);
    } else if (ends("_XP")) {
        pack("_XP").XP = value;
    } else if (ends("_Level")) {
        pack("_Level").Level = value;
    } else if (ends("_XPPending")) {
        pack("_XPPending").XPPending = value;
    } else if (ends("_Unlock")) {
        upgradable("_Unlock").IsUnlocked = value == 1;
    } else if (ends("_Evolve")) {
        upgradable("_Evolve").Evolved = value == 1;
    } else if (ends("_GetStartingLevel")) {
        upgradable("_GetStartingLevel").StartingLevel = value;
    } else if (ends("_Completed")) {
        _local.ScriptableLevelData.GetOrCreateLevelData(Without(key, "_Completed")).Completed = value == 1;
    } else if (ends("_Blue") || ends("_Green")) {
        packs->UnlockPack(key);
    } else if (IDTable::Contains(AssetKind::Gear, key)) {
        if (value == 1) gears->SetGearBool(key, true);
    } else if (IDTable::Contains(AssetKind::UnlockableUpgradable, key)) {
        upgradables->GetOrCreateUnlockableUpgradableData(key).Level = value;
    } else if (IDTable::Contains(AssetKind::LockedTabButton, key) ||
               IDTable::Contains(AssetKind::SkillButton, key) || IDTable::Contains(AssetKind::Chapter, key)) {
        GetData<UIUnlockSave>()->Unlock(key);
    } else {
        LogUnknown("I3", key);
    }
}

void GameSaveConverter::ConvertText(const std::string& key, const std::string& value) {
    // MetaSave_7 splits into MetaSave and 7, and the text is stored under "7"; whatever follows a
    // further underscore is ignored.
    if (key.starts_with("MetaSave_")) {
        const auto parts = StringExtensions::Split(key, '_');
        if (parts.size() > 1)
            GetData<MetaSave>()->SetString(std::to_string(StringExtensions::ToInt(parts[1])), value);
    } else if (IDTable::Contains(AssetKind::Currency, key)) {
        // Currency amounts are saved as text under the bare id, while HasGot arrives as an integer
        // in ConvertInteger. Both meet in the same entry.
        const double amount = StringExtensions::ToDouble(value);
        GetData<CurrencySave>()->GetOrCreateScriptableCurrency(key).Value = amount;
    } else if (!IDTable::Contains(AssetKind::Skill, key)) {
        LogUnknown("S1", key);
    }
}

// "BlessingsData_2_Level"
void GameSaveConverter::HandleBlessingsSave(const std::string& key, const Json& value) {
    const auto save = GetData<BlessingsData>();
    const int number = IntegerOf(value).value_or(0);
    // Checked before splitting, because BlessingsData_UnlimitedBlessings has only two parts and
    // would be reported as malformed below.
    if (key.ends_with("_UnlimitedBlessings")) {
        save->UnlimitedBlessings = number == 1;
        return;
    }
    const auto parts = StringExtensions::Split(key, '_');
    if (parts.size() < 3) {
        Log::Error(Format("Blessings key {0} is not formatted correctly", key));
        return;
    }
    // For the key BlessingsData_2_Level with the value 5, parts[1] selects blessing 2 and its
    // Level becomes 5. A number without a blessing makes at() raise, and the guard in
    // ConvertToSaveData then skips this key.
    BlessingData& blessing = *save->Blessings.at(StringExtensions::ToInt(parts[1]));
    if (parts[2] == "Level") blessing.Level = number;
    if (parts[2] == "SubLevel") blessing.SetSubLevel(number);
}

DateTime GameSaveConverter::GetDateTimeFromString(const std::string& text) {
    // An unreadable or missing date becomes the default DateTime instead of failing the
    // conversion.
    return IndividualTimer::ParseDate(text).value_or(DateTime());
}

std::vector<UnlockDetail> GameSaveConverter::GetUnlockDetailsFromString(const std::string& text) {
    std::vector<UnlockDetail> details;
    // The parts are JSON objects separated by bars, each read by itself: if the second of three is
    // broken, the other two are kept in their order.
    for (const std::string& part : StringExtensions::Split(text, '|')) {
        try {
            details.push_back(ReadJson<UnlockDetail>(part));
        } catch (const Error& error) {
            Log::Error(Format("Tried to parse {0} but received the following error {1}", part, error.what()));
        }
    }
    return details;
}

}  // namespace ombrik
