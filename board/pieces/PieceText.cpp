/*
 * Picks the sentence that tells the player why a gear is held, a peg is closed or a drop is
 * refused. The sources are asked in a fixed order and the first reason found decides, so moving a
 * check changes what is said. Reasons come from IPegCloser objects, from the PieceText beside a
 * locking component, or from general translations. The functions ending in ForNow ask the closers
 * alone; WhyClosed and WhyRefused build on them.
 */
#include "board/pieces/PieceText.h"

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/SpecialPegs.h"
#include "common/localization/Localization.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(PieceText, _key)

std::string PieceText::Of(const Ref<Object>& source) {
    // A source that is null or no component, or whose object has no PieceText, gives an empty
    // text, and the callers go on to the next source.
    const auto piece = source.As<Component>();
    const auto text = piece ? piece->Owner()->GetComponent<PieceText>() : nullptr;
    return text ? Localization::GetTranslation(text->_key) : "";
}

std::string PieceText::WhyHeld(const GearController& gear) {
    // The gate has the last word here, even if its text is empty: the gear's own locks aren't
    // asked then.
    if (gear.CurrentPeg() && gear.CurrentPeg()->IsBehindGate()) return WhyClosed(*gear.CurrentPeg());
    const GearLockModule& locks = gear.LockModule();
    for (const auto& source : locks.FreezeEnforcers()) {
        if (const std::string text = Of(source); !text.empty()) return text;
    }
    // Reached when the gear is frozen but none of its enforcers has a line of its own.
    if (locks.IsFrozen()) return Localization::GetTranslation("l_frozenGearHint");
    for (const auto& [source, type] : locks.AllLocks()) {
        if (type == LockType::TempLocked) return Localization::GetTranslation("l_chainedForNowHint");
        if (const std::string text = Of(source); !text.empty()) return text;
    }
    return "";
}

std::string PieceText::WhyHeldForNow(const GearController& gear) {
    // For a static gear the reason is looked up at its peg, not among its own locks.
    if (gear.LockModule().Static()) return gear.CurrentPeg() ? WhyClosedForNow(*gear.CurrentPeg()) : "";
    for (const auto& [source, type] : gear.LockModule().AllLocks()) {
        // The first closer found ends the search, whatever it answers. The cast gives null for
        // sources that are no closer, and for null itself.
        if (const auto* closer = dynamic_cast<const IPegCloser*>(source.Get())) return closer->WhyClosed();
    }
    return "";
}

std::string PieceText::WhyClosedForNow(const GearPeg& peg) {
    for (const auto& source : peg.Lockers()) {
        if (const auto* closer = dynamic_cast<const IPegCloser*>(source.Get())) return closer->WhyClosed();
    }
    return "";
}

std::string PieceText::WhyClosed(const GearPeg& peg) {
    if (std::string text = WhyClosedForNow(peg); !text.empty()) return text;
    for (const auto& source : peg.Lockers()) {
        if (const std::string text = Of(source); !text.empty()) return text;
    }
    return "";
}

std::string PieceText::WhyRefused(const GearController& gear, const Ref<GearController>& other,
                                  const Ref<GearPeg>& peg) {
    // The peg under the other gear counts if there is one, otherwise the peg of the drop. Without
    // another gear, just the peg can give a reason; with neither, the text is empty.
    const auto place = other ? other->CurrentPeg() : peg;
    if (!other || (place && place->IsBehindGate())) return place ? WhyClosed(*place) : "";
    if (std::string text = WhyHeld(*other); !text.empty()) {
        // Two gears of the same kind and tier get the hint about chains instead of the holder's
        // own text. Ice keeps its own text even then.
        const bool isEqual = gear.ScriptableGear == other->ScriptableGear &&
                             gear.MergeModule().MergeTier() == other->MergeModule().MergeTier();
        if (isEqual && !other->LockModule().IsFrozen()) return Localization::GetTranslation("l_hint_chained");
        return text;
    }
    if (std::string text = peg ? WhyClosedForNow(*peg) : ""; !text.empty()) return text;
    if (gear.MergeModule().IsAsLargeAs(*other)) return "";  // the gear there says so itself
    if (gear.ScriptableGear == other->ScriptableGear &&
        gear.MergeModule().MergeTier() != other->MergeModule().MergeTier())
        return Localization::GetTranslation("l_hint_sizes");
    if (gear.ScriptableGear->productionDisplayValue > 0 && other->ScriptableGear->productionDisplayValue > 0)
        return Localization::GetTranslation("l_hint_numbers");
    // Left for pairs that none of the checks above explain; the hint depends on whether the board
    // still has a free place.
    const bool isFull = GearGridController::Instance()->GetFreeSpaceCount() == 0;
    return Localization::GetTranslation(isFull ? "l_hint_full" : "l_hint_taken");
}

std::string PieceText::About(const GearPeg& peg) {
    std::string text;
    // The boost is an addition, the text shows the factor: 0.5 becomes 1.5.
    if (const float boost = peg.ProductionBoost(); boost > 0)
        text = Format(Localization::GetTranslation("l_boostedPlaceHint"), 1 + boost);
    const auto* special = dynamic_cast<const SpecialPegController*>(&peg);
    const std::string later = Of(peg.Owner()->GetComponent<PieceText>());
    // The wave is shown one higher than it is stored, so 4 reads as 5. The sentence follows the
    // one about the boost, if there is one, after a space.
    if (special && !special->IsActive() && !later.empty())  // an active one explains itself
        AddToList(text, Format(later, special->WaveToActivate + 1), " ");
    return text;
}

std::string PieceText::MissingCoins(int amount) {
    return Format(Localization::GetTranslation("l_need_more"), Format("{0} <sprite=1>", amount));
}

}  // namespace ombrik
