/*
 * Declares one registry class per kind of asset, each binding AssetRegistry to an element type and
 * adding no members beyond its description. Storage and lookup come from that template, so a
 * change there reaches all of them. The separate classes give every list a type name of its own.
 */
#pragma once

#include "actions/perks/APerkSO.h"
#include "battlefield/units/FallingEntityController.h"
#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "board/grid/ScriptableGridData.h"
#include "framework/popups/Popup.h"
#include "framework/screens/Screen.h"
#include "framework/spare/AssetRegistry.h"
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/rewards/RewardSO.h"
#include "lobby/profile/PlayerProfileConfigSO.h"
#include "progression/quests/QuestSO.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/ScriptableLevel.h"
#include "run/generation/TroopSetSO.h"
#include "tutorial/Tutorial.h"

namespace ombrik {

// Lists of assets that are found by name, for code that needs fewer than Assets::LoadAll gives for a folder.

class ChapterSettingsRegistry : public AssetRegistry<ChapterSettings> {
    // The described parent is Asset and not the template that the class derives from in C++. The
    // same holds for every registry below.
    DESCRIBED_CLASS(ChapterSettingsRegistry, Asset)
};
class CurrencyRegistry : public AssetRegistry<CurrencySO> {
    DESCRIBED_CLASS(CurrencyRegistry, Asset)
};
class FallingEntityControllerRegistry : public AssetRegistry<FallingEntityController> {
    DESCRIBED_CLASS(FallingEntityControllerRegistry, Asset)
};
// Holds the controllers of gear; the definitions, of type ScriptableGear, are in GearRegistry. The
// two element types aren't interchangeable.
class GearControllerRegistry : public AssetRegistry<GearController> {
    DESCRIBED_CLASS(GearControllerRegistry, Asset)
};
class GearRegistry : public AssetRegistry<ScriptableGear> {
    DESCRIBED_CLASS(GearRegistry, Asset)
};
class GridDataRegistry : public AssetRegistry<ScriptableGridData> {
    DESCRIBED_CLASS(GridDataRegistry, Asset)
};
class LevelRegistry : public AssetRegistry<ScriptableLevel> {
    DESCRIBED_CLASS(LevelRegistry, Asset)
};
class PerkRegistry : public AssetRegistry<APerkSO> {
    DESCRIBED_CLASS(PerkRegistry, Asset)
};
class PlayerProfileItemRegistry : public AssetRegistry<PlayerProfileItemSO> {
    DESCRIBED_CLASS(PlayerProfileItemRegistry, Asset)
};
// The element type is the general Popup, so the list itself doesn't say which particular popup an
// entry is.
class PopupRegistry : public AssetRegistry<Popup> {
    DESCRIBED_CLASS(PopupRegistry, Asset)
};
class QuestRegistry : public AssetRegistry<QuestSO> {
    DESCRIBED_CLASS(QuestRegistry, Asset)
};
class RewardRegistry : public AssetRegistry<RewardSO> {
    DESCRIBED_CLASS(RewardRegistry, Asset)
};
class ScreenRegistry : public AssetRegistry<Screen> {
    DESCRIBED_CLASS(ScreenRegistry, Asset)
};
class TroopControllerRegistry : public AssetRegistry<TroopController> {
    DESCRIBED_CLASS(TroopControllerRegistry, Asset)
};
// Troops are spread over three lists: controllers above, definitions here, and sets of type
// TroopSetSO below.
class TroopRegistry : public AssetRegistry<ScriptableTroop> {
    DESCRIBED_CLASS(TroopRegistry, Asset)
};
class TroopSetRegistry : public AssetRegistry<TroopSetSO> {
    DESCRIBED_CLASS(TroopSetRegistry, Asset)
};
class TutorialRegistry : public AssetRegistry<Tutorial> {
    DESCRIBED_CLASS(TutorialRegistry, Asset)
};

}  // namespace ombrik
