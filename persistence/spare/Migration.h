#pragma once

#include <functional>
#include <string>

#include "persistence/ServerBaseData.h"

namespace ombrik {

// Updates saved progress from one version to the next.
class Migration {
public:
    using MigrationAction = std::function<void()>;

    Migration(std::string previousVersion, std::string version, MigrationAction action)
        : PreviousVersion(std::move(previousVersion)),
          Version(std::move(version)),
          _action(std::move(action)) {}

    bool ShouldMigrate(const std::string& currentVersion) const { return currentVersion == PreviousVersion; }
    bool Migrate() const;  // false, with an error in the log, if it fails

    const std::string PreviousVersion;
    const std::string Version;

private:
    const MigrationAction _action;
};

// A change of saved progress that is made once, when the game reaches a version. Versions are "6", "6.1" and
// so on, with up to four numbers; "6" is lower than "6.0".
class Patch {
public:
    explicit Patch(std::string targetGameVersion) : TargetGameVersion(std::move(targetGameVersion)) {}
    virtual ~Patch() = default;

    // An empty `lastPatchedVersion` means that no patch was applied yet.
    virtual bool CanApply(const std::string& gameVersion, const std::string& lastPatchedVersion) const;
    virtual void Apply() = 0;
    void NoApply() { OnNotApplied(); }

    const std::string TargetGameVersion;

protected:
    virtual void OnNotApplied() {}
};

class PatchSave : public ServerBaseData {
    DESCRIBED_CLASS(PatchSave, ServerBaseData)

public:
    std::string LastPatchedVersion;
};

}  // namespace ombrik
