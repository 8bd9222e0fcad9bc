/*
 * Holds the player's skill tree: it builds nodes and columns from tables, raises skills and gives
 * bundles as nodes are bought, and moves older progress to a tree with steps. The saved number of
 * bought nodes per column is the state from which the next node, its cost and the skill values are
 * derived. OnCreated repairs those counts and resets the skills before it calls Initialize and
 * then Migrate. Buying takes two calls: PurchaseLastSkillInColumn changes the value and the
 * record, then UpdateStatsBonus changes the level counts that displays read.
 */
#include "collection/skilltree/SkillTreeManager.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearSystemSO.h"
#include "items/rewards/RewardSystem.h"
#include "items/rewards/UsefulReward.h"
#include "items/skills/CurrencyService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(SkillTreeManager, _skillMap, _greenCoinsCurrency)
DESCRIBE(SkillTreeManager::SkillMap, Name, Skill)

namespace {

Ref<SkillTreeManager> instance;

CSVSkillTreeDataProvider Tables() {
    const auto record = GetRemoteConfiguration<ABSkillTree>();
    return {record->EntriesCSV, record->LayoutCSV};
}

// Removes items that this version doesn't have, since remote tables may contain some, and replaces what the player can't use.
SkillTreeBundle Givable(SkillTreeBundle bundle) {
    std::erase_if(bundle.Contents, [&](const SkillTreeContent& content) {
        const bool isUnknown = !GetItemService()->TryGet(content.ItemName);
        if (isUnknown)
            Log::Error(bundle.Name + " holds " + NameOf(content.ItemName) + ", which isn't there.");
        return isUnknown;
    });
    const int rarities = static_cast<int>(GetItemService()->Settings()->Rarities.size());
    // The list is emptied and filled again, so that entries which turn into diamonds can be merged
    // on the way.
    for (SkillTreeContent content : std::exchange(bundle.Contents, {})) {
        // A rarity must be below the number of rarities in the settings: with 5 of them, 4 passes
        // and 5 becomes 0.
        if (content.Rarity >= rarities) {
            Log::Error(Format("{0} names the rarity {1}, which isn't there.", bundle.Name, content.Rarity));
            content.Rarity = 0;
        }
        const PendingReward useful = ToUseful({content.ItemName, static_cast<double>(content.Amount)});
        // A replacement brings its own amount and gets rarity 0, since the old rarity belonged to
        // the item that is gone.
        if (useful.Id != content.ItemName) content = {useful.Id, 0, ToInt(useful.Amount)};
        const auto same = std::ranges::find(bundle.Contents, content.ItemName, &SkillTreeContent::ItemName);
        // Diamonds are kept in one entry: 50 and then 30 give 80. Other repeated ids stay
        // separate, so each keeps its own rarity.
        if (content.ItemName == ItemNames::Diamonds && same != bundle.Contents.end())
            same->Amount += content.Amount;
        else
            bundle.Contents.push_back(content);
    }
    return bundle;
}

}  // namespace

Ref<SkillTreeManager> SkillTreeManager::Instance() { return instance; }

void SkillTreeManager::OnCreated() {
    instance = this;
    auto& bought = GetData<SkillTreeSave>()->UpgradeBought;  // damaged records may have too few columns
    if (bought.size() < NB_LINES) bought.resize(NB_LINES);
    // A negative count would point before the first node of its column.
    for (int& nodes : bought) nodes = std::max(nodes, 0);
    // The account that was loaded before may have raised skills that this one hasn't bought.
    for (const auto& skill : GetCurrencyService()->AllSkills) skill->ResetSkill();
    // Comes after the reset, because it sets the skills again from the nodes this account has
    // bought.
    Initialize(Tables());
    Migrate();
    // The currency has a use until all columns are Done. While no tree exists, the answer is true
    // as well.
    GetWallet()->SetUse(ItemNames::GreenCoins, [] {
        return !instance || std::ranges::any_of(std::views::iota(0, NB_LINES), [](int column) {
            return instance->GetLastUpgradeCost(column) != Done;
        });
    });
}

// The tree

