#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/names/ItemId.h"

namespace ombrik {

// The content of the skill tree, as three texts.
class ABSkillTree : public IRemoteConfig {
    DESCRIBED_CLASS(ABSkillTree, IRemoteConfig)

public:
    ABSkillTree();  // with the packaged texts
    void OnRead();  // if one text can't be read or names a missing node, the packaged ones replace all three

    std::string EntriesCSV;
    std::string LayoutCSV;
    std::string SkillTreeBundlesJson;
};

// A node: which stat it raises, by how much and for how much.
struct SkillStrTreeEntry {
    std::string Skill;
    int Amount = 0;
    int Cost = 0;
};

struct SkillTreeContent {
    DESCRIBED_RECORD(SkillTreeContent)
    ItemNames ItemName{};
    int Rarity = 0;
    int Amount = 0;

    void OnRead() const;
};
struct SkillTreeBundle {
    DESCRIBED_RECORD(SkillTreeBundle)
    std::string Name;
    int UpgradeIndex = 0;  // its node
    std::vector<SkillTreeContent> Contents;
};

class ISkillTreeDataProvider {
public:
    using Columns = std::array<std::vector<int>, 3>;  // from below; -1: no node
    virtual ~ISkillTreeDataProvider() = default;
    virtual const std::vector<SkillStrTreeEntry>& GetSkillTreeEntries() const = 0;  // node 1 first
    virtual const Columns& GetColumnsIndexes() const = 0;
};

// Raises a FormatError when a text can't be read.
class CSVSkillTreeDataProvider : public ISkillTreeDataProvider {
public:
    CSVSkillTreeDataProvider(const std::string& entries, const std::string& layout);
    const std::vector<SkillStrTreeEntry>& GetSkillTreeEntries() const override { return _skillTreeEntries; }
    const Columns& GetColumnsIndexes() const override { return _columnsIndexes; }

private:
    std::vector<SkillStrTreeEntry> _skillTreeEntries;
    Columns _columnsIndexes;
};

// The rewards of the steps that all columns share.
class SkillTreeBundles {
public:
    explicit SkillTreeBundles(const std::string& json);
    // An empty bundle, with an error in the log, if there is none of that name.
    SkillTreeBundle TryGetBundle(const std::string& name) const;

    std::vector<SkillTreeBundle> Bundles;
};

}  // namespace ombrik
