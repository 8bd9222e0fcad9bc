/*
 * Turns drawings into the data of a board, and a board back into its drawing. Reading goes from
 * Rows through Words to ReadCell, which looks for each word in the two word lists and hands the
 * others to ReadGear. A mistake in a cell is thrown as a FormatError, which ReadCells catches and
 * adds to its problems, so that one bad cell doesn't hide the next. Read then throws the first
 * problem, while Place logs them all and builds the board anyway. What the writing functions
 * produce has to stay readable by these same steps.
 */
#include "board/grid/BoardText.h"

#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "common/names/ItemNamesHelper.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/data/Suggestion.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Searched by character when reading and by type when writing. A lock type without a row here is
// left out of the drawing.
constexpr std::pair<char, LockType> LockMarks[] = {
    {'!', LockType::TempLocked}, {'#', LockType::PermanentLocked}, {'^', LockType::CompleteFreeze}};
constexpr std::string_view GearPrefix = "Gear";
// Words that differ from the name of their item.
const std::pair<std::string, ItemNames> OtherNames[] = {{"Spinner", ItemNames::GearDefaultSpinner},
                                                        {"Frankenstein", ItemNames::FrankensteinBoss}};

// Tabs and carriage returns count as spaces, and several spaces as one, so columns may be aligned:
// ".   Spinner\r" gives "." and "Spinner".
std::vector<std::string> Words(std::string row) {
    std::ranges::replace_if(
        row, [](char c) { return c == '\t' || c == '\r'; }, ' ');
    std::vector<std::string> words = Split(row, ' ');
    std::erase(words, "");
    return words;
}

std::optional<ItemNames> GearOf(const std::string& name) {
    for (const auto& [other, gear] : OtherNames) {
        if (name == other) return gear;
    }
    return EnumFromName<ItemNames>(std::string(GearPrefix) + name);
}

// The reverse of GearOf. The first four characters are cut off unseen, so an item whose name
// doesn't begin with the prefix needs a row in OtherNames, as FrankensteinBoss has.
std::string NameOfGear(ItemNames gear) {
    for (const auto& [name, other] : OtherNames) {
        if (gear == other) return name;
    }
    return NameOf(gear).substr(GearPrefix.size());
}

[[noreturn]] void RefuseName(const std::string& word) {
    std::vector<std::string> names;
    for (const auto& [name, other] : OtherNames) names.push_back(name);
    for (const auto& [name, words] : BoardCells::Shared()) names.push_back(name);
    for (const auto& member : EnumerationOf(ItemNames{}).Members()) {
        if (member.Name.starts_with(GearPrefix)) names.push_back(member.Name.substr(GearPrefix.size()));
    }
    const bool hasPrefix = word.starts_with(GearPrefix);
    throw FormatError(Format("there is no gear or piece \"{0}\"{1}", word,
                             DidYouMean(hasPrefix ? word.substr(GearPrefix.size()) : word, names)));
}

// "Caveman*2!"
void ReadGear(std::string word, PegGears& content) {
    const std::string whole = word;
    if (content.Gear != ItemNames::UNDEFINED)
        throw FormatError(Format("\"{0}\" is the second gear on this peg", whole));
    // The endings come off from the back: "Caveman*2!" loses its "!" and is locked for a time,
    // then "*2" gives tier 2, and "Caveman" is looked up. In "Caveman!*2" the mark isn't last, so
    // "Caveman!" is refused as a name. An empty word, as after the plus of "Frosty+", has no last
    // character; the space used for it is no mark.
    const auto* mark =
        std::ranges::find(LockMarks, word.empty() ? ' ' : word.back(), &std::pair<char, LockType>::first);
    if (mark != std::end(LockMarks)) {
        content.LockType = mark->second;
        word.pop_back();
    }
    if (const auto star = word.find('*'); star != std::string::npos) {
        const auto tier = ParseInt(word.substr(star + 1));
        if (!tier || *tier < 1)
            throw FormatError(Format("\"{0}\": after the star stands a tier from 1 on", whole));
        content.MergeTier = *tier;
        word.resize(star);
    }
    const auto gear = GearOf(word);
    // Something was cut off and the rest is a shared word, so the name is right and only its
    // ending is wrong.
    if (!gear && word != whole && BoardCells::Shared().contains(word))
        throw FormatError(Format("\"{0}\": only gears have tiers and locks", whole));
    // Nothing is left of a lone "!", so the message shows the whole word instead.
    if (!gear) RefuseName(word.empty() ? whole : word);
    content.Gear = *gear;
}

