/*
 * Turns three texts into the entries, columns and bundles of the skill tree. The texts start as
 * the packaged ones; once a record is read, OnRead parses them as a trial, and on an error puts
 * all three packaged texts back, so that entries, layout and bundles stay from one set. If the
 * packaged texts themselves are broken, the error goes on to the caller instead.
 */
#include "collection/skilltree/SkillTreeTables.h"

#include <algorithm>

#include "common/config/JsonText.h"
#include "common/config/RemoteTable.h"
#include "common/names/ItemNames.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

DESCRIBE(ABSkillTree, EntriesCSV, LayoutCSV, SkillTreeBundlesJson)
DESCRIBE(SkillTreeContent, ItemName, Rarity, Amount)
DESCRIBE(SkillTreeBundle, Name, UpgradeIndex, Contents)

namespace {

struct PackagedText {
    std::string ABSkillTree::*Member;
    const char* File;
};
constexpr PackagedText PackagedTexts[] = {
    {&ABSkillTree::EntriesCSV, "collection/SkillTreeEntries.csv"},
    {&ABSkillTree::LayoutCSV, "collection/SkillTreeLayout.csv"},
    {&ABSkillTree::SkillTreeBundlesJson, "collection/SkillTreeBundles.txt"}};

// Raises an error that names the file when none of the texts came from afar: then there is nothing to fall back on.
void RaiseIfPackaged(const ABSkillTree& record, const std::string& broken, const Error& error) {
    const ABSkillTree packaged;
    if (std::ranges::any_of(PackagedTexts,
                            [&](const auto& text) { return record.*text.Member != packaged.*text.Member; }))
        return;
    for (const auto& [member, file] : PackagedTexts) {
        // Compares addresses, not contents, so the caller has to pass the record's own member and
        // not a copy.
        if (&(record.*member) == &broken) throw FormatError(Format("assets/{0}: {1}", file, error.what()));
    }
}

}  // namespace

ABSkillTree::ABSkillTree() {
    for (const auto& [member, file] : PackagedTexts) this->*member = Assets::ReadText(file);
}

void ABSkillTree::OnRead() {
    const std::string* text = &EntriesCSV;
    try {
        // The entries are parsed without the real layout first, so that an error here is their
        // own; `text` moves on before each later trial and tells the catch which text failed.
        CSVSkillTreeDataProvider(EntriesCSV, "");
        text = &LayoutCSV;
        CSVSkillTreeDataProvider(EntriesCSV, LayoutCSV);
        text = &SkillTreeBundlesJson;
        // Braces are needed: with parentheses this would declare a variable called
        // SkillTreeBundlesJson.
        SkillTreeBundles{SkillTreeBundlesJson};
    } catch (const Error& error) {
        RaiseIfPackaged(*this, *text, error);
        LogUnreadableText(*this, *text, error);
        const ABSkillTree packaged;
        EntriesCSV = packaged.EntriesCSV;
        LayoutCSV = packaged.LayoutCSV;
        SkillTreeBundlesJson = packaged.SkillTreeBundlesJson;
    }
}

CSVSkillTreeDataProvider::CSVSkillTreeDataProvider(const std::string& entries, const std::string& layout) {
    for (const RemoteTableLine& line : ReadRemoteTable(entries)) {
        if (line.Size() < 3) line.Fail(line.Size() - 1, "expected a name, an amount and a cost");
        if (line.Int(2) < 0) line.Fail(2, "a cost below 0 would pay the player");
        _skillTreeEntries.push_back({Trim(line.Text(0)), line.Int(1), line.Int(2)});
    }
    const int nodes = static_cast<int>(_skillTreeEntries.size());
    for (const RemoteTableLine& line : ReadRemoteTable(layout)) {
        // Each line adds one cell to every column, so all columns have the same length and
        // RowCount can read just the first.
        if (line.Size() != _columnsIndexes.size()) line.Fail(line.Size() - 1, "expected three cells");
        for (std::size_t column = 0; column < line.Size(); ++column) {
            const int node = line.Text(column) == "_" ? -1 : line.Int(column);
            // With 40 entries, 1 to 40 and the -1 of an empty cell pass, while 0 and 41 fail.
            if (node != -1 && (node < 1 || node > nodes))
                line.Fail(column, Format("There is no node {0}", node));
            _columnsIndexes[column].push_back(node);
        }
    }
}

void SkillTreeContent::OnRead() const {
    if (Amount < 1) throw FormatError("Amount has to be above 0");  // players would pay for nothing
}

SkillTreeBundles::SkillTreeBundles(const std::string& json) {
    JsonReader reader;
    ValueTypeOf<std::vector<SkillTreeBundle>>().Read(&Bundles, Json::Parse(json), reader);
}

SkillTreeBundle SkillTreeBundles::TryGetBundle(const std::string& name) const {
    // The first bundle wins if two have the same name.
    const auto found = std::ranges::find(Bundles, name, &SkillTreeBundle::Name);
    if (found != Bundles.end()) return *found;
    std::vector<std::string> names;
    for (const SkillTreeBundle& bundle : Bundles) names.push_back(bundle.Name);
    Log::Error(Format("Bundle not found: {0}{1} (assets/collection/SkillTreeBundles.txt, or remote values)",
                      name, DidYouMean(name, names)));
    // Its UpgradeIndex of 0 matches no node, as nodes count from 1.
    return {};
}

}  // namespace ombrik