void SkillTreeManager::Initialize(const ISkillTreeDataProvider& dataProvider) {
    const SkillTreeBundles bundles(GetRemoteConfiguration<ABSkillTree>()->SkillTreeBundlesJson);
    // This method can run twice, from OnCreated and again from Migrate, so the former nodes are
    // dropped first.
    _skillEntries.clear();
    std::vector<std::string> names;
    for (const SkillMap& skill : _skillMap) names.push_back(skill.Name);
    std::set<std::string> unknown;
    for (const SkillStrTreeEntry& entry : dataProvider.GetSkillTreeEntries()) {
        // The node is added before its name is looked up. With an unknown name it stays, holding
        // neither skill nor bundle, so the nodes after it keep their positions.
        SkillTreeEntry& node =
            _skillEntries.emplace_back(SkillTreeEntry{nullptr, {}, entry.Amount, entry.Cost});
        const auto named = std::ranges::find(_skillMap, entry.Skill, &SkillMap::Name);
        if (entry.Skill.starts_with("Bundle"))
            node.Bundle = Givable(bundles.TryGetBundle(entry.Skill));
        else if (named != _skillMap.end())
            node.Skill = named->Skill;
        else if (unknown.insert(entry.Skill).second)
            Log::Error(
                Format("The skill tree sells \"{0}\", which no skill is called{1} "
                       "(assets/collection/SkillTreeEntries.csv, or remote values)",
                       entry.Skill, DidYouMean(entry.Skill, names)));
    }
    // The full columns keep -1 for empty cells, so a row number means the same row in all of them.
    // The filtered ones drop those cells: {1, -1, 4} becomes {1, 4}, and with one node bought,
    // index 1 finds node 4.
    _columnsIndexes = _columnsIndexesFiltered = dataProvider.GetColumnsIndexes();
    for (auto& column : _columnsIndexesFiltered) std::erase(column, -1);
    InitializeStatsBonus();
    InitializeMaxLevelPerSkills();
}

// Sums the amounts of the bought nodes and sets each skill once to its total, so nodes of 5 and 10
// give 15. Skills without a bought node aren't touched, which is why both callers of Initialize
// reset all skills beforehand.
void SkillTreeManager::InitializeStatsBonus() {
    CurrentLevelPerSkills.clear();
    std::map<SkillID, Ref<ScriptableSkill>> raised;
    for (int column = 0; column < NB_LINES; ++column) {
        const auto& nodes = _columnsIndexesFiltered[column];
        // The saved count may exceed a column if the table has become shorter, so it is capped at
        // the column's length.
        const auto bought = std::min<std::size_t>(nodes.size(), NodesBought(column));
        for (std::size_t i = 0; i < bought; ++i) {
            const SkillTreeEntry& node = EntryOf(nodes[i]);
            if (!node.Skill) continue;
            CurrentLevelPerSkills[node.Skill->ThisSkillID] += node.Amount;
            raised[node.Skill->ThisSkillID] = node.Skill;
        }
    }
    for (const auto& [id, skill] : raised) skill->SetValue(CurrentLevelPerSkills[id]);
}

// Adds up amounts, not numbers of nodes, in the same unit as CurrentLevelPerSkills, so that
// dividing the two gives the part bought.
void SkillTreeManager::InitializeMaxLevelPerSkills() {
    MaxLevelPerSkills.clear();
    for (const auto& column : _columnsIndexesFiltered) {  // nodes without a place can't be bought
        for (const int id : column) {
            const SkillTreeEntry& node = EntryOf(id);
            if (!node.Skill) continue;
            MaxLevelPerSkills[node.Skill->ThisSkillID] += node.Amount;
            // Raised for nodes that haven't been bought too, so listeners should read the maps
            // again and not add up the amounts. The last event for a skill comes when its sum is
            // complete.
            SkillLevelIncreased.Raise(node.Skill, node.Amount);
        }
    }
}

std::array<int, SkillTreeManager::NB_LINES> SkillTreeManager::GetIdsOnRow(int row) const {
    return {_columnsIndexes[0].at(row), _columnsIndexes[1].at(row), _columnsIndexes[2].at(row)};
}

// A step is one node that fills its whole row: {7, 7, 7} is a step, while {7, 8, 9}, {7, -1, 7}
// and a row of -1 are normal.
RowType SkillTreeManager::TypeOfRow(int row) const {
    const auto ids = GetIdsOnRow(row);
    return ids[0] != -1 && ids[0] == ids[1] && ids[0] == ids[2] ? RowType::Step : RowType::Normal;
}

// Finds the row of the node that comes after the given number of nodes. In {1, -1, 4}, progress 0
// gives row 0, progress 1 gives row 2 because the empty cell isn't counted, and progress 2 gives
// nothing.
std::optional<int> SkillTreeManager::TryGetRowIndex(int column, int progress) const {
    const auto& cells = _columnsIndexes.at(column);
    for (int row = 0; row < RowCount(); ++row) {
        if (cells[row] != -1 && progress-- == 0) return row;
    }
    return std::nullopt;
}

