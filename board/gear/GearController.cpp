/*
 * Runs a gear on the board by handing its life over to modules. Initialize takes the gear's data,
 * builds the modules and sorts them into one list for each interface; from then on the first
 * frame, updates, state changes and destruction just walk through the matching list.
 * SetCurrentGearHolder moves the gear between holders and keeps locks, scale and rotation in step.
 * Initialize has to come before the first frame, and OnCreated before Initialize, which uses the
 * references found there.
 */
#include "board/gear/GearController.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/BoardGear.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearBuffModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPerkModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearScoreModule.h"
#include "board/modules/GearStatModule.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/modules/GearVisualModule.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/RaritySO.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "items/views/FactionBonusUIElement.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(AGearModule)
DESCRIBE(BoardGear, gearController)
DESCRIBE(GearController, gearName, (_referencedGameObjects, "referencedGameObjects"))

GearController::GearController() = default;
GearController::~GearController() = default;

// The Create functions only make a module that is tied to this gear. BuildModules stores it and
// enters it into the lists.
std::unique_ptr<GearStatModule> GearController::CreateStatModule() {
    return std::make_unique<GearStatModule>(*this);
}
std::unique_ptr<GearPerkModule> GearController::CreatePerksModule() {
    return std::make_unique<GearPerkModule>(*this);
}
std::unique_ptr<GearLockModule> GearController::CreateLockModule() {
    return std::make_unique<GearLockModule>(*this);
}
std::unique_ptr<GearRotationModule> GearController::CreateRotationModule() {
    return std::make_unique<GearRotationModule>(*this);
}
std::unique_ptr<GearVariableStateModule> GearController::CreateVariableStateModule() {
    return std::make_unique<GearVariableStateModule>(*this);
}
std::unique_ptr<GearVisualModule> GearController::CreateVisualModule() {
    return std::make_unique<GearVisualModule>(*this);
}
std::unique_ptr<GearPlacementModule> GearController::CreatePlacementModule() {
    return std::make_unique<GearPlacementModule>(*this);
}
std::unique_ptr<GearMergeModule> GearController::CreateMergeModule() {
    return std::make_unique<GearMergeModule>(*this);
}
std::unique_ptr<GearPurchaseModule> GearController::CreatePurchaseModule() {
    return std::make_unique<GearPurchaseModule>(*this);
}
std::unique_ptr<GearBuffModule> GearController::CreateBuffModule() {
    return std::make_unique<GearBuffModule>(*this);
}
std::unique_ptr<GearScoreModule> GearController::CreateScoreModule() {
    return std::make_unique<GearScoreModule>(*this);
}

// A name without a balancing entry leaves GearData as it was.
void GearController::OnCreated() {
    if (const auto* data = GetDataProvider()->Gears().TryGet<GearComponent>(gearName)) GearData = *data;
    audioContainer = Owner()->GetComponent<GearAudioReferenceContainer>();
    baseReferenceContainer = Owner()->GetComponent<GearBaseReferenceContainer>();
}

// For a gear that gets no data from outside: its own definition, found by gearName, provides it.
void GearController::Initialize() {
    Initialize(GetItemService()->Get<ombrik::ScriptableGear>(gearName)->AsGear(1, 1));
}

// The gear must not be null. Data and ScriptableGear are set first, because the steps below read
// them, and OnInitialize waits until the last module is built.
void GearController::Initialize(std::shared_ptr<Gear> gear) {
    Data = std::move(gear);
    ScriptableGear = Data->GearSettings;
    _power = Data->Power;
    BuildModules();
    DressForRarity();
    for (IModuleInitialize* module : _initializeModules) module->OnInitialize();
    if (const auto& badge = baseReferenceContainer->FactionBuffIcon) badge->Refresh(ScriptableGear->Faction);
    PostInitialize();
}

// The order of these lines is the order in which modules are called later. The lists keep plain
// pointers and are not emptied here, so this should run once for a gear: a second run would
// replace the modules to which they point.
void GearController::BuildModules() {
    const auto build = [this](auto& place, auto module) {
        place = std::move(module);
        RegisterModule(*place);
    };
    build(_statsModule, CreateStatModule());
    build(_perksModule, CreatePerksModule());
    build(_lockModule, CreateLockModule());
    build(_rotationModule, CreateRotationModule());
    build(_variableStateModule, CreateVariableStateModule());
    build(_visualModule, CreateVisualModule());
    build(_placementModule, CreatePlacementModule());
    build(_mergeModule, CreateMergeModule());
    build(_purchaseModule, CreatePurchaseModule());
    build(_buffModule, CreateBuffModule());
    build(_scoreModule, CreateScoreModule());
}

// The type of the list decides which interface is looked for. The interfaces are not related to
// AGearModule, so it takes a dynamic_cast to find them. A module with IModuleStart and
// IModuleUpdate lands in two lists, one without any interface in none.
void GearController::RegisterModule(AGearModule& module) {
    const auto add = [&module]<class Interface>(std::vector<Interface*>& list) {
        if (auto* called = dynamic_cast<Interface*>(&module)) list.push_back(called);
    };
    add(_initializeModules);
    add(_startModules);
    add(_updateModules);
    add(_lateUpdateModules);
    add(_destroyModules);
    add(_stateChangedModules);
}