// "Frosty+Caveman": the word after the plus is put onto the first one.
PegGears ReadCell(const std::string& cell, const CellWords& ownWords, const CellWords& shared) {
    // Only here does a cell stay without a peg object; any other gets the usual peg below if no
    // word brings one.
    if (cell == "-") return {};
    PegGears content;
    for (const std::string& word : Split(cell, '+')) {
        const auto own = ownWords.find(word), common = shared.find(word);
        if (own != ownWords.end() || common != shared.end()) {
            // The board's own words go before the shared ones, and both before gears of the same
            // name. A later word replaces the peg or piece of an earlier one, but leaves alone
            // what it doesn't bring itself.
            const PegGears& known = own != ownWords.end() ? own->second : common->second;
            if (known.PegObject) {
                content.PegObject = known.PegObject;
                content.PegInformation = known.PegInformation;
                content.PegWord = word;
            }
            if (known.GearObject) {
                content.GearObject = known.GearObject;
                content.GearInformation = known.GearInformation;
                content.PieceWord = word;
            }
        } else if (word != ".") {
            ReadGear(word, content);
        }
    }
    if (!content.PegObject) content.PegObject = Assets::Load<SceneObject>("board/Peg");
    return content;
}

std::string WordOf(const GearController& gear) {
    // Such a word stands without tier and lock, since reading refuses them after it.
    if (!gear.DrawnAs.empty()) return gear.DrawnAs;
    std::string word = NameOfGear(gear.gearName);
    if (const int tier = gear.MergeModule().MergeTier(); tier > 1) word += Format("*{0}", tier);
    // Only locks by other objects: the gear adds its own locks itself.
    for (const auto& [source, type] : gear.LockModule().AllLocks()) {
        const auto* mark = std::ranges::find(LockMarks, type, &std::pair<char, LockType>::second);
        if (source != Ref<const Object>(&gear) && mark != std::end(LockMarks)) return word + mark->first;
    }
    return word;
}

std::string WordsOf(const GearPeg& peg, bool withGears) {
    std::string words;
    const auto add = [&](const std::string& word) { AddToList(words, word, "+"); };
    const GearPeg::Drawing& drawn = peg.Drawn;
    const auto gear = peg.GearDisplay();
    if (!drawn.PegWord.empty()) add(drawn.PegWord);
    if (drawn.Piece) add(drawn.PieceWord);
    // A gear that belongs to the piece isn't written, as the piece's word already stands for it.
    if (withGears && gear && !(drawn.Piece && drawn.PieceGear == gear)) add(WordOf(*gear));
    return words.empty() ? "." : words;
}

std::vector<std::string> Rows(std::string_view drawing) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    // Otherwise the byte order mark would stick to the first word, which would then match no name.
    if (drawing.starts_with(byteOrderMark)) drawing.remove_prefix(byteOrderMark.size());
    std::vector<std::string> rows = Split(drawing, '\n');
    // Blank lines go before the rows are counted, so row numbers in messages are those of the
    // drawn rows, not of the lines in the text.
    std::erase_if(rows, [](const std::string& row) { return Words(row).empty(); });
    return rows;
}

}  // namespace

std::string BoardText::WordOf(const PegGears& cell) {
    return !cell.PieceWord.empty() ? cell.PieceWord : cell.Gear != NoItem ? NameOfGear(cell.Gear) : "";
}

