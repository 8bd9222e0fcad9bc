/*
 * Changes the saved progress of the tower for developers and checks configuration texts for it.
 * The methods that move the player or give a ticket first ask IsActive, then write to the live
 * save or call the service. ResetSave needs access but no running tower. TestJson is separate from
 * all this: it reads the text into a fresh configuration, has Validate look for contradictions,
 * and logs what both found without applying anything.
 */
#include "debug/options/TowerModeDebugger.h"

#include <algorithm>

#include "liveops/SaveHandler.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/JsonReader.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

namespace {

// Floors are counted from 0 here, so this stands for a save in which no floor has been won.
constexpr int BeforeFirst = -1;

// Callers must have checked IsActive, since the running instance is used unchecked. Both members
// get the same value, so the best floor can also go down. Only the lower end is limited: -2
// becomes -1, but a floor that is too high is saved as it is.
void SetFloor(int floor) {
    const auto& event = GetTowerModeService()->TowerModeInstanceHandle().Instance();
    SaveHandler::UpdateLiveSave<TowerModeSave>(event->FeatureDefinition(), [floor](TowerModeSave& save) {
        save.CurrentFloor = save.BestFloorReached = std::max(floor, BeforeFirst);
    });
}

// Reads on after a member that can't be read, so that all mistakes are found.
template <class Part>
void ReadPart(Part& part, const Json& json, const char* name, std::vector<std::string>& problems) {
    const Json* source = json.Find(name);
    // A part that is absent or null adds no problem here; TestJson reports it by itself.
    if (!source || !source->IsObject()) return;
    JsonReader reader({.Problems = &problems}, name);
    for (const auto& [member, value] : source->AsObject()) {
        // The try is inside the loop, so a failure that is noted costs only its own member and the
        // next one is still read.
        try {
            reader.PopulateMember(&part, Part::StaticType(), member, value);
        } catch (const Error&) {
            reader.NoteOrRethrow();
        }
    }
}

}  // namespace

bool TowerModeDebugger::IsActive(std::string_view impossible) {
    // Without access the answer is no, and nothing is logged. The warning is for developers who
    // have access but no active tower.
    if (!AccessProcess::IsGranted()) return false;
    const auto tower = GetTowerModeService();
    if (tower->IsActive() && tower->TowerModeInstanceHandle().Status() == FeatureStatus::Active) return true;
    Log::Warning("Tower Mode is not active. Can't " + std::string(impossible) + ".");
    return false;
}

void TowerModeDebugger::ResetSave() {
    if (!AccessProcess::IsGranted()) return;
    SaveHandler::CHEATDeleteSave<TowerModeSave>();
    const auto tower = GetTowerModeService();
    // Activates the tower again with its own definition, but only once the old save has been
    // deleted.
    if (tower->IsActive()) tower->Activate(tower->TowerModeInstanceHandle().Instance()->FeatureDefinition());
}

void TowerModeDebugger::SetToLastCheckpoint() {
    constexpr int floorsAbove = 6;
    // With 50 floors this saves 50 - 6 = 44. With fewer than 5 floors the result would be below
    // -1, and SetFloor raises it to -1.
    if (IsActive("reset save")) SetFloor(GetTowerModeService()->GetFloorCount() - floorsAbove);
}

void TowerModeDebugger::GoToFloor(int floor) {
    if (!IsActive("go to floor")) return;
    SetFloor(floor);
    // Raised after the save has been written, so that listeners find the new floor in it.
    GetTowerModeService()->OnProgressChanged.Raise();
}

void TowerModeDebugger::GiveTicket() {
    if (IsActive("give a ticket"))
        GetTowerModeService()->TicketSubService()->SetInitialAmountOfTicket({}, true);
}

// Texts

bool TowerModeDebugger::TestJson(const std::string& text) {
    // Text of nothing but white space gets its own message and never reaches the parser.
    if (text.find_first_not_of(" \t\r\n") == std::string::npos) {
        Log::Error("JSON is empty.");
        return false;
    }
    // Both lists are declared outside the try, because they are logged after it: problems come
    // from reading members, messages from checking the result.
    std::vector<std::string> problems;
    std::vector<std::string> messages;
    try {
        const Json json = Json::Parse(text);
        if (json.IsNull()) {
            Log::Error("Deserialization resulted in null object.");
            return false;
        }
        TowerModeNakamaConfig configuration;
        ReadPart(configuration.Remote, json, "Remote", problems);
        ReadPart(configuration.Difficulty, json, "Difficulty", problems);
        const auto isMissing = [&](const char* part) {
            return !json.Find(part) || json.Find(part)->IsNull();
        };
        // Validate runs only if both parts are there. Otherwise a missing Difficulty would also be
        // reported as three empty tables and two bad numbers. If both parts are missing, only
        // Remote is named.
        messages = isMissing("Remote")       ? std::vector<std::string>{"Remote is null."}
                   : isMissing("Difficulty") ? std::vector<std::string>{"Difficulty is null."}
                                             : Validate(configuration);
    } catch (const JsonError& error) {
        Log::Error(std::string("Invalid JSON syntax: ") + error.what());
        return false;
    }
    for (const std::string& problem : problems) Log::Error("[JSON] " + problem);
    for (const std::string& message : messages) Log::Error("[VALIDATION] " + message);
    const bool isValid = problems.empty() && messages.empty();
    if (isValid)
        Log::Information("<color=green>✅ JSON is valid and TowerModeNakamaConfig looks consistent.</color>");
    else
        Log::Error("❌ JSON parsed but config is invalid (see errors above).");
    return isValid;
}

std::vector<std::string> TowerModeDebugger::Validate(const TowerModeNakamaConfig& configuration) {
    const auto& difficulty = configuration.Difficulty;
    std::vector<std::string> messages;
    // Values refers to the vectors in the configuration, so a Table must not outlive it.
    struct Table {
        const char* Name;
        const char* Member;
        const std::vector<double>& Values;
    };
    const Table tables[] = {
        {"FloorXMultipliers", "FloorXMultiplierJson", difficulty.FloorXMultipliers},
        {"FloorXMinPowerMultipliers", "FloorXMinPowerMultiplier", difficulty.FloorXMinPowerMultipliers},
        {"FloorXMaxPowerMultipliers", "FloorXMaxPowerMultiplier", difficulty.FloorXMaxPowerMultipliers}};
    for (const Table& table : tables) {
        if (table.Values.empty())
            messages.push_back(
                Format("Difficulty.{0} is null ({1} missing or not mapped).", table.Name, table.Member));
    }
    // Compares the first table with each of the others. Empty tables are skipped, because the loop
    // above has already reported them: lengths 10 and 8 give a message here, 10 and 0 don't.
    for (const Table& other : {tables[1], tables[2]}) {
        const auto length = tables[0].Values.size(), otherLength = other.Values.size();
        if (length > 0 && otherLength > 0 && length != otherLength)
            messages.push_back(Format("{0} length ({1}) != {2} length ({3}).", tables[0].Name, length,
                                      other.Name, otherLength));
    }
    // The negated comparison would also report NaN, which a test for <= 0 would let pass.
    if (!(difficulty.PowerThreshold > 0))
        messages.push_back(Format("PowerThreshold should be > 0 (got {0}).", difficulty.PowerThreshold));
    if (!(difficulty.EnemyPowerRatio > 0))
        messages.push_back(Format("EnemyPowerRatio should be > 0 (got {0}).", difficulty.EnemyPowerRatio));
    return messages;
}

}  // namespace ombrik
