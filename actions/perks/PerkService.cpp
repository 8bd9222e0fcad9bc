/*
 * Holds the perks taken in a run and the pool of those on offer, and writes both to PerkData under
 * _id after a change of their members. A perk goes from AddToPerkPool through GetPerksFromDropPool
 * to AddPerk, which replaces the lower level and puts the next one into the pool. Offers are the
 * front part of the pool, so its order carries meaning between two calls. Loading creates the
 * perks without activating them; Restore or ActivateAllPerks does that.
 */
#include "actions/perks/PerkService.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "common/utility/UsefulExtensions.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "persistence/records/PerkData.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(PerkService)

namespace {

// A perk of another faction than those of his deck does nothing for the player.
bool HelpsDeck(const Perk& perk) {
    const auto* deck = GetGearService()->Deckbuilding().CurrentDeck();
    const auto faction =
        static_cast<FactionName>(ToInt(GetDataProvider()->Perks().GetNumber(perk.Id(), "Faction")));
    // Without a deck, or for a perk without a faction, nothing is ruled out. Otherwise a gear of
    // that faction counts only if it has a character.
    return !deck || faction == FactionName::NOT_ASSIGNED ||
           std::ranges::any_of(deck->GetDeck(), [&](const auto& gear) {
               const ScriptableGear& kind = *gear->GearSettings;
               return kind.Faction && kind.Faction->ID == faction && kind.AssociatedCharacter();
           });
}

}  // namespace

Task<> PerkService::InitializeAsync() {
    if (const auto save = GetData<PerkData>()) {
        const PerkServiceData& data = save->Instances[_id];
        _perks = Read(data.Perks);
        _dropPool = Read(data.Pool);
    }
    return Service::InitializeAsync();
}

// Skips perks that the game no longer has.
PerkService::PerkList PerkService::Read(const std::vector<PerkSerializer>& saved) {
    PerkList perks;
    for (const PerkSerializer& entry : saved) {
        const auto data = GetItemService()->TryGet(entry.Id).As<PerkSO>();
        // Levels is indexed by the level, so a saved level of 4 needs at least five entries. A
        // perk that fails here is left out, and the rest is still read.
        if (data && entry.Level >= 0 && entry.Level < std::ssize(data->Levels))
            perks.push_back(std::make_shared<Perk>(data, entry.Level, _player.References()));
        else
            Log::Warning("There is no perk " + NameOf(entry.Id) + " of level " + std::to_string(entry.Level));
    }
    return perks;
}

PerkServiceData PerkService::State() const {
    const auto entries = [](const PerkList& perks) {
        std::vector<PerkSerializer> list;
        for (const auto& perk : perks) list.push_back({perk->Id(), perk->Level()});
        return list;
    };
    return {entries(_perks), entries(_dropPool)};
}

void PerkService::Restore(const PerkServiceData& state) {
    // Has to come before Read, which replaces the list with new objects: the old ones could no
    // longer be reached to switch them off.
    DeactivateAllPerks();
    _perks = Read(state.Perks);
    _dropPool = Read(state.Pool);
    ActivateAllPerks();
    Save();
}

void PerkService::Save() const {
    const auto save = GetData<PerkData>();
    if (!save) return;
    save->Instances[_id] = State();
    save->Save();
}

std::shared_ptr<Perk> PerkService::Owned(ItemNames id) const {
    // Compares the id alone, whatever the level. AddPerk keeps one level of each perk in the list,
    // so the first match is the one.
    const auto found = std::ranges::find(_perks, id, &Perk::Id);
    return found == _perks.end() ? nullptr : *found;
}

void PerkService::AddToPerkPool(std::span<const Ref<PerkSO>> perks) {
    for (const auto& data : perks) {
        const auto owned = Owned(data->Id);
        // Level 0 is never offered here. With four entries in Levels, a new perk comes at level 1
        // and one owned at level 2 comes at 3; one owned at 3 would need 4 and is left out.
        const int level = owned ? owned->Level() + 1 : 1;
        if (level < std::ssize(data->Levels))
            _dropPool.push_back(std::make_shared<Perk>(data, level, _player.References()));
    }
    Save();
}

