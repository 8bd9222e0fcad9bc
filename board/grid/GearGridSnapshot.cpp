/*
 * Turns the gears on the board into plain entries and builds them again from such entries. Wear is
 * kept apart: for things on pegs it is listed by peg, for a gear without a peg it is in the gear's
 * own entry. Restoring first clears the loose gears, then fills empty pegs and updates the gears
 * that came with the board's pieces. Wear is matched by position in a list, so it has to be set
 * after the gears are back on their pegs.
 */
#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/IWorn.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/PurchaseableGemGearController.h"
#include "board/pieces/SpecialPegs.h"
#include "board/production/GearSpawnerController.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "items/gears/GearService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"

// Writing down a board, and building it again.
namespace ombrik {

namespace {

// Fractions are kept as whole thousandths: 0.25 is written as 250, and 0.3337 comes back as 0.334.
constexpr float Thousandths = 1000;

// Also false when another gear has taken the place of the one that came with the piece.
bool IsHeldByPiece(const GearPeg& peg) {
    return peg.Drawn.Piece && peg.GearDisplay() && peg.Drawn.PieceGear == peg.GearDisplay();
}

Ref<PurchaseableGemGearController> CageOn(const GearPeg& peg) {
    return peg.Owner()->GetComponentInChildren<PurchaseableGemGearController>();
}

// The order of peg, gear and piece matters for kept boards, because SetWearOf pairs numbers with
// things by index alone.
std::vector<Ref<IWorn>> WornThingsOn(const GearPeg& peg) {
    std::vector<Ref<IWorn>> things;
    if (const auto own = peg.Owner()->GetComponent<IWorn>()) things.push_back(own);
    const auto add = [&](const Ref<SceneObject>& object) {
        if (object)
            std::ranges::copy(object->GetComponentsInChildren<IWorn>(true), std::back_inserter(things));
    };
    add(peg.GearDisplay() ? peg.GearDisplay()->Owner() : nullptr);
    add(peg.Drawn.Piece);
    return things;
}

std::vector<int> WearOf(const std::vector<Ref<IWorn>>& things) {
    std::vector<int> wear;
    for (const auto& thing : things) wear.push_back(thing->Wear());
    return wear;
}

// Stops at the shorter list: with three things and the numbers 2 and 1, the third thing keeps its
// wear.
void SetWearOf(const std::vector<Ref<IWorn>>& things, const std::vector<int>& wear) {
    for (std::size_t i = 0; i < std::min(things.size(), wear.size()); ++i) things[i]->SetWear(wear[i]);
}

void Recall(const SerializedGridGear& kept, GearController& gear) {
    gear.SetPower(kept.Power);
    if (auto* spawner = gear.As<GearSpawnerController>())
        spawner->SetGathered01(static_cast<float>(kept.Energy) / Thousandths);
}

}  // namespace

// Leaves the peg's place and the gem fields to GetSerializedGridState, as a gear may have no peg.
SerializedGridGear GearGridController::Serialize(GearController& gear) {
    SerializedGridGear entry;
    entry.GearName = NameOf(gear.gearName);
    entry.Power = ToInt(gear.Power());
    entry.LockType = static_cast<int>(gear.LockModule().LastingLock());
    entry.GemGearId = "";
    entry.MergeTier = gear.MergeModule().MergeTier();
    entry.IsOwned = GetGearService()->Deckbuilding().FindEquipedIndex(gear.Data) >= 0;
    entry.DrawnAs = gear.DrawnAs;
    // A spawner with a launch pending counts as full and is kept as 1000, whatever it has
    // gathered.
    if (const auto* spawner = gear.As<GearSpawnerController>())
        entry.Energy = RoundToInt(Thousandths * (spawner->PendingLaunch() ? 1 : spawner->Gathered01()));
    if (!gear.CurrentPeg()) entry.Wear = WearOf(gear.Owner()->GetComponentsInChildren<IWorn>(true));
    return entry;
}

std::vector<SerializedGridGear> GearGridController::GetSerializedGridState() const {
    std::vector<SerializedGridGear> entries;
    ForEachGear([&](GearController& gear) {
        const GearPeg& peg = *gear.CurrentPeg();
        SerializedGridGear& entry = entries.emplace_back(Serialize(gear));
        entry.PegX = peg.Cell.X;
        entry.PegY = peg.Cell.Y;
        const auto cage = CageOn(peg);
        // Once bought, a gem gear is kept as an ordinary one. RestoreGearsFromSnapshot takes that
        // as the sign to remove a cage that is still there.
        entry.IsGemGear = cage && !cage->HasPurchased();
        if (entry.IsGemGear) entry.GemGearId = gear.ScriptableGear->ID;
    });
    return entries;
}

// The template that stands for a word of the board's drawing, or null.
Ref<SceneObject> GearGridController::ObjectOf(const std::string& word) const {
    const auto drawing = FirstDrawing();
    // The drawing's own words win over the shared ones. The search ends at the first list that has
    // the word, even if its GearObject is null.
    for (const CellWords* words : {drawing ? &drawing->OwnWords() : nullptr, &BoardCells::Shared()}) {
        if (words && words->contains(word)) return words->at(word).GearObject;
    }
    return nullptr;
}

Ref<GearController> GearGridController::Restore(const SerializedGridGear& kept,
                                                const Ref<IGearHolder>& holder) {
    const auto id = EnumFromName<ItemNames>(kept.GearName.value_or(""));
    const auto definition = id ? GetItemService()->TryGet(*id).As<ombrik::ScriptableGear>() : nullptr;
    Ref<GearController> gear;
    // A gear with a drawn word comes only from that word's template. If there is none, the plain
    // way isn't tried and the error below follows.
    if (const auto special = ObjectOf(kept.DrawnAs)) {
        gear = Instantiate(special)->GetComponent<GearController>();
        if (gear) gear->Initialize();
    } else if (kept.DrawnAs.empty() && definition && definition->HasGearController()) {
        const auto plain = definition->AsGear(1, 1);
        // An owned gear is built from its equipped counterpart. If none is equipped now, the plain
        // gear from AsGear(1, 1) is used.
        const auto own = kept.IsOwned ? GetGearService()->Deckbuilding().GetSameGearEquiped(*plain) : nullptr;
        gear = definition->InstantiateGear(own ? own : plain, nullptr);
    }
    if (!gear) {
        Log::Error(Format("The kept board has a {0} at ({1}, {2}), which can't be.",
                          kept.GearName.value_or("gear"), kept.PegX, kept.PegY),
                   this);
        return nullptr;
    }
    // Carried over so that the next Serialize writes the same word.
    gear->DrawnAs = kept.DrawnAs;
    gear->Owner()->MoveToScene(Owner()->GetScene());
    Recall(kept, *gear);
    gear->SetCurrentGearHolder(holder);
    gear->PlacementModule().JumpToPosition();
    gear->MergeModule().InitializeMergeTier(kept.MergeTier);
    if (gear->LockModule().Moveable())  // spinners lock themselves
        gear->LockModule().AddLock(this, static_cast<LockType>(kept.LockType), true, true);
    return gear;
}

void GearGridController::RestoreGearsFromSnapshot(const std::vector<SerializedGridGear>& gears) {
    for (const auto& gear : GetAllGearsOnBoard()) {
        // Gears that came with a piece stay on their pegs, and the loop below only updates them.
        if (!IsHeldByPiece(*gear->CurrentPeg())) Remove(*gear);
    }
    for (const SerializedGridGear& entry : gears) {
        const auto peg = TryGetPegFromIndex({entry.PegX, entry.PegY});
        if (peg && peg->GearDisplay()) {
            Recall(entry, *peg->GearDisplay());
            if (const auto cage = CageOn(*peg);
                cage && !entry.IsGemGear) {  // bought since the board was drawn
                // With no Piece, IsHeldByPiece turns false, so a later restore removes this gear
                // like any other.
                peg->Drawn.Piece = nullptr;
                Destroy(cage->Owner());
            }
        } else if (peg && entry.IsGemGear && !entry.GemGearId.value_or("").empty()) {
            SpawnCustomObjectToBoard(_gemGearPrefab, {*entry.GemGearId}, peg->Cell);
            ++_numberOfCustomGearsSpawned;
        } else if (peg) {
            Restore(entry, peg);
        } else {
            Log::Error(Format("The kept board has a {0} at ({1}, {2}), where there is no peg.",
                              entry.GearName.value_or("gear"), entry.PegX, entry.PegY),
                       this);
        }
    }
}

std::vector<SerializedWear> GearGridController::GetWear() const {
    std::vector<SerializedWear> all;
    for (const auto& peg : AllPegs) {
        if (!peg) continue;
        SerializedWear wear{peg->Cell.X, peg->Cell.Y, WearOf(WornThingsOn(*peg))};
        if (!wear.Wear.empty()) all.push_back(std::move(wear));
    }
    return all;
}

void GearGridController::SetWear(const std::vector<SerializedWear>& all) {
    for (const SerializedWear& wear : all) {
        const auto peg = TryGetPegFromIndex({wear.PegX, wear.PegY});
        if (!peg) continue;
        // Ice that a peg has made isn't part of the drawing.
        if (const auto frosty = peg.As<FrostyPegController>()) {
            // One call is made for each missing thing: with 1 thing present and 3 numbers kept,
            // FreezeThis runs twice. The things are then collected afresh below, so that new ice
            // gets its wear too.
            for (auto i = WornThingsOn(*peg).size(); i < wear.Wear.size(); ++i) frosty->FreezeThis();
        }
        SetWearOf(WornThingsOn(*peg), wear.Wear);
    }
}

// Counterpart of the Wear that Serialize writes for a gear without a peg.
void GearGridController::SetWear(const GearController& gear, const SerializedGridGear& kept) {
    SetWearOf(gear.Owner()->GetComponentsInChildren<IWorn>(true), kept.Wear);
}

}  // namespace ombrik