// Takes the highest row that holds a column's next node. A finished column adds 0, so a finished
// tree yields 0 and not its top row.
int SkillTreeManager::GetCurrentProgressionY() const {
    int highest = 0;
    for (int column = 0; column < NB_LINES; ++column)
        highest = std::max(highest, TryGetRowIndex(column, NodesBought(column)).value_or(0));
    return highest;
}

// Compares UpgradeIndex with the node ids of the steps. Callers must be ready for -1.
int SkillTreeManager::GetBundleRow(const SkillTreeBundle& bundle) const {
    for (int row = 0; row < RowCount(); ++row) {
        if (TypeOfRow(row) == RowType::Step && GetIdsOnRow(row)[0] == bundle.UpgradeIndex) return row;
    }
    Log::Error("Could not find the row of the bundle with id: " + std::to_string(bundle.UpgradeIndex));
    return -1;
}

// Buying

int SkillTreeManager::NodesBought(int column) { return GetData<SkillTreeSave>()->GetUpgradeIndex(column); }

// This is the price of the next node to buy, or Done when the column has none left.
int SkillTreeManager::GetLastUpgradeCost(int column) const {
    const auto& nodes = _columnsIndexesFiltered.at(column);
    const auto next = static_cast<std::size_t>(NodesBought(column));
    return next < nodes.size() ? EntryOf(nodes[next]).Cost : Done;
}

bool SkillTreeManager::HasAvailableUpgrade() const {
    for (int column = 0; column < NB_LINES; ++column) {
        const int cost = GetLastUpgradeCost(column);
        // Done is tested first, because it is a mark and not a price to compare with the wallet.
        if (cost != Done && _greenCoinsCurrency->Amount() >= cost) return true;
    }
    return false;
}

// Takes no payment and doesn't check the price; that has to be settled before. at throws if the
// column has no node left. A step moves all columns on by one, so it must be the next node in each
// of them.
SkillTreeManager::SkillTreeEntry SkillTreeManager::PurchaseLastSkillInColumn(int column, RowType rowType) {
    const auto save = GetData<SkillTreeSave>();
    // Copied before the counts change, since the same expression would find the following node
    // afterwards.
    const SkillTreeEntry node = EntryOf(_columnsIndexesFiltered.at(column).at(NodesBought(column)));
    if (node.Skill) node.Skill->IncrementValue(node.Amount);
    if (node.Bundle && !node.Bundle->Name.empty()) {
        ClaimBundle(*node.Bundle, TransactionLocation::SkillTreeStep);
        // The name is recorded so that a migration doesn't give the same bundle again.
        save->AddBundleClaimed(node.Bundle->Name);
    }
    for (int each = 0; each < NB_LINES; ++each) {
        if (rowType == RowType::Step || each == column) save->IncrementUpgradeIndex(each);
    }
    // Saved before the notification, so that those who hear it find the purchase recorded.
    save->Save();
    GetNotificationService()->Notify(NotificationMeta::BoughtSkillTreeUpgrade);
    return node;
}

// Changes the level count only, as the skill's value was raised during the purchase. Bundles pass
// null and change no level.
void SkillTreeManager::UpdateStatsBonus(const Ref<ScriptableSkill>& skill, double amount) {
    if (!skill) return;
    CurrentLevelPerSkills[skill->ThisSkillID] += amount;
    SkillLevelIncreased.Raise(skill, amount);
}

void SkillTreeManager::ClaimBundle(const SkillTreeBundle& bundle, TransactionLocation location) {
    RewardSystem& rewards = GetItemService()->Reward();
    for (const SkillTreeContent& content : bundle.Contents) {
        // The button leaves out restricted items by the same test, so what is given agrees with
        // what is shown.
        if (BaseGameContext::Get<MinorRestrictionService>()->IsItemRestricted(content.ItemName)) continue;
        // A dummy is claimed as a drop made from the content's rarity, not under its own id.
        if (content.ItemName == ItemNames::GearDummy)
            rewards.Claim(GearSystemSO::GetDummyDropByRarity(content.Rarity), content.Amount, location);
        else
            rewards.Claim(content.ItemName, content.Amount, location, RewardOptions::Rarity(content.Rarity));
        if (const auto flight = FlyingCurrencyService::Instance()) flight->PrepareBurst(content.ItemName);
    }
}

