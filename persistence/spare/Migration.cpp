/*
 * Runs migration steps and decides by version numbers whether a patch is due.
 */
#include "persistence/spare/Migration.h"

#include "common/utility/StringExtensions.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(PatchSave, LastPatchedVersion)

bool Migration::Migrate() const {
    try {
        _action();
        return true;
    } catch (const std::exception& error) {
        // What the action changed before it threw isn't undone here.
        Log::Error(Format("[{0}] Failed to migrate save data: {1}", Version, error.what()));
        return false;
    }
}

namespace {

std::vector<int> NumbersOf(const std::string& version) {
    std::vector<int> numbers;
    for (const std::string& part : StringExtensions::Split(version, '.'))
        numbers.push_back(StringExtensions::ToInt(part));
    return numbers;
}

}  // namespace

bool Patch::CanApply(const std::string& gameVersion, const std::string& lastPatchedVersion) const {
    const auto target = NumbersOf(TargetGameVersion);
    // Vectors compare number by number, not as text: for the target "6.1", the game "6.10" and the
    // last patch "6", {6, 10} >= {6, 1} > {6} holds, so the patch applies.
    return NumbersOf(gameVersion) >= target && target > NumbersOf(lastPatchedVersion);
}

}  // namespace ombrik
