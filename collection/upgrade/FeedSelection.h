#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class CurrencyTransaction;
class Gear;
class GearSerializer;
class GearService;
class ITransaction;
enum class ItemNames;

DESCRIBED_ENUM(GearStatus, None, Selected, Locked)
DESCRIBED_ENUM(LockReason, Unitialized, None,
               MaxLevel,             // the selection brings the gear to the last level of its rank already
               NotEnoughGearInDeck)  // with one gear less, the free slots of the deck couldn't be filled

// Which gears a player feeds to another one, and what that gives. Candidates are named by their place in the list.
class FeedSelection {
public:
    // Which gears must be left over for the free slots of the deck.
    enum class DeckRule {
        LeavesKinds,  // gears of kinds that the deck doesn't have yet
        LeavesGears   // any gears
    };

    FeedSelection(const Ref<GearService>& service, std::shared_ptr<Gear> fed, DeckRule rule);

    // Whether the gear can get a level, by experience cards or by gears that the player can spare.
    static bool CanLevelUpNow(const std::shared_ptr<Gear>& gear);

    const std::vector<std::shared_ptr<Gear>>& Candidates() const { return _candidates; }  // in display order
    GearStatus StatusOf(int candidate) const { return _status.at(static_cast<std::size_t>(candidate)); }
    // Does nothing unless the candidate can be selected.
    void Select(int candidate);
    void Unselect(int candidate);
    // Selects plain gears of the same faction, from the first that can be paid for to the next that can't; never the last of a
    // kind. Returns how many.
    int AutoSelect();
    bool HasPlainCandidate() const;  // whether there is a gear for that, at any price
    bool HasSpareCandidate() const;  // whether there is one of any faction and rarity
    // For the cheapest gear that AutoSelect would take; if there is none, for the cheapest one.
    double MissingCoins() const;
    // A selected gear whose kind the player would lose with this meal, or null.
    std::shared_ptr<Gear> LastOfItsKind() const;

    const std::vector<std::shared_ptr<Gear>>& Selected() const { return _selected; }  // in display order
    bool HasFreeCandidate() const;
    LockReason Lock() const { return _lock; }
    double TotalExp() const { return _totalExp; }
    const GearSerializer& Preview() const { return *_preview; }  // the gear after this meal
    bool IsPreviewMaxLevel() const;
    std::unique_ptr<ITransaction> Price() const;
    // Whether it can be selected, and isn't the last of its kind.
    bool IsSpare(int candidate) const;
    // The same for one that could be fed alone and paid for: what hints may point at.
    bool IsGoodFood(int candidate) const;
    bool HasGoodFood() const;
    // Whether any gear could be fed and paid for.
    bool CanLevelup() const;

private:
    bool HasAny(bool (FeedSelection::*isMeant)(int candidate) const) const;
    bool IsPlain(int candidate) const;
    bool IsLast(const Gear& gear) const;
    std::unique_ptr<CurrencyTransaction> PriceWith(int candidate) const;
    bool CanPayFor(int candidate) const;
    bool CanFillDeck(const Gear& gear) const;
    LockReason ShouldLockGearSelection() const;
    void SetGearSelectionLock();
    void SetSelected(int candidate, bool on);
    void Refresh();

    Ref<GearService> _service;
    std::shared_ptr<Gear> _fed;
    DeckRule _rule;
    int _emptySlotAmount;
    std::vector<std::shared_ptr<Gear>> _candidates;
    std::vector<GearStatus> _status;
    std::vector<std::shared_ptr<Gear>> _selected;
    std::unordered_map<ItemNames, int> _left;  // how many of each kind this meal leaves
    LockReason _lock = LockReason::Unitialized;
    double _totalExp = 0;
    std::shared_ptr<GearSerializer> _preview;
};

}  // namespace ombrik
