#pragma once

#include <array>
#include <limits>
#include <map>
#include <optional>
#include <vector>

#include "collection/skilltree/SkillTreeTables.h"
#include "items/rewards/TransactionLocation.h"
#include "items/skills/ScriptableSkill.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CurrencySO;

// A step is one node that all columns share, and that has to be bought before any node above.
DESCRIBED_ENUM(RowType, Normal, Step)

// The tree of stats that players buy, node by node in three columns from below. A column goes on where its last bought node
// is; rows count from 0, nodes from 1.
class SkillTreeManager : public Component {
    DESCRIBED_CLASS(SkillTreeManager, Component)

public:
    static constexpr int NB_LINES = 3;
    static constexpr int Done = std::numeric_limits<int>::max();

    struct SkillTreeEntry {
        Ref<ScriptableSkill> Skill;             // null for a step, or for an unknown name
        std::optional<SkillTreeBundle> Bundle;  // of a step
        int Amount = 0;
        int Cost = 0;
    };
    struct SkillMap {
        DESCRIBED_RECORD(SkillMap)
        std::string Name;
        Ref<ScriptableSkill> Skill;
    };

    static Ref<SkillTreeManager> Instance();
    void Initialize(const ISkillTreeDataProvider& dataProvider);
    // Once for each account: moves the bought nodes to the rows of the new tree, and gives the steps that this passes over.
    void Migrate();

    const std::vector<SkillTreeEntry>& SkillEntries() const { return _skillEntries; }
    const SkillTreeEntry& EntryOf(int node) const {
        return _skillEntries.at(static_cast<std::size_t>(node) - 1);
    }
    int RowCount() const { return static_cast<int>(_columnsIndexes.front().size()); }
    static int NodesBought(int column);

    // What the next node of the column costs; Done when there is none.
    int GetLastUpgradeCost(int column) const;
    bool HasAvailableUpgrade() const;
    // Call this once the node is paid. A step counts for all columns.
    SkillTreeEntry PurchaseLastSkillInColumn(int column, RowType rowType);
    void UpdateStatsBonus(const Ref<ScriptableSkill>& skill, double amount);

    std::array<int, NB_LINES> GetIdsOnRow(int row) const;  // -1: no node
    RowType TypeOfRow(int row) const;
    // The row of the node that comes after `progress` bought ones; empty past the last one.
    std::optional<int> TryGetRowIndex(int column, int progress) const;
    int GetCurrentProgressionY() const;                     // the highest row that has a node to buy next
    int GetBundleRow(const SkillTreeBundle& bundle) const;  // -1, with an error in the log, if it has none
    int GetLockedSkillsCount() const;

    Event<Ref<ScriptableSkill>, double> SkillLevelIncreased;
    std::vector<SkillTreeBundle> MissingClaimedBundles;  // given by the migration, and not yet shown
    std::map<SkillID, double> MaxLevelPerSkills, CurrentLevelPerSkills;

    void OnCreated() override;

private:
    void InitializeStatsBonus();
    void InitializeMaxLevelPerSkills();
    void RetrieveAllNotClaimedBundlesAfterMigration();
    static void ClaimBundle(const SkillTreeBundle& bundle, TransactionLocation location);

    std::vector<SkillMap> _skillMap;
    Ref<CurrencySO> _greenCoinsCurrency;

    std::vector<SkillTreeEntry> _skillEntries;
    ISkillTreeDataProvider::Columns _columnsIndexes;  // by row
    // The same without the empty cells, in the order in which nodes are bought.
    ISkillTreeDataProvider::Columns _columnsIndexesFiltered;
};

}  // namespace ombrik
