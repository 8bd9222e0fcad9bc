/*
 * Shows each unit's power above its head while a stored preference is on. PowerDebugTexts listens
 * for units spawned on both sides and gives each a copy of its template, while Refresh catches up
 * with units already there. Toggling hides or shows existing texts and then adds the ones still
 * lacking.
 */
#include "debug/tools/PowerDebugText.h"

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/units/TroopController.h"
#include "items/NumberExtension.h"
#include "platform/data/Describe.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Scene.h"
#include "platform/system/Preferences.h"

namespace ombrik {

DESCRIBE(PowerDebugText, _text)
DESCRIBE(PowerDebugTexts, _template)

namespace {

constexpr const char* PLAYER_PREFS_POWER_TEXT_KEY = "Power Text Enabled";

}  // namespace

bool PowerDebugText::IsOn() { return Preferences::GetInt(PLAYER_PREFS_POWER_TEXT_KEY) != 0; }

void PowerDebugText::Toggle() {
    const bool isOn = !IsOn();
    Preferences::SetInt(PLAYER_PREFS_POWER_TEXT_KEY, isOn);
    // Inactive texts are included, as switching off leaves them inactive and they must be found to
    // be switched on again.
    for (const auto& text : Scenes::FindAll<PowerDebugText>(true)) text->Owner()->SetActive(isOn);
    if (const auto texts = Scenes::FindFirst<PowerDebugTexts>()) texts->Refresh();
}

void PowerDebugText::SetText(const TroopController& troop) {
    if (!troop.IsAlly()) {  // enemies are mirrored
        const Vec3 scale = _text->Owner()->LocalScale();
        // The negative X cancels the mirroring. It flips with each call, so an enemy's text must
        // be set only once.
        _text->Owner()->SetLocalScale({-scale.X, scale.Y, scale.Z});
    }
    _text->SetText(NumberExtension::Format(troop.Power, 1));
}

void PowerDebugTexts::OnEnabled() {
    const auto sides = CharacterManagerContainer::Instance();
    if (!sides) return;
    sides->AllyManager->OnCharacterSpawned.Add(this, &PowerDebugTexts::Add);
    sides->EnemyManager->OnCharacterSpawned.Add(this, &PowerDebugTexts::Add);
    Refresh();
}

void PowerDebugTexts::OnDisabled() {
    const auto sides = CharacterManagerContainer::Instance();
    // The sides may be gone already when the scene is taken down.
    if (!sides || !sides->AllyManager || !sides->EnemyManager) return;
    sides->AllyManager->OnCharacterSpawned.Remove(this, &PowerDebugTexts::Add);
    sides->EnemyManager->OnCharacterSpawned.Remove(this, &PowerDebugTexts::Add);
    for (const auto& text : Scenes::FindAll<PowerDebugText>(true)) Destroy(text->Owner());
}

void PowerDebugTexts::Refresh() {
    for (const auto& troop : Scenes::FindAll<TroopController>()) {
        if (troop->Troop) Add(*troop);
    }
}

void PowerDebugTexts::Add(TroopController& troop) {
    // A unit can arrive here both by spawning and through Refresh, so one that has a text, even a
    // hidden one, is skipped.
    if (!PowerDebugText::IsOn() || troop.Owner()->GetComponentInChildren<PowerDebugText>(true)) return;
    const auto text = Instantiate(_template, troop.Owner());
    text->Owner()->SetLocalPosition(troop.HealthController->TopObjectsOffset() + Vec3{0, 0.35f, 0});
    text->SetText(troop);
}

}  // namespace ombrik