bool BoardText::IsDecided(GearGridController& board, const std::vector<std::string>& words) {
    const auto drawing = board.FirstDrawing();
    return drawing && std::ranges::any_of(board.AllPegs, [&](const Ref<GearPeg>& peg) {
               if (!peg || !drawing->AllPegGears.Contains(peg->Cell)) return false;
               const PegGears& first = drawing->AllPegGears[peg->Cell];
               if (std::ranges::find(words, WordOf(first)) == words.end()) return false;
               const auto gear = peg->GearDisplay();
               if (gear && first.LockType == LockType::PermanentLocked &&
                   board.ChainOf(*peg, ChainKind::Turning).HasSpawner)
                   return true;
               // A gear counts as gone when the peg is empty or holds one of another name; its
               // tier isn't compared. A piece is still there if it stands on the peg or if the
               // gear there carries its word.
               return first.PieceWord.empty()
                          ? !gear || gear->gearName != first.Gear
                          : !peg->Drawn.Piece && !(gear && gear->DrawnAs == first.PieceWord);
           });
}

Grid<PegGears> BoardText::ReadCells(const std::vector<std::string>& rows, const CellWords& ownWords,
                                    std::vector<std::string>& problems) {
    if (rows.empty()) problems.push_back("no board is drawn");
    const CellWords& shared = BoardCells::Shared();  // a mistake there is none of this drawing's cells
    std::vector<std::vector<std::string>> words;
    for (const std::string& row : rows) words.push_back(Words(row));
    const auto longest = std::ranges::max_element(words, {}, &std::vector<std::string>::size);
    const int columns = words.empty() ? 0 : static_cast<int>(longest->size());
    Grid<PegGears> cells(columns, static_cast<int>(rows.size()));
    for (int y = 0; y < cells.Rows(); ++y) {
        const auto& row = words[static_cast<std::size_t>(y)];
        // The cells missing at the end keep their default value, which is the same as "-".
        if (static_cast<int>(row.size()) < columns)
            problems.push_back(
                Format("row {0} has {1} cells, and another one {2}", y + 1, row.size(), columns));
        for (int x = 0; x < static_cast<int>(row.size()); ++x) {
            try {
                cells[{x, y}] = ReadCell(row[static_cast<std::size_t>(x)], ownWords, shared);
            } catch (const FormatError& error) {
                problems.push_back(Format("row {0}, cell {1}: {2}", y + 1, x + 1, error.what()));
                // ReadCell threw before anything was assigned, so the cell gets the usual peg and
                // nothing on it.
                cells[{x, y}].PegObject = Assets::Load<SceneObject>("board/Peg");
            }
        }
    }
    return cells;
}

Ref<ScriptableGridData> BoardText::Read(std::string_view drawing) {
    std::vector<std::string> problems;
    auto cells = ReadCells(Rows(drawing), {}, problems);
    if (!problems.empty()) throw FormatError(problems.front());
    const auto data = Assets::Create<ScriptableGridData>();
    data->AllPegGears = std::move(cells);
    return data;
}

std::string BoardText::Write(const GearGridController& board, bool withGears) {
    std::string drawing;
    for (int y = 0; y < board.NumberRows(); ++y) {
        for (int x = 0; x < board.NumberColumns(); ++x) {
            const auto& peg = board.AllPegs[{x, y}];
            drawing += peg ? WordsOf(*peg, withGears) : "-";
            drawing += x + 1 < board.NumberColumns() ? ' ' : '\n';
        }
    }
    return drawing;
}

void BoardText::Place(GearGridController& board, std::string_view drawing, std::string_view source,
                      const CellWords& ownWords) {
    // Returns before SpawnGrid, so the board stays as it was.
    if (drawing.find('\0') != drawing.npos) return Log::Error(Format("{0} is no text.", source), &board);
    std::vector<std::string> problems;
    const auto data = Assets::Create<ScriptableGridData>();
    data->AllPegGears = ReadCells(Rows(drawing), ownWords, problems);
    data->Source = source;
    for (const std::string& problem : problems) Log::Error(Format("{0}, {1}", source, problem), &board);
    // Runs even after problems. The data lives only until the next line, so it is there just for
    // this call.
    board.SpawnGrid(*data);
    Assets::Destroy(data);
}

}  // namespace ombrik