// With a display value of 0 or less the text stays as the template has it.
void GearController::PostInitialize() {
    const auto text = baseReferenceContainer->ProductionValueText;
    if (text && ScriptableGear->productionDisplayValue > 0)
        text->SetText(std::to_string(ScriptableGear->productionDisplayValue));
}

// Without an icon nothing is dressed, not even the background. A sprite that the template already
// has wins over the board icon.
void GearController::DressForRarity() {
    const auto icon = baseReferenceContainer->DisplayIcon;
    if (!icon) return;
    if (!icon->Sprite()) icon->SetSprite(ScriptableGear->BoardIcon());
    if (const auto rarity = Data->Rarity()) {
        // The properties are read, changed and set again, so that the others on this icon are
        // kept.
        MaterialProperties properties = icon->Properties();
        properties.SetColor("_OutlineColor", rarity->GearIconDisplayOutlineColor);
        icon->SetProperties(std::move(properties));
    }
    // What follows is only for players with this configuration enabled. Its icon variant replaces
    // whichever sprite was there before.
    if (!GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled) return;
    const auto& background = baseReferenceContainer->BackgroundDisplayIcon;
    const auto material = Data->Rarity() ? Data->Rarity()->GearBackgroundMaterial : nullptr;
    if (background && material) background->SetMaterial(material);
    if (ScriptableGear->InGearIconFtuxVariant) icon->SetSprite(ScriptableGear->InGearIconFtuxVariant);
}

// A gear that was never initialized stays idle: its lists are empty, so the updates do nothing,
// and it doesn't listen to state changes. Other gears hear of them only from this frame on.
void GearController::OnFirstFrame() {
    if (!IsInitialized()) {
        Log::Error("Gear started without being initialized.", this);
        return;
    }
    if (const auto states = GameStateManager::Instance())
        states->OnStateChanged.Add(this, &GearController::StateChanged);
    // The variable states are checked before any module starts.
    _variableStateModule->CheckVariableStates();
    for (IModuleStart* module : _startModules) module->OnStart();
}

void GearController::Update() {
    for (IModuleUpdate* module : _updateModules) module->Tick();
}

void GearController::LateUpdate() {
    for (IModuleLateUpdate* module : _lateUpdateModules) module->LateTick();
}

void GearController::StateChanged(GameState state) {
    for (IModuleStateChanged* module : _stateChangedModules) module->OnStateChanged(state);
}

// A null holder takes the gear off its place and leaves it at scale 1. The old locks are cleared
// while the old holder and peg are still set, and the new ones are made after both have changed,
// so the lock module finds a matching pair each time. For a holder that is not a peg, _currentPeg
// becomes null.
void GearController::SetCurrentGearHolder(Ref<IGearHolder> holder) {
    if (_currentGearHolder) {
        _lockModule->ClearPegLocks();
        _currentGearHolder->RemoveGear(*this);
    }
    _visualModule->SetTargetScale(1);
    _currentGearHolder = holder;
    _currentPeg = holder.As<GearPeg>();
    GearGridController::BoardHasChanged();
    if (!holder) return;
    _lockModule->SetPegLocks();
    _visualModule->SetTargetScale(holder->ScaleMultiplier());
    holder->AddGear(*this);
    _visualModule->TakeRow();
    _rotationModule->JumpToHolderRotation(*holder);
}

// The modules are told first, while the gear still has its holder. _destroyed is set before the
// board is reported as changed, so that whoever looks at this gear then can tell that it is gone.
void GearController::OnDestroyed() {
    for (IModuleDestroy* module : _destroyModules) module->OnModuleDestroy();
    UnhookAllTriggers();
    _destroyed = true;
    GearGridController::BoardHasChanged();
    if (Engine::IsQuitting()) return;  // other objects may be gone
    if (const auto board = GearGridController::Instance()) board->RemoveHighlighter(this);
    // At the end of a run the pegs keep their gears.
    const auto states = GameStateManager::Instance();
    // In the middle of a run the holder is freed, which reports the change of the board once more.
    // Without a state manager the holder is left alone too.
    if (states && _currentGearHolder && !GameStateManager::IsLevelEnd(states->CurrentGameState()))
        SetCurrentGearHolder(nullptr);
}

// The fraction is cut off: 2.9 counts as 2. The stat module exists only after Initialize.
int GearController::Luck() const { return static_cast<int>(_statsModule->GetStatValue(StatNames::LUCK)); }
Vec3 GearController::Position() const { return Owner()->Position(); }
Ref<IStatHolder> GearController::StatHolder() const { return _statsModule.get(); }
void GearController::Fade(float alpha, float duration) { _visualModule->Fade(alpha, duration); }

}  // namespace ombrik