PerkService::PerkList PerkService::GetPerksFromDropPool(int amount) {
    UsefulExtensions::Shuffle(_dropPool);
    // Perks that help the deck go to the front, in their shuffled order. The others are still
    // offered if there are too few of these.
    std::ranges::stable_partition(_dropPool, [](const auto& perk) { return HelpsDeck(*perk); });
    // No perk beside its like for fewer troops: that would be no choice.
    const auto end = _dropPool.end();
    // Fills the places one by one with the next perk whose title isn't in an earlier place. For
    // three of the titles A, A, B, C, the second place swaps to B and the third to C. If no new
    // title is left, the repeated one stays, so the amount is still reached.
    for (auto next = _dropPool.begin(); next != end && next - _dropPool.begin() < amount; ++next) {
        const auto isNew = [&](const auto& perk) {
            return std::none_of(_dropPool.begin(), next, [&](const auto& earlier) {
                return earlier->Data()->TitleLocKey == perk->Data()->TitleLocKey;
            });
        };
        if (const auto other = std::find_if(next, end, isNew); other != end) std::iter_swap(next, other);
    }
    return LastFromDropPool(amount);
}

PerkService::PerkList PerkService::LastFromDropPool(int amount) const {
    // Reads the front of the pool without a shuffle, so it repeats the last offer only while the
    // pool is unchanged.
    return {_dropPool.begin(), _dropPool.begin() + std::min<std::ptrdiff_t>(amount, std::ssize(_dropPool))};
}

void PerkService::AddPerk(std::shared_ptr<Perk> perk, bool activate) {
    std::erase(_dropPool, perk);
    const auto previous = Owned(perk->Id());
    if (previous) {
        std::erase(_perks, previous);
        // The lower level is switched off before the new one is switched on, so that the two don't
        // act together.
        previous->Deactivate();
    }
    _perks.push_back(perk);
    // The perk must be in _perks by now, since the next level is counted from the owned one. This
    // call also saves the changes above, even if there is no next level to add.
    AddToPerkPool({{perk->Data()}});
    if (activate) perk->Activate();
    previous ? onPerkUpgraded.Raise(previous, perk) : onPerkAdded.Raise(perk);
}

void PerkService::RemovePerk(const std::shared_ptr<Perk>& perk) {
    const auto removed = perk;  // it may be a reference into the list
    // A perk that isn't in the list causes no save and no event.
    if (std::erase(_perks, removed) == 0) return;
    Save();
    removed->Deactivate();
    onPerkRemoved.Raise(removed);
}

void PerkService::Clear() {
    // Comes first, because it goes through the list that is emptied next. No onPerkRemoved is
    // raised for these perks.
    DeactivateAllPerks();
    _perks.clear();
    _dropPool.clear();
    Save();
}

void PerkService::ActivateAllPerks() {
    for (const auto& perk : _perks) perk->Activate();
}
void PerkService::DeactivateAllPerks() {
    for (const auto& perk : _perks) perk->Deactivate();
}

void PerkService::RegisterPerksSet(PerkSetId perkListId, Ref<PerksSet> perksSet) {
    // try_emplace leaves a set that is already there untouched, so the first one stays in use when
    // this throws.
    if (!_sets.try_emplace(perkListId, std::move(perksSet)).second)
        throw InvalidOperationError("There is a set of perks for " + NameOf(perkListId) + " already.");
}

bool PerkService::IsInPerkList(PerkSetId perkListId, const Perk& perk) const {
    const auto set = _sets.find(perkListId);
    // An id without a registered set counts as a set without this perk.
    return set != _sets.end() &&
           std::ranges::find(set->second->Perks, perk.Data()) != set->second->Perks.end();
}

}  // namespace ombrik
