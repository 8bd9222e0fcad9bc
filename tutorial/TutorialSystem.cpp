#include "tutorial/TutorialSystem.h"

#include "framework/BaseGameContext.h"
#include "items/gears/GearService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TutorialSystem)

namespace {

Ref<TutorialSystem> instance;
constexpr const char* hasFirstDeck = "FirstDeckFilled";

}  // namespace

Ref<TutorialSystem> TutorialSystem::Instance() { return instance; }

void TutorialSystem::OnCreated() { instance = this; }

void TutorialSystem::Update() {
    const auto context = BaseGameContext::Instance();
    if (!context || !context->Services().IsInitialized()) return;
    const auto gears = GetGearService();
    const auto save = GetData<GearData>();
    if (!save || gears->Inventory().Count() == 0) return;
    if (!save->GetGearInt(hasFirstDeck)) {
        save->SetGearBool(hasFirstDeck, true);
        const auto summons = GetData<SummonSave>();
        for (const auto& gear : gears->Unequipped()) {
            if (!gear->IsDummy()) gears->Deckbuilding().Equip(gear);
            summons->ClaimItem(static_cast<int>(gear->Id()));  // no new one when it is summoned
        }
        save->Save();
        summons->Save();
    }
    SetEnabled(false);
}

bool TutorialHelpers::AreMainTutorialsCompleted() {
    constexpr int LEVEL_REQUIRED_TO_COMPLETE_MAINTUTORIAL = 4;
    return PlayerLevel() >= LEVEL_REQUIRED_TO_COMPLETE_MAINTUTORIAL;
}

}  // namespace ombrik