// All nodes above the next one of each column. A step counts only once.
int SkillTreeManager::GetLockedSkillsCount() const {
    int count = 0;
    for (int column = 0; column < NB_LINES; ++column) {
        const auto& nodes = _columnsIndexesFiltered[column];
        const int bought = NodesBought(column);
        count += static_cast<int>(nodes.size()) - bought - 1;
        if (column == 0) continue;
        for (std::size_t i = bought; i < nodes.size(); ++i) count -= EntryOf(nodes[i]).Bundle ? 1 : 0;
    }
    return count;
}

// Migration

void SkillTreeManager::Migrate() {
    const auto save = GetData<SkillTreeSave>();
    bool hasStep = false;
    for (int row = 0; row < RowCount(); ++row) hasStep = hasStep || TypeOfRow(row) == RowType::Step;
    // If the table has no steps, the flag stays unset, so the migration can still run when a later
    // table brings some.
    if (!hasStep || save->MigrationDone_6_1_1) return;
    save->MigrationDone_6_1_1 = true;

    // Only the sum of the old counts is kept. The loop below deals it out anew, row by row and
    // from column 0 on.
    const std::size_t total = NodesBought(0) + NodesBought(1) + NodesBought(2);
    std::vector<int> dealt(NB_LINES);
    std::set<int> counted;
    // Take the rows {1, 2, 3}, {4, 5, 6}, {7, 7, 7}, {8, 9, 10} and a total of 8. The first two
    // rows use 6 and give each column 2. The step uses 1 and lifts all to 3. Node 8 uses the last,
    // so the result is {4, 3, 3}.
    for (int row = 0; row < RowCount(); ++row) {
        const auto ids = GetIdsOnRow(row);
        for (int column = 0; column < NB_LINES && counted.size() < total; ++column) {
            // insert fails for the second and third cell of a step, so a step uses up one bought
            // node although it moves all columns.
            if (ids[column] == -1 || !counted.insert(ids[column]).second) continue;
            for (int each = 0; each < NB_LINES; ++each)
                dealt[each] += TypeOfRow(row) == RowType::Step || each == column;
        }
    }
    save->MakeMigration(dealt);
    // The new counts must be stored by now, because Initialize works out the skill values from
    // them. The reset clears values that came from the old counts.
    for (const auto& skill : GetCurrencyService()->AllSkills) skill->ResetSkill();
    Initialize(Tables());
    RetrieveAllNotClaimedBundlesAfterMigration();
    // These names are already marked as claimed, and the save below stores the marks together with
    // the new counts.
    for (const SkillTreeBundle& bundle : MissingClaimedBundles)
        ClaimBundle(bundle, TransactionLocation::VersionConversion);
    save->Save();
}

// Collects the bundles the new progress has passed but the record doesn't list, and marks them as
// claimed. It relies on node ids that start at 1 and rise row by row.
void SkillTreeManager::RetrieveAllNotClaimedBundlesAfterMigration() {
    MissingClaimedBundles.clear();
    bool isComplete = true;
    for (int column = 0; column < NB_LINES; ++column)
        isComplete = isComplete && GetLastUpgradeCost(column) == Done;
    // A finished tree needs its own case, because GetCurrentProgressionY would return 0 and no row
    // would be looked at.
    const int top = isComplete ? RowCount() : GetCurrentProgressionY();
    int passed = 0;
    for (int row = 0; row < top; ++row) {
        const auto ids = GetIdsOnRow(row);
        // A step counts as one node, another row as its filled cells. In the example in Migrate,
        // column 1 has its next node in row 3, so rows 0 to 2 give 3 + 3 + 1 = 7, and node 7 is
        // the step.
        passed +=
            TypeOfRow(row) == RowType::Step ? 1 : static_cast<int>(NB_LINES - std::ranges::count(ids, -1));
    }
    const auto save = GetData<SkillTreeSave>();
    // The limit keeps the ids within the list if the layout has more cells than there are entries.
    for (int node = 1; node <= std::min(passed, static_cast<int>(_skillEntries.size())); ++node) {
        const auto& bundle = EntryOf(node).Bundle;
        if (!bundle || save->BundleHasBeenClaimed(bundle->Name)) continue;
        save->AddBundleClaimed(bundle->Name);
        MissingClaimedBundles.push_back(*bundle);
    }
}

}  // namespace ombrik
