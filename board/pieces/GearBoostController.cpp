/*
 * Keeps a list of the boosts this gear has given and brings it in line with its neighbours when
 * Refresh runs. Refresh first takes back boosts whose gear is no longer beside it, then calls Help
 * for each neighbour. TakeBack makes the other gears of this class refresh as well, so that they
 * can fill the gap. A boost destroyed by other means leaves the list through OnBuffDestroyed.
 */
#include "board/pieces/GearBoostController.h"

#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearBuffModule.h"
#include "board/pieces/BoostController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/ItemNames.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearBoostController, (DisplaySpriteForegound, Optional), BoostType, (_scriptableBoost, Optional))

const BuffComponent& GearBoostController::GetBoostData(BoostTypes type) {
    if (type != BoostTypes::Brain) throw OutOfRangeError("There is no boost of this type.");
    return GetDataProvider()->Gears().Get<BuffComponent>(ItemNames::GearBrain);
}

const Type& GearBoostController::BoostedKind() const {
    const std::string& attachment = GetBoostData(BoostType).AttachmentType;
    if (attachment == "Spawner") return GearSpawnerController::StaticType();
    if (attachment == "Troop") return GearTroopSpawnerController::StaticType();
    // An unknown text is logged and then treated like "Production": the boost fits a gear of any
    // kind.
    if (attachment != "Production") Log::Error("Buff key not found for " + Name() + "!", this);
    return GearController::StaticType();
}

Ref<BoostController> GearBoostController::BoostFor(const GearController& neighbor) const {
    return neighbor.GetType().Is(BoostedKind()) ? _scriptableBoost->buffPrefab : nullptr;
}

void GearBoostController::Refresh() {
    if (!CurrentPeg()) return;
    const auto neighbors =
        GearGridControllerHelpers::GetAdjacentGears(GearGridController::Instance()->AllPegs, *CurrentPeg());
    // The part behind the split holds what must go. With boosts on A, B and C and neighbours A and
    // C, the one on B ends up there, as do references that are null.
    const auto left = std::ranges::partition(_spawnedBuffs, [&](const auto& buff) {
        return buff && std::ranges::find(neighbors, buff->AttachedGear()) != neighbors.end();
    });
    TakeBack({left.begin(), left.end()});
    for (const auto& neighbor : neighbors) Help(*neighbor);
}

void GearBoostController::Help(GearController& gear) {
    const auto boost = BoostFor(gear);
    // The template is enough to compare kinds, so no boost is created for a gear that already
    // carries one, just for Attach to destroy it.
    const auto& carried = gear.BuffModule().ActiveBuffs();
    if (!boost || std::ranges::find(carried, &boost->GetType()) != carried.end()) return;
    const auto buff = _scriptableBoost->InstantiateBuff();
    if (!buff) return;  // the scene is being unloaded
    buff->Giver = this;
    buff->Attach(gear);
    _spawnedBuffs.push_back(buff);
    buff->Destroyed.Add(this, &GearBoostController::OnBuffDestroyed);
}

bool GearBoostController::Helps(const GearController& gear) const {
    return std::ranges::any_of(_spawnedBuffs,
                               [&](const auto& buff) { return buff && buff->AttachedGear() == &gear; });
}

void GearBoostController::OnBuffDestroyed(BoostController& buff) {
    std::erase(_spawnedBuffs, Ref<BoostController>(&buff));
}

// Another gear of this kind beside those that lose the boost takes over.
void GearBoostController::TakeBack(std::vector<Ref<BoostController>> buffs) {
    // Also ends the mutual refreshing: a gear with nothing to take back doesn't call on the
    // others.
    if (buffs.empty()) return;
    for (const auto& buff : buffs) {
        std::erase(_spawnedBuffs, buff);
        if (!buff) continue;
        // Unhooked before Clear, which destroys the boost after a delay, when this gear may be
        // gone itself.
        buff->Destroyed.Remove(this, &GearBoostController::OnBuffDestroyed);
        buff->Clear();
    }
    const auto board = GearGridController::Instance();
    if (!board || !Owner()->GetScene()->IsLoaded()) return;
    board->ForEachGear([this](GearController& gear) {
        // Clear has already detached the boosts, so the gears that lost them can take new ones
        // here.
        if (auto* other = gear.As<GearBoostController>(); other && other != this) other->Refresh();
    });
}

void GearBoostController::OnDestroyed() {
    GearController::OnDestroyed();
    // Passed by value, since TakeBack erases from _spawnedBuffs while it walks through its copy.
    TakeBack(_spawnedBuffs);
}

}  // namespace ombrik
